#pragma once

namespace Tavrel
{
// The age that the player gave on this device. The game asks as long as it is 0.
int ReadAgeGate();
void WriteAgeGate(int age);
}
