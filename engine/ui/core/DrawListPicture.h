#pragma once

#include "engine/ui/core/DrawList.h"

namespace Tavrel
{
// Draws a list into a texture of its own, whose top left corner is the list's origin. Nothing when there is no device,
// or no room. Main thread, also in the middle of a frame.
SmartPtr<Texture2D> DrawIntoPicture(const DrawList& list, int width, int height);
}
