#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/language/LanguageTag.h"
#include "engine/platform/ios/DeviceProperties.h"

#include <array>
#include <map>

namespace Tavrel
{
// The game's texts by key, in the display language: one header file with the keys and languages, and a file of texts
// for each language. It changes its texts when the display language does, before anyone who asked to be told later.
class StringTable
{
public:
    struct Language
    {
        AsciiString tag;
        AsciiString displayName;
        AsciiString suffix; // of its file

        static Language WithTag(const AsciiString& tag) { return {tag, tag, tag}; }
    };

    // A project may tell itself from which files its texts come.
    struct FileChoice
    {
        std::map<AsciiString, AsciiString> suffixes; // by the device's language; empty: as the header says
        AsciiString defaultLanguage;                 // for those that aren't among them
        AsciiString defaultSuffix;                   // when a language's file can't be read
    };

    StringTable() = default;
    StringTable(const StringTable&) = delete;
    StringTable& operator=(const StringTable&) = delete;
    ~StringTable() { Clear(); }

    // "StringTables/x_header.str" with the language "en" also reads "StringTables/x_en.str". Without a language the
    // display language is taken. False if either file can't be read.
    bool Load(const AsciiString& headerPath, const AsciiString& language, const AsciiString& fallbackLanguage,
              FileSystem::RootId root = FileSystem::AnyRoot);
    bool LoadLanguage(const AsciiString& language, const AsciiString& fallbackLanguage);
    void SetFileChoice(FileChoice choice) { fileChoice = std::move(choice); }
    void SetAllowedLanguages(std::vector<AsciiString> tags) { allowedTags = std::move(tags); }
    void Clear();

    const AsciiString* Find(std::string_view key) const; // null if the table doesn't have it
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

    Identity identity{};   // of the set; all zero until its first file is read
    std::vector<Key> keys; // sorted by their bytes
    std::vector<Language> languages;
    std::vector<AsciiString> texts;
    std::vector<AsciiString> allowedTags; // all when there are none
    size_t language = 0;
    FileChoice fileChoice;
    AsciiString lastFallbackLanguage;
    AsciiString pathPrefix;
    AsciiString pathSuffix;
    FileSystem::RootId root = FileSystem::AnyRoot;
    bool areLanguagesTold = true; // old headers don't
    bool isObserving = false;
};
}
