#include "game/defs/DefLab.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/run/HudScreen.h"

// The pause: the missions of the day, or the switches for sound where there are none, and the way out.
namespace Tavrel
{
namespace
{
constexpr float PageTime = 3; // seconds
constexpr float PageTimeAfterTouch = 5;

bool ShowsMissions(const GameplayWorld& world)
{
    const MissionsService* missions = MissionsService::GetInstance();
    return missions && missions->IsActive() && GetProfile()->sections.IsUnlocked(GameSection::Missions) &&
           !world.GetGameMode() && world.GetKind() != RunKind::BossRush;
}
}

void HudScreen::EnablePause(bool isEnabled)
{
    isPauseEnabled = isEnabled;
    FireTrigger(isEnabled ? "pause_enable" : "pause_disable");
}

void HudScreen::OnBack()
{
    if (const GameplayWorld* world = GetWorld(); world && !values.wasHeroDown)
        SetPaused(!world->IsPaused());
}

// Whoever looks away or minimises the window finds the run as he has left it.
void HudScreen::PauseByItself()
{
    if (const GameplayWorld* world = IsShown() ? GetWorld() : nullptr; world && !world->IsPaused())
        SetPaused(true);
}

void HudScreen::SetPaused(bool isPaused)
{
    GameplayWorld* world = GetWorld();
    const GameScreenManager& screens = GameScreenManager::GetInstance();
    const bool areSettingsOpen = screens.IsOpenOrPending(PopupSettings) || screens.IsClosedOrClosing(PopupSettings);
    if (!world || isRunEnded || isPauseChanged || !isPauseEnabled || world->IsPaused() == isPaused ||
        (!isPaused && areSettingsOpen))
        return;
    isPauseChanged = true;
    GameSoundManager& sound = *GameSoundManager::GetInstance();
    sound.PlaySound("uiSelect");
    sound.SetGameplayPaused(isPaused);
    world->SetPaused(isPaused);
    ReleaseControls();
    if (!isPaused)
        return FireTrigger("message_pause_out");

    arePagesHeld = false;
    pageDelay = PageTime;
    if (ShowsMissions(*world) && !clip.isOn)
    {
        FireTrigger("message_pause_missions");
        ShowMissions();
    }
    else
    {
        FireTrigger("message_pause_no_missions");
        FireTrigger("settings_disable");
        ShowSoundSwitches();
    }
    FireTrigger("message_pause_in");
    SetFocusTarget("button_resume");
}

void HudScreen::ShowMissions()
{
    const DefLab* lab = GetWorld()->GetLab();
    SetText("pause_place", lab && !lab->name.IsEmpty()
                               ? Format(GetGameText("PAUSE_PLACE"), GetGameText(lab->name), lab->actNumber)
                               : AsciiString());
    ClearPages("swipie_missions");
    const auto& slots = MissionsService::GetMissions().slots;
    for (int i = 0; i < int(slots.size()); ++i)
    {
        const MissionSlot& slot = slots[size_t(i)];
        if (!slot.mission)
            continue;
        const AsciiString page = AddPage("swipie_missions");
        const auto element = [&](const char* name) { return JoinElementPath(page, name); };
        const int target = MissionsService::GetTarget(i);
        const float part = target > 0 ? std::clamp(float(slot.progress) / float(target), 0.0f, 1.0f) : 0;
        SetText(element("mission_name"), GetGameText(slot.mission->title));
        SetTextByKey(element("mission_description"), slot.mission->description, MissionsService::GetDescribedAmount(i));
        ShowPicture(element("pic"), slot.mission->icon);
        SetText(element("bar_value"), Format("{0}/{1}", slot.progress, target));
        ShowBar(element("bar_fill"), "bar_fill", part);
        const bool isInProgress = slot.state == MissionSlot::State::InProgress && slot.progress < target;
        FireTrigger(element(isInProgress ? "set_mission_in_progress" : "set_mission_completed"));
    }
}

void HudScreen::AskToLeave()
{
    if (!GetWorld()->IsPaused())
        return;
    InfoPopup::Request& request = InfoPopup::NewRequest();
    request.title = GetGameText("PAUSE_LEAVE_TITLE");
    request.message = GetGameText("PAUSE_LEAVE_WORDS");
    request.button1.text = GetGameText("PAUSE_LEAVE_NO");
    request.button2.text = GetGameText("PAUSE_LEAVE_YES");
    request.canBeClosed = true;
    isLeaveAsked = true;
    GameScreenManager::GetInstance().Open(PopupInfo);
}

void HudScreen::TakeLeave()
{
    if (GetWorld()->GetKind() == RunKind::Story)
        GetProfile()->story.dropsHC = !GetProfile()->story.dropsHC;
    GetProfile()->RequestSave();
    EndRun(DefAppCommand::EndReason::Quit);
}

// The pages turn by themselves unless a finger holds them.
void HudScreen::UpdatePause(float seconds)
{
    const GameplayWorld* world = GetWorld();
    if (!world || !world->IsPaused())
        return;
    if (isLeaveAsked && InfoPopup::GetAnswer() != InfoPopup::Answer::None)
    {
        isLeaveAsked = false;
        if (InfoPopup::GetAnswer() == InfoPopup::Answer::Button2)
            return TakeLeave();
    }
    if (arePagesHeld)
        pageDelay = PageTimeAfterTouch;
    else if ((pageDelay -= seconds) <= 0)
    {
        pageDelay = PageTime;
        GoToNextPage(ShowsMissions(*world) && !clip.isOn ? "swipie_missions" : "message_pause_2.swipie_endgame");
    }
}

void HudScreen::ToggleSound(bool isMusic)
{
    PlayerProfile& profile = *GetProfile();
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
    for (const char* panel : {"message_pause_2", "message_game_over"})
    {
        FireTrigger(JoinElementPath(panel, profile.isMusicOn ? "music_enable" : "music_disable"));
        FireTrigger(JoinElementPath(panel, profile.isSfxOn ? "sfx_enable" : "sfx_disable"));
    }
}
}
