/*
 * Loads localised texts and finds them by key. A header file holds the keys and possibly a list of
 * languages, and each language has a file with its texts. Load reads the header, derives the
 * language files' paths from the header's path, and lets LoadLanguage choose and read one of them.
 * Find then searches the keys and follows a key's index into the texts. When the device's language
 * changes, only the texts are loaded again, while the keys stay.
 */
#include "engine/ui/files/StringTable.h"

#include "engine/core/BinaryReader.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr uint32_t NewestVersion = 3;
// Must match what the loops below read: a key has offset, length and size with 4 bytes each, 24
// skipped bytes and a 4-byte index, which makes 40. A text has three numbers of 4 bytes, which
// makes 12.
constexpr size_t KeyRecordSize = 40;
constexpr size_t TextRecordSize = 12;
const char* const DefaultLanguage = "en";

// A file's texts, addressed by the offsets in its records.
class TextPool
{
public:
    explicit TextPool(std::span<const std::byte> bytes) : all(AsText(bytes)) {}

    AsciiString At(uint32_t offset, uint32_t size)
    {
        taken += size;
        // Compares the size with what is left after the offset, so that no sum can overflow. In a
        // pool of 100 bytes, offset 90 with size 20 fails because only 10 are left. A failure
        // gives an empty text and leaves a mark that the loaders check once at the end.
        if (offset <= all.size() && size <= all.size() - offset && taken <= MaxText)
            return AsciiString(all.substr(offset, size));
        isDamaged = true;
        return {};
    }
    AsciiString At(uint32_t offset) // up to the next NUL
    {
        const size_t end = offset < all.size() ? all.find('\0', offset) : std::string_view::npos;
        // Without a NUL the size becomes one more than the pool has, for example 101 of 100, so
        // that the other overload reports the damage.
        return At(offset, end == std::string_view::npos ? uint32_t(all.size()) + 1 : uint32_t(end) - offset);
    }
    bool IsDamaged() const { return isDamaged; }

private:
    static constexpr uint64_t MaxText = 32 << 20; // prevents damaged files from using the whole pool for each record

    std::string_view all;
    uint64_t taken = 0;
    bool isDamaged = false;
};

// Old files contain the records before the pool, new ones after it.
struct Sections
{
    std::span<const std::byte> pool;
    std::span<const std::byte> records;
    uint32_t count = 0;
};

Sections ReadSections(BinaryReader& reader, uint32_t version, uint32_t dataSize, size_t recordSize)
{
    Sections sections;
    if (version >= 2)
    {
        sections.pool = reader.ReadBytes(reader.ReadU32());
        sections.count = reader.ReadCount(recordSize);
        sections.records = reader.ReadBytes(sections.count * recordSize);
        return sections;
    }
    sections.count = reader.ReadCount(recordSize);
    sections.records = reader.ReadBytes(sections.count * recordSize);
    // In old files the data size covers the 4 bytes of the count, the records and the pool. Ten
    // text records use 4 + 120 = 124 bytes, so a data size of 200 leaves 76 for the pool. The
    // comparison has to come before the subtraction, which would wrap around.
    const size_t used = sections.records.size() + sizeof(uint32_t);
    if (dataSize < used)
        reader.Fail();
    else
        sections.pool = reader.ReadBytes(dataSize - used);
    return sections;
}

AsciiString GetAskedLanguage(const AsciiString& wanted)
{
    return wanted.IsEmpty() ? AsciiString(DeviceProperties::GetInstance().Get(DeviceProperties::LANGUAGE)) : wanted;
}
}

bool StringTable::Load(const AsciiString& headerPath, const AsciiString& wanted, const AsciiString& fallbackLanguage,
                       FileSystem::RootId newRoot)
{
    // Also removes an earlier registration as observer and resets the identity, so that CheckHead
    // accepts a new set of files.
    Clear();
    root = newRoot;
    // Searches a lower-case copy, but the position is used in the original path. The last match
    // counts, so a folder called "headers" does no harm.
    const size_t header = headerPath.ToLower().View().rfind("header");
    if (header == std::string_view::npos || !ReadHeaderFile(headerPath))
        return false;
    pathPrefix = headerPath.Substring(0, header);
    // Skips the 6 letters of "header". "ui/TextsHeader.bin" gives "ui/Texts" and ".bin", and the
    // suffix "en" then leads to "ui/Textsen.bin".
    pathSuffix = headerPath.Substring(header + 6);

    // Happens before the texts are loaded, so a later change of language can still bring texts if
    // this first attempt fails.
    DeviceProperties::GetInstance().AddObserver(DeviceProperties::LANGUAGE, {this, &StringTable::OnLanguageChanged});
    isObserving = true;
    return LoadLanguage(wanted, fallbackLanguage);
}

