/*
 * Lets the player set the volumes, switch the view of the laboratory, write to the support, quit
 * or go on to other screens. On entering, the popup reads the current volumes into its fields and
 * sliders. A moved slider changes the sound at once but only marks its volume as moved;
 * OnUpdateRunning stores it once the sliders have rested, and OnExitRunning stores what is still
 * waiting. Buttons reach OnEvent by name, and those that only lead to another screen are found in
 * a table.
 */
#include "game/screens/menu/SettingsPopup.h"

#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "game/defs/GameProperties.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveTrouble.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/menu/SoundSettings.h"
#include "game/screens/menu/SupportMail.h"

#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
// Music, sound and language, and buttons for what players rarely need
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
    static void ShowSupportAddress();
    static void AskToQuit();

    float music = 1;
    float effects = 1;
    bool hasMusicMoved = false; // and isn't stored yet
    bool haveEffectsMoved = false;
    // Seconds since either slider last moved; both share this one clock.
    float sinceMove = 0;
    float time = 0; // since the popup opened
    int versionPresses = 0;
};

const RegisterScreen<SettingsPopup> registration(PopupSettings);

constexpr int PressesForMail = 5;  // on the version number; the support tells players about this
constexpr float QuietTime = 0.25f; // how long a slider has to rest before its volume is stored

// Seconds after opening in which a press on support is ignored if the player comes from the page
// about controls.
constexpr float LateTapTime = 1;

// An empty address in the remote config means there is no support: the layout gets its hide
// trigger, and presses on the version number aren't counted.
bool HasSupport() { return !GetRemoteConfigString("support_address").IsEmpty(); }

// A button that does nothing but lead to another screen. A further one only needs a line in Links,
// since OnEvent picks the way to open it by the kind of screen.
struct Link
{
    const char* event;
    ScreenId screen;
};
constexpr Link Links[] = {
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
    // The fields now hold what the sound manager uses, so there is nothing to store until a slider
    // moves.
    hasMusicMoved = haveEffectsMoved = false;
    time = 0;
    layout["slider_music"].SetProperty("sliderPosOne", music);
    layout["slider_sound"].SetProperty("sliderPosOne", effects);
    layout["slider_music"].SubscribeSlider();
    layout["slider_sound"].SubscribeSlider();
    ShowVolume("music", music);
    ShowVolume("sound", effects);
    ShowHero(layout["spine_telmo"]);
    ShowListener();
    ShowLaboratory();
    layout.FireTrigger(HasSupport() ? "support_show" : "support_hide");
    ShowTexts();
    if (GetRequest<SettingsRequest>().isAfterControls)
        SetFocusTarget(layout["button_stick"]);
}

// A slider moved less than QuietTime before the popup closes would otherwise lose its new volume.
void SettingsPopup::OnExitRunning() { StoreVolumes(); }

void SettingsPopup::ShowTexts()
{
    const std::string version = DeviceProperties::GetInstance().Get(DeviceProperties::PACKAGE_VERSION_SHORT);
    layout["text_version"].SetTextByKey("VERSION", version);
}

// The coloured part of the track ends under the knob.
void SettingsPopup::ShowVolume(const char* element, float volume)
{
    // Rounded and not cut, so a volume of 0.666 reads 67 instead of 66.
    layout[Format("{0}_value", element)].SetText(Format("{0}", int(std::lround(volume * 100))));
    // The volume itself is the time in the animation, so half the volume stands at 0.5.
    layout[Format("{0}_fill", element)].SetAnimationTime("fill", volume);
}

// The hero wears headphones while the music is on.
void SettingsPopup::ShowListener()
{
    layout["spine_telmo"].SetSkeletonAnimation(music > 0 ? "listen" : "idle");
    layout["notes"].SetProperty("visible", music > 0);
}

// Whether the main menu's window shows the moving laboratory or a still picture
void SettingsPopup::ShowLaboratory()
{
    layout["view_3d"].SetProperty("visible", GameProperties::Get().has3DSettings);
    layout["text_view_3d"].SetText(GetProfile()->has3DLayers ? "VIEW_3D_ON" : "VIEW_3D_OFF");
}

