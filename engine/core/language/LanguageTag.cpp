/*
 * Splits language tags into parts and finds the available tag that suits a wanted one best. Parse
 * looks for the whole text among the old tags, else reads it part by part, then replaces outdated
 * parts and sorts the lists. BestMatch maximizes a copy of the wanted tag and keeps the available
 * tag with the lowest MatchScore. The comparison relies on the sorted lists and on going from the
 * most specific parts to the most general.
 */
#include "engine/core/language/LanguageTag.h"

#include "engine/core/language/LanguageData.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// An old tag and the parts it stands for. Empty parts stay empty in the result.
struct OldTag
{
    const char* tag;
    const char* language;
    const char* extlang;
    const char* variant;
    // If false, the parsed tag isn't marked as grandfathered and is compared by its parts alone.
    bool staysWhole = true;
};

// Parsed tags keep pointers to these literals, which last as long as the program.
constexpr OldTag OldTags[] = {
    {"en-GB-oed", "en", "gb", ""},
    {"i-ami", "ami", "", ""},
    {"i-bnn", "bnn", "", ""},
    {"i-default", "", "", "", false},
    {"i-enochian", "", "", ""},
    {"i-hak", "hak", "", ""},
    {"i-klingon", "tlh", "", ""},
    {"i-lux", "lb", "", ""},
    {"i-mingo", "", "", ""},
    {"i-navajo", "nv", "", ""},
    {"i-pwn", "pwn", "", ""},
    {"i-tao", "tao", "", ""},
    {"i-tay", "tay", "", ""},
    {"i-tsu", "tsu", "", ""},
    {"sgn-BE-FR", "sfb", "", ""},
    {"sgn-BE-NL", "vgt", "", ""},
    {"sgn-CH-DE", "sgg", "", ""},
    {"art-lojban", "jbo", "", ""},
    {"cel-gaulish", "cel", "", "gaulish"},
    {"no-bok", "nb", "", ""},
    {"no-nyn", "nn", "", ""},
    {"zh-guoyu", "cmn", "", ""},
    {"zh-hakka", "hak", "", ""},
    {"zh-min", "zh", "min", ""},
    {"zh-min-nan", "nan", "", ""},
    {"zh-xiang", "hsn", "", ""},
};

