/*
 * Checks the records of the game in two ways: the project's real content must have no faults, and
 * a small folder with faults made on purpose must be reported exactly where they stand.
 * CompiledRecords compiles a folder and keeps the errors. Where a test needs the loaded records,
 * it makes a GameContent afterwards and looks them up with GetDefs. Some tests also compare the
 * project's sources with each other as plain text.
 */
#include "engine/core/Csv.h"
#include "engine/core/Format.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameContent.h"
#include "tests/support/CompiledRecords.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>
#include <regex>
#include <set>
#include <sstream>

using namespace Tavrel;

namespace
{
// PROJECT_FOLDER is a string literal from the build, so the two parts are joined before the path
// is made.
const std::filesystem::path Content = PROJECT_FOLDER "/content";

// Takes a path inside the content folder or an absolute one, since joining with an absolute path
// drops what stands before it. A missing file gives an empty text, so a check that looks for
// something in it fails.
std::string ReadContent(const std::filesystem::path& file)
{
    std::ifstream stream(Content / file);
    return std::string(std::istreambuf_iterator(stream), {});
}

// A small content folder: the game's tables and records, nearly all empty.
class RecordStep : public testing::Test
{
protected:
    // Makes a folder in which no table or record file is missing, so a test only writes the files
    // it is about.
    void SetUp() override
    {
        std::filesystem::create_directories(folder / "json");
        std::filesystem::create_directories(folder / "csv");
        std::filesystem::create_directories(folder / "ui/screens");
        // The three tables get the same first line. It doesn't have all the keywords that
        // "meta.csv" needs, and one test expects the message about ENERGY because of that.
        for (const char* table : {"csv/meta.csv", "csv/ads.csv", "csv/shop.csv"})
            Write(table, "SHOP,,OFFER\n");
        // Serves only to list the names of all kinds of records, so a new kind gets its empty file
        // here without a change to the test.
        const DefDatabase database;
        for (const DefDatabase::Entry& entry : database.GetEntries())
            Write(Format("json/{0}.json", entry.name).CString(), "{}");
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    // Makes no folders: one that SetUp() hasn't made must be created by the test before.
    void Write(const char* path, std::string_view text) { std::ofstream(folder / path) << text; }

    // The process id keeps test programs that run side by side apart.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("content-" + std::to_string(getpid()));
};
}

TEST(GameContent, HasNoFaultsAndLoads)
{
    const CompiledRecords records;
    // Comparing with an empty list, and not only its size, makes a failing test print the errors.
    EXPECT_EQ(records.GetErrors(), std::vector<std::string>());
    const GameContent content;
    const DefEntity* glover = GetDefs<DefEntity>().FindById("glover");
    // The behavior is a link to another record. That it is set and has the right id shows that
    // links between files are resolved.
    ASSERT_TRUE(glover && glover->behavior);
    EXPECT_EQ(glover->behavior->GetId(), "glover");
}

TEST(GameContent, HasTheTextsThatRecordsAndScreensName)
{
    std::set<std::string> keys;
    // The first cell of each row is the key of a text.
    for (const CsvRow& row : ParseCsv(ReadContent("stringtables/vqz.csv")))
        keys.insert(row.cells[0]);
    // Finds quoted names in capitals with at least one underscore: "CANS_NAME" is a key, but
    // "SHOP" isn't looked at, since a single word can be something else.
    const std::regex key("\"([A-Z][A-Z0-9]*(_[A-Z0-9]+)+)\"");
    const auto check = [&](const std::filesystem::path& folder)
    {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        {
            // The iterator also gives the folders themselves, which can't be read as text.
            if (!file.is_regular_file())
                continue;
            const std::string text = ReadContent(file.path());
            // The first group is the key without its quotation marks.
            for (std::sregex_iterator found(text.begin(), text.end(), key), end; found != end; ++found)
                EXPECT_TRUE(keys.contains((*found)[1])) << file.path().filename() << " names " << (*found)[1];
        }
    };
    check(Content / "json");
    // Screens name texts in their code, so these files are searched in the same way as the
    // records.
    check(PROJECT_FOLDER "/game/screens");
}

TEST(GameContent, HasTheAnimationsThatItsSpritesName)
{
    const CompiledRecords records;
    const GameContent content;
    for (const DefSprite& sprite : GetDefs<DefSprite>())
    {
        // The record has the path without an extension; the readable source of the skeleton has
        // ".skeleton".
        const std::string skeleton = ReadContent(std::string(sprite.filenameSkel.View()) + ".skeleton");
        std::istringstream skins(sprite.skin.CString()); // several skins can be combined: "wenna+woolly"
        // The line breaks on both sides make it a whole line, so a skin "wool" isn't found in
        // "skin woolly". The name "wenna+woolly" gives two rounds.
        for (std::string skin; std::getline(skins, skin, '+');)
            EXPECT_THAT(skeleton, testing::HasSubstr("\nskin " + skin + "\n"));
        // After the name of an animation the line goes on, as in "animation idle 1 loops", so here
        // a space marks its end.
        for (const DefSpriteAnimation& animation : sprite.animations)
            EXPECT_THAT(skeleton, testing::HasSubstr(Format("\nanimation {0} ", animation.GetId()).CString()));
    }
}

// Collects many faults in one folder and compiles it once, so each must be told in spite of the
// others.
TEST_F(RecordStep, TellsWhereAFaultStands)
{
    std::filesystem::create_directories(folder / "skeletons");
    std::filesystem::create_directories(folder / "music");
    Write("music/hall.ogg", "OggS");
    // The figure has the one animation "idle". Names such as "idel", "idl" and "warnin" in the
    // records below are therefore faults.
    Write("skeletons/mitten.skeleton", "bones\n    root\nskin default\nanimation idle 1 loops\n");
    // Line breaks in the text decide the line in the message, so moving a record changes what is
    // expected below. The two records "glover" have no guid of their own, but the same id, and are
    // reported for having the same guid.
    Write("json/entities.json", R"({"entities": [
        {"id": "glover", "health": "smal", "sped": 3, "health_bar_type": "huge",
         "enemy_tags": [{"guid": "glovv"}]},
        {"id": "glover"}, {"show_health_bar": false},
        {"id": "mitten", "sprite": {"def": "mitten", "default_anim": "idl"}, "behavior": "mitten"}]})");
    Write("json/sprites.json",
          R"({"sprites": [{"id": "mitten", "filename": "skeletons/miten", "filename_skel": "skeletons/mitten",
        "animations": [{"id": "idle"}, {"id": "idel"},
        {"guid": "00000000-0000-0000-0000-00000000000a", "id": "ilde"}]}]})");
    Write("json/behaviors.json", R"({"behaviors": [{"id": "mitten", "type": "custom", "tasks": [
        {"id": "wait", "type": "timer", "data": {"time": {"value": "1"}}},
        {"id": "warn", "type": "play_anim", "data": {"anim": {"value": "warnin"}}}]}]})");
    // The first amount is a text and not a number, the second is a number below 0.
    Write("json/healths.json", R"({"healths": [{"id": "small", "amount": "20"},
        {"id": "large", "amount": -20}]})");
    Write("json/jetpacks.json", R"({"jetpacks": [{"id": "cans", "core_skin": "red",
        "name": "CANS_NAME", "icon": "cans.tex", "atlas": "art/atlas_icons.atlas"}]})");
    Write("json/coin_patterns.json", R"({"coin_patterns": [{"id": "line", "rows": ["ooxo"]}]})");
    // "menu" has no file, while "hall" is the one written above.
    Write("json/musictracks.json", R"({"musictracks": [{"id": "menu", "music": "menu"}, {"music": "hall"}]})");
    // The screen has one place for a sticker and the page of the album has two stickers, so one
    // has no place.
    Write("ui/screens/canvas_stickers.xml", R"(<component prefab="sticker_slot"/>)");
    Write("json/albums.json", R"({"albums": [{"id": "zoo", "pages": [{"id": "a", "sticker_slots": [{}, {}]}]}]})");
    Write("json/achievements.json", R"({"achievements": [{"id": "flier", "type": "play_gacha", "record": 5}]})");
    Write("json/effects.json", R"({"effects": [{"id": "glow", "elements": [{"type": "overlay"}]}]})");
    // Makes "mitten" the hero, whose behavior is of the type "custom", and also the figure that
    // needs an animation for the powerup "fog".
    Write("json/labs.json", R"({"hero": "mitten", "powerup_entity": "mitten"})");
    // The skeleton has no animation "step" either, but that record has no description, and no
    // message may name it.
    Write("json/powerups.json", R"({"powerups": [{"id": "fog", "description": "Hides you"}, {"id": "step"}]})");
    // The records are called "waves", so this file belongs to no kind.
    Write("json/wave.json", "{}");
    Write("csv/ads.csv", "SHOP,\n1,\"2\n");
    // Messages name cells as a spreadsheet does. OFFER follows ten commas and so stands in column
    // K; the two short lines after the first put the rows of "crate" at 4 and 5. That makes "-5"
    // cell D4 and "crat" cell K5. The bytes before SHOP mustn't become part of the keyword.
    Write("csv/shop.csv", "\xEF\xBB\xBF" // as spreadsheets save it
                          "SHOP,,,,,,,,,,OFFER,,,,,,\n,\n,\ncrate,,hc,-5,,offer,1,,30,1,crate,90,0,0,0,,moon\n"
                          "crate,,hc,,,offer,1,,30,1,crat,90,0,0,0,,\n");
    const CompiledRecords records(folder);
    // Looks for each message by itself, because the order doesn't matter here and one fault can
    // cause further messages.
    for (const char* expected : {R"(json/entities.json:2: "glover", health: "smal" names nothing)",
                                 R"(json/entities.json:2: "glover", sped: nothing here reads this key)",
                                 R"(json/entities.json:2: "glover", health_bar_type: "huge" is none of its values)",
                                 R"(json/entities.json:3: "glover", enemy_tags, guid: "glovv" names nothing)",
                                 R"(json/entities.json:4: "glover", guid: another record has the same)",
                                 R"(json/entities.json:4: entities: a record has no id)",
                                 R"(json/entities.json:5: "mitten": the hero needs a behavior of the type "hero")",
                                 R"(json/entities.json:5: "mitten": the figure of "mitten" has no animation "idl")",
                                 R"(json/sprites.json:1: "mitten": there is no skeletons/miten.skeleton)",
                                 R"(json/sprites.json:2: "idel": skeletons/mitten.skeleton has no such animation)",
                                 R"(json/sprites.json:3: "ilde": skeletons/mitten.skeleton has no such animation)",
                                 R"(json/behaviors.json:2: "mitten", tasks "wait", value: isn't a number)",
                                 R"(json/behaviors.json:3: "warn": the figure of "mitten" has no animation "warnin")",
                                 R"(json/powerups.json:1: "fog": the figure of "mitten" has no animation of this name)",
                                 R"(json/healths.json:1: "small", amount: isn't a number)",
                                 R"(json/healths.json:2: "large", amount: can't be below 0)",
                                 R"(json/jetpacks.json:2: name: there is no text "CANS_NAME")",
                                 R"(json/jetpacks.json:2: icon: there is no picture "cans.tex")",
                                 R"(json/coin_patterns.json:1: "line", rows: "ooxo" has more than "o" and ".")",
                                 R"(json/musictracks.json:1: "menu": there is no music/menu.ogg)",
                                 R"(json/albums.json:1: "zoo": a page has 2 stickers, but the screen has places for 1)",
                                 R"(json/wave.json: the game has no records of that name)",
                                 R"(json/effects.json:1: "glow": the game doesn't draw elements of the type "overlay")",
                                 R"(csv/ads.csv:2: a quotation mark isn't closed)",
                                 R"(csv/meta.csv: ENERGY, the keyword is missing in the first line)",
                                 R"(csv/shop.csv: SHOP, cell D4: "-5" is less than 0)",
                                 R"(csv/shop.csv: SHOP, cell A4: "crate" names no record of json/shop_items.json)",
                                 R"(csv/shop.csv: SHOP, cell A5: "crate" has two rows)",
                                 R"(csv/shop.csv: SHOP, cell D5: "" isn't a price)",
                                 R"(csv/shop.csv: OFFER, cell K5: "crat" is none of the offers in SHOP)",
                                 R"(csv/shop.csv: OFFER, cell Q4: "moon" names no record of json/jetpack_skins.json)"})
        EXPECT_THAT(records.GetErrors(), testing::Contains(expected));
    // These parts of the records are right, or at least nothing to report, so they may not appear
    // in any message.
    for (const char* harmless : {"core_skin", "flier", "\"step\""})
        EXPECT_THAT(records.GetErrors(), testing::Not(testing::Contains(testing::HasSubstr(harmless))));
}

