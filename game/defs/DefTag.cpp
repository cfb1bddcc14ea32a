/*
 * Keeps one list of tags for each category and binds them together inside a single "tags" object.
 * The constructor creates and publishes the lists; BindFile and GetCount then treat them alike
 * through their base class.
 */
#include "game/defs/DefTag.h"

namespace Tavrel
{
DefTagList::DefTagList()
    : categories{std::make_unique<DefList<DefEntityTag>>(),       std::make_unique<DefList<DefBehaviorTag>>(),
                 std::make_unique<DefList<DefWaveTag>>(),         std::make_unique<DefList<DefLabTag>>(),
                 std::make_unique<DefList<DefChunkElementTag>>(), std::make_unique<DefList<DefEnemyTag>>()}
{
    // A further category needs an entry above and a larger array in the header, but no change to
    // the loops.
    for (const auto& category : categories)
        category->Publish();
}

void DefTagList::BindFile(JsonSerializer& json)
{
    json.Object("tags",
                [this](JsonSerializer& tags)
                {
                    for (const auto& category : categories)
                        category->Bind(tags, category->GetKind().list);
                });
}

size_t DefTagList::GetCount() const
{
    size_t count = 0;
    for (const auto& category : categories)
        count += category->GetCount();
    return count;
}
}