bool IsLetter(char c) { return ToLowerAscii(c) >= 'a' && ToLowerAscii(c) <= 'z'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetterOrDigit(char c) { return IsLetter(c) || IsDigit(c); }

// Reads a tag's subtags one by one.
class Cursor
{
public:
    explicit Cursor(std::string_view text) : left(text) {}

    bool IsAtEnd() const { return left.empty(); }

    // Takes the next subtag if its length and characters fit. If not, nothing is consumed, so the
    // caller can try the same subtag as the next kind of part.
    template <typename Kind>
    std::optional<AsciiString> Take(size_t shortest, size_t longest, Kind isAllowed)
    {
        // Without a dash, find gives npos and the subtag is all that is left. Two dashes in a row
        // give an empty subtag, which is refused because each caller asks for at least one
        // character.
        const std::string_view subtag = left.substr(0, left.find('-'));
        if (subtag.size() < shortest || subtag.size() > longest ||
            !std::all_of(subtag.begin(), subtag.end(), isAllowed))
            return {};
        const bool isLast = subtag.size() == left.size();
        if (!isLast && subtag.size() + 1 == left.size())
            return {}; // a tag can't end with a dash
        // Drops the dash too, unless this was the last subtag.
        left.remove_prefix(subtag.size() + !isLast);
        return AsciiString(subtag);
    }

    std::optional<AsciiString> TakeVariant()
    {
        // Four characters are enough only after a leading digit, as in "1996".
        const bool startsWithDigit = !left.empty() && IsDigit(left.front());
        return Take(startsWithDigit ? 4 : 5, 8, IsLetterOrDigit);
    }

private:
    std::string_view left;
};

bool ReadOldTag(LanguageTag& tag)
{
    // Compares the whole text, so "zh-min-nan" isn't taken for "zh-min".
    const auto old = std::find_if(std::begin(OldTags), std::end(OldTags),
                                  [&](const OldTag& row) { return tag.text.EqualsNoCase(std::string_view(row.tag)); });
    if (old == std::end(OldTags))
        return false;
    tag.language = old->language;
    tag.extlang = old->extlang;
    if (*old->variant)
        tag.variants.push_back(old->variant);
    tag.grandfathered = old->staysWhole ? old->tag : nullptr;
    return true;
}

// With a shortest length of 2 this stops before the next single letter, which starts another
// extension. With 1 it takes single letters as well, so private use runs to the end of the tag.
void TakeAll(Cursor& cursor, size_t shortest, LanguageTag::Subtags& subtags)
{
    while (auto subtag = cursor.Take(shortest, 8, IsLetterOrDigit))
        subtags.push_back(std::move(*subtag));
}

// The parts have a fixed order and all but the language may be absent. In "zh-Hant-TW", "Hant" is
// too long for an extlang, so it is left for the script, and "TW" becomes the region.
bool ReadParts(LanguageTag& tag)
{
    Cursor cursor(tag.text);
    const auto takeInto = [&](AsciiString& part, size_t shortest, size_t longest, auto isAllowed)
    {
        if (auto taken = cursor.Take(shortest, longest, isAllowed))
            part = std::move(*taken);
        return !part.IsEmpty();
    };

    // Such a tag has no language; the loop for single letters below reads all of it.
    const bool isPrivate = tag.text.StartsWithNoCase("x-");
    if (!isPrivate)
    {
        if (!takeInto(tag.language, 2, 8, IsLetter))
            return false;
        if (tag.language.GetLength() <= 3)
            takeInto(tag.extlang, 3, 3, IsLetter);
        takeInto(tag.script, 4, 4, IsLetter);
        // The region is two letters or three digits, as in "es-419".
        if (!takeInto(tag.region, 2, 2, IsLetter))
            takeInto(tag.region, 3, 3, IsDigit);
        while (auto variant = cursor.TakeVariant())
            tag.variants.push_back(std::move(*variant));
    }
    while (const auto singleton = cursor.Take(1, 1, IsLetterOrDigit))
    {
        const char letter = ToLowerAscii((*singleton)[0]);
        LanguageTag::Subtags subtags;
        TakeAll(cursor, letter == 'x' ? 1 : 2, subtags);
        // A single letter must introduce something: "en-u" is refused.
        if (subtags.empty())
            return false;
        (letter == 'x' ? tag.privateUse : tag.extensions[letter]) = std::move(subtags);
    }
    // Whatever fitted no part is still there and makes the tag invalid, such as "foo" in
    // "en-US-foo".
    return cursor.IsAtEnd();
}

// The result of comparing two tags, from their most specific parts to the language
struct Comparison
{
    uint32_t distance = 0;
    bool hasMatched = false; // from here on the available tag must have every part

    // Adds the missing subtags to the distance and tells whether they may be missing. That is so
    // until a more specific part has matched. An available tag may thus be more general than the
    // wanted one, but not have gaps.
    bool MayLack(size_t count)
    {
        distance += uint32_t(count);
        return count == 0 || !hasMatched;
    }

    // Both lists are sorted and compared from the end.
    bool CompareLists(const LanguageTag::Subtags& wanted, const LanguageTag::Subtags& available)
    {
        // Wanted a, b, c against an available a: c and b are missing, then a matches, for a
        // distance of 2. Against an available c, that matches first, so the missing b rules the
        // tag out.
        auto offered = available.rbegin();
        for (auto asked = wanted.rbegin(); asked != wanted.rend(); ++asked)
        {
            if (offered != available.rend() && offered->EqualsNoCase(*asked))
            {
                hasMatched = true;
                ++offered;
            }
            else if (!MayLack(1))
                return false;
        }
        // Anything left over was offered but not wanted, so the tag is too specific.
        return offered == available.rend();
    }

    bool CompareExtensions(const LanguageTag& wanted, const LanguageTag& available)
    {
        for (const auto& [letter, subtags] : available.extensions)
            if (!wanted.extensions.contains(letter))
                return false;
        for (auto asked = wanted.extensions.rbegin(); asked != wanted.extensions.rend(); ++asked)
        {
            const auto offered = available.extensions.find(asked->first);
            if (offered == available.extensions.end())
            {
                // A missing extension counts with all its subtags, not as one part.
                if (!MayLack(asked->second.size()))
                    return false;
                continue;
            }
            if (!CompareLists(asked->second, offered->second))
                return false;
            hasMatched = true;
        }
        return true;
    }

    template <typename Equal>
    bool ComparePart(const AsciiString& wanted, const AsciiString& available, Equal isEqual)
    {
        // If both are empty the count is 0, which costs nothing and is fine even after a match.
        if (available.IsEmpty())
            return MayLack(!wanted.IsEmpty());
        hasMatched = true;
        return !wanted.IsEmpty() && isEqual(wanted, available);
    }
};

bool IsSame(const AsciiString& a, const AsciiString& b) { return a.EqualsNoCase(b); }
}

