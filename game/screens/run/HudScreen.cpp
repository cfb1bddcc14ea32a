/*
 * Leads the run's display from the start of a run to its end and turns the triggers of its buttons
 * into actions. OnEnterRunning prepares a new run or resumes a paused one, and OnUpdateRunning
 * then passes each frame on to the panels, the revival, the pause, the controls and the choices,
 * in that order. ListenForAnswer decides when a question may be answered, and the button handlers
 * check its result. Once EndRun has set isRunEnded, updates and button events stop until the next
 * run clears it.
 */
#include "game/screens/run/HudScreen.h"

#include "engine/platform/ios/AppEventHub.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/input/InputManager.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "game/screens/story/DialoguePopup.h"

// How the display starts and ends, and what its buttons do
namespace Tavrel
{
namespace
{
// A static object, so the screen is registered under its id without a call from elsewhere.
const RegisterScreen<HudScreen> registration(HudGame);

constexpr float PauseAfterFlying = 1; // players who tap slowly must neither pay nor give up by accident
}

HudScreen::HudScreen(ScreenId id) : ScreenBase(id)
{
    // Both events lead to the same pause. An app can lose its active state without going to the
    // background, for example when a system alert appears.
    GetAppEventHub().resignedActive.Add({this, &HudScreen::PauseByItself});
    GetAppEventHub().enteredBackground.Add({this, &HudScreen::PauseByItself});
    GetAppEventHub().touched.Add({this, &HudScreen::FollowHand});
}

HudScreen::~HudScreen()
{
    // The touches are added on entering and removed on leaving. They are removed here as well, in
    // case the screen is destroyed while it runs, since the handler holds a pointer to it.
    ScreenFlow::GetInstance().onTouch.Remove({this, &HudScreen::HearTouch});
    GetAppEventHub().resignedActive.Remove({this, &HudScreen::PauseByItself});
    GetAppEventHub().enteredBackground.Remove({this, &HudScreen::PauseByItself});
    GetAppEventHub().touched.Remove({this, &HudScreen::FollowHand});
}

// Looked up anew each time and null when there is no run, so callers test it.
GameplayWorld* HudScreen::GetWorld() { return GameplayController::FindWorld(); }

JetpackHero* HudScreen::GetHero()
{
    // A run may also be without a hero, so a null result doesn't mean that there is no world.
    const GameplayWorld* world = GetWorld();
    return world ? world->GetHeroController() : nullptr;
}

const DefControlScheme* HudScreen::GetControlScheme()
{
    const JetpackHero* hero = GetHero();
    return hero ? hero->GetControlScheme() : nullptr;
}

// Usually a new run starts here. But when the player comes back from another canvas, the run is still paused as he left
// it.
void HudScreen::OnEnterRunning()
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    screens.ClearBackStack();
    // Comes before the early return because OnExitRunning removes it in both cases; a resumed run
    // would otherwise not hear touches.
    ScreenFlow::GetInstance().onTouch.Add({this, &HudScreen::HearTouch});
    // Reads the flag and clears it in one step. A resumed run skips all that follows, as that
    // would throw away its phase, its choices and what its panels show.
    if (std::exchange(isRunLeft, false))
        return UnlockTriggers();

    ScreenBase::OnEnterRunning();
    // The bars may still be open or on their way from before, and must not be opened twice.
    for (const ScreenId bar : {BarEffects, BarMessage})
        if (!screens.IsOpenOrPending(bar))
            screens.Open(bar);

    // The phase is set to flying in any case; its old value tells whether the revive message still
    // has to be taken away.
    if (std::exchange(phase, Phase::Flying) == Phase::Down) // at the end of the last run
        layout.FireTrigger("message_revive_out");
    // Until this is cleared, updates and button events return early.
    isRunEnded = false;
    powerupChoice = upgradeChoice = {};
    shown = {};
    controls.Begin();
    // Both buttons send the same trigger, revive_pressed. The name stored here tells them apart
    // there.
    for (const char* element : {"button_revive_gems", "button_revive_ads"})
        layout[element].SetUserData(element);

