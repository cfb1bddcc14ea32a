#include "game/profile/PlayerProfile.h"

#include "engine/core/FileRoots.h"
#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/core/Random.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefProfile.h"
#include "game/defs/DefTag.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/MetaTables.h"
#include "game/profile/AgeGate.h"
#include "game/profile/CloudData.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/ControlTunings.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/SavedBags.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/TestFolder.h"
#include "tests/support/TestGame.h"

#include <gmock/gmock.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <set>
#include <thread>

using namespace Tavrel;

namespace
{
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

// The game's own content, plus records that it doesn't have yet.
class PlayerProfileTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        content = LoadProjectContent();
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

    PlayerProfileTest()
    {
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "save").c_str(), false), "save", 2);
        SaveSlotIndex(0);
        Start();
    }
    ~PlayerProfileTest() override
    {
        game.reset();
        FileSystem::GetInstance().Unmount("save");
    }

    void Start()
    {
        game.reset();
        game.emplace();
        GetProfile()->Update(0, Noon);
        GetProfile()->Load(GetCurrentSlot());
    }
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
    Cloud* const cloud = new Cloud;
    PlayersCloud playersCloud{std::unique_ptr<ICloudSave>(cloud)};
    std::optional<PlayedGame> game;
};

// Gives every number and switch in a saved game a different value, so that mixed-up fields are noticed.
void ChangeAll(json_t* value, int& counter, std::string_view key = {})
{
    static const std::set<std::string_view> limited{"num_unlocked", "current_login_day", "num_purchased", "health",
                                                    "cannon",       "story_lab_idx"};
    if (json_is_integer(value))
        json_integer_set(value, limited.contains(key) ? 2 : ++counter);
    else if (json_is_real(value))
        json_real_set(value, ++counter + 0.5);
    for (size_t i = 0; i < json_array_size(value); ++i)
        ChangeAll(json_array_get(value, i), counter);
    const char* name;
    json_t* member;
    void* next;
    json_object_foreach_safe(value, next, name, member)
    {
        if (json_is_boolean(member))
            json_object_set_new(value, name, json_boolean(!json_is_true(member)));
        else
            ChangeAll(member, counter, name);
    }
}

// Adds something of everything that a saved game can contain
void FillProfile(PlayerProfile& profile)
{
    profile.ApplyProfileDef(*GetDefs<DefProfile>().FindById("everything"));
    profile.UnlockEverything();
    profile.AddAchievedCheckpoint(&GetDefs<DefSeqTrigger>()[0]);
    profile.SetCheckpoint(&GetDefs<DefSeqTrigger>()[0]);
    profile.wowMoments.SetLevel(&GetDefs<DefWowMoment>()[0], 3);
    profile.badges.SetLevel(&GetDefs<DefBadge>()[0], 3);
    profile.badges.Equip(1, &GetDefs<DefBadge>()[0], true);
    profile.factory.SetLevel(&GetDefs<DefFactoryBuilding>()[0], 1);
    profile.factory.quests.Roll();
    profile.factory.events.SetUnlocked("flood", true);
    profile.factory.events.TryStart();
    profile.shop.Refresh();
    profile.seasons.SetCurrency(&GetDefs<DefEvent>()[0], 7);
    profile.album.AddEnemyKills(&GetDefs<DefEnemyTag>()[0], 9);
    profile.wardrobe.SetHeroSkin(&GetDefs<DefHeroSkin>()[1]);
    profile.wardrobe.SetLastRandomHeroSkin(&GetDefs<DefHeroSkin>()[0]);
    profile.wardrobe.SetJetpackSkin(&GetDefs<DefJetpackSkin>()[1]);
    profile.wardrobe.SetLastRandomJetpackSkin(&GetDefs<DefJetpackSkin>()[0]);
    profile.identity.SetAvatar(&GetDefs<DefAvatar>()[1]);
    profile.arcade.SetPanel(1, &GetDefs<DefGameMode>()[1], Noon);
    profile.calendar.AddSpecialReward("cap", RewardType::SkinHero);
    profile.bags.Get("powerup", "0").push_back({"magnet", 1, 0.5f, true, false});
    profile.controls.Set({&GetDefs<DefControlScheme>()[0], 2, 0.5f});
    for (size_t i = 0; i < 3; ++i)
        profile.missions.slots[i].mission = &GetDefs<DefMission>()[i];
    profile.missions.bag.Draw();
    profile.missions.savedBag = profile.missions.bag.Save();
    profile.identity.countryCode = "MX";
}
}

TEST_F(PlayerProfileTest, EveryValueComesBackFromASavedGame)
{
    FillProfile(*GetProfile());
    const JsonPtr game = ParseJson(Write(*GetProfile()).View(), "test");
    int counter = 100;
    ChangeAll(game.get(), counter);
    json_object_set_new(game.get(), "server_time", json_integer(Noon)); // always the time of the save
    const AsciiString changed = WriteJson(game.get());

    PlayerProfile other;
    other.Update(0, Noon);
    Read(other, changed.View());
    EXPECT_STREQ(Write(other).CString(), changed.CString());
}

