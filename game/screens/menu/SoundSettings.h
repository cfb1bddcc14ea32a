#pragma once

namespace Tavrel
{
// How loud the player wants it, on this device.
void ApplySoundSettings(); // those of the last time
void SetPlayersMusicVolume(float volume);
void SetPlayersEffectsVolume(float volume);
}
