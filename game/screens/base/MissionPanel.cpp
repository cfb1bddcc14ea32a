#include "game/screens/base/MissionPanel.h"

#include "engine/render/IRenderer.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "engine/ui/input/InputCodes.h"
#include "engine/ui/input/InputManager.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/ScreenTable.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/MainMenuScreen.h"
#include "game/screens/run/ResultsScreen.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<MissionPanel> registration(BarMessage);

constexpr float PhaseTime = 1;                   // seconds, as long as the layout's animations
constexpr float FillingTime = 0.75f * PhaseTime; // then the new number can be read
constexpr float PresentingTime = 1.5f;
constexpr float MessageTime = 2.4f; // also as long as its animation
constexpr float RecapDelay = 1;

// During a break, and when the hero is down, the player has something else to read.
bool IsRunHeld()
{
    const HudControl* hud = HudControl::GetInstance();
    const GameplayWorld* world = GameplayController::FindWorld();
    const JetpackHero* hero = world ? world->GetHeroController() : nullptr;
    return (hud && hud->HasPanel()) || (hero && hero->IsDead());
}

bool IsBossShown()
{
    const GameplayWorld* world = GameplayController::FindWorld();
    return world && world->GetWaves().HasBossBar();
}

// After the points, the results need the strip's place for the experience. The menu shows the other missions. On their
// own screen, they would lie under the strip.
bool IsPlaceTaken()
{
    if (Screens().IsOpenOrPending(CanvasMission))
        return true;
    const auto* results = Screens().IsOpenOrPending(CanvasResults) ? Screens().Find<ResultsScreen>() : nullptr;
    return results && !results->IsCountingPoints();
}

// On tablets, there are buttons where the strip would be, and on phones while the drawer is open.
bool HasMenuRoom()
{
    const auto* menu = Screens().Find<MainMenuScreen>();
    return menu && !menu->IsDrawerOpen() && !GetRenderer().IsTablet();
}

// Most screens have texts and buttons there.
bool HasRoom()
{
    const auto isOpen = [](ScreenId id) { return Screens().IsOpenOrPending(id); };
    if (Screens().GetTopPopup() || isOpen(PopupReward) || isOpen(PopupWheel))
        return false;
    const bool isTablet = GetRenderer().IsTablet();
    if (IsBossShown() && !isTablet)
        return false; // his health and his attacks have to be seen
    return isOpen(HudGame) || isOpen(CanvasResults) || isOpen(CanvasMission) || (isOpen(CanvasMain) && HasMenuRoom());
}

const ScreenBase* GetTopScreen()
{
    const ScreenBase* popup = Screens().GetTopPopup();
    return popup ? popup : Screens().GetCanvas();
}

// Popups that lie on them have the same places for messages as everywhere.
bool AreResultsOnTop() { return !Screens().GetTopPopup() && Screens().IsOpenOrPending(CanvasResults); }

// Where a message lies over the upper part of a screen
Vector2 GetPlaceAbove()
{
    const bool isTablet = GetRenderer().IsTablet();
    if (AreResultsOnTop()) // beside the hero, or between the level and the purses
        return isTablet ? Vector2{98, 94} : Vector2{318, 25};
    if (isTablet)
        return {240, 59};
    const ScreenBase* top = GetTopScreen();
    const ScreenRow* row = top ? FindScreenRow(top->GetId()) : nullptr;
    const Component* box = row && !row->bar ? ScreenFlow::GetInstance().GetLayout(row->id) : nullptr;
    if (box && *box->layerName == AsciiString("question"))
        return {346, 25}; // on the bar, which is dark behind it
    const bool hasPurses = !row || !row->bar || *row->bar >= BarEnergy;
    return hasPurses ? Vector2{327, 50} : Vector2{430, 25};
}
}

// The strip appears away from the last touch or the focus, so that it doesn't cover what it's about.
void MissionPanel::PlayMessage(const AsciiString& text, const Picture& picture)
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    if (const ComponentVisual* chosen = interface.GetDpadFocus().GetFocusedComponent())
        touchHeight = chosen->GetScreenRect().Centre().y / interface.GetScreenSize().y;
    message = text;
    messagePicture = picture;
}

void MissionPanel::ShowMessage()
{
    const bool isTablet = GetRenderer().IsTablet();
    const bool isOnResults = AreResultsOnTop();
    const bool isAskedAbove = touchHeight < 0.5f && !isOnResults;
    const Vector2 below = isTablet ? Vector2{240, 336} : Vector2{327, 298};
    layout["message_box"].SetPosition(isAskedAbove ? below : GetPlaceAbove());
    layout["message_pic"].SetPicture(messagePicture);
    layout.FireTrigger(isTablet && isOnResults            ? "message_plaque"
                       : messagePicture.texture.IsEmpty() ? "message_wide"
                                                          : "message_pictured");
    layout["message_text"].SetText(std::exchange(message, {}));
    layout.FireTrigger("play_message");
    messageScreen = GetTopScreen();
    messageTime = 0;
}

