/*
 * Applies, changes and stores the music and effects volumes, which the device settings keep as
 * numbers from 0 to 1. The Set functions change the running sound and, above 0, a switch in the
 * profile, but not the stored number. A volume that never reaches a Store function is therefore
 * gone at the next ApplySoundSettings().
 */
#include "game/screens/menu/SoundSettings.h"

#include "engine/platform/ios/UserDeviceSettings.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr const char* Section = "Sound";

float Read(const char* name)
{
    const Json::Value& section = UserDeviceSettings::GetInstance().GetSection(Section);
    const Json::Value* value =
        section.isObject() ? section.find(name, name + std::char_traits<char>::length(name)) : nullptr;
    // A missing entry, or one that isn't a number, gives full volume. Numbers are clamped: 1.7
    // gives 1 and -0.2 gives 0.
    return value && value->isNumeric() ? std::clamp(value->asFloat(), 0.0f, 1.0f) : 1.0f;
}

void Write(const char* name, float value)
{
    // Changes a copy of the whole section and puts it back, so storing "music" keeps "effects".
    Json::Value section = UserDeviceSettings::GetInstance().GetSection(Section);
    if (!section.isObject())
        section = Json::objectValue; // the file was damaged
    section[name] = value;
    UserDeviceSettings::GetInstance().SetSection(Section, std::move(section));
}

void SwitchOn(bool& isOn)
{
    // The reference points into the profile, so the lines below read the new value. A switch that
    // was already on needs no save.
    if (std::exchange(isOn, true))
        return;
    GetProfile()->RequestSave();
    GameSoundManager::GetInstance()->SetMusicOn(GetProfile()->isMusicOn);
    GameSoundManager::GetInstance()->SetEffectsOn(GetProfile()->isSfxOn);
}
}

void ApplySoundSettings()
{
    GameSoundManager::GetInstance()->SetMusicVolume(Read("music"));
    GameSoundManager::GetInstance()->SetEffectsVolume(Read("effects"));
}

void SetPlayersMusicVolume(float volume)
{
    GameSoundManager::GetInstance()->SetMusicVolume(volume);
    if (volume > 0)
        SwitchOn(GetProfile()->isMusicOn);
}

void SetPlayersEffectsVolume(float volume)
{
    GameSoundManager::GetInstance()->SetEffectsVolume(volume);
    if (volume > 0)
        SwitchOn(GetProfile()->isSfxOn);
}

void StorePlayersMusicVolume(float volume) { Write("music", volume); }
void StorePlayersEffectsVolume(float volume) { Write("effects", volume); }
}
