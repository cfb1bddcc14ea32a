#pragma once

namespace Tavrel
{
// The age that the player has told on this device; he is asked until it isn't 0.
int ReadAgeGate();
void WriteAgeGate(int age);
}
