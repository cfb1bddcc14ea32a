/*
 * Loads and saves JSON and raw data through the FileSystem. Loading goes from the file to its
 * bytes, through ScrambleData if they are scrambled, and on to ParseJson; saving takes the reverse
 * path from WriteJson. Bundle files may come from any root, while saves and downloads use the
 * folder "save". A missing file gives an empty result or a null JsonPtr, so callers must test
 * before use.
 */
#include "game/defs/JsonFiles.h"

#include "engine/core/Hash.h"
#include "engine/core/Log.h"

#include <array>

namespace Tavrel
{
namespace
{
// A linear congruential generator fills the table at compile time. Other constants or another
// length would make files scrambled with this table unreadable.
constexpr auto MakeScrambleTable()
{
    std::array<std::byte, 255> table{};
    uint32_t state = 0x5EEDF122;
    for (std::byte& entry : table)
    {
        state = state * 1664525 + 1013904223;
        entry = std::byte(state >> 24);
    }
    return table;
}
constexpr auto ScrambleTable = MakeScrambleTable();

FileSystem::RootId SaveFolder() { return HashName("save"); }

std::optional<FileBytes> LoadFrom(const AsciiString& path, bool isScrambled, FileSystem::RootId root)
{
    std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path, root);
    if (bytes && isScrambled)
        ScrambleData(*bytes);
    return bytes;
}

JsonPtr LoadJsonFrom(const AsciiString& path, bool isScrambled, FileSystem::RootId root)
{
    // Must outlive the parsing, which works on these bytes; jansson copies what it keeps.
    const std::optional<FileBytes> bytes = LoadFrom(path, isScrambled, root);
    return bytes ? ParseJson(AsText(*bytes), path) : nullptr;
}
}

void ScrambleData(std::span<std::byte> bytes, size_t position)
{
    // Position 300 starts at entry 45, so a part of a file can be restored without the bytes
    // before it.
    size_t entry = position % ScrambleTable.size();
    for (std::byte& byte : bytes)
    {
        byte ^= ScrambleTable[entry];
        entry = entry + 1 == ScrambleTable.size() ? 0 : entry + 1;
    }
}

std::optional<FileBytes> LoadData(const AsciiString& path, bool isScrambled)
{
    return LoadFrom(path, isScrambled, FileSystem::AnyRoot);
}

JsonPtr LoadJson(const AsciiString& path, bool isScrambled)
{
    return LoadJsonFrom(path, isScrambled, FileSystem::AnyRoot);
}

JsonPtr LoadSaveJson(const AsciiString& name, bool isScrambled)
{
    return LoadJsonFrom(name, isScrambled, SaveFolder());
}

bool SaveJson(const AsciiString& name, const json_t* value, bool isScrambled)
{
    AsciiString text = WriteJson(value);
    // Stops before Save, so a failed conversion doesn't replace the stored file.
    if (text.IsEmpty())
        return false;
    const std::span<std::byte> bytes = std::as_writable_bytes(std::span(text.GetBuffer(), text.GetLength()));
    if (isScrambled)
        ScrambleData(bytes);
    return FileSystem::GetInstance().Save(name, bytes, SaveFolder());
}

bool IsDownloadCurrent(const AsciiString& name, std::string_view checksum)
{
    const auto stored = FileSystem::GetInstance().Load(name + ".crc", SaveFolder());
    return (stored ? AsText(*stored) : std::string_view()) == checksum;
}

bool SaveDownload(const AsciiString& name, std::span<const std::byte> bytes, std::string_view checksum)
{
    FileSystem& files = FileSystem::GetInstance();
    // The checksum goes last: if the data can't be saved, the stored checksum isn't replaced, and
    // the new one still counts as not downloaded.
    return files.Save(name, bytes, SaveFolder()) && files.Save(name + ".crc", checksum, SaveFolder());
}

JsonPtr ParseJson(std::string_view text, const AsciiString& name)
{
    json_error_t error;
    // An empty view may have a null pointer, which jansson rejects as a wrong argument; an empty
    // string gives an ordinary parse error.
    JsonPtr value(json_loadb(text.empty() ? "" : text.data(), text.size(), 0, &error));
    if (!value)
        Log("{0}, line {1}: this isn't valid JSON: {2}", name, error.line, error.text);
    return value;
}

AsciiString WriteJson(const json_t* value, size_t indent)
{
    // Nine significant digits are enough to restore a float exactly.
    const size_t flags = (indent ? JSON_INDENT(indent) : JSON_COMPACT) | JSON_REAL_PRECISION(9);
    const auto append = [](const char* characters, size_t count, void* text)
    {
        static_cast<AsciiString*>(text)->Append({characters, count});
        return 0;
    };
    AsciiString text;
    // The callback may have appended part of the text before the failure.
    if (json_dump_callback(value, append, &text, flags) != 0)
        text.Clear();
    return text;
}
}
