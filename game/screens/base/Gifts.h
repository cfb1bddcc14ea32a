#pragma once

#include "game/defs/DefBossRush.h"
#include "game/profile/RewardQueue.h"

#include <span>

namespace Tavrel
{
// Gives the player everything in the list that he doesn't have yet, and shows it on the reward screen. Returns false if
// he already has everything.
bool GiveRewards(std::span<const Reward> rewards, RewardSource source);

void TakeReward(const Reward& reward, RewardSource source); // gives it without showing it

std::vector<Reward> ListLooks(const LookReward& looks);    // each of them as a reward
std::vector<Reward> ListPresents(const LookReward& looks); // those that the player lacks, or else coins
Reward GetCoinsInsteadOf(const std::vector<Reward>& owned);
}
