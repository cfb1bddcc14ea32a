/*
 * Writes string tables from CSV text into a folder in memory, loads them back and looks up texts
 * by key. The fixture mounts that folder before a test and removes it afterwards; tests replace
 * files in it to imitate old, mismatched or damaged ones. The language comes from a global device
 * property, which a loaded table follows without being loaded again.
 */
#include "engine/ui/files/StringTable.h"

#include "engine/core/BinaryWriter.h"
#include "engine/core/FileRoots.h"
#include "engine/ui/files/StringTableWriter.h"
#include "tests/support/TestDevice.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
// A language can have a display name after a colon. QUOTE covers doubled quotation marks and a
// comma within a cell, and its empty cells stand for missing translations.
constexpr const char* Csv = R"(KEY,en: English,de: Deutsch,es,zh-Hant
OK_BTN,OK,Gut,Vale,好
QUOTE,"He said ""pop"", twice",,,
ABORT,Stop,Halt,Para,停
)";

class StringTables : public testing::Test
{
protected:
    StringTables()
    {
        auto root = MakeMemoryRoot();
        for (StringTableFiles::File& file : WriteStringTable(Csv).files)
            root->Add("stringtables/menu_" + file.suffix + ".str", std::move(file.bytes));
        // Taken before the root is moved into the file system, which owns it from then on. Tests
        // can still add or replace files through it while it is mounted.
        files = root.get();
        FileSystem::GetInstance().Mount(std::move(root), "strings", 0);
        FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "strings", 0);
        // The property is global, and tests change it.
        DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, "en");
    }
    ~StringTables() override { FileSystem::GetInstance().Unmount("strings"); }

    static std::string Text(const StringTable& table, const char* key)
    {
        const AsciiString* text = table.Find(key);
        // Find gives null for an unknown key, from which no string may be built.
        return text ? text->CString() : "none";
    }

    TestDevice device;
    MemoryRoot* files;
    // The files were added in lower case, so loading this path also shows that case doesn't matter
    // in file names.
    static constexpr const char* Header = "StringTables/menu_header.str";
};
}

TEST_F(StringTables, FollowsTheDisplayLanguage)
{
    StringTable table;
    ASSERT_TRUE(table.Load(Header, "", "en"));
    EXPECT_EQ(Text(table, "QUOTE"), "He said \"pop\", twice");
    // Keys, unlike file names, are compared with their case.
    EXPECT_EQ(Text(table, "ok_btn"), "none");
    EXPECT_EQ(table.GetLanguages()[1].displayName, "Deutsch");
    // A region falls back to its language, written with either a hyphen or an underscore. zh_TW
    // has to lead to zh-Hant, the script used there, and an unknown language leads to English.
    for (auto [language, text] :
         {std::pair{"de-AT", "Gut"}, {"es_MX", "Vale"}, {"zh_TW", "好"}, {"fr", "OK"}, {"?", "OK"}})
    {
        DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, language);
        EXPECT_EQ(Text(table, "OK_BTN"), text) << language;
    }
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, "de");
    EXPECT_EQ(Text(table, "QUOTE"), "He said \"pop\", twice"); // not translated yet
}

TEST_F(StringTables, TakesTheFilesThatTheProjectChooses)
{
    StringTable table;
    // "de" is sent to the Spanish file. "fr" has "none" and so gets the last choice, zh-Hant. "en"
    // isn't listed, so "pt" stands in for it, whose entry names "de"; that result isn't looked up
    // again, or it would end at "es".
    table.SetFileChoice({{{"de", "es"}, {"fr", "none"}, {"pt", "de"}}, "pt", "zh-Hant"});
    ASSERT_TRUE(table.Load(Header, "", "en"));
    for (auto [language, text] : {std::pair{"de", "Vale"}, {"fr", "好"}, {"en", "Gut"}})
    {
        DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, language);
        EXPECT_EQ(Text(table, "OK_BTN"), text) << language;
    }
    EXPECT_EQ(table.GetLanguage()->tag, "de");
}

