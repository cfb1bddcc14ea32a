/*
 * Binds the shared amount to JSON, with NotNegative as its constraint.
 */
#include "game/defs/DefAmount.h"

#include "game/defs/JsonSerializer.h"

namespace Tavrel
{
void DefAmount::Bind(JsonSerializer& json) { json.Field("amount", amount, NotNegative); }
}
