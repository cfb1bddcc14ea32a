#pragma once

#include "engine/core/Event.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/Reward.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/parts/DailyMissions.h"

namespace Tavrel
{
class DefCustomEvent;

// What missions need to know of the run that is being played.
struct MissionRun
{
    const DefGameMode* gameMode = nullptr; // null in a laboratory, and in endless
    bool isBossRush = false;
};

// Keeps the player's three missions moving: counts what he does, gives what they bring, and finds the next ones. The
// season that goes on has missions of its own, for which the same things count. The missions stand in the profile, by
// their difficulty; a number of one beyond them means the nearest.
class MissionsService final : public MissionControl
{
public:
    static MissionsService* GetInstance() // null before and after
    {
        return static_cast<MissionsService*>(MissionControl::GetInstance());
    }

    bool IsActive(bool isForced = false) const; // forced: even while the story still shows a new player around
    void Update();                              // once a frame

    // A run says when it begins and, after all that it has to report, when it ends. Boss rush and challenges don't
    // count.
    void BeginRun(const MissionRun& newRun);
    void EndRun();
    bool IsInRun() const { return run.has_value(); }

    // What the player does
    void ReportEvent(MissionType type, int amount = 1);
    void ReportEntityDestroyed(const DefEntity& entity);
    void ReportItemPicked(const DefEntity& entity);
    void ReportNoDamageTime(float seconds); // since the last hit, in every frame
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
    static bool AnyMissionCompleted();                    // and waits to be claimed
    static int GetFirstChangedSlot(bool isCompletedOnly); // of which the player wasn't told; -1: none
    bool TakeSlotsChanged() { return std::exchange(haveSlotsChanged, false); } // for the screen that shows them
    void TakeNewDayFlag();

    bool AddProgress(int slot, int amount); // true when it is complete
    void AssignMission(int slot, const DefMission* forced = nullptr);
    void ClaimMission(int slot); // nothing unless it is completed

    // For scripts
    void PauseRecap(bool isPaused) override { onRecapPaused(isPaused); }
    void ForceMission(int slot, const DefMission* mission) override;

    Event<> onRewarded;                        // rewards wait in the queue; whoever shows them opens
    Event<bool> onRecapPaused;                 // for the panel that tells of the missions
    Event<DefMission::Difficulty> onClaimed;   // for whoever keeps account
    Event<DefMission::Difficulty> onRefreshed; // another mission is about to take its place

private:
    template <typename Condition>
    void Report(MissionType type, int amount, Condition fits);
    template <typename Condition>
    void ReportToSeason(MissionType type, int amount, Condition fits);
    bool DoesRunCount() const;
    bool IsArcadeRun() const { return run && run->gameMode && run->gameMode->IsArcade(); }

    void CheckDay();
    const DefMission* DrawMission(int slot) const;
    void ResetSingleRunMissions();
    void CountRun();
    void Save();

    std::optional<MissionRun> run;
    float noDamageTime = 0;
    int pendingCompletions = 0; // each is something that the player did, too
    bool hasChanged = false;    // since the last save
    bool haveSlotsChanged = false;
};
}
