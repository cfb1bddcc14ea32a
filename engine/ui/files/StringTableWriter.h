#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// Turns a table of texts, as translators keep it, into the files that StringTable reads. The table is CSV: its first
// row names the languages ("KEY", then "en: English", "de: Deutsch"...), each further row has a key and its text in
// each. A text that is empty is taken from the first language.
struct StringTableFiles
{
    struct File
    {
        AsciiString suffix; // "header" or the language's
        FileBytes bytes;
    };
    std::vector<File> files;
    std::vector<AsciiString> problems; // each with its line; there are no files then
};

StringTableFiles WriteStringTable(std::string_view csv);
}
