#include "game/defs/DefVariable.h"

namespace Tavrel
{
void VariableValue::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("bool", boolean);
    json.Field("int", integer);
    json.Field("float", number);
    json.Field("float_spread", numberSpread);
    json.Field("float_spread_enabled", hasNumberSpread);
    json.Field("string", text);
    json.Field("float2", vector);
    json.Field("float2_spread", vectorSpread);
    json.Field("float2_spread_enabled", hasVectorSpread);
    json.Field("entity", entity);
    json.Field("effect", effect);
    json.Field("soundcue", soundCue);
    json.Field("gffx", gffx);
    json.Field("dialogue", dialogue);
    json.Field("powerup", powerup);
}
}
