/*
 * Reads three binary tables about language tags and answers lookups in them: likely subtags,
 * regions that contain each other, and replacements for outdated subtags. GetInstance loads each
 * table from its file under a lock and tries again on later calls until it succeeds. The Attach
 * methods read counts and offsets first, then resolve the offsets against a pool of NUL-terminated
 * texts. Since files may be damaged, offsets are checked against the data and repeated references
 * are limited by MaxEntries.
 */
#include "engine/core/language/LanguageData.h"

#include "engine/core/BinaryReader.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <charconv>

namespace Tavrel
{
namespace
{
// Far more than the world has. A small damaged file could refer to its parts again and again, and never end.
constexpr size_t MaxEntries = 1 << 18;

// The text at this position, up to its NUL or the pool's end; empty beyond that
std::string_view TextAt(std::span<const std::byte> pool, size_t offset)
{
    // If no NUL follows, find gives npos, and the length is still large enough for substr to stop
    // at the pool's end.
    const std::string_view all = AsText(pool);
    return offset < all.size() ? all.substr(offset, all.find('\0', offset) - offset) : std::string_view();
}

void ClearWhenUnknown(AsciiString& subtag, std::string_view unknown)
{
    if (subtag.EqualsNoCase(unknown))
        subtag.Clear();
}

void FillIn(AsciiString& subtag, const AsciiString& likely)
{
    if (subtag.IsEmpty())
        subtag = likely;
}
}

// A text that begins another comes first, so "en" is before "en_US". Folding to lower case also
// puts '_' before the letters, which upper case would not. The keys in the likely subtags file
// must have this same order, or the binary search in Find misses them.
bool ComesBefore(const AsciiString& a, const AsciiString& b)
{
    return std::lexicographical_compare(a.View().begin(), a.View().end(), b.View().begin(), b.View().end(),
                                        [](char x, char y) { return ToLowerAscii(x) < ToLowerAscii(y); });
}

// After the four-byte mark come a count, that many records of two 16-bit offsets, and the pool.
// The first offset is the key's; the second is that of three texts in a row: language, script and
// region. Entries are added only after the records are known to be complete, so a failure leaves
// the table empty.
bool LikelySubtagsTable::Attach(std::span<const std::byte> file)
{
    Clear();
    BinaryReader reader(file);
    if (AsText(reader.ReadBytes(4)) != "LSt\1")
        return false;
    const uint16_t count = reader.ReadU16();
    BinaryReader records(reader.ReadBytes(size_t(count) * 4));
    if (reader.HasFailed())
        return false;
    const auto pool = reader.ReadBytes(reader.GetLeft());
    for (uint16_t i = 0; i < count; ++i)
    {
        const AsciiString key(TextAt(pool, records.ReadU16()));
        size_t at = records.ReadU16();
        // Each call moves on past one text and its NUL, so the order of the calls decides which
        // part is which. With "en", "Latn" and "US" from offset 10, the texts start at 10, 13 and
        // 18. Beyond the pool the texts are empty.
        const auto next = [&]
        {
            const std::string_view text = TextAt(pool, at);
            at += text.size() + 1;
            return AsciiString(text);
        };
        const AsciiString language = next();
        const AsciiString script = next();
        entries.push_back({key, language, script, next()});
    }
    return true;
}

const LikelySubtagsTable::Entry* LikelySubtagsTable::Find(const AsciiString& key) const
{
    // lower_bound gives the first entry that isn't before the key, which may be a different one,
    // so the key is compared again.
    const auto found =
        std::lower_bound(entries.begin(), entries.end(), key,
                         [](const Entry& entry, const AsciiString& wanted) { return ComesBefore(entry.key, wanted); });
    return found != entries.end() && found->key.EqualsNoCase(key) ? &*found : nullptr;
}

// Tries the most telling key first: language and region, then language and script, then the
// language alone, then "und_" and the script. Parts already given are kept, even where the entry
// found says otherwise. For "zh" with region "TW", the entry "zh_TW" is tried before "zh", so the
// script can depend on the region. A region alone finds nothing.
void LikelySubtagsTable::AddLikelySubtags(AsciiString& language, AsciiString& script, AsciiString& region) const
{
    // Must come before the lookup: otherwise "Zzzz" would become part of a key, and FillIn would
    // take it for a given script.
    ClearWhenUnknown(script, "Zzzz");
    ClearWhenUnknown(region, "ZZ");

    const Entry* found = nullptr;
    if (!language.IsEmpty() && !region.IsEmpty())
    {
        if (!script.IsEmpty())
            return;
        found = Find(language + "_" + region);
    }
    if (!found && !language.IsEmpty() && !script.IsEmpty())
        found = Find(language + "_" + script);
    if (!found && !language.IsEmpty())
        found = Find(language);
    if (!found && !script.IsEmpty())
        found = Find(AsciiString("und_") + script);
    if (!found)
        return;
    FillIn(language, found->language);
    FillIn(script, found->script);
    FillIn(region, found->region);
}

// Reads letter codes, containment records and lists of parents, in that order. The parents are
// only stored once everything was read, so after a failure just the codes need clearing.
bool RegionTable::Attach(std::span<const std::byte> file)
{
    codes.clear();
    parents.clear();
    BinaryReader reader(file);
    // Any other mark is taken for the other byte order. The next number must be 1, and since 1
    // read in the wrong order is 256, this also catches a wrong choice.
    reader.SetByteOrder(reader.ReadU32() == 0x01020304 ? BinaryReader::NativeOrder : 0);
    if (reader.ReadU16() != 1)
        return false;
    reader.ReadU16();

    for (uint16_t left = reader.ReadU16(); left > 0 && !reader.HasFailed(); --left)
    {
        const AsciiString letters(AsText(reader.ReadBytes(2)));
        codes[letters] = reader.ReadU16();
    }
    // Tells which regions contain the region "code". If first is 0xFFFF, second is its one parent.
    // Otherwise its parents are the lists entries from first up to, but not including, second: 2
    // and 5 mean lists[2], lists[3] and lists[4].
    struct Containment
    {
        uint16_t code, first, second;
    };
    std::vector<Containment> containments;
    for (uint16_t left = reader.ReadU16(); left > 0 && !reader.HasFailed(); --left)
    {
        const uint16_t code = reader.ReadU16();
        const uint16_t first = reader.ReadU16();
        containments.push_back({code, first, reader.ReadU16()});
    }
    std::vector<uint16_t> lists;
    for (uint16_t left = reader.ReadU16(); left > 0 && !reader.HasFailed(); --left)
        lists.push_back(reader.ReadU16());
    if (reader.HasFailed())
    {
        codes.clear();
        return false;
    }

    for (const auto& [code, first, second] : containments)
    {
        if (first == 0xFFFF)
            parents.emplace(code, second);
        // Many records may name the same long range, so the number of parents is limited as well
        // as the index. Beyond the limit further list parents are dropped and the table still
        // counts as loaded.
        for (size_t i = first; first != 0xFFFF && i < second && i < lists.size() && parents.size() < MaxEntries; ++i)
            parents.emplace(code, lists[i]);
    }
    return true;
}

// A text that is a number throughout stands for itself, so "419" gives 419 without a lookup.
// Others, including numbers too large for 16 bits, are looked up as letters, and give Unknown if
// they aren't found.
uint16_t RegionTable::GetCode(const AsciiString& region) const
{
    uint16_t number = Unknown;
    const std::string_view text = region;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size())
        return number;
    const auto found =
        std::find_if(codes.begin(), codes.end(), [&](const auto& code) { return code.first.EqualsNoCase(region); });
    return found == codes.end() ? Unknown : found->second;
}

