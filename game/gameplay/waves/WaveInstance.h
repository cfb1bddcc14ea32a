#pragma once

#include "game/defs/DefWave.h"

#include <optional>

namespace Tavrel
{
// A wave that waits or is played.
struct WaveInstance
{
    DefRef<DefWave> wave = {};          // none: it is over at once
    std::optional<WavesType> kind = {}; // none for waves that come with something else
    bool isBoss = false;
    bool isPreBoss = false;
    bool isPowerupSelection = false;
    bool opensWowMoment = false;

    // While it is played
    std::vector<WaveElement> elements = {};          // that are still to come
    std::vector<WaveCustomVisualElement> drawn = {}; // likewise
    std::vector<int> spawned = {};                   // serials
    float time = 0;
    bool isFlipped = false;
    float randomPause = 0; // until the next one of a random wave
    int randomLeft = 0;
    bool counts = true;      // as one that the hero has got through
    bool isFinished = false; // it waits a moment before the next one comes
    float timeSinceFinished = 0;
};
}
