/*
 * Turns lists of rewards into bundles of the reward queue, and looks into such lists. A bundle is
 * added empty, filled through the queue, and then either left there for the reward screen or
 * removed at once. ListPresents builds on ListLooks and falls back to coins when nothing of a look
 * is left to give.
 */
#include "game/screens/base/Gifts.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefSkin.h"
#include "game/screens/base/GameScreenManager.h"

#include <algorithm>

namespace Tavrel
{
bool GiveRewards(std::span<const Reward> rewards, RewardSource source)
{
    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& bundle = queue.AddBundle(source);
    for (const Reward& reward : rewards)
        queue.AddReward(bundle, reward);
    // Empty if the list was, or if the queue took none of it; then there is nothing to show, and
    // the bundle must not stay.
    if (bundle.rewards.empty())
    {
        queue.Remove(&bundle);
        return false;
    }
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (!screens.IsOpenOrPending(PopupReward))
        screens.Open(PopupReward);
    return true;
}

void TakeReward(const Reward& reward, RewardSource source)
{
    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& bundle = queue.AddBundle(source);
    queue.AddReward(bundle, reward);
    queue.Remove(&bundle);
}

std::vector<Reward> ListLooks(const LookReward& looks)
{
    std::vector<Reward> rewards;
    const auto add = [&rewards](RewardType type, const auto& records)
    {
        for (const auto& record : records)
            if (record)
                rewards.push_back({type, record->GetId(), 1});
    };
    // The order matters to GetCoinsInsteadOf, which names the first entry: a hero's skin goes
    // before an avatar.
    add(RewardType::SkinHero, looks.heroSkins);
    add(RewardType::SkinJetpack, looks.jetpackSkins);
    add(RewardType::Avatar, looks.avatars);
    return rewards;
}

std::vector<Reward> ListPresents(const LookReward& looks)
{
    std::vector<Reward> rewards = ListLooks(looks);
    // Has to come before the erasing, which may leave no entry to name.
    const Reward coins = GetCoinsInsteadOf(rewards);
    std::erase_if(rewards, IsOwned);
    return rewards.empty() ? std::vector{coins} : rewards;
}

Reward GetCoinsInsteadOf(const std::vector<Reward>& owned)
{
    Reward coins{RewardType::Gold, {}, GetDefs<DefEvent>().defaultCoinsReward};
    if (!owned.empty()) // avatars have no names
        coins.insteadOf = owned.front().type == RewardType::Avatar ? AsciiString("REWARD_THIS_ONE")
                                                                   : DescribeReward(owned.front()).title;
    return coins;
}
}
