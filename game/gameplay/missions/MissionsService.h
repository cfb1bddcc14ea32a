#pragma once

#include "engine/core/Event.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/Reward.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/parts/DailyMissions.h"

namespace Tavrel
{
class DefCustomEvent;

// What missions need to know about the current run.
struct MissionRun
{
    const DefGameMode* gameMode = nullptr; // null in laboratories and endless runs
    bool isBossRush = false;
};

// The player's three missions: counts their progress, gives their rewards and draws new ones. The current season has
// missions of its own, which count the same things. Missions are stored in the profile; slots are numbered by
// difficulty, and invalid numbers mean the nearest slot.
class MissionsService final : public MissionControl
{
public:
    static MissionsService* GetInstance() // null while there is none
    {
        return static_cast<MissionsService*>(MissionControl::GetInstance());
    }

    bool IsActive(bool isForced = false) const; // forced: even during a new player's introduction
    void Update();                              // once per frame

    // Around each run; EndRun after everything has been reported. Boss rush and challenges don't count.
    void BeginRun(const MissionRun& newRun);
    void EndRun();
    bool IsInRun() const { return run.has_value(); }

    // Reports
    void ReportEvent(MissionType type, int amount = 1);
    void ReportEntityDestroyed(const DefEntity& entity);
    void ReportItemPicked(const DefEntity& entity);
    void ReportNoDamageTime(float seconds); // seconds since the last hit, reported in every frame
    void ReportArcadePoints(int points);
    void ReportArcadeRun(const DefGameMode* gameMode, const DefHeroSkin* skin);
    void ReportArcadeMedal(const DefGameMode* gameMode);
    void ReportCustomEvent(const DefCustomEvent* event);
    void ReportLabCompleted(int lab);

    // The missions
    static DailyMissions& GetMissions();
    static int GetTarget(int slot);          // 0 without a mission
    static int GetThreshold(int slot);       // the seconds, or points, that count as one
    static int GetDescribedAmount(int slot); // the number in its description
    static int GetReward(int slot, RewardType type);
    static bool IsMissionTypeAvailable(MissionType type);
    static bool AnyMissionCompleted();                    // includes only those that can be claimed
    static int GetFirstChangedSlot(bool isCompletedOnly); // changed since the player last saw them; -1: none
    bool TakeSlotsChanged() { return std::exchange(haveSlotsChanged, false); } // for the screen that shows them
    void TakeNewDayFlag();

    bool AddProgress(int slot, int amount); // true when it is complete
    void AssignMission(int slot, const DefMission* forced = nullptr);
    void ClaimMission(int slot); // ignored unless completed

    // For scripts
    void PauseRecap(bool isPaused) override { onRecapPaused(isPaused); }
    void ForceMission(int slot, const DefMission* mission) override;

    Event<> onRewarded;                        // rewards are waiting in the queue to be shown
    Event<bool> onRecapPaused;                 // for the mission panel
    Event<DefMission::Difficulty> onClaimed;   // for statistics
    Event<DefMission::Difficulty> onRefreshed; // the mission is about to be replaced

private:
    template <typename Condition>
    void Report(MissionType type, int amount, Condition fits);
    template <typename Condition>
    void ReportToSeason(MissionType type, int amount, Condition fits);
    bool DoesRunCount() const;
    bool IsArcadeRun() const { return run && run->gameMode && run->gameMode->IsArcade(); }

    void CheckDay();
    void FinishImpossibleSeasonMissions();
    const DefMission* DrawMission(int slot) const;
    void ResetSingleRunMissions();
    void CountRun();
    void Save();

    std::optional<MissionRun> run;
    float noDamageTime = 0;
    int pendingCompletions = 0; // completed missions that are yet to be reported themselves
    bool hasChanged = false;    // since the last save
    bool haveSlotsChanged = false;
};

inline void ReportToMissions(MissionType type) // if there are any
{
    if (MissionsService* missions = MissionsService::GetInstance())
        missions->ReportEvent(type);
}
}
