/*
 * Answers what the player may see or do next and records what has been done, mostly by reading and
 * writing own together with the meta tables and definitions. Setters that count or change saved
 * progress usually finish with RequestSave, some of them only if a value really changed. Game
 * modes are reached through FindGameMode for writing and GetGameMode for reading. Boss rush and
 * challenges work on fixed positions in their arrays, and indices are checked as size_t, so a
 * negative one fails the same test as one that is too large.
 */
#include "game/defs/DefBossRush.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/AdState.h"
#include "game/profile/PlayerProfile.h"

// Advertising and questions to the player, the parts of the game, the arcade, boss rush and challenges.

namespace Tavrel
{
void PlayerProfile::NextAdSet()
{
    // Wraps round at the end: with three sets the order is 0, 1, 2, 0. An empty sequence gives 0.
    own.adSet = size_t(own.adSet) + 1 < GetMetaTables()->adSequence.size() ? own.adSet + 1 : 0;
    RequestSave();
}

// Due once the counter has reached the limit of this placement, provided ads are enabled and their
// cooldown is over. A limit of 0 or less switches the placement off, and without an ad state
// nothing is due.
bool PlayerProfile::IsInterstitialDue(InterstitialPlacement placement) const
{
    const AdState* ads = GetAdState();
    const int limit = GetMetaTables()->GetInterstitialValue(placement);
    return ads && ads->areAdsEnabled && ads->cooldown <= 0 && limit > 0 &&
           own.interstitialCounters[size_t(placement)] >= limit;
}

void PlayerProfile::ResetInterstitialCounter(InterstitialPlacement placement)
{
    own.interstitialCounters[size_t(placement)] = 0;
    RequestSave();
}

void PlayerProfile::ResetAllInterstitialCounters()
{
    own.interstitialCounters = {};
    RequestSave();
}

void PlayerProfile::IncrementInterstitialCounters()
{
    for (size_t i = 0; i < own.interstitialCounters.size(); ++i)
    {
        int& counter = own.interstitialCounters[i];
        // Counters stop at their limit. With a limit of 3 they go 1, 2, 3 and stay there until
        // reset, and with a limit of 0 they stay at 0.
        counter = std::min(counter + 1, GetMetaTables()->GetInterstitialValue(InterstitialPlacement(i)));
    }
    RequestSave();
}

bool PlayerProfile::IsRatingPromptDue() const
{
    // A single counted request ends the prompting for good, whether or not the game was rated.
    return !own.isAppRated && own.ratingRequests == 0 && facts.storyLabIndex >= GetMetaTables()->rateUsStoryLab;
}

void PlayerProfile::CountRatingRequest()
{
    ++own.ratingRequests;
    RequestSave();
}

void PlayerProfile::SetAppRated(bool isRated)
{
    own.isAppRated = isRated;
    RequestSave();
}

void PlayerProfile::SetEarlyAccessPopupShown(bool isShown)
{
    own.isEarlyAccessPopupShown = isShown;
    RequestSave();
}

// Whole hours, rounded down: 7199 seconds are 1 hour.
int64_t PlayerProfile::HoursSinceNotificationPrompt() const { return (Now() - own.notificationPromptTime) / 3600; }

void PlayerProfile::MarkNotificationPrompt()
{
    ++own.notificationPrompts;
    own.notificationPromptTime = Now();
}

bool PlayerProfile::IsSectionUnlocked(GameSection section) const
{
    if (size_t(section) >= own.sections.size())
        return false;
    // Badges and the arcade also depend on a switch in the definitions. Turning it off hides them
    // without touching the saved flag, so they return when it is turned on again.
    const bool needsArcade = section == GameSection::Badges || section == GameSection::Arcade;
    return own.sections[size_t(section)].isUnlocked && (!needsArcade || GetDefs<DefGameMode>().isArcadeEnabled);
}

bool PlayerProfile::IsSectionDiscovered(GameSection section) const
{
    return size_t(section) < own.sections.size() && own.sections[size_t(section)].isDiscovered;
}

void PlayerProfile::SetSectionUnlocked(GameSection section, bool isUnlocked)
{
    // The exchange stores the new value and yields the old one, so a save is requested only when
    // the flag has changed.
    if (size_t(section) < own.sections.size() &&
        std::exchange(own.sections[size_t(section)].isUnlocked, isUnlocked) != isUnlocked)
        RequestSave();
}

void PlayerProfile::SetSectionDiscovered(GameSection section, bool isDiscovered)
{
    if (size_t(section) < own.sections.size() &&
        std::exchange(own.sections[size_t(section)].isDiscovered, isDiscovered) != isDiscovered)
        RequestSave();
}

// The result points into own.gameModes, so writing through it changes the profile. A null mode
// finds nothing, not even a record whose own mode is empty.
GameModeRecord* PlayerProfile::FindGameMode(const DefGameMode* mode)
{
    for (GameModeRecord& record : own.gameModes)
        if (mode && record.mode == mode)
            return &record;
    return nullptr;
}

const GameModeRecord& PlayerProfile::GetGameMode(const DefGameMode* mode) const
{
    // Shared by all calls that find no record, so readers get default values and needn't check for
    // null.
    static const GameModeRecord none;
    // The cast only lets both methods share one search; nothing is written through the pointer.
    const GameModeRecord* record = const_cast<PlayerProfile*>(this)->FindGameMode(mode);
    return record ? *record : none;
}

int PlayerProfile::GetGameModeScore(const DefGameMode* mode) const { return GetGameMode(mode).score; }

// Stores a new best only. With 100 on record, a score of 100 or less returns false and saves
// nothing, and 101 returns true. An unknown mode returns false as well.
bool PlayerProfile::SetGameModeScore(const DefGameMode* mode, int score)
{
    GameModeRecord* record = FindGameMode(mode);
    if (!record || record->score >= score)
        return false;
    record->score = score;
    RequestSave();
    return true;
}

int64_t PlayerProfile::GetGameModeClaimTime(const DefGameMode* mode) const { return GetGameMode(mode).claimTime; }

void PlayerProfile::SetGameModeClaimTime(const DefGameMode* mode, int64_t time)
{
    if (GameModeRecord* record = FindGameMode(mode))
        record->claimTime = time;
    RequestSave();
}

int PlayerProfile::GetGameModeLifetimePlayed(const DefGameMode* mode) const { return GetGameMode(mode).lifetimePlayed; }

int PlayerProfile::GetTotalGameModePlays() const
{
    int plays = 0;
    for (const GameModeRecord& record : own.gameModes)
        plays += record.lifetimePlayed;
    return plays;
}

void PlayerProfile::IncrementGameModePlays(const DefGameMode* mode)
{
    if (GameModeRecord* record = FindGameMode(mode))
        ++record->lifetimePlayed;
    RequestSave();
}

int PlayerProfile::GetGameModeMedal(const DefGameMode* mode, Medal medal) const
{
    const GameModeRecord& record = GetGameMode(mode);
    return size_t(medal) < record.medals.size() ? record.medals[size_t(medal)] : 0;
}

void PlayerProfile::IncrementGameModeMedal(const DefGameMode* mode, Medal medal)
{
    if (GameModeRecord* record = FindGameMode(mode); record && size_t(medal) < record->medals.size())
        ++record->medals[size_t(medal)];
    RequestSave();
}

void PlayerProfile::SetGameModeUi(int panel, const DefGameMode* mode, int64_t startTime)
{
    if (size_t(panel) < own.gameModePanels.size())
        own.gameModePanels[size_t(panel)] = {mode, startTime};
}

// Compares the panels last noted by SetGameModeUi with what the arcade schedule offers now.
// Without a snapshot for the current time there is nothing to compare, and the answer is false.
bool PlayerProfile::HaveGameModeUisChanged() const
{
    const MetaTables& tables = *GetMetaTables();
    const MetaTables::ScheduleTime schedule = tables.GetScheduleTime(uint64_t(Now()));
    const ArcadeSnapshot* snapshot = tables.FindSnapshot(schedule.time);
    if (!snapshot)
        return false;
    for (size_t i = 0; i < own.gameModePanels.size(); ++i)
    {
        const ArcadeSnapshot::Slot& offer = snapshot->slots[i];
        // A negative index marks an empty slot, which matches only a panel without a mode.
        const DefGameMode* mode = offer.mode < 0 ? nullptr : tables.arcadeGameModes[size_t(offer.mode)].mode.Get();
        const GameModePanel& panel = own.gameModePanels[i];
        // Offer starts are relative to the cycle: a cycle start of 1000000 and an offer start of
        // 3600 give 1003600. A mode that comes back in a later cycle therefore counts as changed.
        // For empty slots the start time isn't compared.
        if (panel.mode.Get() != mode || (mode && panel.startTime != int64_t(schedule.cycleStart + offer.start)))
            return true;
    }
    return false;
}

bool PlayerProfile::IsBossRushUnlocked() const
{
    // A prestige sets the story lab back to 1, so having one is enough by itself; otherwise boss
    // rush would lock again after each reset.
    return GetPrestige() > 0 || facts.storyLabIndex >= GetDefs<DefLab>().GetStoryLabCount();
}

void PlayerProfile::RaiseBossRushScore(int score, int time)
{
    BossRushProgress& rush = own.bossRush;
    // Must run before bestScore is raised, since it needs the old record. A better score brings
    // its own time along, even a slower one: 10 in 300, then 12 in 400, gives 400. An equal score
    // only improves the time, and a time of 0 counts as none.
    if (score > rush.bestScore || (score == rush.bestScore && time > 0 && (time < rush.bestTime || rush.bestTime == 0)))
        rush.bestTime = time;
    rush.bestScore = std::max(rush.bestScore, score);
}

bool PlayerProfile::IsBossRushRewardAvailable(int index) const
{
    if (size_t(index) >= own.bossRush.rewardsClaimed.size())
        return false;
    // Index of the last boss in a round of twelve: 11, 23 and 35 for rounds 0, 1 and 2. The reward
    // needs that boss to exist and a best score above the index, so at least 12 for the first
    // round.
    const int lastOfRound = 12 * index + 11;
    return lastOfRound < int(GetDefs<DefBossRushBoss>().GetCount()) && lastOfRound < own.bossRush.bestScore &&
           !own.bossRush.rewardsClaimed[size_t(index)];
}

void PlayerProfile::SetBossRushRewardClaimed(int index)
{
    if (size_t(index) < own.bossRush.rewardsClaimed.size())
        own.bossRush.rewardsClaimed[size_t(index)] = true;
}

bool PlayerProfile::HasBossRushNews() const
{
    // The three calls cover rounds 0 to 2. An unopened leaderboard also counts as news.
    return IsBossRushUnlocked() && (IsBossRushRewardAvailable(0) || IsBossRushRewardAvailable(1) ||
                                    IsBossRushRewardAvailable(2) || !facts.isBossRushLeaderboardDiscovered);
}

bool PlayerProfile::IsBossRushPopupPending() const
{
    return IsBossRushUnlocked() && !own.bossRush.isUnlockedPopupShown;
}

bool PlayerProfile::IsChallengeCompleted(int index) const
{
    return size_t(index) < own.challenges.challenges.size() && own.challenges.challenges[size_t(index)].isCompleted;
}

void PlayerProfile::CompleteChallenge(int index)
{
    if (size_t(index) >= own.challenges.challenges.size())
        return;
    own.challenges.challenges[size_t(index)].isCompleted = true;
    RequestSave();
}

void PlayerProfile::CompleteChallenge(const DefGameMode& challenge)
{
    // Challenges of all sets lie one after another in a single array. With five in each set, the
    // third one of the second set is 5 + 2 = 7. A challenge that belongs to no set changes
    // nothing.
    int first = 0; // of the set
    for (const DefChallengeSet& set : GetDefs<DefChallengeSet>())
    {
        const auto found = std::find_if(set.challenges.begin(), set.challenges.end(),
                                        [&challenge](const auto& each) { return each.Get() == &challenge; });
        if (found != set.challenges.end())
            return CompleteChallenge(first + int(found - set.challenges.begin()));
        first += int(set.challenges.size());
    }
}

int PlayerProfile::CountChallengesCompleted() const
{
    const auto& challenges = own.challenges.challenges;
    return int(std::count_if(challenges.begin(), challenges.end(),
                             [](const ChallengeProgress::Challenge& challenge) { return challenge.isCompleted; }));
}

int PlayerProfile::CountChallengeSetCompleted(int set) const
{
    // Set 2 covers the indices 10 to 14. This agrees with the positions CompleteChallenge works
    // out only while each set holds five challenges. Indices past the end count as not completed.
    constexpr int PerSet = 5;
    int count = 0;
    for (int i = 0; i < PerSet; ++i)
        count += IsChallengeCompleted(set * PerSet + i);
    return count;
}

void PlayerProfile::CompleteAllChallenges()
{
    // Fills in both flags of every challenge and set, not just the completion.
    own.challenges.challenges.fill({true, true});
    own.challenges.sets.fill({true, true});
}
}
