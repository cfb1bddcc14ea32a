#pragma once

#include "engine/render/TriClipperTree.h"

namespace Tavrel
{
// The outline of a picture's visible part, which many sprites may share. Its identity tells lists apart.
struct UVList
{
    uint32_t identity = 0;
    std::vector<Vector2> positions;
    std::vector<uint16_t> indices;
};

// The tree that cuts the list, built when it is first asked for. It stays as it is when the list changes. Main thread.
const TriClipperTree& GetUVListCacheData(const UVList& list);
void ClearUVListCache();
}