TEST_F(PlayerProfileTest, SavedGamesKeepTheirKeysInOrder)
{
    const JsonPtr game = ParseJson(Write(*GetProfile()).View(), "test");
    std::string keys;
    const char* key;
    json_t* value;
    json_object_foreach(game.get(), key, value) keys += std::string(key) + " ";
    EXPECT_EQ(
        keys,
        "save_guid local_guid save_allowed music_enable sfx_enable scanlines_enable 3d_layers_enable clear_counter "
        "local_time total_time_played user_id save_version achieved_checkpoints server_time jetpack country_code "
        "powerup_upgrades wow_moments_upgrades badges_upgrades badges_materials badge_slots "
        "factory_buildings_upgrades factory_quest_slots factory_events factory_events_random_bag currencies "
        "spent_currencies pending_currencies lifetime_currencies gacha sections shop_items_info "
        "interstitial_counters game_mode_records game_mode_uis stickers season_events trophies "
        "factory_events_unlocked enemies_defeated_list hero_skin_times hero_skins jetpack_skin_times jetpack_skins "
        "unlocked_wow_skins equipped_wow_skins avatars user_name user_name_first_edit allow_notifications "
        "notification_prompt_times_shown notification_prompt_last_time_shown endgame_popup_shown "
        "anniversary_gift_given energy energy_time played_races story_lab_idx stickers_last_story_lab_checked "
        "stickers_pending_notification endless_last_story_lab_checked endless_pending_notification "
        "endless_leaderboard_discovered challenges_pending_notification challenges_discovered "
        "last_challenge_set_discovered bossrush_leaderboard_discovered random_hero_skin_discovered "
        "random_jetpack_skin_discovered pending_lab_dialogue_previous_update kudos spawn_loot_hc prestige "
        "endless_mode_highscore endless_lifetime_played endless_defeated_pinatas endless_defeated_elites "
        "endless_defeated_minibosses endless_defeated_bosses num_rate_app_requests app_rated "
        "popup_early_access_shown current_ad_set powerups_used wows_used factory_events_done factory_quests_done "
        "enemies_defeated revived_times blueprints stickies daily_stickies remember_upgrade_play_counter "
        "remember_upgrade_shown random_bags daily_login mission_slots mission_completed_counters "
        "missions_refresh_time missions_current_day new_missions_to_check total_missions_completed "
        "missions_random_bag current_day auto_increment_day game_session total_purchases runs_btw_xp_level_up "
        "install_version debug_control_schemes boss_rush challenge_mode story_lab_best_points ");
}

TEST_F(PlayerProfileTest, ReadsOtherVersionsAndDamagedValues)
{
    struct Case
    {
        const char* game;
        std::function<int64_t(const PlayerProfile&)> get;
        int64_t expected;
    };
    const auto unlocked = [](const PlayerProfile& profile) { return profile.jetpacks.GetNumUnlocked(); };
    const auto health = [](const PlayerProfile& profile) { return profile.jetpacks.GetHealthLevel(); };
    const auto loginTime = [](const PlayerProfile& profile) { return profile.calendar.GetLogin().lastCheckTime; };
    const auto loginDay = [](const PlayerProfile& profile) { return profile.calendar.GetLogin().day; };
    const auto openBadgeSlots = [](const PlayerProfile& profile) { return profile.badges.CountUnlockedSlots(); };
    const auto offers = [](const PlayerProfile& profile) { return profile.shop.GetItem("gone") != nullptr; };
    const auto stickers = [](const PlayerProfile& profile) { return profile.materials.GetStickies(); };
    for (const Case& each : {
             Case{R"({"jetpack": {"num_unlocked": 99}})", unlocked, 5},
             Case{R"({"jetpack": {"num_unlocked": -3}})", unlocked, 0},
             Case{R"({"jetpack": {"num_purchased": 2, "upgrade": {"health": 99}}})", health, 29},
             Case{R"({"daily_login": {"last_check_time": {"h": 1, "l": -1}}})", loginTime, 8589934591},
             Case{R"({"daily_login": {"current_login_day": 99}})", loginDay,
                  int64_t(GetMetaTables()->dailyLoginRewards.size()) - 1},
             Case{R"({"badge_slots": [{}, {}, {"unlocked": false}, {}, {}]})", openBadgeSlots, 2},
             Case{R"({"shop_items_info": [{"id": "gone", "type": "offer"}]})", offers, 0},
             Case{R"({"shop_items_info": [{"id": "gone", "type": "ad"}]})", offers, 1},
             Case{R"({"stickies": "many", "sections": [{"id": "cellar", "unlocked": true}, 7], "stickers":
                 [{"sticker": "0123456789abcdef0123456789abcdef", "unlocked": true}], "boss_rush": []})",
                  stickers, 0},
         })
    {
        PlayerProfile profile;
        Read(profile, each.game);
        EXPECT_EQ(each.get(profile), each.expected) << each.game;
    }
}

