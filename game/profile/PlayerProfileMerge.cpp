/*
 * Folds a second profile, read from a JSON copy, into the running one field by field. MergeCopy
 * binds the copy and settles versions and restarts, then Merge compares identities and, if the two
 * have really diverged, measures them once in a Comparison that it hands to the steps for
 * progress, balances, collections, facts, calendar and modes. These steps write into own, facts
 * and missions and only read the other profile. Numbers mostly go through Raise, flags through
 * Join and lists through Unite, so merging the same values a second time changes nothing there.
 */
#include "game/defs/DefJetpack.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"

// Two copies of a game become one. Of most things the larger number counts. Balances that a new prestige takes back
// follow the copy with the higher prestige, and what can't be compared follows the one that was played longer.

namespace Tavrel
{
namespace
{
// Keeps the larger value: 3 against 5 becomes 5, and 5 against 3 stays 5. Since it can't lower
// anything, values that a prestige sets back may only go through it when both copies have the same
// prestige.
template <typename T>
void Raise(T& value, const T& other)
{
    value = std::max(value, other);
}

// Being no template, this overload is preferred for MaskedInt. It compares both sides as plain int
// and assigns the larger one back.
void Raise(MaskedInt& value, const MaskedInt& other) { value = std::max(int(value), int(other)); }

// A flag that is true in either copy is true in the result, so this can set a flag but not clear
// one.
void Join(bool& value, bool other) { value = value || other; }

// What has no entry yet gets one, in the other's order.
template <typename T, typename Same, typename Function>
void Unite(std::vector<T>& entries, const std::vector<T>& others, Same isSame, Function merge)
{
    // The search covers the list as it grows, so an entry that stands twice in the other list is
    // added once and then merged: [A] with [B, A, B] becomes [A, B]. Entries found only here stay
    // as they are.
    for (const T& other : others)
    {
        const auto known =
            std::find_if(entries.begin(), entries.end(), [&](const T& entry) { return isSame(entry, other); });
        if (known == entries.end())
            entries.push_back(other);
        else
            merge(*known, other);
    }
}

// For lists keyed by a definition record. Level and discovery are merged here for every entry
// type, so the given function only has to handle the fields peculiar to its own type.
template <typename Entry, typename Function>
void Unite(ProgressList<Entry>& list, const ProgressList<Entry>& others, Function merge)
{
    for (const Entry& other : others)
    {
        // Has to be asked before FindOrAdd, which creates a missing entry; afterwards every record
        // would look known.
        const bool isKnown = list.Find(other.record.Get());
        Entry& entry = list.FindOrAdd(other.record.Get());
        if (!isKnown)
        {
            // A new entry is taken whole, including fields that have no merge rule.
            entry = other;
            continue;
        }
        Raise(entry.level, other.level);
        Join(entry.isDiscovered, other.isDiscovered);
        merge(entry, other);
    }
}

// Orders the states by how far a mission has come, without relying on the numeric values of the
// enum. Any state other than Completed or Claimed ranks lowest.
int GetRank(SeasonMissionProgress::State state)
{
    using State = SeasonMissionProgress::State;
    return state == State::Claimed ? 2 : state == State::Completed ? 1 : 0;
}

// Used by Unite for two entries of the same event. Rewards and missions are matched by their
// position, so both entries must list them in the same order.
void MergeSeason(SeasonProgress& season, const SeasonProgress& other)
{
    // Different start times of a repeating event mean two separate runs, whose points and claims
    // must not be mixed. The later run wins as a whole; if that is this one, the other is ignored.
    // An event that doesn't repeat is merged whatever its start times are.
    if (season.event->repeatDays > 0 && other.startTime != season.startTime)
    {
        if (other.startTime > season.startTime) // the event has come again since this game was played
            season = other;
        return;
    }
    Raise(season.currency, other.currency);
    Raise(season.shownPoints, other.shownPoints);
    Join(season.isStartDialogueShown, other.isStartDialogueShown);
    Raise(season.lastInteraction, other.lastInteraction);
    for (size_t i = 0; i < season.rewards.size(); ++i)
        Join(season.rewards[i].isClaimed, other.rewards[i].isClaimed);
    for (size_t i = 0; i < season.missions.size(); ++i)
    {
        SeasonMissionProgress& mission = season.missions[i];
        const SeasonMissionProgress& otherMission = other.missions[i];
        Raise(mission.progress, otherMission.progress);
        Raise(mission.progressSinceNotification, otherMission.progressSinceNotification);
        // Compared by rank, so a reward claimed in one copy can't become claimable again because
        // the other copy had only completed the mission.
        if (GetRank(otherMission.state) > GetRank(mission.state))
            mission.state = otherMission.state;
        Join(mission.isNotificationPending, otherMission.isNotificationPending);
    }
}
}

// How the other copy stands to this one, measured once and then used by every merge step. The
// prestige is a difference: 3 there and 1 here gives 2, equal gives 0, and a lower one there is
// negative.
struct PlayerProfile::Comparison
{
    int prestige = 0;            // of the other above this one's
    bool isPlayedLonger = false; // the other

