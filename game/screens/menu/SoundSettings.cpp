#include "game/screens/menu/SoundSettings.h"

#include "engine/platform/ios/UserDeviceSettings.h"
#include "game/gameplay/sound/GameSoundManager.h"

#include <algorithm>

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
    return value && value->isNumeric() ? std::clamp(value->asFloat(), 0.0f, 1.0f) : 1.0f;
}

void Write(const char* name, float value)
{
    Json::Value section = UserDeviceSettings::GetInstance().GetSection(Section);
    if (!section.isObject())
        section = Json::objectValue; // the file was damaged
    section[name] = value;
    UserDeviceSettings::GetInstance().SetSection(Section, std::move(section));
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
    Write("music", volume);
}

void SetPlayersEffectsVolume(float volume)
{
    GameSoundManager::GetInstance()->SetEffectsVolume(volume);
    Write("effects", volume);
}
}
