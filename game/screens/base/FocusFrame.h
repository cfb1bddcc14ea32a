#pragma once

namespace Tavrel
{
// Puts the cream frame of the layout of effects around what keys or a controller have chosen, on whatever screen.
void ShowFocusFrame();
}
