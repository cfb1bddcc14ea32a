/*
 * Checks how language tags are parsed and matched with the available tables, and that cut data
 * files are refused. The fixture mounts the content folder, from which the last test loads the
 * data files.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/language/LanguageData.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
class Languages : public testing::Test
{
protected:
    Languages() { FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "languages", 0); }
    ~Languages() override { FileSystem::GetInstance().Unmount("languages"); }
};
}

TEST_F(Languages, PicksTheBestTableForTheDevice)
{
    std::vector<LanguageTag> available;
    for (const char* tag : {"en", "de", "es", "zh-Hans", "zh-Hant", "pt-BR", "es-419", "sr-Latn"})
        available.push_back(*LanguageTag::Parse(tag));

    struct
    {
        const char* device;
        const char* table;
    } const cases[] = {
        {"en-US", "en"},        {"de", "de"},    {"zh-TW", "zh-Hant"}, {"zh-CN", "zh-Hans"}, {"zh", "zh-Hans"},
        {"es-MX", "es-419"},    {"es-ES", "es"}, {"pt-BR", "pt-BR"},   {"pt-PT", "none"},    {"sr", "none"},
        {"sr-Latn", "sr-Latn"}, {"fr", "none"},  {"DE-at", "de"},      {"en-GB-oed", "en"},
    };
    // A shared language isn't enough. zh-TW gets zh-Hant because of its usual script, but pt-PT
    // doesn't accept pt-BR, and sr, usually Cyrillic, doesn't accept sr-Latn.
    for (const auto& [device, table] : cases)
    {
        const LanguageTag* best = LanguageTag::Parse(device)->BestMatch(available);
        EXPECT_EQ(best ? best->text : "none", table) << device;
    }
    const LanguageTag taiwan[] = {*LanguageTag::Parse("zh-TW")};
    EXPECT_TRUE(LanguageTag::Parse("zh-TW")->BestMatch(taiwan));
}

TEST_F(Languages, TagsAreParsedAndUpdated)
{
    // Outdated tags are replaced by their present form, and a language after zh- takes its place:
    // zh-yue-HK gives yue.
    EXPECT_EQ(LanguageTag::Parse("i-klingon")->language, "tlh");
    EXPECT_EQ(LanguageTag::Parse("zh-min-nan")->language, "nan");
    EXPECT_EQ(LanguageTag::Parse("iw")->language, "he");
    EXPECT_EQ(LanguageTag::Parse("zh-yue-HK")->language, "yue");
    // nedis and rozaj are the variants, co and phonebk belong to the extension u, and a is for
    // private use.
    const auto full = LanguageTag::Parse("sl-Latn-IT-nedis-rozaj-u-co-phonebk-x-a");
    ASSERT_TRUE(full);
    EXPECT_EQ(full->region, "IT");
    EXPECT_EQ(full->variants.size(), 2u);
    EXPECT_EQ(full->extensions.at('u').size(), 2u);
    EXPECT_EQ(full->privateUse.size(), 1u);
    for (const char* wrong : {"", "e", "en-", "en--US", "en_US", "en-toolongsubtag", "en-x"})
        EXPECT_FALSE(LanguageTag::Parse(wrong)) << wrong;
}

TEST_F(Languages, CutFilesAreRefused)
{
    const auto cut = [](const char* path, auto table)
    {
        const auto bytes = FileSystem::GetInstance().Load(path);
        ASSERT_TRUE(bytes);
        // The whole file has to be accepted first, or the refusals below would prove nothing.
        EXPECT_TRUE(table.Attach(*bytes));
        // Cuts at 0, 7, 14 and so on up to 595 bytes, so each file has to be longer than that.
        for (size_t size = 0; size < 600; size += 7)
            EXPECT_FALSE(table.Attach(std::span<const std::byte>(*bytes).first(size))) << path << " " << size;
    };
    cut("languages/likelysubtags.dat", LikelySubtagsTable());
    cut("languages/m49lookup.dat", RegionTable());
    cut("languages/language-subtag-registry.dat", LanguageRegistry());
}
