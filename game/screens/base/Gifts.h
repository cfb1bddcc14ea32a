#pragma once

#include "game/defs/DefBossRush.h"
#include "game/profile/RewardQueue.h"

#include <span>

namespace Tavrel
{
// Gives the player what he hasn't yet, and has the reward screen show it. False when he had it all.
bool GiveRewards(std::span<const Reward> rewards, RewardSource source);

void TakeReward(const Reward& reward, RewardSource source); // the same without a screen for it

std::vector<Reward> ListLooks(const LookReward& looks); // each of them as a reward
}