// Walks from the inner region up through its parents, nearest first. A region contains itself,
// because the walk starts with inner. If 276 has the parent 155 and that has 150, then 150
// contains 276.
bool RegionTable::Contains(uint16_t region, uint16_t inner) const
{
    std::vector<bool> isKnown(UINT16_MAX + size_t(1)); // a damaged file may have a circle
    std::vector<uint16_t> reached{inner};
    // Goes by index because reached grows inside the loop, which could make iterators invalid.
    for (size_t i = 0; i < reached.size(); ++i)
    {
        if (reached[i] == region)
            return true;
        const auto [first, last] = parents.equal_range(reached[i]);
        for (auto parent = first; parent != last; ++parent)
            if (!isKnown[parent->second])
            {
                isKnown[parent->second] = true;
                reached.push_back(parent->second);
            }
    }
    return false;
}

bool RegionTable::RegionsMatch(const AsciiString& a, const AsciiString& b) const
{
    const uint16_t first = GetCode(a);
    const uint16_t second = GetCode(b);
    // Two regions unknown to the table, or compared before it is loaded, can still be equal as
    // text. If just one is known, they don't match.
    if (first == Unknown && second == Unknown)
        return a.EqualsNoCase(b);
    return first != Unknown && second != Unknown && (Contains(first, second) || Contains(second, first));
}

