/*
 * Fills the results page from the shared RunResults when it opens, and handles the buttons to
 * hurry, leave or fly again. OnEnterRunning first settles the kind of run, since the panel, the
 * triggers and the choice of score all depend on it, then resets the state that the steps advance,
 * then fills the layout. The buttons look at that state: leaving and trying again need Step::Done,
 * while hurrying is possible only before it.
 */
#include "game/screens/run/ResultsScreen.h"

#include "engine/ui/input/InputManager.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/RunResults.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/LabRequirement.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/events/CrossPromotionPopup.h"
#include "game/screens/modes/LobbyRun.h"
#include "game/screens/modes/MapScreen.h"

#include <algorithm>

// What the screen shows when it opens, and where it leads. ResultsScreenSteps.cpp has the steps in between.
namespace Tavrel
{
namespace
{
const RegisterScreen<ResultsScreen> registration(CanvasResults);

const RunResults& Results() { return RunResults::GetInstance(); }
// A whole of 0 gives an empty bar instead of a division by zero. 300 of 1200 gives 0.25, and 1500
// of 1200 stays at 1.
float GetPart(float value, float whole) { return whole > 0 ? std::clamp(value / whole, 0.0f, 1.0f) : 0; }
}

struct ResultsScreen::Look
{
    const char* panel;
    const char* start;
};

// Indexed by the value of Kind, so the order must match that enum. Challenges share the arcade
// panel and differ in the start trigger.
const ResultsScreen::Look ResultsScreen::Looks[] = {
    {"panel_points", "results_start"},
    {"panel_points_endless", "results_start_endless"},
    {"panel_points_arcade", "results_start_arcade"},
    {"panel_points_arcade", "results_start_challenges"},
    {"panel_points_boss_rush", "results_start_boss_rush"},
};

ResultsScreen::~ResultsScreen() = default;

void ResultsScreen::OnEnterRunning()
{
    constexpr float ArrivalTime = 0.5f;

    ScreenBase::OnEnterRunning();
    BringBackMenu();
    GameSoundManager::GetInstance()->PlayMusic("musResults");
    if (GameplayController::GetInstance()->GetLastEnd() == DefAppCommand::EndReason::Die)
        GameSoundManager::GetInstance()->PlaySound("run_over");
    const DefGameMode* mode = Results().gameMode.Get();
    const RunKind run = GameplayController::GetInstance()->GetRequest().kind;
    // A game mode takes precedence over the kind of run in the request. What is neither a mode,
    // endless nor a boss rush counts as story.
    kind = mode                       ? (mode->IsChallenge() ? Kind::Challenge : Kind::Arcade)
           : run == RunKind::Endless  ? Kind::Endless
           : run == RunKind::BossRush ? Kind::BossRush
                                      : Kind::Story;
    step = Step::Arriving;
    stepTime = ArrivalTime;
    isCounting = isCounted = areRewardsStarted = isContinued = isStepFinished = false;
    isAutomatic = true;
    countTime = 0;
    // -1 can't be a real score or amount, so the first value counted is passed to the layout even
    // if it is 0. For the medal it means none yet, and a negative earningsTime keeps the earnings
    // from counting.
    shownScore = medal = -1;
    earningsTime = -1;
    shownEarnings.fill(-1);

    layout.FireTrigger(Looks[size_t(kind)].start);
    layout.FireTrigger(kind == Kind::Story ? "try_again_disable" : "try_again_enable");
    layout.FireTrigger(GetPriceOfAnotherRun() > 0 ? "again_costs" : "again_is_free");
    layout["again_cost"].SetText(Format("{0}", GetPriceOfAnotherRun()));
    layout["results_tap"].SetTextByKey("RESULTS_TAP");
    layout.FireTrigger("set_hide");
    // Has to come after the reset: in the arcade it calls ShowNextMedal, which looks at medal + 1,
    // and -1 leads it to the first medal.
    Fill();
    ShowEventBackground();
    ShowHero(layout["hero_results"]);
    layout.FireTrigger(GetProfile()->isOnboardingFinished && HasMoreGames() ? "games_enable" : "games_disable");
    SetFocusTarget(layout["button_skip"]);
}

void ResultsScreen::OnExitRunning()
{
    // The player can leave while the count is still running. Its looping sound and the fast mode
    // would otherwise outlast the screen.
    StopSounds();
    SetHurried(false);
}

Element ResultsScreen::GetPanel() const { return layout[Looks[size_t(kind)].panel]; }

AsciiString ResultsScreen::FormatScore(int value) const
{
    return kind == Kind::Story ? FormatShortNumber(value) : FormatThousands(value);
}

void ResultsScreen::Fill()
{
    const RunResults& results = Results();
    const DefGameMode* mode = results.gameMode.Get();
    const bool hasKudos = kind == Kind::Story || kind == Kind::Endless;
    // Story and endless runs are measured in kudos, the others in the score of their mode. From
    // here on the steps use these four members without asking which it was.
    score = hasKudos ? results.kudos : results.score;
    best = hasKudos ? results.kudosBest : results.bestScore;
    previousBest = hasKudos ? results.kudosPreviousBest : results.previousBestScore;
    goal = mode ? mode->score.maxScore : results.kudosGoal;

    FillEarnings();
    FillPlace();
    if (kind == Kind::BossRush)
        FillBossRush();
    else
    {
        // The page opens with 0 and the old record. The new best replaces the old one when the
        // layout sends anim_event_update_best.
        GetPanel()["results_kudos"].SetText("0");
        GetPanel()["results_kudos_best"].SetText(FormatScore(previousBest));
        if (previousBest == 0)
            GetPanel()["old"].SetProperty("visible", false); // there is nothing to beat yet
    }
    if (hasKudos)
        FillWay();
    // This kind is chosen only if there is a game mode, so mode needs no check in here.
    if (kind == Kind::Challenge)
    {
        ShowChallengeTime(0);
        layout["challenge_rule"].SetTextByKey(mode->ui.description);
    }
    if (mode)
        layout[kind == Kind::Challenge ? "title_challenge" : "title_arcade"].SetTextByKey(mode->ui.title);
    if (kind == Kind::Arcade)
        ShowNextMedal();
    if (mode || kind == Kind::BossRush)
        FillMaterials();
}

// Each laboratory has a record of its own, so a poor flight can be the best one in a new place.
void ResultsScreen::FillPlace()
{
    const DefLab* lab = kind == Kind::Story ? Results().lab.Get() : nullptr;
    // Other kinds get an empty text, which clears the place.
    layout["results_place"].SetText(lab ? GetGameText(lab->name) : AsciiString());
}

void ResultsScreen::FillEarnings()
{
    const RunResults& results = Results();
    layout.FireTrigger(ShowsEvent() ? "enable_event" : "disable_event");
    if (ShowsEvent())
        layout["icon_event_xp"].SetPicture(results.event->icons.token);
    // The event points appear in full at once, whereas the four amounts below start at 0 and are
    // counted up by UpdateEarnings.
    layout["results_event"].SetText(Format("{0}", results.eventPoints));
    for (const char* earned : {"results_coins", "results_gems", "results_experience", "results_stickies"})
        layout[earned].SetText("0");
    // Story and endless runs show the gems even if there are none. Other kinds show them only if
    // some were earned.
    layout.FireTrigger(kind == Kind::Story || kind == Kind::Endless || results.gems > 0 ? "enable_gems"
                                                                                        : "disable_gems");
    layout.FireTrigger(results.medalBonus > 0 ? "enable_material" : "disable_material");
    layout["material_bonus.value"].SetTextByKey("UNIT_PLUS_PERCENTAGE", int(results.medalBonus));
}

bool ResultsScreen::ShowsEvent() const
{
    const DefEvent* event = Results().event.Get();
    return event && event->type == DefEvent::Type::Event && (kind == Kind::Story || kind == Kind::Endless);
}

// The way to the boss, with the best attempt so far
void ResultsScreen::FillWay()
{
    layout["results_kudos_bar"].SetText(FormatScore(score));
    layout["results_kudos_best_bar"].SetText(FormatScore(previousBest));
    layout["kudos_goal"].SetText(FormatScore(goal));
    // Endless runs have no boss to reach, so they get the texts but no bars.
    if (kind == Kind::Endless)
        return;

    const RunResults& results = Results();
    // The bar of this run starts empty and is filled by UpdateScore. The one behind it stays at
    // the old record: 300 of a goal of 1200 puts it at 0.25.
    layout["points_fill"].SetAnimationTime("points_fill", 0);
    layout["points_best_fill"].SetAnimationTime("points_best_fill", GetPart(float(previousBest), float(goal)));

    if (const DefLab* lab = results.lab.Get())
    {
        layout.FireTrigger(lab->isBoss ? "enable_boss" : "enable_custom");
        layout["icon_custom"].SetPicture(lab->bossIcon);
        layout["lab_requirement"].SetText(results.isLabCompleted ? AsciiString() : DescribeRequirement(*lab));
        // A beaten boss comes first, so the remaining health matters only if the laboratory isn't
        // completed. Both the name and the health are passed for the text to use.
        layout["title_story"].SetTextByKey(results.isLabCompleted   ? "RESULTS_BOSS_BEATEN"
                                           : results.bossHealth > 0 ? "RESULTS_BOSS_LEFT"
                                                                    : "RESULTS_STORY",
                                           GetGameText(lab->bossName), results.bossHealth);
    }
    if (const DefHeroSkin* skin = GetProfile()->wardrobe.ResolveHeroSkin())
        layout["skin_head"].SetPicture(skin->GetHead());
}

void ResultsScreen::FillMaterials()
{
    const RunResults& results = Results();
    for (int i = 0; i < int(results.materials.size()); ++i)
    {
        // The elements in the layout count from 1, the array from 0.
        const Element material = layout[Format("material_{0}", i + 1)];
        // The boss rush shows all materials. A game mode shows those that its reward set can give,
        // even if this run brought 0 of them.
        const bool isShown = kind == Kind::BossRush || (results.rewardSet && results.rewardSet->GetValue(i) > 0);
        material.FireTrigger(isShown ? "enable_material" : "disable_material");
        material["value_material"].SetText(Format("{0}", results.materials[size_t(i)]));
        material["icon_material"].SetTexture(Format("icon_material_{0}.tex", i + 1),
                                             "art/textures/velloui/atlas_hero.atlas");
    }
}

void ResultsScreen::FillBossRush()
{
    const RunResults& results = Results();
    const BossRushProgress& record = GetProfile()->bossRush;
    const auto total = int(GetDefs<DefBossRushBoss>().GetCount());
    layout["score_enemies"].SetText(Format("{0}/{1}", results.bossesDefeated, total));
    layout["value_best_enemies"].SetText(Format("{0}/{1}", record.bestScore, total));
    layout["value_best_time"].SetText(FormatRaceTime(record.bestTime));
    layout["timer_boss_rush"].SetText(FormatRaceTime(results.bossRushTime));
    // A time from this run comes first. Without one, a record that covers all bosses is enabled:
    // with 10 bosses, a best score of 10 gives enable_record and 7 gives disable_time.
    layout.FireTrigger(results.bossRushTime > 0    ? "enable_time"
                       : record.bestScore >= total ? "enable_record"
                                                   : "disable_time");
}

void ResultsScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("ok_pressed"))
        Leave();
    else if (event.Is("try_again_pressed"))
        TryAgain();
    else if (event.Is("skip_pressed"))
        Skip();
    else if (event.Is("games_pressed"))
        Screens().Open(PopupMoreGames);
    else if (event.Is("anim_event_bar_kudos_fill_start") && step != Step::Done)
    {
        // The count waits for this event from the layout, so the digits start together with the
        // animation; until then UpdateScore returns at once.
        isCounting = true;
        // A repeated event must not start a second loop, because its handle would replace the
        // first, which could then no longer be stopped.
        if (!countSound)
            countSound = GameSoundManager::GetInstance()->PlaySoundDef(GetDefs<DefLab>().resultsScoreBarLoop.Get());
    }
    else if (event.Is("anim_event_update_best") && kind != Kind::BossRush)
        GetPanel()["results_kudos_best"].SetText(FormatScore(best));
}