TEST_F(PlayerProfileTest, ASaveThatCannotBeUsedIsKeptAndTheLastStartGoesOn)
{
    FileSystem& files = FileSystem::GetInstance();
    const AsciiString name = GetProfileFileName(0);
    const auto earn = [](int coins)
    {
        GetProfile()->wallet.Add(Currency::Coins, coins, EarnReason::EndRace);
        GetProfile()->RequestSave();
        GetProfile()->FinishSaving();
    };
    const auto damage = [&](auto change)
    {
        FileBytes bytes = *files.Load(name, Saves);
        change(bytes);
        std::ofstream((folder / "save" / name.CString()).c_str(), std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
        return bytes;
    };
    earn(500);
    FileBytes damaged = damage([](FileBytes& bytes) { bytes.resize(bytes.size() / 2); });
    Start();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers)
        << "it was never started from, so a new game begins";
    EXPECT_EQ(GetProfile()->jetpacks.GetNumPurchased(), 1);
    EXPECT_EQ(files.Load(name + ".bad1", Saves), damaged);

    earn(500);
    Start();
    earn(70);
    for (int bit = 0; bit < 40; ++bit) // many of them leave a file that can still be read, but as another game
    {
        const FileBytes whole = *files.Load(name, Saves);
        damage([bit](FileBytes& bytes) { bytes[bytes.size() * size_t(bit) / 40] ^= std::byte(1 << bit % 7); });
        Start();
        const int coins = GetProfile()->wallet.Get(Currency::Coins);
        EXPECT_TRUE(coins == CoinsOfNewPlayers + 500 || coins == CoinsOfNewPlayers + 570) << coins;
        GetProfile()->FinishSaving();
        files.Save(name, std::span<const std::byte>(whole), Saves);
    }
}

TEST_F(PlayerProfileTest, ASaveIsNeverReplacedBeforeItIsKept)
{
    FileSystem& files = FileSystem::GetInstance();
    const AsciiString name = GetProfileFileName(0);
    const std::string_view damaged = "no game";
    const std::filesystem::path obstacle = folder / "save" / (name + ".bad1").CString();
    std::filesystem::create_directories(obstacle);
    files.Save(name, damaged, Saves);
    Start();
    for (const bool isFree : {false, true})
    {
        if (isFree)
            std::filesystem::remove(obstacle);
        GetProfile()->RequestSave(true);
        GetProfile()->FinishSaving();
        EXPECT_EQ(AsText(*files.Load(name, Saves)) == damaged, !isFree);
    }
    EXPECT_EQ(AsText(*files.Load(name + ".bad1", Saves)), damaged);

    const JsonPtr newer = LoadSaveJson(name);
    json_t* profile = json_object_get(newer.get(), "user_profile");
    json_object_set_new(profile, "save_version", json_integer(SaveRecord::Version + 5));
    json_object_set_new(profile, "not_known_yet", json_integer(7));
    json_object_del(newer.get(), "checksum"); // like games from before there were checksums
    SaveJson(name, newer.get());
    const FileBytes bytes = *files.Load(name, Saves);
    Start();
    GetProfile()->RequestSave(true);
    GetProfile()->FinishSaving();
    EXPECT_EQ(files.Load(name + ".newer1", Saves), bytes);
}

TEST_F(PlayerProfileTest, LoadsAfterBeingKilledAtAnyMoment)
{
    Random random(7);
    for (int i = 0; i < 12; ++i)
    {
        int saves[2];
        ASSERT_EQ(pipe(saves), 0);
        const int coins = GetProfile()->wallet.Get(Currency::Coins);
        GetProfile()->FinishSaving(); // the other process has no workers
        const pid_t player = fork();
        char done = 0;
        if (player == 0)
            do
            {
                GetProfile()->wallet.Add(Currency::Coins, 1, EarnReason::EndRace);
                GetProfile()->RequestSave();
                GetProfile()->FinishSaving();
            } while (write(saves[1], &done, 1) == 1);
        ASSERT_EQ(read(saves[0], &done, 1), 1);
        usleep(random.NextBelow(50'000));
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);

        Start();
        ASSERT_GT(GetProfile()->wallet.Get(Currency::Coins), coins);
        ASSERT_EQ(GetProfile()->jetpacks.GetNumPurchased(), 1);
        close(saves[0]);
        close(saves[1]);
    }
}

TEST_F(PlayerProfileTest, SlotsKeepTheirGamesApart)
{
    for (int slot = 0; slot < SaveSlotCount; ++slot)
    {
        SaveSlotIndex(slot); // so that pending saves of the previous game go to its own slot
        Start();
        GetProfile()->wallet.Add(Currency::Coins, 100 * (slot + 1), EarnReason::EndRace);
        GetProfile()->RequestSave();
    }
    for (int slot = 0; slot < SaveSlotCount; ++slot)
    {
        SaveSlotIndex(slot);
        LoadSlotIndex();
        Start();
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 100 * (slot + 1));
    }
    for (const auto& [stored, expected] : {std::pair(R"({"slot": 7})", 2), {R"({"slot": -1})", 0}})
    {
        SaveJson("slot.json", ParseJson(stored, "test").get());
        LoadSlotIndex();
        EXPECT_EQ(GetCurrentSlot(), expected);
    }
}

