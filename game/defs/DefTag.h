#pragma once

#include "game/defs/DefList.h"

namespace Tavrel
{
// A label for records, such as "hole" or "enemy". Each tag belongs to one category.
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

// The tags of all categories, which are in one file.
class DefTagList : public DefFile
{
public:
    DefTagList();

    void BindFile(JsonSerializer& json) override;
    size_t GetCount() const override;

private:
    std::array<std::unique_ptr<DefListBase>, 6> categories;
};

// Whether the lists have a tag, or a collision group, in common
template <typename T>
bool HasAny(const std::vector<DefRef<T>>& tags, const std::vector<DefRef<T>>& wanted)
{
    return std::find_first_of(tags.begin(), tags.end(), wanted.begin(), wanted.end()) != tags.end();
}
}
