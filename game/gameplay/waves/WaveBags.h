#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/DefWave.h"
#include "game/defs/RandomBag.h"

#include <map>

namespace Tavrel
{
class DefGameMode;

// Random choice of waves. Neither a family nor a variation comes twice in a row if there is another.
class WaveBags
{
public:
    void Build(const std::vector<DefLabWaveSection>& sections, bool hasWeights); // starts afresh

    std::optional<WavesType> DrawSection(const std::vector<WavesType>& excluded);
    const DefWaveFamily* DrawFamily(WavesType section);             // null if there is none
    const DefWave* DrawWave(const DefWaveFamily& family, int tier); // null if it has none for that tier

private:
    static constexpr size_t SectionCount = size_t(WavesType::Miniboss) + 1;

    RandomBag<WavesType> sections;
    std::array<RandomBag<const DefWaveFamily*>, SectionCount> families;
    std::map<const DefWaveFamily*, RandomBag<size_t>> variations;
};
}
