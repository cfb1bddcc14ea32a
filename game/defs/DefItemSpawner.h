/*
 * Holds the data of an item spawner: the entities, a rate type with pairs of limits for waves,
 * time and lab percentage, and a limit for each run. The pairs are all stored, whatever the type.
 */
#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// Puts items into a run from time to time.
class DefItemSpawner : public DefRecord
{
public:
    enum class GameMode
    {
        Story,
        Endless
    };
    enum class RateType
    {
        WavesFinished,
        Time,
        LabProgress
    };
    enum class MaxPerRunType
    {
        None,
        Range,
        Infinite
    };

    void Bind(JsonSerializer& json) override;

    std::vector<DefRef<DefEntity>> entities;
    GameMode gameMode = GameMode::Story;
    RateType rateType = RateType::WavesFinished;
    // Minimum and maximum start equal, here and in the pairs below, so each initial range holds a
    // single value.
    int numWavesMin = 1;
    int numWavesMax = 1;
    float timeMin = 1;
    float timeMax = 1;
    int labPercentMin = 50;
    int labPercentMax = 50;
    MaxPerRunType maxPerRunType = MaxPerRunType::Range;
    int maxPerRunMin = 1;
    int maxPerRunMax = 1;
};
}
