#pragma once

#include "engine/core/Event.h"
#include "engine/core/Singleton.h"
#include "game/defs/DefBlocks.h"
#include "game/defs/Reward.h"

#include <list>
#include <vector>

namespace Tavrel
{
// Where a bundle of rewards comes from. Content and saved statistics use the numbers.
enum class RewardSource
{
    LevelUp,
    Research,
    Script,
    Shop,
    StorePurchase, // for real money
    Video,
    Inbox,
    AdResults,
    Mission,
    DailyLogin,
    Prestige,
    FactoryBuilding,
    FactoryQuest,
    FactoryEvent,
    BossRush,
    Event,
    Anniversary = Event
};

// A reward that was given. For power-ups it knows what the player had before.
struct GrantedReward : Reward
{
    int cardsBefore = 0;
    bool isNew = false;
};

// Rewards that are given and shown together.
struct RewardBundle
{
    RewardSource source = RewardSource::LevelUp;
    std::vector<GrantedReward> rewards;
    bool isBulk = false; // from five draws at once
    int level = 0;       // the new level that brought them
};

// What screens show for a reward
struct RewardLook
{
    RewardType type = RewardType::None; // None: unknown reward
    AsciiString title;                  // a key in the text tables
    AsciiString value;                  // an amount, or a key
    Picture icon;
    AsciiString soundCue;
};
RewardLook DescribeReward(const Reward& reward);

bool IsOwned(const Reward& reward); // something that one has only once, and the player has it

// Rewards from outside of runs. They are given at once; the queue keeps them until the reward screen has shown them.
class RewardQueue : public OptionalSingleton<RewardQueue>
{
public:
    RewardBundle& AddBundle(RewardSource source);
    void AddReward(RewardBundle& bundle, const Reward& reward); // skips what the player already has
    void AddLevelRewards(int firstLevel, int endLevel, int prestige);
    void RegrantLevelUnlocks(); // gives what the player's level should have brought, without showing it

    int CountBundles(RewardSource source) const;
    int GetUnseen(RewardType currency) const; // how much of it the player has got, but not seen yet
    const RewardBundle* GetFirst() const { return bundles.empty() ? nullptr : &bundles.front(); }
    const RewardBundle* FindFirst(RewardSource source) const; // null if there is none
    void Remove(const RewardBundle* bundle);
    void Clear() { bundles.clear(); }

    // For missions and analytics
    Event<const GrantedReward&> onGranted;
    Event<int /*level*/> onLevelReached;

private:
    std::list<RewardBundle> bundles; // the oldest first
};
}
