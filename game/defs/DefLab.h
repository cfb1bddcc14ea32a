#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// The waves of one type that a run can choose from.
struct DefLabWaveSection
{
    void Bind(JsonSerializer& json);

    AsciiString name = "no_name";
    WavesType type = WavesType::Dodge;
    int weight = 100;
    std::vector<DefRef<DefWaveFamily>> waveFamilies;
};

// The waves for a special moment.
struct DefLabWaveSet
{
    void Bind(JsonSerializer& json);

    DefRef<DefMusicTrack> music;
    DefRef<DefWave> preWave;
    std::vector<DefRef<DefWave>> waves;
};

enum class SpecialWaves
{
    Elite,
    Pinata,
    Miniboss,
    Boss
};

// A laboratory: a level of the game, up to its boss.
class DefLab : public DefRecord
{
public:
    DefLab();
    void Bind(JsonSerializer& json) override;

    const DefLabWaveSet* GetSpecialWaves(SpecialWaves kind) const; // null for unknown kinds

    // The progress that the lab expects, counted in "days": one for each upgrade, 28 for each jetpack. Endless runs
    // expect nothing.
    int GetUpgradeLevel(bool isEndlessRun) const;
    // The factor for the enemies' strength when the player has that jetpack.
    float GetImprovementFactor(int upgradeLevel, int playerLevel) const;
    int GetProgressDay(int upgradeLevel, int playerLosses, bool isHalved) const;
    // Lowers a jetpack's index and upgrades to what the lab expects.
    static void ClampProgress(int progressDay, bool isHalved, int& jetpack, int& upgrades);

    // Whether this jetpack, by its place in the list, is what the lab requires, or better. Until then, its enemies are
    // stronger.
    bool IsEnough(int jetpack, int upgrades) const;

    int enemyImprovement = 1;
    DefRef<DefJetpack> requiredJetpack;
    int requiredJetpackUpgrades = 0;
    int minibossKudosPercentMin = 100;
    int minibossKudosPercentMax = 100;
    int cinematicWaveKudosPercent = 0;
    DefRef<DefWave> cinematicWave;
    DefRef<DefWave> preBossWave;
    int bossKudos = 1; // the boss comes at this score
    DefRef<DefWave> bossWave;
    bool isBoss = false;
    bool hasBossHealthBar = false;
    DefRef<DefBackground> backgroundDefault;
    DefRef<DefBackground> backgroundIntro;
    DefRef<DefBackground> bossBackground;
    std::vector<DefRef<DefBackground>> backgrounds;
    std::vector<DefLabWaveSection> waveSections;
    std::array<DefLabWaveSet, 4> specialWaves; // by SpecialWaves
    std::vector<DefRef<DefEntity>> populationEntities;
    DefRef<DefMusicTrack> music;
    DefRef<DefMusicTrack> preBossMusic;
    DefRef<DefMusicTrack> bossMusic;
    DefRef<DefSoundCue> ambientSoundCue; // heard behind everything
    Footsteps footsteps;
    Picture bossIcon;
    AsciiString bossName; // keys in the text tables
    AsciiString name;
    AsciiString actNumber;
    DefRef<DefDialogue> mapDialogue;
    Picture mapIcon;
    DefRef<DefSprite> mapBossSprite;
    AsciiString mapBossAnim;
    AsciiString mapBossAnimDefeated;
    Picture mapBackground;
    bool allowsItemSpawner = true;
};

struct DifficultyStep
{
    void Bind(JsonSerializer& json);

    int tier = 0;
    int kudosPercent = 0;
    int completedWaves = 0;
    RangeRule wowMoment;
    RangeRule powerup;
    RangeRule special;
};

// How the difficulty adapts to players who die often or never.
struct DifficultyControl
{
    void Bind(JsonSerializer& json);

    int enemiesMultiplierPercent = 0;
    int enemiesMultiplierLowPercent = 0;
    int enemiesMultiplierLowPercentMax = 0;
    int enemiesMultiplierKudosPercent = 0;
    int reviveDecreasePercent = 0;
    int reviveDecreaseNumWaves = 0;
    int reviveDecreaseTimesHeroSpeed = 0;
    std::vector<DifficultyStep> steps;
};

struct EndlessLabEntry
{
    void Bind(JsonSerializer& json);

    DefRef<DefLab> lab;
    int storyLabNeeded = 0;
    AsciiString name;
    Picture picture;
    Picture backing;
    Picture icon;
};

// How endless runs change the lab and the difficulty.
struct EndlessLabs
{
    void Bind(JsonSerializer& json);

    Vector2 wavesRangeToChangeLab;
    Vector2 wavesRangeToChangeTier;
    std::array<float, 5> tierWeights{};
    std::array<float, 4> specialTypeWeights{}; // by SpecialWaves
    std::vector<EndlessLabEntry> labs;
};

enum class KudosUiMode
{
    Bar,
    Numeric
};

// All labs, and the rules that are the same in all runs.
class DefLabsList : public DefList<DefLab>
{
public:
    const DefLab* GetStoryLab(int index) const;   // clamped; null without any labs
    int IndexOfStoryLab(const DefLab* lab) const; // 0 for other labs
    int GetStoryLabCount() const { return int(storyLabs.size()); }

    DefRef<DefEntity> hero;
    DefRef<DefSprite> healthBar;
    DefRef<DefSprite> healthBarElite;
    DefRef<DefRenderLayer> healthBarLayer;
    KudosUiMode kudosUiMode = KudosUiMode::Bar;
    DifficultyControl difficultyMustDie;
    DifficultyControl difficultyMustLive;
    DifficultyControl difficultyEndless;
    DefRef<DefLoot> loot;
    RangeRule lootInterval; // seconds
    DefRef<DefWave> wowMomentWave;
    DefRef<DefEntity> powerupEntity;
    DefRef<DefEntity> powerupSelectionEntity;
    DefRef<DefWave> powerupSelectionWave;
    DefRef<DefMusicTrack> musicEnd;
    DefRef<DefSoundCue> reviveTimerTickDown;
    DefRef<DefSoundCue> reviveTimeUp;
    DefRef<DefSoundCue> resultsScoreBarLoop;
    DefRef<DefSoundCue> resultsScoreBarStop;
    DefRef<DefSoundCue> resultsXpProgress;
    DefRef<DefSoundCue> arcadeResultsSparkle;
    float musicEndSoundCueTime = 0;
    std::vector<DefRef<DefLab>> storyLabs;
    EndlessLabs endless;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefLab>
{
    using Type = DefLabsList;
};
}
