#pragma once

#include "game/defs/DefWave.h"

#include <optional>

namespace Tavrel
{
// A wave, queued or current.
struct WaveInstance
{
    DefRef<DefWave> wave = {};          // null: ends at once
    std::optional<WavesType> kind = {}; // unset for waves of rides and power-ups
    bool isBoss = false;
    bool isPreBoss = false;
    bool opensWowMoment = false;

    // While current
    std::vector<WaveElement> elements = {};          // the remaining ones
    std::vector<WaveCustomVisualElement> drawn = {}; // the same for waves drawn on a plan
    std::vector<int> spawned = {};                   // serials
    float time = 0;
    bool isFlipped = false;
    float randomPause = 0; // until a random wave's next element
    int randomLeft = 0;
    bool counts = true;      // towards the completed waves
    bool isFinished = false; // its condition is met; it ends after a short wait
    float timeSinceFinished = 0;
};
}
