#pragma once

namespace Tavrel
{
// The player's volumes, which are stored on this device
void ApplySoundSettings();                // from the last time
void SetPlayersMusicVolume(float volume); // at once; above 0, this also turns the music on
void SetPlayersEffectsVolume(float volume);
void StorePlayersMusicVolume(float volume); // once it stays as it is
void StorePlayersEffectsVolume(float volume);
}
