#include "game/gameplay/world/RunScore.h"

#include "game/defs/DefGameMode.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>
#include <numeric>

namespace Tavrel
{
void RunScore::Reset()
{
    points = {};
    coins = {};
    pickups = {};
    counters = {};
    statistics.clear();
    arePointsIgnored = false;
    actionScore = 0;
    const DefGameMode* gameMode = world.GetGameMode();
    lives = gameMode ? gameMode->hero.health.lives : 0;
}

void RunScore::AddPoints(Points part, float amount, bool isForced)
{
    if (isForced || !arePointsIgnored)
        points[size_t(part)] += amount;
}

int RunScore::GetPoints() const { return int(points[0]) + int(points[1]); }

int RunScore::GetLabProgress() const
{
    const DefLab* lab = world.GetLab();
    return lab && lab->bossKudos > 0
               ? int(std::clamp(int64_t(GetPoints()) * 100 / lab->bossKudos, int64_t(0), int64_t(100)))
               : 0;
}

void RunScore::AddCoins(int amount, CoinSource source, const AsciiString& name)
{
    std::vector<Coins>& tally = coins[size_t(source)];
    auto entry = std::find_if(tally.begin(), tally.end(), [&](const Coins& each) { return each.name == name; });
    if (entry == tally.end())
        entry = tally.insert(entry, {name, 0});
    entry->amount += float(amount);
}

int RunScore::GetCoins(CoinSource source) const
{
    const std::vector<Coins>& tally = coins[size_t(source)];
    return std::accumulate(tally.begin(), tally.end(), 0,
                           [](int sum, const Coins& each) { return sum + int(each.amount); });
}

int RunScore::GetCoins() const
{
    return GetCoins(CoinSource::Run) + GetCoins(CoinSource::Powerup) + GetCoins(CoinSource::WowMoment);
}

void RunScore::AddPickup(Pickup kind, int amount) { pickups[size_t(kind)] += amount; }
}