TEST_F(PlayerProfileTest, TheAgeIsAskedUntilItIsKnown)
{
    EXPECT_EQ(ReadAgeGate(), 0);
    WriteAgeGate(13);
    EXPECT_EQ(ReadAgeGate(), 13);
    EXPECT_EQ(*FileSystem::GetInstance().Load("agegate.dat", Saves),
              (FileBytes{std::byte(13), std::byte(0), std::byte(0), std::byte(0)}));
}

TEST_F(PlayerProfileTest, AnAutomaticTestLeavesThePlayersGameAlone)
{
    const auto play = [](int coins)
    {
        GetProfile()->wallet.Add(Currency::Coins, coins, EarnReason::EndRace);
        GetProfile()->RequestSave(true);
        GetProfile()->FinishSaving();
    };
    play(500);
    OpenedUrl::GetInstance().SetOpenedUrl("firebase-game-loop://1");
    Start();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers);
    EXPECT_TRUE(GetProfile()->IsCloudFinished());
    play(7);
    OpenedUrl::GetInstance().SetOpenedUrl("");
    Start();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 500);
}

TEST_F(PlayerProfileTest, SavesOnlyWhatTheStoryAllows)
{
    const auto isWritten = [] { return FileSystem::GetInstance().Exists("user_profile_slot_0.json", Saves); };
    GetProfile()->SetSaveAllowed(false);
    GetProfile()->RequestSave();
    GetProfile()->FinishSaving();
    EXPECT_FALSE(isWritten());
    GetProfile()->RequestSave(true);
    GetProfile()->FinishSaving();
    EXPECT_TRUE(isWritten());

    const Guid save = GetProfile()->GetSaveGuid();
    const Guid game = GetProfile()->GetLocalGuid();
    GetProfile()->RequestSave(true);
    GetProfile()->FinishSaving();
    EXPECT_NE(GetProfile()->GetSaveGuid(), save);
    EXPECT_EQ(GetProfile()->GetLocalGuid(), game);
}

TEST_F(PlayerProfileTest, EachCloudAccountHasItsOwnGame)
{
    Cloud& account = *cloud;
    const auto getCoins = [] { return GetProfile()->wallet.Get(Currency::Coins); };
    account.name = "../ana";
    PassTime(1);
    GetProfile()->wallet.Add(Currency::Coins, 70, EarnReason::EndRace);
    account.name = ""; // without a connection, the game continues
    GetProfile()->RequestSave();
    PassTime(1);
    Start();
    EXPECT_EQ(getCoins(), CoinsOfNewPlayers + 70);

    account.name = "ben";
    PassTime(1);
    EXPECT_EQ(getCoins(), CoinsOfNewPlayers);
    EXPECT_TRUE(GetProfile()->HasCloudUserChanged());
    Start();
    EXPECT_EQ(GetProfile()->GetUserId(), "ben");

    account.name = "../ana";
    PassTime(1);
    EXPECT_EQ(getCoins(), CoinsOfNewPlayers + 70);

    GetProfile()->Load(0); // the cloud doesn't answer
    GetProfile()->Update(9, Noon);
    EXPECT_FALSE(GetProfile()->IsCloudFinished());
    GetProfile()->Update(2, Noon);
    EXPECT_EQ(GetProfile()->GetCloudState(), SaveRecord::CloudState::Unavailable);
}

TEST_F(PlayerProfileTest, SyncsTheLastSaveThroughTheCloud)
{
    using State = SaveRecord::CloudState;
    cloud->name = "ana";
    cloud->isAnswering = true;
    const auto synchronise = []
    {
        GetProfile()->RequestSave();
        for (int i = 0; i == 0 || (i < 1000 && GetProfile()->GetCloudState() != State::Done); ++i)
        {
            PassTime(0);
            GetProfile()->FinishSaving();
            GetWorkerPool().RunQueued();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(GetProfile()->GetCloudState(), State::Done);
    };
    GetProfile()->wallet.Add(Currency::Coins, 300, EarnReason::EndRace);
    synchronise();
    EXPECT_EQ(cloud->writes, 1);
    Start();
    PassTime(0);
    EXPECT_EQ(cloud->writes, 1) << "it is the same save";

    // Another device that has never seen this game starts its own
    FileSystem::GetInstance().Delete(GetProfileFileName(0), Saves);
    GetProfile()->Load(0);
    GetProfile()->wallet.Add(Currency::HC, 90, EarnReason::PurchaseIap);
    synchronise();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 300);
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::HC), 100);

    // A new game in a slot replaces the old one on all devices
    GetProfile()->NewProfile();
    synchronise();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers);

    const JsonPtr newer = ParseJson(R"({"user_profile": {"save_version": 66, "currencies": {"coins": 5000}}})", "test");
    cloud->record = EncodeCloudData(WriteJson(newer.get()).View());
    const int writes = cloud->writes;
    synchronise();
    EXPECT_TRUE(GetProfile()->HasCloudVersionConflict());
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers);
    EXPECT_EQ(cloud->writes, writes) << "what a newer version wrote stays";
}