// To the map after a victory, to the lobby for other modes, otherwise to the menu
void ResultsScreen::Leave()
{
    // The lock is asked for last, so a press that comes too early doesn't take it.
    if (step != Step::Done || !LockTriggers())
        return;
    const RunResults& results = Results();
    if (kind == Kind::Story && (results.isNextLabUnlocked || results.areAllLabsCompleted))
        return Screens().Open(CanvasMap, MapRequest{true, results.areAllLabsCompleted});
    OpenLobby(GameplayController::GetInstance()->GetRequest());
}

void ResultsScreen::OnBack() { step == Step::Done ? Leave() : Skip(); }

int ResultsScreen::GetPriceOfAnotherRun()
{
    const DefGameMode* mode = GameplayController::GetInstance()->GetRequest().gameMode;
    // Without a mode, or without a row for it in the tables, another run costs nothing.
    const ArcadeGameModeMeta* row = mode ? GetMetaTables()->FindArcadeGameMode(mode) : nullptr;
    return row ? row->energyCost : 0;
}

void ResultsScreen::TryAgain()
{
    // Players who tap fast to hurry the count could hit this button just as it becomes active.
    // Such taps don't start or pay for a run.
    if (step != Step::Done || InputManager::GetInstance().IsHammering())
        return;
    RunRequest request = GameplayController::GetInstance()->GetRequest();
    const int energy = GetPriceOfAnotherRun();
    // Checked before the triggers are locked, so the buttons still work after the offer of energy.
    if (GetProfile()->energy.Get() < energy)
        return OfferEnergy(energy);
    if (!LockTriggers())
        return;
    // Energy is spent only once the lock is won, so a second press can't pay again.
    if (energy > 0)
        GetProfile()->energy.Spend(energy);
    // The request is a copy, so clearing the laboratory here doesn't touch the one that the
    // controller keeps.
    if (!request.gameMode)
        request.lab = nullptr;
    GameplayController::GetInstance()->StartRun(request);
}

void ResultsScreen::Skip()
{
    const DefSeqTrigger* checkpoint = GameProperties::Get().skipResultsCheckpoint.Get();
    // No hurrying before the count begins, after the end, or once UpdateRewards has begun to show
    // new levels. If a checkpoint is configured, the player must also have reached it.
    if (step == Step::Arriving || step == Step::Done || areRewardsStarted ||
        (checkpoint && !GetProfile()->HasAchievedCheckpoint(checkpoint)))
        return;
    SetHurried(true);
    StopSounds();
}

// Everything runs ten times as fast, but what appears on the paper should still be seen to grow.
void ResultsScreen::SetHurried(bool isHurried)
{
    constexpr float PaperSpeed = 0.25f; // of the others' speed
    // At ten times the speed, a quarter for the paper still makes it 2.5 times as fast as usual.
    SetFastMode(isHurried);
    layout["results_paper"].Change([isHurried](Component& paper)
                                   { paper.SetAnimationSpeed(isHurried ? PaperSpeed : 1); });
}
}