    // One of the two is enough. It decides about groups of fields that only make sense together
    // and are therefore taken from one copy as a whole.
    bool IsOtherAhead() const { return isPlayedLonger || prestige > 0; }

    // For values that start over with a prestige. With a higher prestige there, the other value
    // replaces this one even if it is smaller: 900 here and 50 there gives 50. With equal prestige
    // the larger one stays, and with a lower one there nothing changes.
    template <typename T>
    void ByPrestige(T& value, const T& other) const
    {
        if (prestige > 0)
            value = other;
        else if (prestige == 0)
            Raise(value, other);
    }
};

// Decides whether the copy may be merged at all. It returns false if the copy is too new to be
// read or is the same save, and true otherwise, even when nothing was taken from it.
bool PlayerProfile::MergeCopy(JsonSerializer& copy)
{
    PlayerProfile other;
    other.Bind(copy);
    // A newer version may hold data this code doesn't know, so the copy is left alone and the
    // conflict is noted in hasCloudVersionConflict.
    if (other.GetSaveVersion() > Version)
    {
        hasCloudVersionConflict = true;
        return false;
    }
    if (other.clearCounter < clearCounter) // the slot's game was begun again here
        return true;
    // The game was begun again on the other side, so what is here belongs to a finished round.
    // With 2 here and 3 in the copy, this profile is emptied first; otherwise Raise and Join would
    // bring the old progress back.
    if (other.clearCounter > clearCounter)
    {
        const bool isPlayerKnown = isOnboardingFinished; // the story says so once, at the start
        Reset();
        isOnboardingFinished = isPlayerKnown;
        // Taking over the counter makes both sides equal, so the next comparison doesn't empty the
        // profile again.
        clearCounter = other.clearCounter;
    }
    return Merge(other);
}

bool PlayerProfile::Merge(const PlayerProfile& other)
{
    // Equal save identities mean both hold the same state, so there is nothing to merge.
    if (other.GetSaveGuid() == GetSaveGuid())
        return false;
    if (other.GetLocalGuid() == GetLocalGuid()) // an older save of this very game
        return true;
    // Must be taken before the steps below, because MergeProgress overwrites own.prestige. With 1
    // here and 3 there the difference is 2; measured afterwards it would be 0, and MergeBalances
    // would keep larger balances from the earlier prestige.
    const Comparison comparison{other.own.prestige - own.prestige, other.GetTotalTimePlayed() > GetTotalTimePlayed()};
    SaveRecord::Merge(other);
    MergeProgress(other, comparison);
    MergeBalances(other, comparison);
    MergeCollections(other, comparison);
    MergeFacts(other.facts, comparison);
    MergeCalendar(other, comparison);
    MergeModes(other, comparison);
    return true;
}

void PlayerProfile::MergeProgress(const PlayerProfile& other, const Comparison& comparison)
{
    // A reference into own, so the assignments below change the profile itself.
    JetpackProgress& jetpack = own.jetpack;
    const JetpackProgress& otherJetpack = other.own.jetpack;
    // Jetpacks start over with a prestige, so a higher one brings its whole jetpack state along.
    // If the other prestige is lower, neither branch runs and this state stays.
    if (comparison.prestige > 0)
    {
        own.prestige = other.own.prestige;
        jetpack = otherJetpack;
    }
    else if (comparison.prestige == 0)
    {
        Raise(jetpack.unlocked, otherJetpack.unlocked);
        Raise(jetpack.purchased, otherJetpack.purchased);
        const auto getIndex = [](const JetpackProgress& progress)
        { return GetDefs<DefJetpack>().IndexOf(progress.selected.Get()); };
        // Upgrade levels belong to the selected jetpack, so they can't be raised across different
        // ones. Index 4 with health 2 beats index 3 with health 9 and keeps its 2. With the same
        // index each level is raised alone: health 2 and cannon 7 against 5 and 4 gives 5 and 7.
        if (getIndex(otherJetpack) > getIndex(jetpack))
        {
            jetpack.selected = otherJetpack.selected;
            SetUpgradeLevels(otherJetpack.health, otherJetpack.cannon);
        }
        else if (getIndex(otherJetpack) == getIndex(jetpack))
            SetUpgradeLevels(std::max(jetpack.health, otherJetpack.health),
                             std::max(jetpack.cannon, otherJetpack.cannon));
    }

    // Power-ups, wow moments and badges are united whatever the prestige is, unlike the buildings
    // below, which PrestigeReset clears.
    Unite(own.powerups, other.own.powerups,
          [](PowerupProgress& entry, const PowerupProgress& its) { Raise(entry.cards, its.cards); });
    Unite(own.wowMoments, other.own.wowMoments,
          [](WowMomentProgress& entry, const WowMomentProgress& its) { Raise(entry.uses, its.uses); });
    Unite(own.badges, other.own.badges,
          [](BadgeProgress& entry, const BadgeProgress& its) { Join(entry.isTried, its.isTried); });
    for (size_t i = 0; i < own.badgeSlots.size(); ++i)
    {
        Join(own.badgeSlots[i].isUnlocked, other.own.badgeSlots[i].isUnlocked);
        // The badges in the slots come from one copy throughout. Mixing them slot by slot could
        // put the same badge into two slots.
        if (comparison.isPlayedLonger)
            own.badgeSlots[i].badge = other.own.badgeSlots[i].badge;
    }

    if (comparison.prestige > 0)
        own.buildings = other.own.buildings;
    else if (comparison.prestige == 0)
        Unite(own.buildings, other.own.buildings,
              [](BuildingProgress& entry, const BuildingProgress& its)
              {
                  Join(entry.isUnlocked, its.isUnlocked);
                  Raise(entry.lastCollect, its.lastCollect);
              });
    // Quests and the running factory event change together, so they are taken as one group and not
    // merged singly.
    if (comparison.IsOtherAhead())
    {
        own.questSlots = other.own.questSlots;
        own.factoryEvent = other.own.factoryEvent;
        own.factoryEventTime = other.own.factoryEventTime;
        facts.isFactoryEventDiscovered = other.facts.isFactoryEventDiscovered;
    }
}

void PlayerProfile::MergeBalances(const PlayerProfile& other, const Comparison& comparison)
{
    // The amount spent goes with the balance it belongs to. If 500 here meets 700 there at equal
    // prestige, both the 700 and its spent amount are taken, even if more was spent here.
    for (size_t i = 0; i < CurrencyCount; ++i)
        if (comparison.prestige > 0 || (comparison.prestige == 0 && own.currencies[i] < other.own.currencies[i]))
        {
            own.currencies[i] = other.own.currencies[i];
            own.spent[i] = other.own.spent[i];
        }
    if (comparison.isPlayedLonger)
    {
        own.pending = other.own.pending;
        own.lifetime = other.own.lifetime;
        own.rarityCounters = other.own.rarityCounters;
    }
    for (size_t i = 0; i < own.materials.size(); ++i)
        comparison.ByPrestige(own.materials[i], other.own.materials[i]);
    // Set without checking whether an amount really differs, so a merge always counts as a change
    // of materials.
    haveMaterialsChanged = true;
    comparison.ByPrestige(own.gachaTokens, other.own.gachaTokens);
    comparison.ByPrestige(own.gachaPlays, other.own.gachaPlays);
    comparison.ByPrestige(own.kudos, other.own.kudos);
    comparison.ByPrestige(own.blueprints, other.own.blueprints);
    comparison.ByPrestige(own.stickies, other.own.stickies);
    comparison.ByPrestige(own.dailyStickies, other.own.dailyStickies);
}

void PlayerProfile::MergeCollections(const PlayerProfile& other, const Comparison& comparison)
{
    own.stickers.Merge(other.own.stickers);
    own.trophies.Merge(other.own.trophies);
    own.avatars.Merge(other.own.avatars);
    own.heroSkins.Merge(other.own.heroSkins);
    own.jetpackSkins.Merge(other.own.jetpackSkins);
    own.wowSkins.Merge(other.own.wowSkins);
    Unite(
        own.factoryEvents, other.own.factoryEvents,
        [](const FactoryEventUnlock& a, const FactoryEventUnlock& b) { return a.event == b.event; },
        [](FactoryEventUnlock& event, const FactoryEventUnlock& its) { Join(event.isUnlocked, its.isUnlocked); });
    // Runs after the unlocks are joined, so it works with the merged list.
    FillFactoryEventBag();
    Unite(
        own.enemyKills, other.own.enemyKills, [](const EnemyKills& a, const EnemyKills& b) { return a.tag == b.tag; },
        [](EnemyKills& kills, const EnemyKills& its) { Raise(kills.amount, its.amount); });

    // The copy with the larger heroSkinTimes decides about the worn skin. If it has none selected,
    // its times are taken but the skin chosen here stays. Jetpack skins follow the same rule
    // below.
    if (other.own.heroSkinTimes > own.heroSkinTimes)
    {
        own.heroSkinTimes = other.own.heroSkinTimes;
        own.heroSkin = other.own.heroSkin ? other.own.heroSkin : own.heroSkin;
    }
    if (other.own.jetpackSkinTimes > own.jetpackSkinTimes)
    {
        own.jetpackSkinTimes = other.own.jetpackSkinTimes;
        own.jetpackSkin = other.own.jetpackSkin ? other.own.jetpackSkin : own.jetpackSkin;
    }
    if (comparison.isPlayedLonger)
        own.userAvatar = other.own.userAvatar;
}

void PlayerProfile::MergeFacts(const ProfileFacts& other, const Comparison& comparison)
{
    // Pointers to members let one loop raise all of these. A new int field of which the larger
    // value counts only has to be added to the list; one that PrestigeReset sets back doesn't
    // belong here.
    constexpr int ProfileFacts::*Counters[] = {&ProfileFacts::playedRaces,
                                               &ProfileFacts::powerupsUsed,
                                               &ProfileFacts::wowsUsed,
                                               &ProfileFacts::factoryEventsDone,
                                               &ProfileFacts::factoryQuestsDone,
                                               &ProfileFacts::enemiesDefeated,
                                               &ProfileFacts::revivedTimes,
                                               &ProfileFacts::endlessPlayed,
                                               &ProfileFacts::endlessPinatas,
                                               &ProfileFacts::endlessElites,
                                               &ProfileFacts::endlessMinibosses,
                                               &ProfileFacts::endlessBosses,
                                               &ProfileFacts::stickersLastStoryLabChecked,
                                               &ProfileFacts::endlessLastStoryLabChecked,
                                               &ProfileFacts::lastChallengeSetDiscovered};
    for (const auto counter : Counters)
        Raise(facts.*counter, other.*counter);
    // PrestigeReset puts this back to 1, so the larger index isn't always the further one: lab 4
    // at prestige 2 replaces lab 30 at prestige 1.
    comparison.ByPrestige(facts.storyLabIndex, other.storyLabIndex);
    Join(facts.isLabDialoguePending, other.isLabDialoguePending);
    if (comparison.isPlayedLonger)
    {
        facts.userName = other.userName;
        facts.isUserNameFirstEdit = other.isUserNameFirstEdit;
        facts.allowsNotifications = other.allowsNotifications;
        Join(facts.isUpgradeReminderShown, other.isUpgradeReminderShown);
        Join(facts.isAnniversaryGiftGiven, other.isAnniversaryGiftGiven);
    }
    if (comparison.IsOtherAhead())
    {
        facts.isEndgamePopupShown = other.isEndgamePopupShown;
        facts.dropsHC = other.dropsHC;
    }
}

void PlayerProfile::MergeCalendar(const PlayerProfile& other, const Comparison& comparison)
{
    if (comparison.IsOtherAhead())
    {
        missions.slots = other.missions.slots;
        missions.claims = other.missions.claims;
        missions.refreshTime = other.missions.refreshTime;
        missions.day = other.missions.day;
        missions.hasNewToCheck = other.missions.hasNewToCheck;
        missions.totalCompleted = other.missions.totalCompleted;
    }

    // Turns months and days into one number that can be compared. With 30 rewards a month, two
    // months and day 3 give 63, one month and day 29 give 59, so the first leads by 4. The product
    // is formed in 64 bits.
    const auto getProgress = [](const DailyLogin& login)
    { return login.day + int64_t(login.completedMonths) * int64_t(GetMetaTables()->dailyLoginRewards.size()); };
    const int64_t lead = getProgress(other.own.dailyLogin) - getProgress(own.dailyLogin);
    // On equal days the copy that has claimed the reward wins; otherwise the same day's reward
    // could be claimed twice.
    if (lead > 0 || (lead == 0 && other.own.dailyLogin.isRewardClaimed && !own.dailyLogin.isRewardClaimed))
        own.dailyLogin = other.own.dailyLogin;

    Unite(
        own.seasons, other.own.seasons,
        [](const SeasonProgress& a, const SeasonProgress& b) { return a.event == b.event; }, MergeSeason);
    Join(own.isAppRated, other.own.isAppRated);
    Raise(own.ratingRequests, other.own.ratingRequests);
}

void PlayerProfile::MergeModes(const PlayerProfile& other, const Comparison& comparison)
{
    for (size_t i = 0; i < own.sections.size(); ++i)
    {
        Join(own.sections[i].isUnlocked, other.own.sections[i].isUnlocked);
        Join(own.sections[i].isDiscovered, other.own.sections[i].isDiscovered);
    }
    for (GameModeRecord& record : own.gameModes)
    {
        // For a mode the other copy doesn't have, this is an empty record and not null, so no
        // check is needed and its zeros raise nothing.
        const GameModeRecord& its = other.GetGameMode(record.mode.Get());
        Raise(record.score, its.score);
        for (size_t i = 0; i < record.medals.size(); ++i)
            Raise(record.medals[i], its.medals[i]);
        if (comparison.isPlayedLonger)
        {
            record.claimTime = its.claimTime;
            record.lifetimePlayed = its.lifetimePlayed;
        }
    }
    if (comparison.isPlayedLonger)
        for (size_t i = 0; i < own.gameModePanels.size(); ++i)
            own.gameModePanels[i].startTime = other.own.gameModePanels[i].startTime;
    Raise(own.endlessHighscore, other.own.endlessHighscore);

    BossRushProgress& rush = own.bossRush;
    const BossRushProgress& otherRush = other.own.bossRush;
    Raise(rush.bestScore, otherRush.bestScore);
    // A time of 0 stands for none yet. It neither replaces a real time nor keeps one out: 0 here
    // and 240 there gives 240, while 240 here and 0 there stays 240.
    if (otherRush.bestTime > 0 && (rush.bestTime == 0 || otherRush.bestTime < rush.bestTime))
        rush.bestTime = otherRush.bestTime;
    Join(rush.isUnlockedPopupShown, otherRush.isUnlockedPopupShown);
    for (size_t i = 0; i < rush.rewardsClaimed.size(); ++i)
        Join(rush.rewardsClaimed[i], otherRush.rewardsClaimed[i]);

    for (size_t i = 0; i < own.challenges.challenges.size(); ++i)
    {
        Join(own.challenges.challenges[i].isCompleted, other.own.challenges.challenges[i].isCompleted);
        Join(own.challenges.challenges[i].isDialogueShown, other.own.challenges.challenges[i].isDialogueShown);
    }
    for (size_t i = 0; i < own.challenges.sets.size(); ++i)
    {
        Join(own.challenges.sets[i].isRewardClaimed, other.own.challenges.sets[i].isRewardClaimed);
        Join(own.challenges.sets[i].isDialogueShown, other.own.challenges.sets[i].isDialogueShown);
    }
}
}