TEST_F(PlayerProfileTest, MergingFollowsPrestigeThenTheLargerNumber)
{
    struct Case
    {
        int prestige, otherPrestige;
        int coins, otherCoins, expected;
    };
    for (const Case& each : {Case{0, 0, 100, 80, 100}, {0, 0, 80, 100, 100}, {0, 1, 100, 80, 80}, {1, 0, 80, 100, 80}})
    {
        PlayerProfile profile, other;
        profile.story.SetPrestige(each.prestige);
        other.story.SetPrestige(each.otherPrestige);
        profile.wallet.Add(Currency::Coins, each.coins, EarnReason::EndRace);
        other.wallet.Add(Currency::Coins, each.otherCoins, EarnReason::EndRace);
        EXPECT_TRUE(profile.Merge(other));
        EXPECT_EQ(profile.wallet.Get(Currency::Coins), each.expected) << each.prestige << each.otherPrestige;
    }

    const DefEvent* spring = &GetDefs<DefEvent>()[0];
    PlayerProfile profile, other;
    profile.seasons.AddMissionProgress(spring, 0, 5, 5);
    other.seasons.AddMissionProgress(spring, 0, 1, 5);
    profile.bossRush.RaiseScore(10, 0);
    other.bossRush.RaiseScore(9, 95);
    other.powerups.SetLevel(&GetDefs<DefPowerup>()[3], 2);
    profile.Merge(other);
    EXPECT_EQ(profile.seasons.GetMission(spring, 0).state, SeasonMissionProgress::State::Completed);
    EXPECT_EQ(profile.bossRush.bestTime, 95);
    EXPECT_EQ(profile.powerups.GetLevel(&GetDefs<DefPowerup>()[3]), 2);
    EXPECT_FALSE(profile.Merge(profile));
}

// All differences between two saved games, by path
void FindDifferences(const json_t* value, const json_t* other, const std::string& path, std::set<std::string>& found)
{
    if (json_equal(value, other))
        return;
    if (json_is_object(value) && json_is_object(other))
    {
        const char* name;
        json_t* member;
        json_object_foreach(const_cast<json_t*>(value), name, member)
            FindDifferences(member, json_object_get(other, name), path.empty() ? name : path + "." + name, found);
    }
    else if (json_is_array(value) && json_array_size(value) == json_array_size(other))
        for (size_t i = 0; i < json_array_size(value); ++i)
            FindDifferences(json_array_get(value, i), json_array_get(other, i), path, found);
    else
        found.insert(path);
}

TEST_F(PlayerProfileTest, MergingCopiesAllButLocalFields)
{
    FillProfile(*GetProfile());
    const JsonPtr game = ParseJson(Write(*GetProfile()).View(), "test");
    int counter = 100;
    ChangeAll(game.get(), counter);
    ChangeAll(game.get(), counter); // all switches have their old values again
    const std::set<std::string> local{
        // what the copy itself is, and the device
        "save_guid",
        "local_guid",
        "save_version",
        "clear_counter",
        "country_code",
        "debug_control_schemes",
        // values that depend on the day, energy and reminders
        "current_day",
        "auto_increment_day",
        "game_session",
        "energy",
        "energy_time.h",
        "energy_time.l",
        "shop_items_info",
        "total_purchases",
        "current_ad_set",
        "interstitial_counters.counter",
        "game_mode_uis.game_mode",
        "notification_prompt_last_time_shown.h",
        "notification_prompt_last_time_shown.l",
        "notification_prompt_times_shown",
        "remember_upgrade_play_counter",
        "runs_btw_xp_level_up",
        // random values
        "random_bags",
        "factory_events_random_bag",
        "missions_random_bag",
        "last_random_hero_skin",
        "last_random_jetpack_skin",
        "badges_upgrades.gemology_counter",
        "badges_upgrades.gemology_target",
    };
    for (const int prestige : {0, 1})
    {
        json_object_set_new(game.get(), "prestige", json_integer(prestige));
        PlayerProfile full, fresh;
        for (PlayerProfile* profile : {&full, &fresh})
            profile->Update(0, Noon);
        Read(full, WriteJson(game.get()).View());
        ASSERT_TRUE(fresh.Merge(full));
        std::set<std::string> missing;
        FindDifferences(ParseJson(Write(full).View(), "test").get(), ParseJson(Write(fresh).View(), "test").get(), "",
                        missing);
        EXPECT_THAT(missing, testing::ContainerEq(local)) << prestige;
    }
}

