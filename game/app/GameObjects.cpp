#include "game/app/GameObjects.h"

#include "game/profile/PlatformShortcuts.h"
#include "game/profile/SaveSlots.h"

namespace Tavrel
{
namespace
{
constexpr const char* ParticleFileName = "particles/particles.ptc";

// Removes a patch with serious errors, so that the original content is used instead.
bool SetPatchAside()
{
    InstalledContent& installed = InstalledContent::Get();
    if (!installed.GetPatch().IsValid())
        return false;
    installed.SetPatchAside();
    return true;
}
}

ProgramObjects::ProgramObjects(const std::filesystem::path& saveFolder)
    : gameCenter(saveFolder), notifications(saveFolder), store(saveFolder)
{
}

GameObjects::GameObjects()
    : content(SetPatchAside), particles(ParticleFileName), playedGame(LoadSlotIndex(), !IsAppClip())
{
    sound.SetMusicOn(playedGame.profile.isMusicOn);
    sound.SetEffectsOn(playedGame.profile.isSfxOn);
}
}
