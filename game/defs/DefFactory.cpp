/*
 * Binds the factory's rooms and quests; the icon's keys go into the same object as the name and
 * description.
 */
#include "game/defs/DefFactory.h"

namespace Tavrel
{
void DefFactoryBuilding::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("description", description);
    icon.Bind(json);
}

void DefFactoryQuest::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("description", description);
    icon.Bind(json);
}
}
