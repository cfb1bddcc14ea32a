/*
 * Every change of the pause goes through SetPaused, which refuses it if the moment is wrong and
 * otherwise keeps world, sound and layout in step. While the world is paused, UpdatePause turns
 * the pages, either those of the missions or those beside the sound switches. Leaving is a
 * question in a popup, and only its second button ends the run. The sound switches write to the
 * profile and are also used by the end page of the clip.
 */
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/base/MissionText.h"
#include "game/screens/run/HudScreen.h"

// The pause: the day's missions, or the sound switches if there are none, and the way out
namespace Tavrel
{
namespace
{
constexpr float PageTime = 3; // seconds
constexpr float PageTimeAfterTouch = 5;

bool ShowsMissions(const GameplayWorld& world)
{
    const MissionsService* missions = MissionsService::GetInstance();
    // SetPaused picks the panel by this and UpdatePause the pages to turn, both together with
    // clip.isOn; the two conditions have to stay the same.
    return missions && missions->IsActive() && GetProfile()->sections.IsUnlocked(GameSection::Missions) &&
           world.IsInLab();
}
}

void HudScreen::EnablePause(bool isEnabled)
{
    // While this is false SetPaused refuses both directions, so a paused run can't be resumed
    // either.
    isPauseEnabled = isEnabled;
    layout.FireTrigger(isEnabled ? "pause_enable" : "pause_disable");
}

void HudScreen::OnBack()
{
    if (const GameplayWorld* world = GetWorld(); world && !panels.IsHeroDown())
        SetPaused(!world->IsPaused());
}

// Pauses when the window is minimised or loses the focus.
void HudScreen::PauseByItself()
{
    // Goes one way only: coming back to the window doesn't resume the run.
    if (const GameplayWorld* world = IsShown() ? GetWorld() : nullptr; world && !world->IsPaused())
        SetPaused(true);
    // Done even if the run was paused already, because the release of a finger may not be reported
    // once the window has lost the focus.
    controls.Release();
}

void HudScreen::SetPaused(bool isPaused)
{
    GameplayWorld* world = GetWorld();
    const GameScreenManager& screens = GameScreenManager::GetInstance();
    // Counts the settings as open while they are still closing, so that the input that closes them
    // doesn't also resume the run. Pausing isn't held up by them.
    const bool areSettingsOpen = screens.IsOpenOrPending(PopupSettings) || screens.IsClosedOrClosing(PopupSettings);
    // isPauseChanged allows one change per frame; otherwise two inputs in the same frame could
    // pause and resume at once.
    if (!world || isRunEnded || isPauseChanged || !isPauseEnabled || world->IsPaused() == isPaused ||
        (!isPaused && areSettingsOpen))
        return;
    isPauseChanged = true;
    GameSoundManager& sound = *GameSoundManager::GetInstance();
    sound.PlaySound("uiSelect");
    sound.SetGameplayPaused(isPaused);
    world->SetPaused(isPaused);
    if (!isPaused)
    {
        if (JetpackHero* hero = GetHero())
            hero->StartAgainSafely();
        return layout.FireTrigger("message_pause_out");
    }

    arePagesHeld = false;
    pageDelay = PageTime;
    if (ShowsMissions(*world) && !clip.isOn)
    {
        layout.FireTrigger("message_pause_missions");
        ShowMissions();
    }
    else
    {
        layout.FireTrigger("message_pause_no_missions");
        layout.FireTrigger("settings_disable");
        ShowSoundSwitches();
    }
    layout.FireTrigger("message_pause_in");
    SetFocusTarget(layout["button_resume"]);
}

void HudScreen::ShowMissions()
{
    const DefLab* lab = GetWorld()->GetLab();
    AsciiString place = lab && !lab->name.IsEmpty() ? GetGameText(lab->name) : AsciiString();
    if (!place.IsEmpty() && GetWorld()->GetKind() != RunKind::Endless) // endless runs have no acts
        place = Format(GetGameText("PAUSE_PLACE"), place, lab->actNumber);
    // Set even when empty, which removes the name of an earlier place.
    layout["pause_place"].SetText(place);
    layout["swipie_missions"].ClearPages();
    const auto& slots = MissionsService::GetMissions().slots;
    for (int i = 0; i < int(slots.size()); ++i)
    {
        const MissionSlot& slot = slots[size_t(i)];
        // Empty slots get no page, but i goes on counting them, as the service is asked by slot
        // and not by page.
        if (!slot.mission)
            continue;
        const Element page = layout["swipie_missions"].AddPage();
        const int target = MissionsService::GetTarget(i);
        // A slot at 7 of 10 shows "7/10". One completed at 10 whose target is now 12 shows "12/12"
        // and a full bar.
        const bool isInProgress = slot.state == MissionSlot::State::InProgress && slot.progress < target;
        const int progress = isInProgress ? slot.progress : target; // even if an update has raised the target since
        page["mission_name"].SetText(slot.mission->title);
        page["mission_description"].SetText(DescribeMission(*slot.mission, MissionsService::GetDescribedAmount(i)));
        ShowPicture(page["pic"], slot.mission->icon);
        page["bar_value"].SetText(Format("{0}/{1}", progress, target));
        // A target of 0 leaves the bar empty instead of dividing by it, and negative progress
        // counts as 0.
        page["bar_fill"].SetAnimationTime("bar_fill", target > 0 ? std::max(float(progress) / float(target), 0.0f) : 0);
        page.FireTrigger(isInProgress ? "set_mission_in_progress" : "set_mission_completed");
    }
}

void HudScreen::AskToLeave()
{
    if (!GetWorld()->IsPaused())
        return;
    const DefHeroSkin* worn = GetProfile()->wardrobe.ResolveHeroSkin();
    // The image is the texture's name up to its first dot, "head.png" giving "head". A name
    // without a dot is used whole, and without a skin the name is empty.
    const std::string_view head = worn ? worn->icon.texture.View() : std::string_view();
    InfoPopup::Ask({.title = GetGameText("PAUSE_LEAVE_TITLE"),
                    .message = GetGameText("PAUSE_LEAVE_WORDS"),
                    .button1 = {GetGameText("PAUSE_LEAVE_NO")},
                    .button2 = {GetGameText("PAUSE_LEAVE_YES")},
                    .image = AsciiString(head.substr(0, head.find('.'))),
                    .canBeClosed = true},
                   [this](InfoPopup::Answer answer)
                   {
                       // With any other answer the run simply stays paused.
                       if (answer == InfoPopup::Answer::Button2)
                           EndRun(DefAppCommand::EndReason::Quit);
                   });
}

// The pages turn by themselves unless the player is touching them.
void HudScreen::UpdatePause(float seconds)
{
    const GameplayWorld* world = GetWorld();
    if (!world || !world->IsPaused())
        return;
    // Set anew in each update while the pages are held, so the five seconds start when the player
    // lets go.
    if (arePagesHeld)
        pageDelay = PageTimeAfterTouch;
    else if ((pageDelay -= seconds) <= 0)
    {
        pageDelay = PageTime;
        layout[ShowsMissions(*world) && !clip.isOn ? "swipie_missions" : "message_pause_2.swipie_endgame"]
            .LeafThrough();
    }
}

void HudScreen::ToggleSound(bool isMusic)
{
    PlayerProfile& profile = *GetProfile();
    // A reference into the profile, so that flipping it changes the stored setting before both are
    // passed to the sound manager.
    bool& isOn = isMusic ? profile.isMusicOn : profile.isSfxOn;
    isOn = !isOn;
    GameSoundManager::GetInstance()->SetMusicOn(profile.isMusicOn);
    GameSoundManager::GetInstance()->SetEffectsOn(profile.isSfxOn);
    profile.RequestSave();
    ShowSoundSwitches();
}

void HudScreen::ShowSoundSwitches()
{
    const PlayerProfile& profile = *GetProfile();
    // Both panels have the same switches, and setting them together keeps either one right
    // whenever it appears.
    for (const char* panel : {"message_pause_2", "message_game_over"})
    {
        layout[panel].FireTrigger(profile.isMusicOn ? "music_enable" : "music_disable");
        layout[panel].FireTrigger(profile.isSfxOn ? "sfx_enable" : "sfx_disable");
    }
}
}