// The file is a chain of sections that refer to each other by index: types name ranges of records,
// records name ranges of fields, and fields name one text or a range of values. The sections are
// read whole before any index is followed, because the pool with the texts comes last.
bool LanguageRegistry::Attach(std::span<const std::byte> file)
{
    entries.clear();
    BinaryReader reader(file);
    if (reader.ReadU32() != 0x01020304)
        return false;
    reader.Skip(8);

    const auto readSection = [&](size_t wordsEach)
    {
        // Sections are kept as plain words, so an index into one must be multiplied by the words
        // in each item. Reading stops at the first failure, whatever the count says.
        std::vector<uint16_t> words;
        const size_t count = reader.ReadU16() * wordsEach;
        for (size_t i = 0; i < count && !reader.HasFailed(); ++i)
            words.push_back(reader.ReadU16());
        return words;
    };
    const auto types = readSection(3);
    const auto ranges = readSection(2);
    const auto fields = readSection(3);
    const auto values = readSection(1);
    const auto pool = reader.ReadBytes(reader.ReadU16());
    if (reader.HasFailed())
        return false;

    // Counts the records, fields and texts visited, not just those kept, so that ranges which
    // overlap or repeat can't keep the loops going.
    size_t textsRead = 0;
    const auto readField = [&](Entry& entry, size_t field)
    {
        const AsciiString name(TextAt(pool, fields[field]));
        std::vector<AsciiString> texts;
        // With 0xFFFF the last word is the offset of a single text. Otherwise the last two words
        // are a range: 3 and 6 mean values[3] to values[5].
        if (fields[field + 1] == 0xFFFF)
            texts.emplace_back(TextAt(pool, fields[field + 2]));
        else
            for (size_t i = fields[field + 1]; i < fields[field + 2] && i < values.size(); ++i)
                texts.emplace_back(TextAt(pool, values[i]));
        // The 1 makes a field without texts count too.
        textsRead += 1 + texts.size();
        if (texts.empty())
            return;
        if (name.EqualsNoCase(std::string_view("subtag")))
            entry.subtag = texts.front();
        else if (name.EqualsNoCase(std::string_view("tag")))
            entry.tag = texts.front();
        else if (name.EqualsNoCase(std::string_view("preferred-value")))
            entry.preferred = texts.front();
        else if (name.EqualsNoCase(std::string_view("prefix")))
            entry.prefixes = std::move(texts);
    };
    // A type with the words 1 and 3 covers records 1 and 2, which are the words 2 to 5 of ranges.
    for (size_t type = 0; type < types.size(); type += 3)
        for (size_t range = types[type + 1] * size_t(2); range < types[type + 2] * size_t(2) && range < ranges.size();
             range += 2)
        {
            if (++textsRead > MaxEntries)
                return false;
            Entry entry;
            entry.type = AsciiString(TextAt(pool, types[type]));
            for (size_t field = ranges[range] * size_t(3);
                 field < ranges[range + 1] * size_t(3) && field < fields.size() && textsRead <= MaxEntries; field += 3)
                readField(entry, field);
            // The lookups serve to find a replacement, so a record without one is of no use and
            // would only make the searches longer.
            if (!entry.preferred.IsEmpty())
                entries.push_back(std::move(entry));
        }
    return true;
}