void SettingsPopup::OnEvent(const ScreenEvent& event)
{
    if (event.kind == ScreenEvent::Kind::SliderMoved)
    {
        // Only two sliders are subscribed, so whatever isn't the music is the effects. The same
        // choice picks the field, the mark and the function that changes the sound.
        const bool isMusic = event.name == "slider_music";
        (isMusic ? music : effects) = event.value;
        (isMusic ? hasMusicMoved : haveEffectsMoved) = true;
        (isMusic ? SetPlayersMusicVolume : SetPlayersEffectsVolume)(event.value);
        ShowVolume(isMusic ? "music" : "sound", event.value);
        if (isMusic)
            ShowListener();
        // Each move starts the wait anew, so a steady drag is stored once, after it ends.
        sinceMove = 0;
        return;
    }
    if (event.Is("support_pressed"))
    {
        if (time < LateTapTime && GetRequest<SettingsRequest>().isAfterControls)
            return;                            // the "Got it!" button was here a moment ago
        layout.FireTrigger("support_disable"); // one mail is enough
        WriteSupportMail();
    }
    // The first press gets here too, after its mail, while a repeated one shows the address
    // without writing another.
    if (event.Is("support_pressed") || event.Is("support_pressed_again"))
        return ShowSupportAddress();
    // The order matters: the count only goes up while there is a support address. Time between the
    // presses plays no part, and the fifth one starts the count again.
    if (event.Is("send_version_pressed") && HasSupport() && ++versionPresses == PressesForMail)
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
        return AskToQuit();
    // An event that isn't in the table is ignored.
    for (const Link& link : Links)
        if (event.Is(link.event))
            return GetScreenKind(link.screen) == ScreenKind::Canvas ? Screens().GoTo(link.screen)
                                                                    : Screens().Open(link.screen);
}

// Without a mail program, the player can still copy what the mail would say.
void SettingsPopup::ShowSupportAddress()
{
    // The answer's function captures nothing, so it doesn't depend on this popup still being there
    // when the player answers.
    InfoPopup::Ask({.title = GetGameText("SUPPORT"),
                    .message = Format(GetGameText("SUPPORT_MAIL"), GetRemoteConfigString("support_address")),
                    .button1 = {GetGameText("OK_BTN")},
                    .button2 = {GetGameText("SUPPORT_COPY")},
                    .canBeClosed = true},
                   [](InfoPopup::Answer answer)
                   {
                       if (answer != InfoPopup::Answer::Button2)
                           return;
                       CopyToClipboard(DescribeForSupport());
                       Screens().ShowMessage(GetGameText("SUPPORT_COPIED"));
                   });
}

void SettingsPopup::AskToQuit()
{
    SaveTroubles* troubles = SaveTroubles::GetInstance();
    // No SaveTroubles instance counts as no trouble. If there is trouble, its title and place
    // replace the usual question, so the player learns before he quits that his game isn't saved.
    const std::optional<SaveTrouble> trouble = troubles ? troubles->GetNotSaved() : std::nullopt;
    const char* words = RunControl::GetInstance()->IsRunning() ? "PAUSE_LEAVE_WORDS" : "QUIT_WORDS";
    InfoPopup::Ask(
        {.title = GetGameText(trouble ? "SAVE_TROUBLE" : "QUIT_TITLE"),
         .message = trouble ? Format(GetGameText("SAVE_IMPOSSIBLE"), "\n" + trouble->place) : GetGameText(words),
         .button1 = {GetGameText("PAUSE_LEAVE_NO")},
         .button2 = {GetGameText("QUIT")},
         .canBeClosed = true},
        [](InfoPopup::Answer answer)
        {
            // Staying is the first button, and it needs no action, nor does closing the question.
            if (answer == InfoPopup::Answer::Button2)
                StopProgram();
        });
}

void SettingsPopup::OnUpdateRunning(float seconds, float stateTime)
{
    // Kept for OnEvent, which isn't told the time but has to recognise a late tap.
    time = stateTime;
    sinceMove += seconds;
    // This stays true in the frames after a rest; the marks cleared in StoreVolumes keep it from
    // storing again.
    if (sinceMove >= QuietTime)
        StoreVolumes();
}

void SettingsPopup::StoreVolumes()
{
    // Reads and clears the mark in one step, so each change is stored once, whether the rest or
    // the closing of the popup comes first.
    if (std::exchange(hasMusicMoved, false))
        StorePlayersMusicVolume(music);
    if (!std::exchange(haveEffectsMoved, false))
        return;
    StorePlayersEffectsVolume(effects);
    // A sample for the player to judge the effects by. It's only reached if they have moved, so a
    // change of the music alone stays without it.
    GameSoundManager::GetInstance()->PlaySound("uiTap");
}
}
}