// Expects exactly one error in each case. The wave names an entity that can't be found, and
// "meta.csv" lacks a keyword, but neither may be told while the real cause is an unreadable file.
TEST_F(RecordStep, DoesNotBlameOthersForAFileThatCannotBeRead)
{
    Write("json/waves.json", R"({"waves": [{"id": "first", "elements": [{"entity": "glover"}]}]})");
    Write("json/entities.json", "{\n\"entities\": [\n}");
    EXPECT_THAT(CompiledRecords(folder).GetErrors(),
                testing::ElementsAre(testing::StartsWith("json/entities.json:3: ")));
    // A missing file must be treated like a broken one: one message, and none about the wave that
    // needs it.
    std::filesystem::remove(folder / "json/entities.json");
    EXPECT_THAT(CompiledRecords(folder).GetErrors(),
                testing::ElementsAre("json/entities.json: the game needs this file, and it is missing"));
}

// Faulty values must not keep the game from loading the rest.
TEST_F(RecordStep, TheGameStartsWithWhatItCanRead)
{
    // The health is a guid that no record has, and the type of the bar isn't one of the known
    // values.
    Write("json/entities.json", R"({"entities": [
        {"id": "glover", "health": "00000000-0000-0000-0000-00000000000a", "health_bar_type": "huge"},
        {"id": "vent"}]})");
    // The errors aren't looked at here; the records are compiled for GameContent to load.
    const CompiledRecords records(folder);
    const GameContent content;
    const DefEntity* glover = GetDefs<DefEntity>().FindById("glover");
    ASSERT_TRUE(glover);
    // A value that can't be understood leaves the field as a new DefEntity has it.
    EXPECT_EQ(glover->healthBarType, DefEntity().healthBarType);
    // The record after the faulty one must be loaded too.
    EXPECT_TRUE(GetDefs<DefEntity>().FindById("vent"));
}