    EnablePause(true);
    ShowPauseButton(true);
    layout.FireTrigger("game_center_enable");
    layout.FireTrigger("game_center_enable_dpad");
    if (GetProfile()->seasons.GetCurrent())
        layout.FireTrigger("event_collect.enable"); // the hero may have fallen in the last run
    // The panels start after the resets above and before the figures and the clip are set up.
    panels.Begin(GetWorld());
    for (const char* figure : {"hero_pause", "hero_revive", "hero_select_powerups", "hero_select_upgrades"})
        ShowHero(layout[figure]);
    if (IsAppClip())
        BeginClip();
}

void HudScreen::OnExitRunning()
{
    ScreenFlow::GetInstance().onTouch.Remove({this, &HudScreen::HearTouch});
    controls.Release();
    // True just when a run exists and has not ended, which means that the player will come back to
    // it. OnEnterRunning reads this.
    isRunLeft = GetWorld() && !isRunEnded;
    // A run that waits for the player keeps its panels and holds its revival; one that is over
    // gives up the player's panel.
    if (isRunLeft)
        GetRevival().isHeld = true;
    else
        layout.FireTrigger("disable_player_info");
}

void HudScreen::OnLanguageChanged()
{
    panels.OnLanguageChanged();
    // The missions are part of the pause, so their texts need renewing just while it is open.
    if (const GameplayWorld* world = GetWorld(); world && world->IsPaused())
        ShowMissions();
}

void HudScreen::OnUpdateRunning(float seconds, float)
{
    // Cleared before the returns below, so the mark doesn't outlast the frame, even without a
    // world.
    isPauseChanged = false;
    GameplayWorld* world = GetWorld();
    if (!world || isRunEnded)
        return;
    ListenForAnswer(seconds);
    // Set before the update, because the panels read it there to make room for the question's
    // title.
    panels.isChoiceOpen = IsChoosing();
    panels.Update(*world, seconds);
    if (phase == Phase::Flying)
    {
        panels.UpdateInFlight(*world, seconds);
        // Checked after the panels have been updated. In the frame of the fall the revival just
        // begins; UpdateRevive has its turn from a later frame on.
        if (IsDown())
            BeginRevive();
    }
    else
        UpdateRevive();
    // The revival can end the run, and so can the pause below. After either, nothing more may
    // touch the world in this frame.
    if (isRunEnded)
        return;
    UpdatePause(seconds);
    if (isRunEnded)
        return;
    controls.isResting = world->IsPaused() || IsAsking(); // fingers don't fly him then
    // The pause shows a large hero instead, and so do choices, for which tablets have no room.
    world->isHeroHidden = (world->IsPaused() && !IsDialogueShown()) || (IsChoosing() && !GetRenderer().IsTablet());
    controls.Update(*world);
    // Both choices run through the same code, each with its own bar and its own method for taking
    // a card.
    UpdateChoice(powerupChoice, "select_powerup_bar_fill", seconds, &HudScreen::TakePowerup);
    UpdateChoice(upgradeChoice, "select_upgrade_bar_fill", seconds, &HudScreen::TakeUpgrade);
    if (clip.isOn)
        UpdateClip(seconds);
}

void HudScreen::HearTouch(const ScreenEvent& event)
{
    // Touches that arrive without a run are dropped; the control scheme may still be null.
    if (GetWorld())
        controls.OnTouch(event, GetControlScheme());
}