void MissionPanel::SetPaused(bool newIsPaused)
{
    isPaused = newIsPaused;
    endsAfterFirst |= newIsPaused;
}

bool MissionPanel::IsInUpperRow() const { return isStripShown && isInRun && !GetRenderer().IsTablet(); }

void MissionPanel::SetPale(bool newIsPale)
{
    if (std::exchange(isPale, newIsPale) != newIsPale)
        layout.FireTrigger(isPale ? "mission_pale" : "mission_full");
}

void MissionPanel::OnBack() { Screens().GoBack(); }

void MissionPanel::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    isStripShown = false;
    Reset();
}

void MissionPanel::Reset()
{
    KeepForLater();
    const MissionsService* missions = MissionsService::GetInstance();
    isInRun = isRecap = missions && missions->IsInRun();
    isRecapAwaited = isFirst = true;
    endsAfterFirst = false;
    recapDelay = 0;
    nextSlot = 0;
    bar = {};
    SetPale(false);
    Enter(Phase::Idle);
    if (isStripShown)
        HideStrip();
    else
        layout.FireTrigger("reset_mission");
}

// A mission that counts when a run ends goes on over the results.
void MissionPanel::ChangeRun()
{
    if (isInRun && !isRecap && isStripShown && Screens().IsOpenOrPending(CanvasResults))
        isInRun = false;
    else
        Reset();
}

void MissionPanel::Enter(Phase newPhase)
{
    phase = newPhase;
    phaseTime = 0;
}

void MissionPanel::HideStrip()
{
    isStripShown = false;
    layout.FireTrigger("play_mission_out");
    if (isOnFloor)
        layout.FireTrigger("mission_to_below"); // instead of up
}

void MissionPanel::Leave()
{
    HideStrip();
    Enter(Phase::Leaving);
}

void MissionPanel::MakeWay()
{
    if (!isStripShown)
        return;
    KeepForLater();
    isRecap = false;
    Leave();
}

// A mission comes back if something else took the strip's place before it had counted, and a completed one also if the
// player hardly had the time to read it.
void MissionPanel::KeepForLater()
{
    constexpr float ReadingTime = PhaseTime / 2;
    const bool isCounted = phase != Phase::Arriving && phase != Phase::Filling;
    MissionSlot& cut = MissionsService::GetMissions().slots[size_t(changedSlot)];
    const bool isUnread =
        phase == Phase::Filled && phaseTime < ReadingTime && cut.state == MissionSlot::State::Completed;
    if (isCounted && !isUnread)
        return;
    cut.hasChanged = true;
    cut.shownProgress = int(bar.shown);
}

void MissionPanel::OnUpdateRunning(float seconds, float)
{
    if (const InputManager& input = InputManager::GetInstance(); input.IsDown(InputCode::Pointer))
        touchHeight = input.GetValue(InputCode::MouseAxisY);
    const ScreenBase* top = GetTopScreen();
    const bool isPlaceInUse = phase != Phase::Idle && Screens().IsOpenOrPending(CanvasResults); // by a mission
    if (!message.IsEmpty() && !isPlaceInUse && !(top && Screens().IsClosedOrClosing(top->GetId())))
        ShowMessage();
    messageTime += seconds;
    if (messageTime > MessageTime)
        messageScreen = nullptr;
    if (messageScreen && messageScreen != top)
    {
        messageScreen = nullptr; // the player has moved on
        layout.FireTrigger("stop_message");
    }
    const MissionsService* missions = MissionsService::GetInstance();
    if (!missions || !missions->IsActive(true))
        return;
    if (missions->IsInRun() != isInRun)
        ChangeRun();
    if (IsRunHeld() || !HasRoom())
        return MakeWay();
    if (isRecap)
        UpdateRecap(seconds);
    else
        UpdateProgress(seconds);
}

// The recap of missions at the start of a run

void MissionPanel::UpdateRecap(float seconds)
{
    if (isRecapAwaited)
        return;
    if (recapDelay < RecapDelay)
    {
        recapDelay += seconds;
        return;
    }
    if (isPaused)
        return;
    phaseTime += seconds;
    if (phase == Phase::Idle)
        PresentNext();
    else if (phase == Phase::Presenting && phaseTime > PresentingTime)
    {
        isFirst = false;
        Enter(Phase::Idle);
    }
    else if (phase == Phase::Leaving && phaseTime > PhaseTime)
    {
        isRecap = false;
        Enter(Phase::Idle);
    }
}

