#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// Appears at a certain place or time.
struct WaveElement
{
    enum class Type
    {
        Position,
        Time
    };

    void Bind(JsonSerializer& json);

    DefRef<DefEntity> entity;
    Type type = Type::Position;
    float x = 0;
    float y = 0;
    float time = 0;
};

struct WaveRandomElement
{
    enum class SpawnPosition
    {
        RandomHeight,
        Entity, // the entity decides
        RandomHeightAndRightOffset
    };

    void Bind(JsonSerializer& json);

    SpawnPosition spawnPosition = SpawnPosition::RandomHeight;
    DefRef<DefEntity> entity;
    int probability = 1;
    float offsetX = 0;
};

// A drawing on the wave's plan in the content editor.
struct WaveCustomVisualElement
{
    void Bind(JsonSerializer& json);

    DefRef<DefEntity> entity;
    DefRef<DefCoinPattern> coinPattern;
    float x = 0;
    float y = 0;
};

// A group of enemies and coins, scripted or random.
class DefWave : public DefRecord
{
public:
    enum class Type
    {
        CustomVisual,
        Custom,
        Random
    };
    enum class FinishCondition
    {
        SpawnFinished,
        AllDied,
        AllShownInView
    };
    enum class VisualType // what x means on the plan
    {
        Time,
        Space
    };

    void Bind(JsonSerializer& json) override;

    // The position in the world of an element on the plan. The logic view is the screen's size in world units.
    float GetTime(const WaveCustomVisualElement& element) const;
    float GetOffsetX(const WaveCustomVisualElement& element, Vector2 logicView) const;
    static float GetHeight(const WaveCustomVisualElement& element, bool isFlipped, Vector2 logicView);

    Type type = Type::CustomVisual;
    FinishCondition finishCondition = FinishCondition::SpawnFinished;
    float timeAfterFinishCondition = 0;
    float timeToIgnoreShoot = 0;
    int randomElementsMin = 5;
    int randomElementsMax = 5;
    float timeBetweenElementsMin = 1;
    float timeBetweenElementsMax = 1;
    VisualType customVisualType = VisualType::Time;
    float timeStretch = 1;
    float spaceStretch = 1;
    bool randomFlipY = false;
    std::vector<WaveElement> elements;
    std::vector<WaveRandomElement> elementsRandom;
    std::vector<WaveCustomVisualElement> elementsCustomVisual;
};

class DefWavesList : public DefList<DefWave>
{
public:
    // How much of a wave's points is paid over time. The rest is for what is destroyed.
    int GetTimePercent(WavesType type) const { return timePercents[std::min(size_t(type), timePercents.size() - 1)]; }

private:
    void BindSettings(JsonSerializer& json) override;

    std::array<int, 6> timePercents{50, 50, 50, 50, 50, 50}; // by WavesType
};
template <>
struct DefListOf<DefWave>
{
    using Type = DefWavesList;
};

// Waves that can replace each other. Each variation has one for every difficulty.
struct WaveFamilyVariation
{
    void Bind(JsonSerializer& json);

    AsciiString name;
    std::array<DefRef<DefWave>, 5> tiers;
};

class DefWaveFamily : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    std::vector<WaveFamilyVariation> variations;
};
}
