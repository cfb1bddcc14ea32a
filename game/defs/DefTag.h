#pragma once

#include "game/defs/DefList.h"

namespace Tavrel
{
// A word that records carry and others look for, such as "hole" or "enemy". A tag belongs to one category.
class DefTag : public DefRecord
{
};
class DefEntityTag : public DefTag
{
};
class DefBehaviorTag : public DefTag
{
};
class DefWaveTag : public DefTag
{
};
class DefLabTag : public DefTag
{
};
class DefChunkElementTag : public DefTag
{
};
class DefEnemyTag : public DefTag
{
};

// The tags of all categories, which share a file.
class DefTagList : public DefFile
{
public:
    DefTagList();

    void BindFile(JsonSerializer& json) override;
    size_t GetCount() const override;

private:
    std::array<std::unique_ptr<DefListBase>, 6> categories;
};

// True when a list of tags has one of the others.
template <typename T>
bool HasAnyTag(const std::vector<DefRef<T>>& tags, const std::vector<DefRef<T>>& wanted)
{
    return std::any_of(wanted.begin(), wanted.end(),
                       [&](const auto& tag) { return std::find(tags.begin(), tags.end(), tag) != tags.end(); });
}
}
