/*
 * Binds a conversation to JSON: the base record's fields first, then the scene and the spoken
 * lines.
 */
#include "game/defs/DefDialogue.h"

namespace Tavrel
{
void DefDialogue::Line::Bind(JsonSerializer& json)
{
    json.Field("speaker", speaker);
    json.Field("text", text);
    json.Field("animation", animation);
}

void DefDialogue::Bind(JsonSerializer& json)
{
    DefRecord::Bind(json);
    json.Field("scene", scene);
    json.List("lines", lines);
}
}
