#pragma once

namespace Tavrel
{
// Draws a frame around the element that has the focus of keys or a controller, on any screen.
void ShowFocusFrame();
}
