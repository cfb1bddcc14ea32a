#pragma once

#include "engine/core/Event.h"
#include "engine/core/Singleton.h"
#include "game/defs/DefBlocks.h"
#include "game/defs/Reward.h"

#include <list>
#include <vector>

namespace Tavrel
{
// Where a bundle of rewards comes from; the numbers stand in the content and in saved statistics.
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

// A reward that is the player's, with what was before; for power-ups alone.
struct GrantedReward : Reward
{
    int cardsBefore = 0;
    bool isNew = false;
};

// Rewards that came together and are shown together.
struct RewardBundle
{
    RewardSource source = RewardSource::LevelUp;
    std::vector<GrantedReward> rewards;
    bool isBulk = false; // of five researches together
};

// How a screen shows a reward.
struct RewardLook
{
    RewardType type = RewardType::None; // none: there is no such thing
    AsciiString title;                  // a key of the text tables
    AsciiString value;                  // an amount, or a key
    Picture icon;
    AsciiString soundCue;
};
RewardLook DescribeReward(const Reward& reward);

// What the player got outside a run. A reward is his at once; its bundle waits here until the reward screen has shown
// it.
class RewardQueue : public OptionalSingleton<RewardQueue>
{
public:
    RewardBundle& AddBundle(RewardSource source);
    void AddReward(RewardBundle& bundle, const Reward& reward); // not what the player has already
    void AddLevelRewards(int firstLevel, int endLevel, int prestige);
    void RegrantLevelUnlocks(); // what the player should have by his level; nothing of it is shown

    int CountBundles(RewardSource source) const;
    const RewardBundle* GetFirst() const { return bundles.empty() ? nullptr : &bundles.front(); }
    void Remove(const RewardBundle* bundle);
    void Clear() { bundles.clear(); }

    // For whoever keeps account
    Event<const GrantedReward&> onGranted;
    Event<int /*level*/> onLevelReached; // the highest of those that were reached together

private:
    std::list<RewardBundle> bundles; // the oldest first
};
}