TEST_F(PlayerProfileTest, BalancesNeverBecomeNegative)
{
    PlayerProfile& profile = *GetProfile();
    std::vector<std::string> account;
    const Event<const Transaction&>::Listener listener = [&](const Transaction& each)
    {
        account.push_back(
            Format("{0} {1} {2} {3}", each.isSpent ? "-" : "+", each.amount, each.currency, each.reason).CString());
    };
    profile.onTransaction.Add(listener);
    profile.wallet.Add(Currency::Coins, 100, EarnReason::MissionComplete);
    profile.wallet.Spend(Currency::Coins, CoinsOfNewPlayers + 150, SpendReason::JetpackUpgrade);
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), 0);
    EXPECT_EQ(profile.wallet.GetSpent(Currency::Coins), CoinsOfNewPlayers + 150);
    profile.wallet.Add(Currency::Coins, INT32_MAX, EarnReason::EndRace);
    profile.wallet.Add(Currency::Coins, 10, EarnReason::EndRace);
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), INT32_MAX);
    profile.materials.Spend(2, 5, SpendReason::BadgeUpgrade);
    EXPECT_EQ(profile.materials.Get(2), 0);
    EXPECT_THAT(account, testing::ElementsAre("+ 100 coins mission_complete", "- 250 coins jetpack_upgrade", testing::_,
                                              testing::_, "- 5 C badge_upgrade"));

    profile.wallet.Add(Currency::XP, INT32_MAX, EarnReason::EndRace);
    EXPECT_EQ(profile.experience.Get(), profile.experience.GetMost());
    EXPECT_EQ(profile.experience.GetLevelProgress(), 100);
    EXPECT_EQ(profile.experience.GetForNextLevel(), 0);
}

TEST_F(PlayerProfileTest, EnergyRefills)
{
    PlayerProfile& profile = *GetProfile();
    const EnergyMeta& meta = GetMetaTables()->energy;
    const int64_t interval = meta.refillMinutes * 60;
    profile.energy.Add(meta.max, EarnReason::AdShop); // more than the maximum
    PassTime(Day);
    profile.energy.Spend(profile.energy.Get()); // the refill starts now, not a day ago
    profile.energy.Refill();
    EXPECT_EQ(profile.energy.Get(), 0);

    PassTime(2 * interval + interval / 2);
    profile.energy.Refill();
    EXPECT_EQ(profile.energy.Get(), 2 * meta.unitsPerRefill);
    EXPECT_EQ(profile.energy.SecondsUntilNext(), interval - interval / 2);
    PassTime(365 * Day);
    profile.energy.Refill();
    EXPECT_TRUE(profile.energy.IsFull());
}

TEST_F(PlayerProfileTest, ABadgeFillsOnlyOneSlot)
{
    PlayerProfile& profile = *GetProfile();
    const DefBadge& first = GetDefs<DefBadge>()[0];
    const DefBadge& second = GetDefs<DefBadge>()[1];
    profile.badges.Equip(0, &first, false);
    profile.badges.Equip(2, &second, false);
    profile.badges.Equip(0, &second, true);
    EXPECT_EQ(profile.badges.GetSlot(0).badge, &second);
    EXPECT_EQ(profile.badges.GetSlot(2).badge, &first);
    EXPECT_EQ(profile.badges.GetValue(&first), 0) << "it isn't owned";
    profile.badges.SetLevel(&first, DefBadge::MaxLevel);
    EXPECT_NEAR(profile.badges.GetValue(&first), first.max, first.spread + 0.001f);
}

