/*
 * Turns events of the game into mission progress. The public reports each describe with a
 * condition which missions fit, and pass it to Report, which checks the daily slots and then the
 * missions of the current season. The conditions are generic lambdas because the two kinds of
 * mission are separate types. BeginRun and EndRun set and clear run, which decides whether reports
 * count at all.
 */
#include "game/defs/DefEvent.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSkin.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Seasons.h"

// What missions count.
namespace Tavrel
{
namespace
{
// For types that daily and season missions call differently
bool IsForGameMode(const DefMission& mission, const DefGameMode* mode) { return mission.gameMode == mode; }
bool IsForGameMode(const DefSeasonMission& mission, const DefGameMode* mode)
{
    return mission.gameMode == mode || mission.gameModeExtra == mode;
}

int GetFirstLab(const DefMission& mission) { return mission.storyLab; }
// Season missions have no first lab; 0 lets each lab from 0 on count.
int GetFirstLab(const DefSeasonMission&) { return 0; }
}

void MissionsService::BeginRun(const MissionRun& newRun)
{
    // Stored first, because DoesRunCount below has to judge the new run.
    run = newRun;
    noDamageTime = 0;
    if (IsActive() && DoesRunCount())
        ResetSingleRunMissions();
}

void MissionsService::EndRun()
{
    if (IsActive() && DoesRunCount())
        CountRun();
    // Cleared last, because without a run DoesRunCount is true, and a run that doesn't count would
    // be counted.
    run.reset();
}

bool MissionsService::DoesRunCount() const
{
    // Reports outside a run count. Boss rushes and challenges don't.
    return !run || !(run->isBossRush || (run->gameMode && run->gameMode->IsChallenge()));
}

void MissionsService::ResetSingleRunMissions()
{
    for (MissionSlot& slot : GetMissions().slots)
        if (slot.mission && slot.mission->isSingleRun && slot.state == MissionSlot::State::InProgress)
        {
            // Completed missions aren't touched, so their reward can still be claimed. Clearing
            // the slot's own flag keeps the reset from looking like progress.
            slot.progress = slot.shownProgress = 0;
            slot.hasChanged = false;
            hasChanged = haveSlotsChanged = true;
        }
}

void MissionsService::CountRun()
{
    for (MissionSlot& slot : GetMissions().slots)
    {
        // Each comparison adds 1 or 0, so a slot raises at most one of the two counters.
        slot.runsToComplete += slot.state == MissionSlot::State::InProgress;
        slot.runsClaimForgotten += slot.state == MissionSlot::State::Completed;
    }
    hasChanged = true;
}

// The condition gets the mission and its threshold.
template <typename Condition>
void MissionsService::Report(MissionType type, int amount, Condition fits)
{
    if (!DoesRunCount())
        return;
    auto& slots = GetMissions().slots;
    for (int slot = 0; IsActive() && slot < int(slots.size()); ++slot)
        if (const MissionSlot& each = slots[size_t(slot)]; each.mission && each.mission->type == type &&
                                                           each.state == MissionSlot::State::InProgress &&
                                                           fits(*each.mission, GetThreshold(slot)))
            AddProgress(slot, amount);
    // Outside the loop, so season missions progress even while the daily ones aren't active.
    ReportToSeason(type, amount, fits);
}

template <typename Condition>
void MissionsService::ReportToSeason(MissionType type, int amount, Condition fits)
{
    PlayerProfile& profile = *GetProfile();
    const DefEvent* season = profile.seasons.GetCurrent();
    // Goes through the days up to the current one, so missions of earlier days can still be
    // completed. A result of 3 covers days 0 to 2.
    for (int day = 0; day < profile.seasons.GetDay(season); ++day)
    {
        const DefSeasonMission* mission = season->GetDayMission(day);
        if (!mission || mission->type != type || !fits(*mission, mission->time) ||
            profile.seasons.GetMission(season, day).state != SeasonMissionProgress::State::Uncompleted)
            continue;
        profile.seasons.AddMissionProgress(season, day, amount, mission->progressRequired);
        hasChanged = true;
    }
}

void MissionsService::ReportEvent(MissionType type, int amount)
{
    Report(type, amount, [](const auto&, int) { return true; });
}

void MissionsService::ReportEntityDestroyed(const DefEntity& entity)
{
    Report(MissionType::DestroyEntities, 1,
           [&](const auto& mission, int)
           { return mission.filter.Matches(entity) && (!IsArcadeRun() || mission.CountsInArcade()); });
}

void MissionsService::ReportItemPicked(const DefEntity& entity)
{
    Report(MissionType::PickItem, 1, [&](const auto& mission, int) { return mission.filter.Matches(entity); });
}

// Counts a flight without a hit once, when it has lasted long enough.
void MissionsService::ReportNoDamageTime(float seconds)
{
    // Counts in the step that crosses the threshold: with 60 needed, 59.9 followed by 60.1 counts,
    // but 60.1 followed by 60.2 doesn't. The time is stored even in a game mode, where nothing is
    // reported.
    const float before = std::min(std::exchange(noDamageTime, seconds), seconds);
    if (!run || !run->gameMode)
        Report(MissionType::AvoidDamage, 1,
               [=](const auto&, int needed) { return before <= float(needed) && seconds > float(needed); });
}

void MissionsService::ReportArcadePoints(int points)
{
    // A report that reaches the threshold adds 1, not its points: with 5000 needed, 4800 adds
    // nothing and 5200 adds 1.
    Report(MissionType::ScoreArcadePoints, 1, [=](const auto&, int needed) { return points >= needed; });
}

void MissionsService::ReportArcadeRun(const DefGameMode* gameMode, const DefHeroSkin* skin)
{
    Report(MissionType::PlayRunsArcadeWithSkin, 1,
           [=](const auto& mission, int) { return mission.gameMode == gameMode && mission.heroSkin == skin; });
}

void MissionsService::ReportArcadeMedal(const DefGameMode* gameMode)
{
    Report(MissionType::PlayRunsArcadeWithMedal, 1,
           [=](const auto& mission, int) { return IsForGameMode(mission, gameMode); });
}

void MissionsService::ReportCustomEvent(const DefCustomEvent* event)
{
    Report(MissionType::CustomEvent, 1, [=](const auto& mission, int) { return mission.customEvent == event; });
}

void MissionsService::ReportLabCompleted(int lab)
{
    Report(MissionType::CompleteLab, 1, [=](const auto& mission, int) { return lab >= GetFirstLab(mission); });
}
}
