/*
 * Keeps one clipping tree for each list identity until the cache is cleared.
 */
#include "engine/render/UVListCache.h"

#include <map>

namespace Tavrel
{
static std::map<uint32_t, TriClipperTree>& GetCache()
{
    static auto* cache = new std::map<uint32_t, TriClipperTree>;
    return *cache;
}

const TriClipperTree& GetUVListCacheData(const UVList& list)
{
    // Builds a tree only for a new identity. The reference is valid until ClearUVListCache.
    return GetCache().try_emplace(list.identity, list.positions, list.indices).first->second;
}

void ClearUVListCache() { GetCache().clear(); }
}
