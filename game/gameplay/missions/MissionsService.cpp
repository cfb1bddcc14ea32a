/*
 * Fills the daily slots with missions, follows their progress and pays their rewards. Update
 * starts a new day when due, refills slots that are empty, claimed or no longer possible, and
 * passes completions on to missions that count them. AddProgress moves a slot from InProgress to
 * Completed, and ClaimMission from there to Claimed, which lets the next Update refill it. Changes
 * set hasChanged, and Update saves them once no run is going on.
 */
#include "game/gameplay/missions/MissionsService.h"

#include "engine/core/Duration.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/WowMoments.h"

#include <algorithm>

// Life of a mission, from being drawn to its reward.
namespace Tavrel
{
namespace
{
using State = MissionSlot::State;

// Taken from the array in the profile, so the loops here follow its size.
constexpr int SlotCount = int(std::tuple_size_v<decltype(DailyMissions::slots)>);

// Possible rewards, in the order in which they are shown
constexpr std::pair<RewardType, std::vector<int> DailyMissionTier::*> RewardColumns[] = {
    {RewardType::Gold, &DailyMissionTier::gold},
    {RewardType::HC, &DailyMissionTier::hc},
    {RewardType::Energy, &DailyMissionTier::energy},
    {RewardType::GachaToken, &DailyMissionTier::gachaTokens},
    {RewardType::Blueprint, &DailyMissionTier::blueprints},
    {RewardType::XP, &DailyMissionTier::xp},
};

// Numbers out of range go to the nearest slot, so -1 means slot 0.
int ClampSlot(int slot) { return std::clamp(slot, 0, SlotCount - 1); }

MissionSlot& GetSlot(int slot) { return MissionsService::GetMissions().slots[size_t(ClampSlot(slot))]; }

// The slot's number is used as the difficulty, so the enum has to keep the order of the slots.
DefMission::Difficulty GetDifficulty(int slot) { return DefMission::Difficulty(ClampSlot(slot)); }

const DefMission::Tier* GetTier(int slot)
{
    const DefMission* mission = GetSlot(slot).mission.Get();
    return mission ? &mission->GetTier(GetDifficulty(slot)) : nullptr;
}

bool CanUpgradeJetpack()
{
    constexpr int LastUpgrades = 27; // for the last jetpack; beyond that there is hardly anything left to upgrade
    const PlayerProfile& profile = *GetProfile();
    // Before the last jetpack, the levels don't matter. With it, levels 14 and 13 still pass, but
    // 14 and 14 don't.
    return profile.jetpacks.GetSelectedIndex() < int(GetDefs<DefJetpack>().GetCount()) - 1 ||
           profile.jetpacks.GetHealthLevel() + profile.jetpacks.GetCannonLevel() <= LastUpgrades;
}

bool CanUpgradePowerup()
{
    const auto& rows = GetMetaTables()->powerups;
    return std::any_of(rows.begin(), rows.end(),
                       [](const PowerupMeta& row)
                       { return GetProfile()->powerups.GetUpgrade(row.powerup.Get()).IsPossible(); });
}

bool CanUpgradeWowMoment()
{
    const auto& rows = GetMetaTables()->wowMoments;
    return std::any_of(rows.begin(), rows.end(),
                       [](const WowMomentMeta& row)
                       { return GetProfile()->wowMoments.GetUpgrade(row.moment.Get()).IsPossible(); });
}
}

bool MissionsService::IsActive(bool isForced) const
{
    // Forcing skips the check for the onboarding, but missions that are switched off stay off.
    return GetDefs<DefMission>().isEnabled && (isForced || GetProfile()->isOnboardingFinished);
}

void MissionsService::Update()
{
    if (!IsActive())
        return;
    // Comes before the slots are refilled, since AssignMission looks at the day's number.
    CheckDay();
    for (int slot = 0; slot < SlotCount; ++slot)
    {
        // Completed missions stay until claimed, even if they are no longer possible.
        const MissionSlot& each = GetSlot(slot);
        if (!each.mission || each.state == State::Claimed ||
            (each.state == State::InProgress && !IsMissionTypeAvailable(each.mission->type)))
            AssignMission(slot);
    }
    FinishImpossibleSeasonMissions();
    // AddProgress just counts completions, so that Report doesn't call itself halfway through its
    // loop. A completion caused here raises the counter again and gets its own turn.
    for (; pendingCompletions > 0; --pendingCompletions)
        ReportEvent(MissionType::CompleteMission);
    // During a run, the flag stays set, and the save follows in an Update after the run.
    if (hasChanged && !run)
        Save();
}

// Players who have upgraded everything couldn't reach the last reward of an event.
void MissionsService::FinishImpossibleSeasonMissions()
{
    PlayerProfile& profile = *GetProfile();
    const DefEvent* season = profile.seasons.GetCurrent();
    for (int day = 0; day < profile.seasons.GetDay(season); ++day)
    {
        const DefSeasonMission* mission = season->GetDayMission(day);
        const bool isUpgrade =
            mission && (mission->type == MissionType::UpgradeJetpack || mission->type == MissionType::UpgradePowerup ||
                        mission->type == MissionType::UpgradeWowMoment);
        if (!isUpgrade || IsMissionTypeAvailable(mission->type) ||
            profile.seasons.GetMission(season, day).state != SeasonMissionProgress::State::Uncompleted)
            continue;
        // Adds the whole required amount at once, so the mission is full whatever its progress
        // was.
        profile.seasons.AddMissionProgress(season, day, mission->progressRequired, mission->progressRequired);
        hasChanged = true;
    }
}

void MissionsService::CheckDay()
{
    DailyMissions& missions = GetMissions();
    const int64_t now = GetProfile()->Now();
    hasChanged |= GetProfile()->ForgetFuture(missions.refreshTime);
    // Compares numbers of days, not the time passed: a second before and a second after the change
    // of day are different days. After a longer absence, the day still grows by just one.
    if (now / SecondsPerDay <= missions.refreshTime / SecondsPerDay)
        return;
    missions.refreshTime = now;
    ++missions.day;
    missions.hasNewToCheck = true;
    hasChanged = true;
}

void MissionsService::Save()
{
    hasChanged = false;
    // The bag's state has to be in the profile before the save is requested, or the draws made
    // since would be missing from it.
    GetMissions().savedBag = GetMissions().bag.Save();
    GetProfile()->RequestSave();
}

// The missions

DailyMissions& MissionsService::GetMissions() { return GetProfile()->missions; }

int MissionsService::GetTarget(int slot)
{
    const DefMission::Tier* tier = GetTier(slot);
    return tier ? tier->progressRequired : 0;
}

int MissionsService::GetThreshold(int slot)
{
    const DefMission::Tier* tier = GetTier(slot);
    return tier ? tier->time : 0;
}

// Missions with a threshold are described by it, others by their target: a time of 60 with 1
// required gives 60, no time with 30 required gives 30.
int MissionsService::GetDescribedAmount(int slot)
{
    const int threshold = GetThreshold(slot);
    return threshold ? threshold : GetTarget(slot);
}

int MissionsService::GetReward(int slot, RewardType type)
{
    const DailyMissionTier& tier = GetMetaTables()->dailyMissionTiers[size_t(ClampSlot(slot))];
    // The amount depends on how often this slot has been claimed, so ClaimMission has to ask
    // before it raises that count.
    for (const auto& [column, amounts] : RewardColumns)
        if (column == type)
            return DailyMissionTier::Get(tier.*amounts, GetMissions().claims[size_t(ClampSlot(slot))]);
    return 0;
}

bool MissionsService::IsMissionTypeAvailable(MissionType type)
{
    const auto isOpen = [](GameSection section) { return GetProfile()->sections.IsUnlocked(section); };
    switch (type)
    {
    case MissionType::PlayRunsEndless: return isOpen(GameSection::Endless);
    case MissionType::PlayRunsArcade:
    case MissionType::ScoreArcadePoints: return isOpen(GameSection::Arcade);
    case MissionType::ClaimFactoryReward: return isOpen(GameSection::Factory);
    case MissionType::UpgradeJetpack: return CanUpgradeJetpack();
    case MissionType::UpgradePowerup: return CanUpgradePowerup();
    case MissionType::UpgradeWowMoment: return CanUpgradeWowMoment();
    default: return true;
    }
}

bool MissionsService::AnyMissionCompleted()
{
    const auto& slots = GetMissions().slots;
    return std::any_of(slots.begin(), slots.end(),
                       [](const MissionSlot& slot) { return slot.mission && slot.state == State::Completed; });
}

int MissionsService::GetFirstChangedSlot(bool isCompletedOnly)
{
    const auto& slots = GetMissions().slots;
    const auto found = std::find_if(slots.begin(), slots.end(),
                                    [=](const MissionSlot& slot) {
                                        return slot.hasChanged && (!isCompletedOnly || slot.state == State::Completed);
                                    });
    // -1 means that no slot fits.
    return found == slots.end() ? -1 : int(found - slots.begin());
}

// Taking a flag that was set marks the profile for saving, so the news doesn't come back after a
// restart.
void MissionsService::TakeNewDayFlag() { hasChanged |= std::exchange(GetMissions().hasNewToCheck, false); }

bool MissionsService::AddProgress(int slot, int amount)
{
    MissionSlot& changed = GetSlot(slot);
    const int target = GetTarget(slot);
    // Anything beyond the target is lost: 8 plus 5 with a target of 10 gives 10.
    changed.progress = std::clamp(changed.progress + amount, 0, target);
    changed.hasChanged = hasChanged = haveSlotsChanged = true;
    // An empty slot has progress 0 and target 0, so the mission has to be checked as well.
    const bool isComplete = changed.mission && changed.progress == target;
    // Counts the completion once. Further calls still return true, but change neither the state
    // nor the counters.
    if (isComplete && changed.state == State::InProgress)
    {
        changed.state = State::Completed;
        ++GetMissions().totalCompleted;
        ++pendingCompletions;
    }
    return isComplete;
}

void MissionsService::AssignMission(int slot, const DefMission* forced)
{
    MissionSlot& changed = GetSlot(slot);
    const DefMission* next = forced ? forced : DrawMission(slot);
    if (!next && !changed.mission)
        return; // nothing fits this slot now; tries again in the next frame
    // Listeners are told before the old mission is overwritten. The first day and empty slots
    // don't count as a refresh.
    if (GetMissions().day > 1 && changed.mission)
        onRefreshed(GetDifficulty(slot));
    // Resets progress, state and run counters together. If nothing could be drawn, the slot is
    // left empty, and Update tries again.
    changed = {};
    changed.mission = next;
    hasChanged = haveSlotsChanged = true;
}

const DefMission* MissionsService::DrawMission(int slot) const
{
    const DefMissionsList& list = GetDefs<DefMission>();
    const DefMission::Difficulty difficulty = GetDifficulty(slot);
    // After the first claim in this slot, the forced mission skips the bag and all exclusions
    // below.
    if (difficulty == DefMission::Difficulty::Easy && GetMissions().claims[0] == 1 && list.forcedSecondMission)
        return list.forcedSecondMission.Get();

    std::vector<const DefMission*> excluded;
    for (const DefMission& mission : list)
        if (!mission.GetTier(difficulty).isEnabled || mission.type == MissionType::CompleteLab ||
            !IsMissionTypeAvailable(mission.type))
            excluded.push_back(&mission);
    // Marks where the strict exclusions end. Those after it are wishes that can be dropped.
    const size_t impossible = excluded.size();
    for (const MissionSlot& other : GetMissions().slots) // nobody wants the same mission twice
        if (other.mission)
            excluded.push_back(other.mission.Get());
    if (GetMissions().claims[0] == 0)
        excluded.push_back(list.forcedSecondMission.Get()); // its turn comes next
    if (const std::optional<const DefMission*> drawn = GetMissions().bag.Draw(excluded))
        return *drawn;
    // With the wishes in force, nothing was left. The second draw allows missions from other
    // slots, and also the one this slot had before.
    excluded.resize(impossible);
    return GetMissions().bag.Draw(excluded).value_or(nullptr);
}

// Shows the rewards now, or after those being shown already. The screen below shows rewards for new levels.
void MissionsService::ClaimMission(int slot)
{
    MissionSlot& claimed = GetSlot(slot);
    if (claimed.state != State::Completed)
        return;
    // Set before anything is paid, so a second call stops at the check above and pays nothing.
    claimed.state = State::Claimed;
    onClaimed(GetDifficulty(slot));
    const PlayerProfile& profile = *GetProfile();
    // Read before the rewards are added, because XP is among them. The level is read again
    // afterwards, and the two values tell the queue which levels were gained.
    const int levelBefore = profile.experience.GetLevel();

    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& bundle = queue.AddBundle(RewardSource::Mission);
    for (const auto& column : RewardColumns)
        if (const int amount = GetReward(slot, column.first); amount > 0)
            queue.AddReward(bundle, {column.first, {}, amount});
    queue.AddLevelRewards(levelBefore, profile.experience.GetLevel(), profile.story.GetPrestige());
    onRewarded();
    // Raised after the rewards are worked out, so it affects the next claim. For the first slot,
    // it also steers DrawMission.
    ++GetMissions().claims[size_t(ClampSlot(slot))];
    haveSlotsChanged = true;
    Save();
}

// For scripts

void MissionsService::ForceMission(int slot, const DefMission* mission)
{
    // Works even before the onboarding is finished. Without a mission, AssignMission draws one as
    // usual.
    if (IsActive(true))
        AssignMission(slot, mission);
}
}
