#include "game/defs/DefFactory.h"

namespace Tavrel
{
void DefFactoryBuilding::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("description", description);
    json.Field("icon_texture", icon.texture);
    json.Field("icon_atlas", icon.atlas);
}

void DefFactoryQuest::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("description", description);
    json.Field("icon_texture", icon.texture);
    json.Field("icon_atlas", icon.atlas);
}
}
