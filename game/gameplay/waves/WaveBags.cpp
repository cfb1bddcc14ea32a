/*
 * Keeps one random bag of sections, one of families for each section and one of variations for
 * each family, so that a wave is drawn in three steps. Build fills the first two, and DrawWave
 * fills the third when it first needs a family.
 */
#include "game/gameplay/waves/WaveBags.h"

namespace Tavrel
{
namespace
{
constexpr float UsualWeight = 100;
}

void WaveBags::Build(const std::vector<DefLabWaveSection>& newSections, bool hasWeights)
{
    *this = {};
    for (const DefLabWaveSection& section : newSections)
        for (const DefRef<DefWaveFamily>& family : section.waveFamilies)
            if (family && size_t(section.type) < SectionCount)
                families[size_t(section.type)].Add(family.Get(), {}, hasWeights ? float(section.weight) : UsualWeight);
    // Only these three can be drawn as a section; families of others, such as Miniboss, have to be
    // asked for by name.
    for (const WavesType type : {WavesType::Dodge, WavesType::Shoot, WavesType::Coins})
        if (!families[size_t(type)].IsEmpty())
            sections.Add(type, {}, UsualWeight);
}

std::optional<WavesType> WaveBags::DrawSection(const std::vector<WavesType>& excluded)
{
    return sections.Draw(excluded);
}

const DefWaveFamily* WaveBags::DrawFamily(WavesType section)
{
    return families[size_t(section)].Draw().value_or(nullptr);
}

const DefWave* WaveBags::DrawWave(const DefWaveFamily& family, int tier)
{
    RandomBag<size_t>& bag = variations[&family];
    if (bag.IsEmpty())
        for (size_t i = 0; i < family.variations.size(); ++i)
            bag.Add(i, {}, UsualWeight);
    const std::optional<size_t> variation = bag.Draw();
    return variation ? family.variations[*variation].tiers[size_t(std::clamp(tier, 0, 4))].Get() : nullptr;
}
}
