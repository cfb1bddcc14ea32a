#pragma once

namespace Tavrel
{
// Draws a frame around whatever has the focus of keys or a controller, on any screen.
void ShowFocusFrame();
}
