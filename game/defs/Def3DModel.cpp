/*
 * Binds a model to its JSON keys; the names of the spawn types follow the enum's order.
 */
#include "game/defs/Def3DModel.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<Def3DModel::SpawnType> = MakeNames("coin", "confetti", "scrap");

void Def3DModel::Bind(JsonSerializer& json)
{
    json.Field("filename", filename);
    json.Field("scale", scale);
    json.Field("alpha", alpha);
    json.Field("spawn_type", spawnType);
}
}