// Players keep tapping to fly for a moment after a question appears. It takes an answer once the hand has moved or
// paused, or has had enough time to see the question. Cards light up then.
void HudScreen::ListenForAnswer(float seconds)
{
    constexpr float SeesQuestion = 2;

    // Seconds since the question appeared, back to 0 as soon as none is open, so the next one
    // starts afresh.
    questionTime = IsAsking() ? questionTime + seconds : 0;
    // A free revival counts as a pause, since a hasty tap costs nothing there.
    const bool hasPaused =
        GetRevival().IsFree() || HasHandMoved() || InputManager::GetInstance().GetRestTime() >= PauseAfterFlying;
    // A hand that has rested or moved is heard after 1 second, one that keeps tapping after 2.
    const bool isAware = questionTime >= SeesQuestion || (questionTime >= PauseAfterFlying && hasPaused);
    // Once given, the permission lasts until the question is gone, even if the player starts
    // tapping again. The exchange keeps the old value for the next line.
    const bool tookAnswer = std::exchange(takesAnswer, IsAsking() && (takesAnswer || isAware));
    // Fires at the change alone, so the cards light up once for each question.
    if (takesAnswer && !tookAnswer)
        layout.FireTrigger("cards_ready");
}

void HudScreen::FollowHand(uint32_t, bool, float x, float y)
{
    hand = {x, y};
    // Stands still while a question is open, so that HasHandMoved measures from where the hand was
    // when it last flew.
    if (!IsAsking())
        flyingHand = hand;
}

bool HudScreen::IsPointing()
{
    const InputManager& input = InputManager::GetInstance();
    return !input.IsKeyboardInUse() && !input.IsControllerInUse();
}

bool HudScreen::HasHandMoved() const
{
    constexpr float Distance = 0.1f;
    // A hand that goes from 0.5 to 0.65 along one axis has moved 0.15 and counts. Keyboards and
    // controllers have no position, so they don't.
    return IsPointing() && (hand - flyingHand).Length() > Distance;
}

// Paying and giving up also wait until the player has stopped tapping to fly. If he goes on for long enough, he means
// the button that he points at.
bool HudScreen::TakesAnswerAfterFall() const
{
    constexpr float SeesButton = 3;
    // Tapping is no obstacle to a free revival.
    const bool isTapping = !GetRevival().IsFree() && InputManager::GetInstance().IsHammering(PauseAfterFlying);
    // While a finger keeps tapping, an answer at 2.5 seconds is refused and one at 3 is taken.
    // With a keyboard or controller, the tapping has to stop first, however long it goes on.
    return (takesAnswer || HasHandMoved()) && (!isTapping || (IsPointing() && questionTime >= SeesButton));
}

void HudScreen::EndRun(DefAppCommand::EndReason reason)
{
    // The first call wins, along with its reason; later ones do nothing. The flag is set before
    // End is called, so whatever that sets off already finds the run over.
    if (std::exchange(isRunEnded, true))
        return;
    controls.Release();
    GameplayController::GetInstance()->End(reason);
}