// Old header files don't list the languages.
TEST_F(StringTables, FindsTheRequestedLanguageInOldFiles)
{
    const auto write = [&](const AsciiString& name, std::string_view text, size_t numbersInRecord)
    {
        BinaryWriter body;
        body.WriteU32(1); // one record: start of the text, length in characters and in bytes
        // Entries 1 and 2 are the two lengths, equal because the texts are ASCII. Header records
        // have 10 numbers and those of a language 3, so "Fine" makes a body of 4 + 12 + 4 = 20
        // bytes.
        for (size_t i = 0; i < numbersInRecord; ++i)
            body.WriteU32(i == 1 || i == 2 ? uint32_t(text.size()) : 0);
        body.WriteBytes(std::as_bytes(std::span(text)));
        BinaryWriter file;
        file.WriteU32(1);
        file.WriteBytes(FileBytes(64, std::byte(7)));
        file.WriteU32(uint32_t(body.GetSize()));
        file.WriteBytes(body.GetBytes());
        files->Add("stringtables/old_" + name + ".str", file.TakeBytes());
    };
    write("header", "OK", 10);
    write("en", "Fine", 3);
    write("fr", "Bien", 3);
    StringTable table;
    // There is no Italian file, so the fallback "en" is used.
    for (const auto& [language, text] : {std::pair{"fr", "Bien"}, {"it", "Fine"}, {"en", "Fine"}})
    {
        ASSERT_TRUE(table.Load("stringtables/old_header.str", language, "en")) << language;
        EXPECT_EQ(Text(table, "OK"), text) << language;
    }
}

TEST_F(StringTables, RefusesWrongKeysAndDamagedFiles)
{
    StringTable table;
    // A copy, as the file is replaced next.
    const FileBytes texts = *files->Load("stringtables/menu_en.str");
    for (StringTableFiles::File& file : WriteStringTable("KEY,en\nOTHER,x\n").files)
        if (file.suffix == "en")
            files->Add("stringtables/menu_en.str", std::move(file.bytes));
    // The new file is intact but was written for the key OTHER, so its texts don't belong to this
    // header.
    EXPECT_FALSE(table.Load(Header, "en", "en"));
    EXPECT_EQ(Text(table, "OK_BTN"), "none");

    for (size_t size = 0; size < texts.size(); size += 3)
    {
        files->Add("stringtables/menu_en.str", FileBytes(texts.begin(), texts.begin() + std::ptrdiff_t(size)));
        EXPECT_FALSE(table.Load(Header, "en", "en")) << size;
    }
    FileBytes header = *files->Load(Header);
    for (size_t i = 72; i < header.size(); ++i)
    {
        // Starts from the intact header, so one byte differs at a time. Flipping the top bit can
        // turn a small count or offset into one above two thousand million. The result isn't
        // checked, since some damage may still leave a readable table.
        FileBytes damaged = header;
        damaged[i] ^= std::byte(0x80);
        files->Add(Header, std::move(damaged));
        table.Load(Header, "en", "en"); // mustn't read beyond the end of the file
    }
}

TEST_F(StringTables, ReportsMistakes)
{
    // Problems begin with the line in the text, counting the header as 1. The second one is the
    // surplus cell in the row of B.
    const auto problems = WriteStringTable("KEY,en\nA,1\nA,2\nB,1,2\n").problems;
    ASSERT_EQ(problems.size(), 2u);
    EXPECT_EQ(problems[0], "3: there is already a text A");

    // The rows below an open quotation mark are still read.
    const auto open = WriteStringTable("KEY,en\nA,\"1\nB,\"2\"\nB,3").problems;
    ASSERT_EQ(open.size(), 2u);
    EXPECT_TRUE(open[0].View().starts_with("2: A has a quotation mark"));
    EXPECT_EQ(open[1], "4: there is already a text B");
}
