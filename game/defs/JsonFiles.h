#pragma once

#include "engine/core/FileSystem.h"

#include <jansson.h>

namespace Tavrel
{
struct JsonRelease
{
    void operator()(json_t* value) const { json_decref(value); }
};
using JsonPtr = std::unique_ptr<json_t, JsonRelease>;

// Records, tables and saves are scrambled, so that nobody changes them by accident. The same call scrambles and
// restores. `position` is the offset of the bytes in their file.
void ScrambleData(std::span<std::byte> bytes, size_t position = 0);

// Files of the bundle
std::optional<FileBytes> LoadData(const AsciiString& path, bool isScrambled = true);
JsonPtr LoadJson(const AsciiString& path, bool isScrambled = true); // null when it is missing or invalid

// Files in the player's folder "save". They are written completely or not at all.
JsonPtr LoadSaveJson(const AsciiString& name, bool isScrambled = true);
bool SaveJson(const AsciiString& name, const json_t* value, bool isScrambled = true);

// A downloaded file is stored with its published checksum, and downloaded again when that changes.
bool IsDownloadCurrent(const AsciiString& name, std::string_view checksum);
bool SaveDownload(const AsciiString& name, std::span<const std::byte> bytes, std::string_view checksum);

JsonPtr ParseJson(std::string_view text, const AsciiString& name); // logs errors with the name and the line
AsciiString WriteJson(const json_t* value, size_t indent = 2);     // empty on failure
}
