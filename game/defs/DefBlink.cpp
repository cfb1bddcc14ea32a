/*
 * Binds a flash's timing, colours, fades and sound to JSON; both fades go through the same nested
 * Bind under their own keys.
 */
#include "game/defs/DefBlink.h"

namespace Tavrel
{
void DefBlink::Fade::Bind(JsonSerializer& json)
{
    json.Field("duration", duration);
    json.Field("ease", ease);
}

void DefBlink::Bind(JsonSerializer& json)
{
    json.Field("duration", duration);
    json.Field("color", colour);
    json.Field("dark_color", darkColour);
    json.Field("cycles", cycles);
    json.Field("fade_in", fadeIn);
    json.Field("fade_out", fadeOut);
    json.Field("soundcue", soundCue);
}
}
