/*
 * Replaces the system clipboard's text through SDL, up to the first null character.
 */
#include "platform/app/Clipboard.h"

#include <SDL.h>

namespace App
{

bool CopyToClipboard(const std::string& text) { return SDL_SetClipboardText(text.c_str()) == 0; }

}
