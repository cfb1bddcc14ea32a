#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/SettingDefaults.h"
#include "game/defs/GameProperties.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/menu/SoundSettings.h"
#include "game/screens/menu/SupportMail.h"

#include <cmath>

namespace Tavrel
{
namespace
{
// Music, sound and language, and the ways to all that is asked for once in a while.
class SettingsPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { ShowTexts(); }
    void OnEvent(const ScreenEvent& event) override;

    void ShowTexts();
    void ShowVolume(const char* element, float volume);
    void ShowListener();
    void ShowLaboratory();
    void StoreVolumes();

    float music = 1;
    float effects = 1;
    bool hasChanged = false; // since the volumes were stored
    float sinceChange = 0;
    int versionPresses = 0;
};

const RegisterScreen<SettingsPopup> registration(PopupSettings);

constexpr int PressesForMail = 5;  // on the version, for those whom the support has told of it
constexpr float QuietTime = 0.25f; // after the last move of a slider, until its volume is heard and kept

struct Way
{
    const char* event;
    ScreenId screen;
};
constexpr Way Ways[] = {
    {"language_pressed", PopupSettingsLanguage},
    {"controls_pressed", PopupInfoTutorial},
    {"slots_pressed", PopupSaveSlots},
    {"credits_pressed", PopupCredits},
};

void SettingsPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    music = GameSoundManager::GetInstance()->GetMusicVolume();
    effects = GameSoundManager::GetInstance()->GetEffectsVolume();
    hasChanged = false;
    layout["slider_music"].SetProperty("sliderPosOne", music);
    layout["slider_sound"].SetProperty("sliderPosOne", effects);
    layout["slider_music"].SubscribeSlider();
    layout["slider_sound"].SubscribeSlider();
    ShowVolume("music", music);
    ShowVolume("sound", effects);
    ShowListener();
    ShowLaboratory();
    ShowTexts();
}

void SettingsPopup::OnExitRunning()
{
    if (hasChanged)
        StoreVolumes();
}

void SettingsPopup::ShowTexts()
{
    const std::string version = DeviceProperties::GetInstance().Get(DeviceProperties::PACKAGE_VERSION_SHORT);
    layout["text_version"].SetTextByKey("VERSION", version);
}

// The coloured part of the track ends below the knob.
void SettingsPopup::ShowVolume(const char* element, float volume)
{
    layout[Format("{0}_value", element)].SetText(Format("{0}", int(std::lround(volume * 100))));
    layout[Format("{0}_fill", element)].SetAnimationTime("fill", volume);
}

// The hero wears headphones as long as there is something to hear.
void SettingsPopup::ShowListener()
{
    layout["spine_telmo"].SetSkeletonAnimation(music > 0 ? "listen" : "idle");
    layout["notes"].SetProperty("visible", music > 0);
}

// The window of the main menu leads into a laboratory that moves, or shows a still sky.
void SettingsPopup::ShowLaboratory()
{
    layout["view_3d"].SetProperty("visible", GameProperties::Get().has3DSettings);
    layout["text_view_3d"].SetText(GetProfile()->has3DLayers ? "VIEW_3D_ON" : "VIEW_3D_OFF");
}

void SettingsPopup::OnEvent(const ScreenEvent& event)
{
    if (event.kind == ScreenEvent::Kind::SliderMoved)
    {
        const bool isMusic = event.name == "slider_music";
        (isMusic ? music : effects) = event.value;
        ShowVolume(isMusic ? "music" : "sound", event.value);
        if (isMusic)
            ShowListener();
        hasChanged = true;
        sinceChange = 0;
        return;
    }
    if (event.Is("support_pressed"))
    {
        layout.FireTrigger("support_disable"); // one mail is enough
        WriteSupportMail();
        return Screens().ShowMessage(Format(GetGameText("SUPPORT_MAIL"), GetSettingDefault("support_address")));
    }
    if (event.Is("send_version_pressed") && ++versionPresses == PressesForMail)
    {
        versionPresses = 0;
        return WriteShortSupportMail();
    }
    if (event.Is("view_3d_pressed"))
    {
        GetProfile()->has3DLayers = !GetProfile()->has3DLayers;
        GetProfile()->RequestSave();
        return ShowLaboratory();
    }
    if (event.Is("quit_pressed"))
        return StopProgram();
    for (const Way& way : Ways)
        if (event.Is(way.event))
        {
            if (GetScreenKind(way.screen) == ScreenKind::Canvas) // it would lie below this popup
                Close();
            return Screens().OpenOrTell(way.screen);
        }
}

void SettingsPopup::OnUpdateRunning(float seconds, float)
{
    sinceChange += seconds;
    if (hasChanged && sinceChange >= QuietTime)
        StoreVolumes();
}

void SettingsPopup::StoreVolumes()
{
    GameSoundManager& sound = *GameSoundManager::GetInstance();
    const bool isEffects = effects != sound.GetEffectsVolume();
    SetPlayersMusicVolume(music);
    SetPlayersEffectsVolume(effects);
    if (isEffects)
        sound.PlaySound("uiTap");
    hasChanged = false;
}
}
}
