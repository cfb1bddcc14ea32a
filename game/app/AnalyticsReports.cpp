/*
 * Passes events of the game on to the analytics recorder. The constructor gives the recorder a
 * function for asking about the current run, and BeginGame subscribes to the profile, the
 * gameplay, the missions, the rewards and the script commands. Most handlers just forward what
 * they receive. The start and the end of a run are told apart by the run's request, and the end
 * also combines the results with the state of the world.
 */
#include "game/app/AnalyticsReports.h"

#include "game/defs/MetaTables.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// Table entries can lack a powerup, so this is checked before its id. The result points into the
// tables and is null for an unknown id.
const PowerupMeta* FindPowerup(const AsciiString& id)
{
    for (const PowerupMeta& powerup : GetMetaTables()->powerups)
        if (powerup.powerup && powerup.powerup->GetId() == id)
            return &powerup;
    return nullptr;
}

AsciiString GetRewardSet(const DefGameMode& mode)
{
    // A mode without a reward set is reported with an empty name.
    const ArcadeRewardSetMeta* set = GetMetaTables()->FindRewardSet(&mode);
    return set ? set->name : AsciiString();
}

std::optional<RunFigures> GetRunFigures()
{
    // Outside of a run there is no world, and the empty result tells the recorder that there are
    // no figures.
    GameplayWorld* world = GameplayController::FindWorld();
    if (!world)
        return {};
    const RunScore& score = world->GetScore();
    RunFigures figures;
    figures.lab = world->GetLab();
    figures.difficulty = world->GetWaves().GetDifficulty().GetTier();
    figures.kudos = score.GetPoints();
    // The world can be without a hero controller, which counts as no revives.
    figures.revives = world->GetHeroController() ? world->GetHeroController()->GetReviveCount() : 0;
    figures.reviveCost = GameplayController::GetInstance()->GetRevival().GetPrice();
    figures.coins = score.GetCoins();
    figures.hc = score.GetPickups(RunScore::Pickup::HardCurrency);
    figures.seconds = world->GetRunTime();
    return figures;
}

// The statistics know one of the reasons by a misspelt name.
AsciiString DescribeEnd(const GameplayWorld& world, RunEndReason ending)
{
    constexpr const char* Reasons[] = {"hero_die", "time_up", "last_wave_finisheed", "max_score_reached", "action"};
    // If the world's outcome is still open, the run was left early, and the caller's reason is
    // used. Otherwise the world's finish reason is the index into the list, so the list must keep
    // the order of that enumeration.
    const bool isLeft = world.GetOutcome() == RunOutcome::Running;
    return AsciiString(isLeft ? NameOf(ending) : Reasons[size_t(world.GetFinishReason())]);
}
}

// A free function, so the recorder doesn't depend on this object for it.
AnalyticsReports::AnalyticsReports() { GetAnalytics().getRun = GetRunFigures; }

// Meant to run once per set of services, as each call adds all handlers again. The profile, the
// reward queue and the command runner must exist by then, because they are used without a check.
void AnalyticsReports::BeginGame(GameplayController& gameplay, MissionsService& missions)
{
    AnalyticsRecorder& analytics = GetAnalytics();
    PlayerProfile& profile = *GetProfile();
    // The captured reference refers to the recorder itself, not to the local variable, so it stays
    // valid after this function returns.
    profile.onTransaction.Add([&analytics](const Transaction& transaction) { analytics.SendTransaction(transaction); });
    analytics.SetDayClock(profile.statistics.day, profile.statistics.autoIncrementDay);
    // These two handlers refer to this object, so it must still exist when a run starts or ends.
    gameplay.onStarted.Add({this, &AnalyticsReports::OnRunStarted});
    gameplay.onEnded.Add({this, &AnalyticsReports::OnRunEnded});
    // Every answer but a yes is reported as a timeout.
    gameplay.GetRevival().onAnswered.Add(
        [&analytics](bool isAccepted)
        { analytics.SendRevive(isAccepted ? ReviveDecision::HC : ReviveDecision::Timeout); });

    // Looks the slot up when the event comes, so the report has its content of that moment. The
    // difficulty is the index, and the explicit return type avoids a copy.
    const auto getSlot = [](DefMission::Difficulty difficulty) -> const MissionSlot&
    { return MissionsService::GetMissions().slots[size_t(difficulty)]; };
    missions.onClaimed.Add([&analytics, getSlot](DefMission::Difficulty difficulty)
                           { analytics.SendMissionClaimed(getSlot(difficulty), difficulty); });
    missions.onRefreshed.Add([&analytics, getSlot](DefMission::Difficulty difficulty)
                             { analytics.SendMissionRefresh(getSlot(difficulty), difficulty); });
    RewardQueue::GetInstance()->onGranted.Add(
        [&analytics](const GrantedReward& reward)
        {
            // Powerups have their own event, sent only if they are new and in the tables. All
            // other rewards are reported even if the player had them already.
            if (reward.type != RewardType::Powerup)
                analytics.SendUnlocked(reward.type, reward.id);
            else if (const PowerupMeta* powerup = FindPowerup(reward.id); powerup && reward.isNew)
                analytics.SendPowerupUnlocked(*powerup);
        });
    RewardQueue::GetInstance()->onLevelReached.Add([&analytics](int level) { analytics.SendXpLevelUp(level); });
    GameCommandRunner::GetInstance()->onAnalytics.Add([&analytics](const AsciiString& name)
                                                      { analytics.SendNamedEvent(name); });
}

void AnalyticsReports::OnRunStarted()
{
    const RunRequest& run = GameplayController::GetInstance()->GetRequest();
    // A game mode decides first, whatever the kind of run. A boss rush without a mode isn't
    // reported, here or at its end.
    if (run.gameMode)
        GetAnalytics().SendStartArcade(*run.gameMode);
    else if (run.kind != RunKind::BossRush)
        GetAnalytics().SendStartRun();
}

void AnalyticsReports::OnRunEnded(DefAppCommand::EndReason reason)
{
    const RunRequest& run = GameplayController::GetInstance()->GetRequest();
    const RunResults& results = RunResults::GetInstance();
    // Everything except winning and dying counts as quitting. For arcade runs, this matters only
    // if the world's outcome is still open.
    const RunEndReason ending = reason == DefAppCommand::EndReason::Win   ? RunEndReason::Completed
                                : reason == DefAppCommand::EndReason::Die ? RunEndReason::Died
                                                                          : RunEndReason::Quit;
    AnalyticsRecorder& analytics = GetAnalytics();
    // The world must still exist when this event comes, since the run time and the finish reason
    // are read from it.
    const GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
    if (run.gameMode)
        analytics.SendEndArcade(*run.gameMode, {.rewardSet = GetRewardSet(*run.gameMode),
                                                .reason = DescribeEnd(world, ending),
                                                .score = results.score,
                                                .coins = results.coins,
                                                .xp = results.xp,
                                                .materials = results.materials,
                                                .seconds = world.GetRunTime()});
    else if (run.kind != RunKind::BossRush)
        analytics.SendEndRun(ending, results.xp);
}
}
