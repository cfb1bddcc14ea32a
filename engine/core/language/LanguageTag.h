#pragma once

#include "engine/core/AsciiString.h"

#include <map>
#include <optional>
#include <span>
#include <vector>

namespace Tavrel
{
// A language as tags name it ("pt-BR", "zh-Hant-TW"), in its parts. Letter case never counts.
struct LanguageTag
{
    using Subtags = std::vector<AsciiString>;

    AsciiString text;                    // as given
    const char* grandfathered = nullptr; // set for an old tag that is known only as a whole
    AsciiString language;
    AsciiString extlang;
    AsciiString script;
    AsciiString region;
    Subtags variants;
    std::map<char, Subtags> extensions; // by their letter, in lower case
    Subtags privateUse;
    bool isScriptAssumed = false; // it was filled in by Maximize

    static std::optional<LanguageTag> Parse(const AsciiString& text); // with outdated parts renewed

    void Maximize(); // fills in the likely language, script and region

    // How far an available tag is from this one, which is wanted: each part that it lacks counts 1. Nothing when it
    // doesn't serve.
    std::optional<uint32_t> MatchScore(const LanguageTag& available) const;
    const LanguageTag* BestMatch(std::span<const LanguageTag> available) const; // null when none serves

private:
    size_t CountParts() const;
};
}
