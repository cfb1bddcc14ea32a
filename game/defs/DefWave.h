#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// Comes at a place or at a time.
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
        Entity, // where the entity puts itself
        RandomHeightAndRightOffset
    };

    void Bind(JsonSerializer& json);

    SpawnPosition spawnPosition = SpawnPosition::RandomHeight;
    DefRef<DefEntity> entity;
    int probability = 1;
    float offsetX = 0;
};

// Drawn by its author on a plan of the wave.
struct WaveCustomVisualElement
{
    void Bind(JsonSerializer& json);

    DefRef<DefEntity> entity;
    DefRef<DefCoinPattern> coinPattern;
    float x = 0;
    float y = 0;
};

// A burst of enemies and coins, scripted or random.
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
    enum class VisualType // what the x of the plan means
    {
        Time,
        Space
    };

    void Bind(JsonSerializer& json) override;

    // Where an element of the plan comes out. The logic view is the size of the screen in the world's units.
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
    float width = 100;
    VisualType customVisualType = VisualType::Time;
    float timeStretch = 1;
    float spaceStretch = 1;
    float heightSnapSize = 34;
    bool randomFlipY = false;
    std::vector<WaveElement> elements;
    std::vector<WaveRandomElement> elementsRandom;
    std::vector<WaveCustomVisualElement> elementsCustomVisual;
};

class DefWavesList : public DefList<DefWave>
{
public:
    // How the points of a wave are shared out: for the time it lasts, and for what is destroyed.
    struct Kudos
    {
        int timePercent = 50;
        int killPercent = 50;
    };

    const Kudos& GetKudos(WavesType type) const { return kudos[std::min(size_t(type), kudos.size() - 1)]; }

private:
    void BindSettings(JsonSerializer& json) override;

    std::array<Kudos, 6> kudos; // by WavesType
};
template <>
struct DefListOf<DefWave>
{
    using Type = DefWavesList;
};

// The waves that may take each other's place: each variation has one for every degree of difficulty.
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
