/*
 * Gives each test a fresh game on a temporary save folder, with a clock and a cloud that the test
 * controls. The content is loaded once for a suite and shared by its tests, while folder, cloud
 * and game are made anew for each test. The constructor mounts the folder, picks slot 0 and calls
 * Start, which builds the game, sets its time and then loads the save. Tests call Start again to
 * play a restart, and steer the cloud through its pointer.
 */
#pragma once

#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/MetaTables.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/TestFolder.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <optional>

namespace Tavrel
{
// The division drops the part of the day: 19675 whole days are 1699920000 seconds, and half a day
// more gives 1699963200. Starting at noon UTC leaves room to move some hours either way within the
// same date.
constexpr int64_t Noon = 1'700'000'000 / 86400 * 86400 + 43200;
constexpr int64_t Hour = 3600;
constexpr int64_t Day = 24 * Hour;
constexpr int CoinsOfNewPlayers = 100;

const FileSystem::RootId Saves = HashName("save");

// Answers all requests at once, or none at all.
class Cloud : public ICloudSave
{
public:
    void SignIn() override {}
    const AsciiString& GetAccountName() const override { return name; }
    void ReadRecord(const AsciiString&) override {}
    // While isAnswering is false, reads and writes stay Running for good, so the game has to get
    // along without the cloud.
    Transfer GetReadState() const override { return isAnswering ? Transfer::Finished : Transfer::Running; }
    const FileBytes* GetReadData() const override { return record ? &*record : nullptr; }
    void WriteRecord(const AsciiString&, FileBytes bytes) override
    {
        record = std::move(bytes);
        ++writes;
    }
    Transfer GetWriteState() const override { return GetReadState(); }
    void ResetTransfers() override {}

    AsciiString name;
    bool isAnswering = false;
    std::optional<FileBytes> record;
    int writes = 0;
};

// A new game with the project's content, and with records that this doesn't have yet.
class ProfileFixture : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        content = LoadProjectContent();
        // The event began an hour before Noon and ends 28 days after it, so it is already running
        // when a test starts.
        AddRecords("events", Format(R"({"events": [{"id": "spring", "num_days_currency": 28,
            "start_time": {"h": 0, "l": {0}}, "end_time": {"h": 0, "l": {1}}}]})",
                                    Noon - Hour, Noon + 28 * Day));
        AddRecords("factory_buildings", R"({"factory_buildings": [{"id": "bottler"}]})");
        AddRecords("factory_quests", R"({"factory_quests": [{"id": "a"}, {"id": "b"}, {"id": "c"}, {"id": "d"}]})");
        AddRecords("game_properties", R"({"prestige": {"enabled": true}})");
        AddRecords("wow_moments", R"({"wow_moments": [{"id": "tram"}]})");
        FactoryBuildingMeta bottler{"bottler", RewardType::Gold, {{3, 2, 0, false, 0}, {5, 1, 1000, true, 1}}};
        GetMetaTables()->factoryBuildings = {bottler};
    }
    static void TearDownTestSuite() { content.reset(); }

    ProfileFixture()
    {
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "save").c_str(), false), "save", 2);
        SaveSlotIndex(0);
        Start();
    }
    ~ProfileFixture() override
    {
        // The game goes while its folder is still mounted, because a pending save is written at
        // that moment.
        game.reset();
        FileSystem::GetInstance().Unmount("save");
    }

    // The clock is set before loading, so that Load already works with Noon. The folder keeps its
    // files, which makes another call a restart of the same game.
    void Start()
    {
        game.reset();
        game.emplace();
        GetProfile()->Update(0, Noon);
        GetProfile()->Load(GetCurrentSlot());
    }
    // With no seconds played, just the clock moves; a negative number turns it back.
    static void PassTime(int64_t seconds) { GetProfile()->Update(0, GetProfile()->Now() + seconds); }

    static AsciiString Write(PlayerProfile& profile)
    {
        const JsonPtr object(json_object());
        JsonSerializer json(object.get(), JsonSerializer::Mode::Write);
        profile.Bind(json);
        return WriteJson(object.get());
    }
    static void Read(PlayerProfile& profile, std::string_view text)
    {
        const JsonPtr object = ParseJson(text, "test");
        JsonSerializer json(object.get(), JsonSerializer::Mode::Read);
        profile.Bind(json);
    }

    static inline std::unique_ptr<GameContent> content;
    const TestFolder folder;
    TestDevice device;
    // playersCloud owns this object. The pointer has to be declared first, since members are
    // initialized in the order of their declaration.
    Cloud* const cloud = new Cloud;
    PlayersCloud playersCloud{std::unique_ptr<ICloudSave>(cloud)};
    std::optional<PlayedGame> game;
};

void FillProfile(PlayerProfile& profile); // adds something of everything that a saved game can contain
}
