#pragma once

#include "engine/core/AsciiString.h"

#include <map>
#include <optional>
#include <span>
#include <vector>

namespace Tavrel
{
// The parts of a language tag, such as "pt-BR" or "zh-Hant-TW". Case never matters.
struct LanguageTag
{
    using Subtags = std::vector<AsciiString>;

    AsciiString text;                    // as given
    const char* grandfathered = nullptr; // set for old tags that have no parts
    AsciiString language;
    AsciiString extlang;
    AsciiString script;
    AsciiString region;
    Subtags variants;
    std::map<char, Subtags> extensions; // by their letter, in lower case
    Subtags privateUse;
    bool isScriptAssumed = false; // it was filled in by Maximize

    static std::optional<LanguageTag> Parse(const AsciiString& text); // replaces outdated parts

    void Maximize(); // fills in the likely language, script and region

    // How far an available tag is from this one, the wanted one: 1 for each missing part. Nothing if it doesn't
    // fit.
    std::optional<uint32_t> MatchScore(const LanguageTag& available) const;
    const LanguageTag* BestMatch(std::span<const LanguageTag> available) const; // null if none fits

private:
    size_t CountParts() const;
};
}
