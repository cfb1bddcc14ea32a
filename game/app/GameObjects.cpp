/*
 * Creates the long-lived objects, giving them the save folder or the chosen save slot.
 */
#include "game/app/GameObjects.h"

#include "game/profile/PlatformShortcuts.h"
#include "game/profile/SaveSlots.h"

namespace Tavrel
{
namespace
{
constexpr const char* ParticleFileName = "particles/particles.ptc";
}

ProgramObjects::ProgramObjects(const std::filesystem::path& saveFolder)
    : gameCenter(saveFolder), notifications(saveFolder), store(saveFolder)
{
}

GameObjects::GameObjects() : particles(ParticleFileName), playedGame(LoadSlotIndex(), !IsAppClip())
{
    // Set here because the sound is created before the profile that holds these settings.
    sound.SetMusicOn(playedGame.profile.isMusicOn);
    sound.SetEffectsOn(playedGame.profile.isSfxOn);
}
}