bool StringTable::LoadLanguage(const AsciiString& wanted, const AsciiString& fallbackLanguage)
{
    lastFallbackLanguage = fallbackLanguage;
    // Without a list in the header, the asked language and English are the only candidates.
    if (!areLanguagesListed)
        languages = {Language::WithTag(GetAskedLanguage(wanted)), Language::WithTag(DefaultLanguage)};
    const AsciiString* chosen = FindChosenSuffix(wanted);
    language = chosen ? FindSuffix(*chosen) : ChooseLanguage(wanted, fallbackLanguage);
    const AsciiString suffix = chosen ? *chosen : languages[language].suffix;
    if (ReadTexts(suffix))
        return true;
    // One more attempt with the default file, unless that is the one that has just failed. If it
    // fails too, the texts stay empty and Find returns null for every key.
    const AsciiString other = areLanguagesListed ? fileChoice.defaultSuffix : AsciiString(DefaultLanguage);
    if (other.IsEmpty() || other == suffix || !ReadTexts(other))
        return false;
    language = FindSuffix(other);
    return true;
}

const AsciiString* StringTable::FindChosenSuffix(const AsciiString& wanted) const
{
    // The asked language goes before the default one. The result points into the map, not into
    // this temporary list, and is valid until the map changes.
    for (const AsciiString& asked : {GetAskedLanguage(wanted), fileChoice.defaultLanguage})
        if (const auto found = fileChoice.suffixes.find(asked); found != fileChoice.suffixes.end())
            return &found->second;
    return nullptr;
}

// Returns the number of languages if none has this suffix, so check the result before using it as
// an index.
size_t StringTable::FindSuffix(const AsciiString& suffix) const
{
    const auto found = std::find_if(languages.begin(), languages.end(),
                                    [&](const Language& entry) { return entry.suffix.EqualsNoCase(suffix); });
    return size_t(found - languages.begin());
}

bool StringTable::ReadTexts(const AsciiString& suffix)
{
    // ReadLanguageFile appends, so the previous language's texts have to go first, even if the new
    // file turns out to be missing.
    texts.clear();
    return ReadLanguageFile(pathPrefix + suffix + pathSuffix);
}

void StringTable::Clear()
{
    if (isObserving)
        DeviceProperties::GetInstance().RemoveObserver(DeviceProperties::LANGUAGE,
                                                       {this, &StringTable::OnLanguageChanged});
    isObserving = false;
    identity = {};
    keys.clear();
    languages.clear();
    texts.clear();
}

const AsciiString* StringTable::Find(std::string_view key) const
{
    // Works only if the header file lists its keys in ascending order, since nothing here sorts
    // them.
    const auto found =
        std::lower_bound(keys.begin(), keys.end(), key,
                         [](const Key& entry, std::string_view wanted) { return entry.text.View() < wanted; });
    // The search returns the first key that isn't lower, which can be a different one. The index
    // is checked because a language file can have fewer texts than the header expects. The
    // returned pointer is valid only until the texts are loaded again.
    if (found == keys.end() || found->text != key || found->textIndex >= texts.size())
        return nullptr;
    return &texts[found->textIndex];
}

bool StringTable::CheckHead(BinaryReader& reader, uint32_t& version, uint32_t& dataSize)
{
    version = reader.ReadU32();
    const auto found = reader.ReadBytes(identity.size());
    dataSize = reader.ReadU32();
    if (reader.HasFailed() || version > NewestVersion)
        return false;
    // An empty identity means that no head has been accepted since Clear. The header is read first
    // and sets it; the language files then have to match it.
    if (identity == Identity{})
        std::copy(found.begin(), found.end(), identity.begin());
    return std::equal(found.begin(), found.end(), identity.begin());
}

