#pragma once

#include "engine/core/AsciiString.h"
#include "game/profile/MaskedInt.h"

#include <array>
#include <bit>
#include <vector>

namespace Tavrel
{
class DefWowMoment;
class GameplayWorld;

// What the player has earned in this run: points, coins, pick-ups, popped enemies.
class RunScore
{
public:
    enum class Points
    {
        Time, // for time and damage
        Kills
    };
    enum class Pickup
    {
        HardCurrency,
        Experience,
        Sticker,
        EventCurrency
    };
    enum class CoinSource // the power-up's or ride's name is kept with the coins
    {
        Run,
        Powerup,
        WowMoment
    };

    explicit RunScore(GameplayWorld& world) : world(world) {}
    void Reset(); // for the next run

    // Points, multiplied by the hero's power-up. Scripts can block all but forced ones.
    void AddPoints(Points part, float amount, bool isForced = false);
    float GetPoints(Points part) const { return points[size_t(part)]; }
    int GetPoints() const;
    int GetLabProgress() const; // percent of the way to the boss
    bool arePointsIgnored = false;

    void AddCoins(int amount, CoinSource source = CoinSource::Run, const AsciiString& name = {});
    int GetCoins() const;
    int GetCoins(CoinSource source) const;
    void AddPickup(Pickup kind, int amount);
    int GetPickups(Pickup kind) const { return pickups[size_t(kind)]; }

    // Popped enemies by their tags
    struct Count
    {
        AsciiString name;
        int amount;
    };
    void CountStatistic(const AsciiString& name, int amount = 1);
    const std::vector<Count>& GetStatistics() const { return statistics; }
    int GetKills() const; // total of everything that was counted

    // What else the player's profile counts. RunSettlement adds it at the end of the run.
    struct Tally
    {
        int enemies = 0;
        int powerups = 0;
        std::array<int, 4> specialWaves{};      // in endless runs, by SpecialWaves
        std::vector<const DefWowMoment*> rides; // one entry for each use
        int coinsUntilGem = 0;                  // with the gemology badge
    };
    Tally tally;

    // Game modes
    void AddLives(int amount); // the hero dies with the last one
    int GetLives() const { return lives; }
    void SetCounter(const AsciiString& name, int value);
    void AddToCounter(const AsciiString& name, int amount);
    int GetCounter(int index) const { return counters[size_t(index)]; }
    struct ChallengeScore
    {
        int health = 0;
        int time = 0;
        int actions = 0;
        int total = 0;
    };
    ChallengeScore ComputeChallengeScore() const;
    int actionScore = 0; // counted by the game mode's entities

private:
    class MaskedFloat
    {
    public:
        MaskedFloat(float value = 0) : bits(std::bit_cast<int>(value)) {}
        operator float() const { return std::bit_cast<float>(int(bits)); }

    private:
        MaskedInt bits;
    };
    struct Coins
    {
        AsciiString name;
        MaskedFloat amount;
    };
    int FindCounter(const AsciiString& name) const; // -1: the game mode has no such counter

    GameplayWorld& world;
    std::array<MaskedFloat, 2> points;
    std::array<std::vector<Coins>, 3> coins; // by CoinSource
    std::array<int, 4> pickups{};
    std::array<int, 3> counters{};
    std::vector<Count> statistics;
    int lives = 0;
};
}