void HudScreen::OnEvent(const ScreenEvent& event)
{
    // The answers below use the world without testing it and rely on this check.
    if (event.kind != ScreenEvent::Kind::Trigger || !GetWorld() || isRunEnded)
        return;

    // Pairs a trigger with its action. The lambdas capture nothing, which lets them be plain
    // function pointers in a constant table.
    struct Answer
    {
        const char* event;
        void (*answer)(HudScreen& hud, const ScreenEvent& event);
    };
    static constexpr Answer Answers[] = {
        {"pause_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.SetPaused(true); }},
        {"resume_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.SetPaused(false); }},
        {"settings_pressed",
         [](HudScreen&, const ScreenEvent&)
         {
             // Without the pause, the settings would open over a hero in flight.
             if (GetWorld()->IsPaused())
                 Screens().Open(PopupSettings);
         }},
        {"menu_pressed",
         [](HudScreen& hud, const ScreenEvent&)
         {
             hud.EndRun(DefAppCommand::EndReason::Quit);
             hud.layout.FireTrigger("message_pause_out");
         }},
        {"leave_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.AskToLeave(); }},
        {"game_center_pressed", [](HudScreen&, const ScreenEvent&) { Screens().Open(PopupLeaderboards); }},
        {"gameover_leaderboard_pressed", [](HudScreen&, const ScreenEvent&) { Screens().Open(PopupLeaderboards); }},
        {"music_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.ToggleSound(true); }},
        {"sfx_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.ToggleSound(false); }},
        {"swipie_missions_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.arePagesHeld = true; }},
        {"swipie_endgame_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.arePagesHeld = true; }},
        {"swipie_missions_released", [](HudScreen& hud, const ScreenEvent&) { hud.arePagesHeld = false; }},
        {"swipie_endgame_released", [](HudScreen& hud, const ScreenEvent&) { hud.arePagesHeld = false; }},
        {"add_time_animation_out", [](HudScreen& hud, const ScreenEvent&) { hud.panels.OnTimeAdded(); }},
        {"powerup_pressed", [](HudScreen&, const ScreenEvent&) { GetWorld()->GetPowerups().GivePending(); }},
        {"select_powerup_pressed",
         [](HudScreen& hud, const ScreenEvent& event)
         {
             // Ignores taps left over from flying. The card's number comes from the user data that
             // the pressed element inherits.
             if (hud.takesAnswer)
                 hud.TakePowerup(event.inheritedUserData.ToInt());
         }},
        {"select_upgrade_pressed",
         [](HudScreen& hud, const ScreenEvent& event)
         {
             if (hud.takesAnswer)
                 hud.TakeUpgrade(event.inheritedUserData.ToInt());
         }},
        {"anim_event_roulette_change", [](HudScreen& hud, const ScreenEvent&) { hud.controls.StepRoulette(); }},
        {"revive_pressed",
         [](HudScreen& hud, const ScreenEvent& event)
         {
             const bool isRefill = event.inheritedUserData == "button_revive_gems";
             // Choosing the refill by key or controller takes effect at once, without the wait
             // that TakesAnswerAfterFall asks for. A free revival and the other button still go
             // through that wait.
             const bool isChosen = isRefill && !IsPointing() && !GetRevival().IsFree(); // by an arrow
             if (isChosen || hud.TakesAnswerAfterFall())
                 isRefill ? hud.Revive() : GetRevival().Decline();
         }},
        {"start_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.StartClipRun(); }},
        {"retry_pressed", [](HudScreen& hud, const ScreenEvent&) { hud.RetryClip(); }},
    };
    // Stops at the first match; triggers that are not in the table are ignored.
    for (const Answer& row : Answers)
        if (event.Is(row.event))
            return row.answer(*this, event);
}

void HudScreen::ShowPauseButton(bool isShown)
{
    layout.FireTrigger(isShown ? "message_pause_show_button_menu" : "message_pause_hide_button_menu");
}

// In the first flight, a script explains how to fly. That is enough to read.
void HudScreen::ShowStart()
{
    const GameCommandRunner* scripts = GameCommandRunner::GetInstance();
    // The announcement is left out just when a script is running and belongs to this run. Other
    // scripts don't prevent it.
    if (!scripts || !scripts->IsRunning() || !scripts->BelongsToRun())
        panels.AnnounceStart(GetWorld() ? GetWorld()->GetLab() : nullptr);
}

void HudScreen::Blink() { layout.FireTrigger("set_anim_blink"); }

void HudScreen::ShowDialogue(const DefDialogue& dialogue) { DialoguePopup::Play(dialogue); }

bool HudScreen::HasPanel() const
{
    const GameplayWorld* world = GetWorld();
    // True while the pause, a question or the end of the clip covers the flight.
    return world && (world->IsPaused() || IsAsking() || clip.isOver);
}

bool HudScreen::IsDialogueShown() const
{
    return Screens().IsOpenOrPending(PopupDialogue) || Screens().IsClosedOrClosing(PopupDialogue);
}
}
