#pragma once

#include "engine/render/TriClipperTree.h"

namespace Tavrel
{
// The outline of a picture's visible part, which many sprites can share. Its identity is unique.
struct UVList
{
    uint32_t identity = 0;
    std::vector<Vector2> positions;
    std::vector<uint16_t> indices;
};

// The tree that clips the list, built on first use. Later changes of the list don't affect it. Main thread.
const TriClipperTree& GetUVListCacheData(const UVList& list);
void ClearUVListCache();
}