TEST_F(PlayerProfileTest, SeasonsUnlockTokensDailyAndMissionsTwiceADay)
{
    PlayerProfile& profile = *GetProfile();
    const DefEvent* spring = &GetDefs<DefEvent>()[0]; // began an hour ago
    Seasons::Supply supply;
    EXPECT_FALSE(profile.seasons.GetCurrent(&supply)) << "the factory isn't open";
    profile.sections.SetUnlocked(GameSection::Factory, true);
    profile.isOnboardingFinished = true;
    ASSERT_EQ(profile.seasons.GetCurrent(&supply), spring);
    EXPECT_EQ(supply.available, 15);
    EXPECT_EQ(supply.secondsUntilMore, 23 * Hour);
    EXPECT_EQ(profile.seasons.GetDay(spring), 1);

    PassTime(2 * Day);
    profile.seasons.SetCurrency(spring, 20);
    profile.seasons.GetCurrent(&supply);
    EXPECT_EQ(supply.available, 25);
    EXPECT_EQ(profile.seasons.GetDay(spring), 5);

    profile.seasons.AddMissionProgress(spring, 3, 4, 5);
    profile.seasons.ClaimMission(spring, 3);
    EXPECT_EQ(profile.seasons.GetMission(spring, 3).state, SeasonMissionProgress::State::Uncompleted);
    profile.seasons.AddMissionProgress(spring, 3, 4, 5);
    profile.seasons.ClaimMission(spring, 3);
    profile.seasons.AddMissionProgress(spring, 3, 4, 5);
    EXPECT_EQ(profile.seasons.GetMission(spring, 3).state, SeasonMissionProgress::State::Claimed);
    EXPECT_EQ(profile.seasons.GetPoints(spring), 20 * 4500 / (15 * 28) + 525);

    profile.seasons.SetRewardClaimed(spring, 15, true); // there are 15
    profile.seasons.SetRewardClaimed(spring, 0, true);
    EXPECT_EQ(profile.seasons.CountRewardsClaimed(spring), 1);
    PassTime(30 * Day);
    EXPECT_FALSE(profile.seasons.GetCurrent());
}

TEST_F(PlayerProfileTest, TheLoginCalendarWaitsUntilItsRewardIsClaimed)
{
    PlayerProfile& profile = *GetProfile();
    const int days = int(GetMetaTables()->dailyLoginRewards.size());
    EXPECT_TRUE(profile.calendar.AdvanceDay());
    EXPECT_FALSE(profile.calendar.AdvanceDay()) << "it is the same day";
    PassTime(Day);
    EXPECT_TRUE(profile.calendar.AdvanceDay());
    EXPECT_EQ(profile.calendar.GetLogin().day, 0) << "the reward still waits";
    profile.calendar.AddSpecialReward("cap", RewardType::SkinHero);
    for (int i = 1; i < days; ++i)
    {
        profile.calendar.ClaimReward();
        PassTime(Day);
        profile.calendar.AdvanceDay();
        ASSERT_EQ(profile.calendar.GetLogin().day, i);
    }
    EXPECT_TRUE(profile.calendar.HasSpecialReward("cap", RewardType::SkinHero));
    profile.calendar.ClaimReward();
    PassTime(Day);
    profile.calendar.AdvanceDay();
    EXPECT_EQ(profile.calendar.GetLogin().day, 0);
    EXPECT_EQ(profile.calendar.GetLogin().completedMonths, 1);
    EXPECT_FALSE(profile.calendar.HasSpecialReward("cap", RewardType::SkinHero));
}

TEST_F(PlayerProfileTest, TheFactoryWorksByTheClock)
{
    PlayerProfile& profile = *GetProfile();
    const DefFactoryBuilding* bottler = &GetDefs<DefFactoryBuilding>()[0]; // three, one each two hours
    profile.factory.SetLevel(bottler, 0);
    EXPECT_EQ(profile.factory.GetStock(bottler), 0);
    PassTime(5 * Hour);
    EXPECT_EQ(profile.factory.GetStock(bottler), 2);
    EXPECT_EQ(profile.factory.SecondsUntilFull(bottler), Hour);
    PassTime(Day);
    EXPECT_EQ(profile.factory.GetStock(bottler), 3);
    profile.factory.Collect(bottler);

    profile.sections.SetDiscovered(GameSection::Factory, true);
    profile.factory.events.SetUnlocked("flood", true);
    profile.factory.events.TryStart();
    ASSERT_EQ(profile.factory.events.GetCurrent(), "flood");
    profile.factory.events.Finish();
    profile.factory.events.TryStart();
    EXPECT_EQ(profile.factory.events.GetCurrent(), "") << "the factory needs a rest";

    PassTime(-Day); // the player set the clock back
    profile.factory.FixClocks();
    EXPECT_EQ(profile.factory.SecondsUntilFull(bottler), 6 * Hour);
    EXPECT_EQ(profile.factory.events.SecondsUntilNext(), Day);

    profile.factory.quests.Ensure();
    std::set<const DefFactoryQuest*> quests;
    for (int i = 0; i < 3; ++i)
        quests.insert(profile.factory.quests.GetSlot(i).quest.Get());
    EXPECT_EQ(quests.size(), 3u);
}

TEST_F(PlayerProfileTest, RemembersCompletedChallenges)
{
    PlayerProfile& profile = *GetProfile();
    const DefGameMode* third = GetDefs<DefChallengeSet>()[1].challenges[2].Get();
    ASSERT_TRUE(third);
    profile.challenges.Complete(*third);
    EXPECT_TRUE(profile.challenges.IsCompleted(7));
    EXPECT_EQ(profile.challenges.CountCompleted(), 1);
}