bool StringTable::ReadHeaderFile(const AsciiString& path)
{
    const auto bytes = FileSystem::GetInstance().Load(path, root);
    if (!bytes)
    {
        Log("{0}: the texts' header is missing", path);
        return false;
    }
    BinaryReader reader(*bytes);
    uint32_t version = 0;
    uint32_t dataSize = 0;
    const bool isKnown = CheckHead(reader, version, dataSize);
    const Sections sections = ReadSections(reader, version, dataSize, KeyRecordSize);
    TextPool pool(sections.pool);

    BinaryReader records(sections.records);
    for (uint32_t i = 0; i < sections.count && !reader.HasFailed(); ++i)
    {
        const uint32_t offset = records.ReadU32();
        records.ReadU32(); // length in characters
        const uint32_t size = records.ReadU32();
        records.Skip(24); // two more texts that the game doesn't use
        keys.push_back({pool.At(offset, size), records.ReadU32()});
    }

    const uint32_t languageCount = version >= 2 ? reader.ReadCount(2 * sizeof(uint32_t)) : 0;
    languages.resize(languageCount);
    // The offsets are stored by column: first all tags, then all suffixes and, from version 3 on,
    // all display names. For three languages, the first three numbers are tags and the next three
    // suffixes. Older files show the tag as display name.
    for (Language& entry : languages)
        entry.tag = entry.displayName = pool.At(reader.ReadU32());
    for (Language& entry : languages)
        entry.suffix = pool.At(reader.ReadU32());
    if (version >= 3)
        for (Language& entry : languages)
            entry.displayName = pool.At(reader.ReadU32());

    if (!isKnown || reader.HasFailed() || pool.IsDamaged())
    {
        Log("{0}: the texts' header is damaged", path);
        keys.clear();
        languages.clear();
        return false;
    }
    areLanguagesListed = !languages.empty();
    return true;
}

bool StringTable::ReadLanguageFile(const AsciiString& path)
{
    const auto bytes = FileSystem::GetInstance().Load(path, root);
    if (!bytes)
    {
        Log("{0}: the texts are missing", path);
        return false;
    }
    BinaryReader reader(*bytes);
    uint32_t version = 0;
    uint32_t dataSize = 0;
    const bool isOfThisSet = CheckHead(reader, version, dataSize);
    // Version 3 has one more number here. It isn't used, but has to be read so that the sections
    // start at the right place.
    if (version == 3)
        reader.ReadU32();
    const Sections sections = ReadSections(reader, version, dataSize, TextRecordSize);
    TextPool pool(sections.pool);
    BinaryReader records(sections.records);
    for (uint32_t i = 0; i < sections.count && !reader.HasFailed(); ++i)
    {
        // Read in a statement of its own because the order in which function arguments are
        // evaluated is unspecified, and the fields must be read in file order.
        const uint32_t offset = records.ReadU32();
        records.ReadU32();
        texts.push_back(pool.At(offset, records.ReadU32()));
    }
    if (isOfThisSet && !reader.HasFailed() && !pool.IsDamaged())
        return true;
    Log(isOfThisSet || reader.HasFailed() ? "{0}: the texts are damaged" : "{0}: these texts belong to other keys",
        path);
    texts.clear();
    return false;
}

size_t StringTable::ChooseLanguage(const AsciiString& wanted, const AsciiString& fallbackLanguage) const
{
    std::vector<LanguageTag> available;
    // Maps positions in the filtered list back to the full one. If only "en" and "fr" of "de",
    // "en", "fr" are allowed, this is {1, 2}, and a match at position 1 gives language 2.
    std::vector<size_t> indices;
    for (size_t i = 0; i < languages.size(); ++i)
    {
        const bool isAllowed = allowedTags.empty() ||
                               std::find(allowedTags.begin(), allowedTags.end(), languages[i].tag) != allowedTags.end();
        if (auto tag = isAllowed ? LanguageTag::Parse(languages[i].tag) : std::nullopt)
        {
            available.push_back(std::move(*tag));
            indices.push_back(i);
        }
    }

    for (const AsciiString& name : {GetAskedLanguage(wanted), fallbackLanguage})
    {
        // Some systems return "es_MX".
        auto tag = LanguageTag::Parse(name.ReplaceChar('_', '-'));
        // A name that can't be parsed counts as English, so English can win before the fallback
        // language is tried.
        if (!tag)
            tag = LanguageTag::Parse(DefaultLanguage);
        // The subtraction needs a pointer into the available list itself, not to a copy of a tag.
        if (const LanguageTag* best = tag->BestMatch(available))
            return indices[size_t(best - available.data())];
    }
    return 0;
}

// Replaces the language that was asked for in Load, even if that wasn't the device's, but keeps
// its fallback.
void StringTable::OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&,
                                    const std::string& changed)
{
    LoadLanguage(AsciiString(changed), lastFallbackLanguage);
}
}
