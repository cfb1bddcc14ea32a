#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/language/LanguageTag.h"

namespace Tavrel
{
bool ComesBefore(const AsciiString& a, const AsciiString& b); // alphabetically, ignoring case

// The script and region that a language most likely has. Keys are "language", "language_script", "language_region" or
// "und_script".
class LikelySubtagsTable
{
public:
    bool Attach(std::span<const std::byte> file);
    void Clear() { entries.clear(); }
    // Fills in those that are empty, "Zzzz" or "ZZ".
    void AddLikelySubtags(AsciiString& language, AsciiString& script, AsciiString& region) const;

private:
    struct Entry
    {
        AsciiString key;
        AsciiString language;
        AsciiString script;
        AsciiString region;
    };
    const Entry* Find(const AsciiString& key) const;

    std::vector<Entry> entries; // sorted by key, ignoring case
};

// Which regions contain which others: countries, and the parts of the world, which have numbers.
class RegionTable
{
public:
    bool Attach(std::span<const std::byte> file);
    bool RegionsMatch(const AsciiString& a, const AsciiString& b) const; // equal, or one contains the other

private:
    static constexpr uint16_t Unknown = 0xFFFF;

    uint16_t GetCode(const AsciiString& region) const;
    bool Contains(uint16_t region, uint16_t inner) const;

    std::map<AsciiString, uint16_t> codes; // by two upper-case letters
    std::multimap<uint16_t, uint16_t> parents;
};

// The register of subtags, with the new names of outdated ones
class LanguageRegistry
{
public:
    bool Attach(std::span<const std::byte> file);
    void Canonicalise(LanguageTag& tag) const;
    AsciiString ReplaceTag(const AsciiString& text) const; // a whole tag

private:
    struct Entry
    {
        AsciiString type;
        AsciiString subtag;
        AsciiString tag;
        std::vector<AsciiString> prefixes;
        AsciiString preferred;
    };
    const Entry* Find(std::string_view type, const AsciiString& subtag, size_t longest) const;
    bool Replace(std::string_view type, AsciiString& subtag, size_t longest) const;
    bool CanonicaliseOnce(LanguageTag& tag) const;

    std::vector<Entry> entries;
};

// The three tables, loaded from the "languages" folder on first use. If a file is missing, its table is empty and tags
// are compared as they are.
struct LanguageData
{
    static const LanguageData& GetInstance();

    LikelySubtagsTable likelySubtags;
    RegionTable regions;
    LanguageRegistry registry;
};
}
