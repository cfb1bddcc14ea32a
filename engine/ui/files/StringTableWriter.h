#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// Converts the translators' CSV table into the files for StringTable. The first row contains the languages ("KEY", then
// "en: English", "de: Deutsch"...), each other row a key and its texts. Empty texts are taken from the first language.
struct StringTableFiles
{
    struct File
    {
        AsciiString suffix; // "header", or the language's suffix
        FileBytes bytes;
    };
    std::vector<File> files;
    std::vector<AsciiString> problems; // with line numbers; if there are any, no files are created
};

StringTableFiles WriteStringTable(std::string_view csv);
}