std::optional<LanguageTag> LanguageTag::Parse(const AsciiString& text)
{
    LanguageTag tag;
    tag.text = text;
    // Old tags go first because some, such as "i-klingon", start with a single letter that
    // ReadParts would refuse as a language.
    if (!ReadOldTag(tag) && !ReadParts(tag))
        return {};
    LanguageData::GetInstance().registry.Canonicalise(tag);
    // Sorting must follow the replacements, which can change variants. CompareLists needs both
    // tags in this same order.
    std::sort(tag.variants.begin(), tag.variants.end(), ComesBefore);
    std::sort(tag.privateUse.begin(), tag.privateUse.end(), ComesBefore);
    for (auto& [letter, subtags] : tag.extensions)
        std::sort(subtags.begin(), subtags.end(), ComesBefore);
    return tag;
}

void LanguageTag::Maximize()
{
    // Kept to see whether the script was filled in. Call this once per tag: a second call finds
    // the script already there and resets isScriptAssumed.
    const AsciiString before = script;
    LanguageData::GetInstance().likelySubtags.AddLikelySubtags(language, script, region);
    isScriptAssumed = !script.EqualsNoCase(before);
}

// For a wanted "zh-TW" whose script was assumed to be "Hant", an available "zh" scores 2, for
// region and script, and "zh-TW" scores 1. Had "Hant" been given, "zh-TW" wouldn't fit, because
// its region matches but its script is missing.
std::optional<uint32_t> LanguageTag::MatchScore(const LanguageTag& available) const
{
    // Parsed grandfathered tags point into OldTags, so equal pointers mean the same row.
    if (grandfathered && available.grandfathered &&
        (grandfathered == available.grandfathered || IsSame(language, available.language)))
        return 0;
    if (!IsSame(language, available.language))
        return {};

    Comparison comparison;
    const auto regionsMatch = [](const AsciiString& a, const AsciiString& b)
    { return LanguageData::GetInstance().regions.RegionsMatch(a, b); };
    // The order matters: each match forbids gaps in the more general parts compared after it.
    if (!comparison.CompareLists(privateUse, available.privateUse) || !comparison.CompareExtensions(*this, available) ||
        !comparison.CompareLists(variants, available.variants) ||
        !comparison.ComparePart(region, available.region, regionsMatch))
        return {};

    // The wanted script was only assumed, so a tag for the same region needn't have it.
    if (isScriptAssumed && available.script.IsEmpty())
        ++comparison.distance;
    else if (!comparison.ComparePart(script, available.script, IsSame))
        return {};
    if (!comparison.ComparePart(extlang, available.extlang, IsSame))
        return {};
    return comparison.distance;
}

const LanguageTag* LanguageTag::BestMatch(std::span<const LanguageTag> available) const
{
    // Works on a copy, so this tag keeps just the parts it was given. The available tags aren't
    // maximized.
    LanguageTag wanted = *this;
    wanted.Maximize();
    const LanguageTag* best = nullptr;
    uint32_t bestScore = 0;
    for (const LanguageTag& tag : available)
    {
        const auto score = wanted.MatchScore(tag);
        // At equal scores the tag with more parts wins, and after that the earlier one.
        if (score && (!best || *score < bestScore || (*score == bestScore && tag.CountParts() > best->CountParts())))
        {
            best = &tag;
            bestScore = *score;
        }
    }
    return best;
}

size_t LanguageTag::CountParts() const
{
    // For extensions the subtags count, not their letters.
    size_t count = !language.IsEmpty() + size_t(!extlang.IsEmpty()) + !script.IsEmpty() + !region.IsEmpty();
    for (const auto& [letter, subtags] : extensions)
        count += subtags.size();
    return count + variants.size() + privateUse.size();
}
}