void MissionPanel::PresentNext()
{
    const auto& slots = MissionsService::GetMissions().slots;
    const auto next = std::find_if(slots.begin() + nextSlot, slots.end(),
                                   [](const MissionSlot& slot) {
                                       return slot.mission && slot.mission->isPlayedInRun &&
                                              slot.state == MissionSlot::State::InProgress;
                                   });
    const int slot = int(next - slots.begin());
    nextSlot = std::min(slot + 1, int(slots.size()));
    if (next == slots.end() || (endsAfterFirst && slot > 0))
    {
        endsAfterFirst = false;
        return Leave();
    }
    Enter(Phase::Presenting);
    TakeBar(slot);
    if (isFirst)
        AppearWith(slot);
    else
        layout.FireTrigger("play_mission_fade"); // halfway through, the animation requests the mission
}

void MissionPanel::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("anim_event_fade_mission_change") || isFirst || nextSlot < 1)
        return;
    ShowMission(nextSlot - 1);
    ShowBar();
}

// Progress of missions; during a run, only those that are complete

void MissionPanel::UpdateProgress(float seconds)
{
    phaseTime += seconds;
    if (isStripShown && IsPlaceTaken())
    {
        KeepForLater();
        return Leave();
    }
    if (phase == Phase::Idle)
        return ShowChangedMission();
    if (phase == Phase::Filling)
    {
        bar.shown = bar.start + std::min(phaseTime / FillingTime, 1.0f) * (bar.end - bar.start);
        ShowBar();
    }
    if (phaseTime <= PhaseTime)
        return;
    switch (phase)
    {
    case Phase::Arriving:
        CatchUp();
        if (isInRun)
            GameSoundManager::GetInstance()->PlaySound("uiMissionProgressBarFill");
        return Enter(Phase::Filling);
    case Phase::Filling:
        if (bar.end == bar.target)
            layout.FireTrigger("set_mission_completed");
        return Enter(Phase::Filled);
    case Phase::Filled: return Leave();
    default: return Enter(Phase::Idle);
    }
}

// On the missions' own screen there's no need for it.
void MissionPanel::ShowChangedMission()
{
    if (Screens().IsOpenOrPending(CanvasMission))
    {
        for (MissionSlot& slot : MissionsService::GetMissions().slots)
        {
            slot.hasChanged = false;
            slot.shownProgress = slot.progress;
        }
        return;
    }
    const bool isLeaving = Screens().IsWaitingForScreen(); // a run has just ended, for example
    const int slot = isLeaving || IsPlaceTaken() ? -1 : MissionsService::GetFirstChangedSlot(isInRun);
    if (slot < 0)
        return;
    MissionSlot& changed = MissionsService::GetMissions().slots[size_t(slot)];
    Enter(Phase::Arriving);
    TakeBar(slot);
    changed.hasChanged = false;
    changed.shownProgress = changed.progress;
    changedSlot = slot;
    AppearWith(slot);
}

// What the player did while the strip arrived counts at once; otherwise it would return for each further step.
void MissionPanel::CatchUp()
{
    MissionSlot& changed = MissionsService::GetMissions().slots[size_t(changedSlot)];
    if (!std::exchange(changed.hasChanged, false))
        return;
    changed.shownProgress = changed.progress;
    bar.end = float(changed.progress);
}

// What the strip shows

void MissionPanel::TakeBar(int slot)
{
    const MissionSlot& shown = MissionsService::GetMissions().slots[size_t(slot)];
    bar = {.start = float(shown.shownProgress),
           .shown = float(shown.shownProgress),
           .end = float(shown.progress),
           .target = float(MissionsService::GetTarget(slot))};
}

void MissionPanel::AppearWith(int slot)
{
    constexpr float WayToFloor = 272;
    constexpr float WayOnTablets = -6; // on the results, to the middle between panel and edge
    const bool isTablet = GetRenderer().IsTablet();
    const bool isOnResults = Screens().IsOpenOrPending(CanvasResults);
    isOnFloor = !isTablet && !isInRun && !isOnResults;
    layout["mission_shelf"].SetPosition({0, isOnFloor ? WayToFloor : isTablet && isOnResults ? WayOnTablets : 0});
    ShowMission(slot);
    layout.FireTrigger("set_mission_progression");
    layout.FireTrigger("play_mission_in");
    if (isOnFloor)
        layout.FireTrigger("mission_from_below"); // instead of from above
    isStripShown = true;
    ShowBar();
}

void MissionPanel::ShowMission(int slot)
{
    const DefMission* mission = MissionsService::GetMissions().slots[size_t(slot)].mission.Get();
    if (!mission)
        return;
    layout["mission_name"].SetText(mission->title);
    layout["mission_description"].SetTextByKey(mission->description, MissionsService::GetDescribedAmount(slot));
    layout["pic"].SetPicture(mission->icon);
}

void MissionPanel::ShowBar()
{
    layout["bar_value"].SetText(Format("{0}/{1}", int(bar.shown), int(bar.target)));
    layout["bar_fill"].SetAnimationTime("bar_fill",
                                        bar.target > 0 ? std::clamp(bar.shown / bar.target, 0.0f, 1.0f) : 0);
}
}