TEST_F(PlayerProfileTest, GivesTheCoinsOfAnArcadeGameOnceEachTime)
{
    ArcadeRecords& arcade = GetProfile()->arcade;
    const DefGameMode* game = &GetDefs<DefGameMode>()[0];
    arcade.SetClaimTime(game, Noon);
    EXPECT_FALSE(arcade.IsNew(game, Noon));
    EXPECT_FALSE(arcade.IsNew(game, Noon - 4 * Hour)) << "who sets the clock back gets nothing anew";
    EXPECT_TRUE(arcade.IsNew(game, Noon + 4 * Hour));
}

TEST_F(PlayerProfileTest, ARepeatedEventStartsFromTheBeginning)
{
    auto* spring = const_cast<DefEvent*>(&GetDefs<DefEvent>()[0]); // 28 days
    spring->repeatDays = 35;
    PlayerProfile& profile = *GetProfile();
    profile.isOnboardingFinished = true;
    profile.sections.SetUnlocked(GameSection::Factory, true);
    profile.seasons.SetCurrency(spring, 7);
    PassTime(30 * Day);
    EXPECT_FALSE(profile.seasons.GetCurrent());
    PassTime(5 * Day);
    EXPECT_EQ(profile.seasons.GetCurrent(), spring);
    EXPECT_EQ(profile.seasons.GetCurrency(spring), 0);
    profile.seasons.SetCurrency(spring, 3);
    PassTime(-35 * Day);
    EXPECT_EQ(profile.seasons.GetCurrency(spring), 3) << "who sets the clock back gets nothing anew";
    spring->repeatDays = 0;
}

TEST_F(PlayerProfileTest, ShopAdsReturnAndOffersExpire)
{
    PlayerProfile& profile = *GetProfile();
    profile.shop.Refresh();
    profile.shop.Refresh();
    for (int i = 0; i < 5; ++i)
        profile.shop.UseAd("tokens_1"); // three, one each four hours
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 0);
    PassTime(9 * Hour);
    profile.shop.Update();
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 2);
    PassTime(3 * Hour);
    profile.shop.Update();
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 3);

    if (!profile.shop.GetItem("flight_crate"))
    {
        profile.story.labIndex = 2;
        profile.shop.Refresh();
    }
    ASSERT_TRUE(profile.shop.GetItem("flight_crate"));
    EXPECT_GT(profile.shop.SecondsUntilOfferEnds(), 0);
    PassTime(31 * Hour);
    profile.shop.Update();
    EXPECT_TRUE(profile.shop.GetItem("flight_crate")->isFinished);
    EXPECT_EQ(profile.shop.SecondsUntilOfferEnds(), 0);
}

TEST_F(PlayerProfileTest, AWrongClockNeitherLocksNorGivesAnything)
{
    PlayerProfile& profile = *GetProfile();
    profile.story.labIndex = 2;
    profile.shop.Refresh();
    ASSERT_TRUE(profile.shop.GetItem("flight_crate"));
    PassTime(400 * Day);
    profile.calendar.AdvanceDay();
    profile.shop.Update();
    profile.shop.UseAd("tokens_1");
    PassTime(-400 * Day);
    profile.shop.Update();
    EXPECT_FALSE(profile.calendar.AdvanceDay());
    EXPECT_FALSE(profile.shop.GetItem("flight_crate")->isFinished);
    PassTime(Day);
    profile.shop.Update();
    EXPECT_TRUE(profile.calendar.AdvanceDay());
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 3);

    profile.shop.UseAd("flight_crate");
    profile.shop.Update();
    EXPECT_TRUE(profile.shop.GetItem("flight_crate")->isFinished) << "it was bought";
    int rewards = 0;
    for (int i = 0; i < 20; ++i)
    {
        PassTime(i % 2 ? -Day : Day);
        rewards += profile.calendar.AdvanceDay();
    }
    EXPECT_EQ(rewards, 1);
}

TEST_F(PlayerProfileTest, PrestigeRestartsTheStoryAndKeepsTheCollections)
{
    PlayerProfile& profile = *GetProfile();
    FillProfile(profile);
    profile.missions.totalCompleted = 12;
    const int stickers = profile.album.Count(GetDefs<DefAlbum>()[0]).unlocked;
    ASSERT_GT(stickers, 0);
    ASSERT_TRUE(profile.story.IsPrestigeAvailable());
    profile.PrestigeReset();
    EXPECT_EQ(profile.story.GetPrestige(), 1);
    EXPECT_EQ(profile.jetpacks.GetNumPurchased(), 1);
    EXPECT_EQ(profile.jetpacks.GetSelectedIndex(), 0);
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), 0);
    EXPECT_EQ(profile.experience.GetLevel(), 1);
    EXPECT_EQ(profile.missions.totalCompleted, 12);
    EXPECT_FALSE(profile.missions.slots[0].mission);
    EXPECT_EQ(profile.album.Count(GetDefs<DefAlbum>()[0]).unlocked, stickers);
    EXPECT_EQ(profile.powerups.GetLevel(GetDefs<DefPowerup>().FindById("magnet")), 9);
}
