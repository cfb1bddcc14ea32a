#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/DefWave.h"
#include "game/defs/RandomBag.h"

#include <map>

namespace Tavrel
{
class DefGameMode;

// What a run draws its waves from. No family and no variation comes twice in a row while there is another.
class WaveBags
{
public:
    void Build(const std::vector<DefLabWaveSection>& sections, bool hasWeights); // all that was drawn is forgotten

    std::optional<WavesType> DrawSection(const std::vector<WavesType>& excluded); // to dodge, to shoot, or coins
    const DefWaveFamily* DrawFamily(WavesType section);                           // null when there is none
    const DefWave* DrawWave(const DefWaveFamily& family, int tier);               // null when it lacks that tier

private:
    static constexpr size_t SectionCount = size_t(WavesType::Miniboss) + 1;

    RandomBag<WavesType> sections;
    std::array<RandomBag<const DefWaveFamily*>, SectionCount> families;
    std::map<const DefWaveFamily*, RandomBag<size_t>> variations;
};
}
