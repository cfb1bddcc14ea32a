/*
 * Binds full-screen effects to JSON. DefGFFX passes on its list, and each event binds its type and
 * timing, then the nested settings for shaking, flashing, zooming and slow motion. All four are
 * bound whatever the type is, so the type only says which of them matter.
 */
#include "game/defs/DefGFFX.h"

namespace Tavrel
{
// The words follow the order of GFFXEvent::Type; a new value needs its word at the same place.
template <>
inline constexpr auto NamesOf<GFFXEvent::Type> = MakeNames("spawn", "shake", "flash", "freeze", "effect", "zoom",
                                                           "slow_motion");

void GFFXEvent::Shake::Bind(JsonSerializer& json)
{
    json.Field("amplitude", amplitude);
    json.Field("dir_enabled", hasDirection);
    json.Field("angle", angle);
}

void GFFXEvent::Flash::Bind(JsonSerializer& json)
{
    json.Field("color", colour);
    json.Field("texture", texture);
}

void GFFXEvent::Zoom::Bind(JsonSerializer& json)
{
    json.Field("zoom", zoom);
    json.Field("time", time);
    json.Field("position", position);
    json.Field("relative", isRelative);
    json.Field("apply_at_once", isAtOnce);
}

void GFFXEvent::SlowMotion::Bind(JsonSerializer& json) { json.Field("speed", speed); }

void GFFXEvent::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("start_time", startTime);
    json.Field("duration", duration);
    json.Field("ease", ease);
    json.Field("effect", effect);
    json.Field("position", position);
    json.Field("shake", shake);
    json.Field("flash", flash);
    json.Field("zoom", zoom);
    json.Field("slow_motion", slowMotion);
}

void DefGFFX::Bind(JsonSerializer& json) { json.List("events", events); }
}