const LanguageRegistry::Entry* LanguageRegistry::Find(std::string_view type, const AsciiString& subtag,
                                                      size_t longest) const
{
    // An empty subtag must find nothing, or an absent part would match records that have no
    // subtag. Replacements over the longest length are passed over, since they wouldn't fit the
    // part they are meant for.
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [&](const Entry& entry)
                                    {
                                        return !subtag.IsEmpty() && entry.subtag.EqualsNoCase(subtag) &&
                                               entry.type.EqualsNoCase(type) && entry.preferred.GetLength() <= longest;
                                    });
    return found == entries.end() ? nullptr : &*found;
}

bool LanguageRegistry::Replace(std::string_view type, AsciiString& subtag, size_t longest) const
{
    const Entry* better = Find(type, subtag, longest);
    // A replacement equal to the subtag is no change. Reporting it as one would make Canonicalise
    // repeat until its limit.
    if (!better || better->preferred.EqualsNoCase(subtag))
        return false;
    subtag = better->preferred;
    return true;
}

// Makes at most one change and tells whether it did, so that each new value is looked up again
// from the start. The extlang goes first because it can replace the language: "zh-yue" becomes
// "yue" if the register lists "zh" as a prefix of that extlang. With another language before it,
// the extlang stays.
bool LanguageRegistry::CanonicaliseOnce(LanguageTag& tag) const
{
    if (const Entry* extlang = Find("extlang", tag.extlang, 8))
        if (std::any_of(extlang->prefixes.begin(), extlang->prefixes.end(),
                        [&](const AsciiString& prefix) { return prefix.EqualsNoCase(tag.language); }))
        {
            tag.language = extlang->preferred;
            tag.extlang.Clear();
            return true;
        }
    return Replace("language", tag.language, 8) || Replace("script", tag.script, 4) ||
           Replace("region", tag.region, 3) ||
           std::any_of(tag.variants.begin(), tag.variants.end(),
                       [&](AsciiString& variant) { return Replace("variant", variant, 8); });
}

void LanguageRegistry::Canonicalise(LanguageTag& tag) const
{
    constexpr int MaxChanges = 32; // in a damaged file, names may replace each other in a circle
    // The limit is for all parts of the tag together. If two names replace each other, the 32nd
    // change brings back the first one.
    for (int changes = 0; changes < MaxChanges && CanonicaliseOnce(tag); ++changes)
    {
    }
}

AsciiString LanguageRegistry::ReplaceTag(const AsciiString& text) const
{
    const auto found =
        std::find_if(entries.begin(), entries.end(),
                     [&](const Entry& entry) { return !entry.tag.IsEmpty() && entry.tag.EqualsNoCase(text); });
    return found == entries.end() ? text : found->preferred;
}

const LanguageData& LanguageData::GetInstance()
{
    // The tables and their flags are shared by all callers and change only under the mutex. Once
    // its flag is set, a table isn't attached again.
    static LanguageData data;
    static std::mutex mutex;
    static bool hasLikelySubtags, hasRegions, hasRegistry;

    // Missing files are looked for again, because languages may be needed before the bundle is mounted.
    const auto load = [](bool& isLoaded, auto& table, const char* path)
    {
        if (isLoaded)
            return;
        const auto bytes = FileSystem::GetInstance().Load(path);
        // A damaged file leaves the flag unset, so it is read again on each call; LogOnce keeps
        // that from filling the log.
        isLoaded = bytes && table.Attach(*bytes);
        if (bytes && !isLoaded)
            LogOnce("{0}: the language data is damaged", path);
    };
    std::lock_guard lock(mutex);
    load(hasLikelySubtags, data.likelySubtags, "languages/likelysubtags.dat");
    load(hasRegions, data.regions, "languages/m49lookup.dat");
    load(hasRegistry, data.registry, "languages/language-subtag-registry.dat");
    return data;
}
}
