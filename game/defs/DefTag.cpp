#include "game/defs/DefTag.h"

namespace Tavrel
{
DefTagList::DefTagList()
    : categories{std::make_unique<DefList<DefEntityTag>>(),       std::make_unique<DefList<DefBehaviorTag>>(),
                 std::make_unique<DefList<DefWaveTag>>(),         std::make_unique<DefList<DefLabTag>>(),
                 std::make_unique<DefList<DefChunkElementTag>>(), std::make_unique<DefList<DefEnemyTag>>()}
{
    for (const auto& category : categories)
        category->Publish();
}

void DefTagList::BindFile(JsonSerializer& json)
{
    struct Categories
    {
        void Bind(JsonSerializer& inner)
        {
            for (const auto& category : lists)
                category->Bind(inner, category->GetKind().list);
        }
        std::array<std::unique_ptr<DefListBase>, 6>& lists;
    } fields{categories};
    json.Field("tags", fields);
}

size_t DefTagList::GetCount() const
{
    size_t count = 0;
    for (const auto& category : categories)
        count += category->GetCount();
    return count;
}
}
