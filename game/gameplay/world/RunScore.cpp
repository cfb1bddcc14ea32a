/*
 * Keeps the tallies of a run: points, coins by source, pick-ups, statistics, and the lives,
 * counters and challenge score of game modes. Points and coins are multiplied by the factors of
 * the power-up and the ride that are active when they are added, so a later change doesn't touch
 * earlier amounts. Sums are kept as fractions and cut to whole numbers only when they are read.
 * Reset reads the loadout and the game mode, so both must be set before it.
 */
#include "game/gameplay/world/RunScore.h"

#include "game/defs/DefBadge.h"
#include "game/defs/DefGameMode.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"

#include <algorithm>
#include <numeric>

namespace Tavrel
{
namespace
{
// The factor of the current power-up or ride, which grows with its upgrades.
float GetFactor(float base, float extra, int level) { return base + extra * float(std::max(level, 0)); }
}

void RunScore::Reset()
{
    const Loadout& loadout = world.GetLoadout();
    points = {};
    coins = {};
    pickups = {};
    counters = {};
    statistics.clear();
    tally = {};
    // A positive value in the loadout takes precedence over the badge's.
    tally.coinsUntilGem =
        loadout.coinsUntilGem > 0 ? loadout.coinsUntilGem : int(loadout.GetBadgeValue(DefBadge::Type::Gemology));
    arePointsIgnored = false;
    actionScore = 0;
    const DefGameMode* gameMode = world.GetGameMode();
    lives = gameMode ? gameMode->hero.health.lives : 0;
    // Entered directly instead of through AddCoins, so no factor applies to them.
    if (const int initial = int(loadout.GetBadgeValue(DefBadge::Type::InitialCoins)); initial > 0)
        coins[size_t(CoinSource::Run)].push_back({{}, float(initial)});
}

// Points

void RunScore::AddPoints(Points part, float amount, bool isForced)
{
    const JetpackHero* hero = world.GetHeroController();
    const bool isDown = hero && (hero->IsDying() || hero->IsDead());
    // A dying or dead hero earns nothing more, unless the points are forced.
    if ((arePointsIgnored || isDown) && !isForced)
        return;
    // The factors multiply each other. A power-up with base 2 and 0.5 extra has 3 at level 2;
    // together with a ride's factor of 2, 10 points become 60.
    float factor = 1;
    if (const DefPowerup* powerup = world.GetPowerups().GetActive())
        factor *= GetFactor(powerup->kudosFactor, powerup->extraKudosFactor, world.GetLoadout().GetLevel(powerup));
    if (const DefWowMoment* ride = world.GetWaves().GetWowMoment())
        factor *= GetFactor(ride->kudosFactor, ride->extraKudosFactor, world.GetLoadout().GetLevel(ride));
    MaskedFloat& sum = points[size_t(part)];
    sum = sum + amount * factor;
}

// Each part is cut on its own before the addition: 10.6 and 5.7 give 15, not 16.
int RunScore::GetPoints() const { return int(float(points[0])) + int(float(points[1])); }

int RunScore::GetLabProgress() const
{
    const DefLab* lab = world.GetLab();
    // The product needs 64 bits, as more than about 21 million points times 100 would overflow an
    // int. Without a laboratory or a goal for its boss, the progress is 0.
    return lab && lab->bossKudos > 0
               ? int(std::clamp(int64_t(GetPoints()) * 100 / lab->bossKudos, int64_t(0), int64_t(100)))
               : 0;
}

// Coins and other pick-ups

void RunScore::AddCoins(int amount, CoinSource source, const AsciiString& name)
{
    const DefPowerup* powerup = world.GetPowerups().GetActive();
    const DefWowMoment* ride = world.GetWaves().GetWowMoment();
    AsciiString sourceName = name;
    // Only coins from the run itself are credited to the ride or the power-up, and the ride wins
    // if both are active. Other sources keep their name, but the factors below apply to them too.
    if (source == CoinSource::Run && (ride || powerup))
    {
        source = ride ? CoinSource::WowMoment : CoinSource::Powerup;
        sourceName = ride ? ride->GetId() : powerup->GetId();
    }
    float factor = 1;
    if (powerup)
        factor *= GetFactor(powerup->coinsFactor, powerup->extraCoinsFactor, world.GetLoadout().GetLevel(powerup));
    if (ride)
        factor *= GetFactor(ride->coinsFactor, ride->extraCoinsFactor, world.GetLoadout().GetLevel(ride));

    std::vector<Coins>& tally = coins[size_t(source)];
    auto entry = std::find_if(tally.begin(), tally.end(), [&](const Coins& each) { return each.name == sourceName; });
    // The insertion may move the list's memory, so the iterator is replaced by the one it returns.
    if (entry == tally.end())
        entry = tally.insert(entry, {sourceName, 0});
    // Fractions add up over several calls: three single coins at a factor of 1.5 make 4.5 and
    // count as 4, where cutting each at once would give 3.
    entry->amount = entry->amount + float(amount) * factor;
}

int RunScore::GetCoins(CoinSource source) const
{
    const std::vector<Coins>& tally = coins[size_t(source)];
    return std::accumulate(tally.begin(), tally.end(), 0,
                           [](int sum, const Coins& each) { return sum + int(float(each.amount)); });
}

int RunScore::GetCoins() const
{
    return GetCoins(CoinSource::Run) + GetCoins(CoinSource::Powerup) + GetCoins(CoinSource::WowMoment);
}

void RunScore::AddPickup(Pickup kind, int amount) { pickups[size_t(kind)] += amount; }

// Statistics

void RunScore::CountStatistic(const AsciiString& name, int amount)
{
    const auto entry =
        std::find_if(statistics.begin(), statistics.end(), [&](const Count& each) { return each.name == name; });
    if (entry != statistics.end())
        entry->amount += amount;
    else
        statistics.push_back({name, amount});
}

// Adds up the whole list, so whatever goes through CountStatistic counts as a kill here.
int RunScore::GetKills() const
{
    return std::accumulate(statistics.begin(), statistics.end(), 0,
                           [](int sum, const Count& each) { return sum + each.amount; });
}

// Game modes

void RunScore::AddLives(int amount)
{
    const DefGameMode* gameMode = world.GetGameMode();
    if (!gameMode)
        return;
    // The inner maximum keeps the upper bound from falling below 0, for which clamp would be
    // undefined. With 2 lives and at most 3, adding 5 gives 3.
    lives = std::clamp(lives + amount, 0, std::max(gameMode->hero.health.maxLives, 0));
    if (lives == 0 && world.GetHero())
        world.GetHero()->SetHealth(0); // he dies as usual, and may revive
}

// The position in the mode's list is also the index into the run's counters. For an unknown name
// or without a game mode it is -1, and SetCounter and AddToCounter then do nothing.
int RunScore::FindCounter(const AsciiString& name) const
{
    const DefGameMode* gameMode = world.GetGameMode();
    if (gameMode)
        for (size_t i = 0; i < gameMode->counters.size(); ++i)
            if (gameMode->counters[i].id == name)
                return int(i);
    return -1;
}

void RunScore::SetCounter(const AsciiString& name, int value)
{
    if (const int index = FindCounter(name); index >= 0)
        counters[size_t(index)] = value;
}

void RunScore::AddToCounter(const AsciiString& name, int amount)
{
    if (const int index = FindCounter(name); index >= 0)
        counters[size_t(index)] += amount;
}

RunScore::ChallengeScore RunScore::ComputeChallengeScore() const
{
    ChallengeScore result;
    const DefGameMode* gameMode = world.GetGameMode();
    if (!gameMode)
        return result;
    const GameModeScore& rules = gameMode->score;
    // A part's percentage of the maximum score, scaled by how much was reached: 50 percent of 1000
    // with 30 of 60 seconds gives 250. A whole of 0 or less yields 0 instead of a division by
    // zero.
    const auto share = [&](int percent, float part, float whole) {
        return whole > 0 ? int(float(percent) / 100 * float(rules.maxScore) * std::clamp(part / whole, 0.0f, 1.0f)) : 0;
    };
    if (rules.countsRemainingHealth && world.GetHero())
        result.health = share(rules.remainingHealthPercent, float(world.GetHero()->GetHealthPercent()), 100);
    if (rules.countsTimeSurvived)
        result.time = share(rules.timeSurvivedPercent, world.GetRunTime(), rules.timeSurvivedMaxTime);
    if (rules.countsActions)
        result.actions = share(rules.actionPercent, float(actionScore), float(rules.actionMaxScore));
    // The percentages may add up to more than 100: two full parts of 60 percent would make 1200 of
    // 1000, and the total stops at 1000. The single parts keep their values.
    result.total = std::clamp(result.health + result.time + result.actions, 0, std::max(rules.maxScore, 0));
    return result;
}
}
