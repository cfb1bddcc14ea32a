#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/language/LanguageTag.h"
#include "engine/platform/ios/DeviceProperties.h"

#include <array>
#include <map>

namespace Tavrel
{
// The game's texts by key, in the display language: a header file with the keys and languages, and a file of texts per
// language. When the display language changes, tables update before any listener that was added later is notified.
class StringTable
{
public:
    struct Language
    {
        AsciiString tag;
        AsciiString displayName;
        AsciiString suffix; // suffix of its file name

        static Language WithTag(const AsciiString& tag) { return {tag, tag, tag}; }
    };

    // A project can choose the files for its texts.
    struct FileChoice
    {
        std::map<AsciiString, AsciiString> suffixes; // by device language; empty: uses those in the header
        AsciiString defaultLanguage;                 // for languages that aren't listed
        AsciiString defaultSuffix;                   // if the file of a language can't be read
    };

    StringTable() = default;
    StringTable(const StringTable&) = delete;
    StringTable& operator=(const StringTable&) = delete;
    ~StringTable() { Clear(); }

    // Loads "StringTables/x_header.str" and, for the language "en", "StringTables/x_en.str". An empty language means
    // the display language. Returns false if either file can't be read.
    bool Load(const AsciiString& headerPath, const AsciiString& language, const AsciiString& fallbackLanguage,
              FileSystem::RootId root = FileSystem::AnyRoot);
    bool LoadLanguage(const AsciiString& language, const AsciiString& fallbackLanguage);
    void SetFileChoice(FileChoice choice) { fileChoice = std::move(choice); }
    void SetAllowedLanguages(std::vector<AsciiString> tags) { allowedTags = std::move(tags); }
    void Clear();

    const AsciiString* Find(std::string_view key) const; // null if there is no such key
    const std::vector<Language>& GetLanguages() const { return languages; }
    const Language* GetLanguage() const { return language < languages.size() ? &languages[language] : nullptr; }

private:
    struct Key
    {
        AsciiString text;
        uint32_t textIndex;
    };
    using Identity = std::array<std::byte, 64>;

    bool ReadHeaderFile(const AsciiString& path);
    bool ReadLanguageFile(const AsciiString& path);
    bool CheckHead(class BinaryReader& reader, uint32_t& version, uint32_t& dataSize);
    bool ReadTexts(const AsciiString& suffix);
    const AsciiString* FindChosenSuffix(const AsciiString& wanted) const;
    size_t FindSuffix(const AsciiString& suffix) const;
    size_t ChooseLanguage(const AsciiString& wanted, const AsciiString& fallbackLanguage) const;
    void OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&, const std::string& language);

    Identity identity{};   // identifies the set of files; all zero until the first one is read
    std::vector<Key> keys; // sorted by their bytes
    std::vector<Language> languages;
    std::vector<AsciiString> texts;
    std::vector<AsciiString> allowedTags; // empty: all are allowed
    size_t language = 0;
    FileChoice fileChoice;
    AsciiString lastFallbackLanguage;
    AsciiString pathPrefix;
    AsciiString pathSuffix;
    FileSystem::RootId root = FileSystem::AnyRoot;
    bool areLanguagesListed = true; // old headers don't list the languages
    bool isObserving = false;
};
}
