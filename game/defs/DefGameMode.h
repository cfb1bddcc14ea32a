/*
 * Holds the rules of a game mode as plain data, split into one struct for each concern, and binds
 * them to JSON. DefGameMode::Bind handles a whole record, and each part declares a Bind of its own
 * for its fields. The initial values here are what a new mode has before Bind runs.
 * DefGameModesList keeps the modes together with a setting that applies to the whole list.
 */
#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefWowMoment.h"

namespace Tavrel
{
struct GameModeHero
{
    enum class HealthType
    {
        Lives,
        Bar,
        Invulnerable
    };
    struct Health
    {
        void Bind(JsonSerializer& json);

        HealthType type = HealthType::Lives;
        int lives = 1;
        int maxLives = 1;
        DefRef<DefHealth> barHealth;
    };
    struct Velocity : VelocityRamp
    {
        void Bind(JsonSerializer& json);

        bool isCustom = false; // false: the hero's own speeds
    };
    void Bind(JsonSerializer& json);

    bool canShoot = true;
    Health health;
    Velocity velocity;
    DefRef<DefPowerup> powerup;
    DefRef<DefEntity> vehicle;
    Footsteps footsteps;
};

struct GameModeWaves
{
    void Bind(JsonSerializer& json);

    std::vector<DefLabWaveSection> sections;
    // The braces set all four times to 0; without them a new mode would hold indeterminate values.
    std::array<float, 4> tierTimes{};
    std::vector<DefRef<DefWave>> startWaves;
    WavesType startWavesType = WavesType::Dodge;
    std::vector<DefRef<DefWave>> waves;
    WavesType wavesType = WavesType::Dodge;
    bool hasCustomTimeAfterCondition = true;
    float timeAfterCondition = 0;
};

struct GameModeScore
{
    void Bind(JsonSerializer& json);

    // The flags are separate from their values: duration is 2 even while hasDuration is false, so
    // the value alone doesn't tell whether the rule is on.
    bool hasDuration = false;
    float duration = 2;
    int maxScore = 0;
    bool countsRemainingHealth = false;
    int remainingHealthPercent = 100;
    bool countsTimeSurvived = false;
    float timeSurvivedMaxTime = 10;
    int timeSurvivedPercent = 100;
    bool countsActions = false;
    int actionMaxScore = 300;
    int actionPercent = 100;
};

struct GameModeFinish
{
    void Bind(JsonSerializer& json);

    // The conditions are independent flags, so a mode can set several at once. Initially none of
    // them is set, while isTimeUpWin is already true.
    bool whenHeroDies = false;
    bool whenTimeIsUp = false;
    bool isTimeUpWin = true;
    bool whenLastWaveFinished = false;
    bool whenMaxScoreReached = false;
    DefRef<DefEntity> spawnOnWin;
    DefRef<DefEntity> spawnOnTimeout;
    DefRef<DefEntity> spawnOnGameOver;
};

struct GameModeWorld
{
    void Bind(JsonSerializer& json);

    bool hasObjectCollisions = false;
    DefRef<DefBackground> backgroundDefault;
    std::vector<DefRef<DefBackground>> backgrounds;
    DefRef<DefMusicTrack> music;
    DefRef<DefSoundCue> ambientSoundCue;
};

struct GameModeCounter
{
    void Bind(JsonSerializer& json);

    AsciiString id;
    bool isEnabled = false;
    Picture icon;
    bool hasMax = false;
    int maxValue = 1;
};

struct GameModeUi
{
    void Bind(JsonSerializer& json);

    AsciiString title; // keys in the text tables
    AsciiString description;
    Picture icon;
    Picture hudHead;
};

// A run with its own rules: an arcade game or a challenge.
class DefGameMode : public DefRecord
{
public:
    enum class PlayMode
    {
        Arcade,
        Challenge
    };

    void Bind(JsonSerializer& json) override;
    bool IsArcade() const { return playMode == PlayMode::Arcade; }
    bool IsChallenge() const { return playMode == PlayMode::Challenge; }

    DefRef<DefEntity> startEntity;
    GameModeHero hero;
    GameModeWaves waves;
    GameModeScore score;
    GameModeFinish finish;
    GameModeWorld world;
    bool showsTimer = false;
    bool isTimerCountdown = false;
    // Each mode has three counters, used or not; isEnabled starts as false, so a new mode has none
    // switched on.
    std::array<GameModeCounter, 3> counters;
    GameModeUi ui;
    std::array<int, 4> medalScores{}; // bronze to platinum
    PlayMode playMode = PlayMode::Arcade;
    bool showsBossHealth = false;
    VerticalLimits verticalLimits;
};

class DefGameModesList : public DefList<DefGameMode>
{
public:
    bool isArcadeEnabled = true;

private:
    void BindSettings(JsonSerializer& json) override;
};
// Names DefGameModesList as the list type for this record, so that code going through DefListOf
// can reach isArcadeEnabled. It must be visible before DefListOf is first used with DefGameMode.
template <>
struct DefListOf<DefGameMode>
{
    using Type = DefGameModesList;
};
}
