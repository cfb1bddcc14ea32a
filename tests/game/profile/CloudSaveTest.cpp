/*
 * Lets several simulated devices share one cloud folder within a single program and checks that
 * their saves are merged, replaced or kept apart as they should be. A Device has its own save
 * folder, cloud connection and profile, and its Use method makes it the current one by mounting
 * its files and pointing Line at its connection. Synchronise then runs frames until the cloud has
 * the game. Since the file system, the main thread queue and the cloud service are shared, a
 * device must be reached through Use before anything is done with its profile.
 */
#include "game/profile/CloudSave.h"

#include "engine/core/FileRoots.h"
#include "engine/core/Hash.h"
#include "engine/core/MainThreadQueue.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSticker.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/TestFolder.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <fstream>
#include <random>
#include <thread>

using namespace Tavrel;

namespace
{
using State = SaveRecord::CloudState;

// Connects the game to the cloud account of the current device.
class Line final : public ICloudSave
{
public:
    // Not owned. Device::Use sets it to its own connection, and each call below goes to the device
    // that was used last.
    static inline ICloudSave* device = nullptr;

    void SignIn() override { device->SignIn(); }
    bool IsSigningIn() const override { return device->IsSigningIn(); }
    const AsciiString& GetAccountName() const override { return device->GetAccountName(); }
    void ReadRecord(const AsciiString& name) override { device->ReadRecord(name); }
    Transfer GetReadState() const override { return device->GetReadState(); }
    const FileBytes* GetReadData() const override { return device->GetReadData(); }
    void WriteRecord(const AsciiString& name, FileBytes bytes) override { device->WriteRecord(name, std::move(bytes)); }
    Transfer GetWriteState() const override { return device->GetWriteState(); }
    bool IsRecordOutdated() const override { return device->IsRecordOutdated(); }
    void ReplaceRecord(const AsciiString& name, FileBytes bytes) override
    {
        device->ReplaceRecord(name, std::move(bytes));
    }
    void ResetTransfers() override { device->ResetTransfers(); }
};

// One of the player's devices, with its own saves. The game can run on it.
class Device
{
public:
    Device(std::filesystem::path saves, const std::filesystem::path& cloudFolder)
        : saves(std::move(saves)), cloudFolder(cloudFolder)
    {
    }

    // All devices share this program, so each must mount its own files before it is used.
    PlayerProfile& Use()
    {
        // Files are mounted again only if another device was used before.
        if (std::exchange(used, this) != this) // a save may be in progress on the current device
        {
            FileSystem::GetInstance().Unmount("save");
            FileSystem::GetInstance().Mount(MakeFolderRoot(saves.c_str(), false), "save", 2);
        }
        // Made on demand, like the game below, so the first use after Close is like a new start of
        // the program on this device.
        if (!cloud)
            cloud = std::make_unique<CloudSave>(cloudFolder, Services::CloudRecords::Conditions());
        Line::device = cloud.get();
        if (!game)
        {
            // The profile is given the time before it loads its slot, and may save only after
            // that.
            game = std::make_unique<PlayerProfile>();
            game->Update(0, now);
            game->Load(0);
            game->SetSaveAllowed(true);
        }
        return *game;
    }

    void Play(int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            // The clock moves on by a whole second for each frame of a sixtieth, and all devices
            // share it, so what happens later also has the later time, whichever device it is on.
            Use().Update(1.0f / 60, ++now);
            MainThreadQueue::GetInstance().RunPending();
            // Gives the worker threads time to finish something for the next frame.
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        Use().FinishSaving();
    }

    // A later Device may get the same address. If this were still set, Use would take it for the
    // current one and leave the old files mounted.
    ~Device() { used = nullptr; }

    // Runs until the cloud has the game. Requests from before the connection improved may still fail.
    void Synchronise()
    {
        // The first attempt is made even if the state is already Done, since that may be from
        // before the latest changes. Up to four more follow while it isn't.
        for (int attempt = 0; attempt < 5 && (attempt == 0 || Use().GetCloudState() != State::Done); ++attempt)
        {
            Use().RequestSave();
            // Frames are played before the state is looked at, because the request needs them to
            // begin.
            do
                Play(5);
            while (Use().GetCloudState() == State::Fetching || Use().GetCloudState() == State::Uploading);
        }
        EXPECT_EQ(Use().GetCloudState(), State::Done);
    }

    void SetFailures(int percent)
    {
        // Makes sure that there is a connection to change. The setting lasts until Close; the next
        // connection starts with default conditions.
        Use();
        cloud->SetConditions({0, percent});
    }

    void Close()
    {
        if (!game)
            return;
        // Writes what is still open before the profile goes away. The connection goes last, since
        // the profile may use it until then.
        Use().FinishSaving();
        game.reset();
        cloud.reset();
    }

private:
    static inline int64_t now = 1'700'000'000;
    static inline const Device* used = nullptr;

    const std::filesystem::path saves;
    const std::filesystem::path cloudFolder;
    // Declared before the game and therefore destroyed after it.
    std::unique_ptr<CloudSave> cloud;
    std::unique_ptr<PlayerProfile> game;
};

// Everything that the player has ever received, on any device.
struct Collection
{
    std::map<const DefPowerup*, int> powerups;
    std::map<const DefBadge*, int> badges;
    std::set<const DefHeroSkin*> skins;
    std::set<const DefSticker*> stickers;

    void GetSomething(PlayerProfile& profile, std::mt19937& random)
    {
        // Takes the remainder of the generator's raw output, whose sequence the standard fixes, so
        // a seed draws the same things everywhere.
        const auto draw = [&](const auto& list) { return &list[random() % list.GetCount()]; };
        switch (random() % 4)
        {
        case 0:
            if (const DefPowerup* powerup = draw(GetDefs<DefPowerup>()))
            {
                // Counts from the level on this device, which may not know yet what the other one
                // has. If that one has reached 3 and this one goes from 0 to 1, the maximum keeps
                // 3 as the level to expect.
                const int level = std::min(profile.powerups.GetLevel(powerup) + 1, MaxUpgradeLevel);
                profile.powerups.SetLevel(powerup, level);
                powerups[powerup] = std::max(powerups[powerup], level);
            }
            break;
        case 1:
            if (const DefBadge* badge = draw(GetDefs<DefBadge>()))
            {
                const int level = std::min(profile.badges.GetLevel(badge) + 1, MaxUpgradeLevel);
                profile.badges.SetLevel(badge, level);
                badges[badge] = std::max(badges[badge], level);
            }
            break;
        // The insertion returns the element's position even if it was there before, so drawing a
        // skin twice does no harm. The same goes for the stickers.
        case 2: profile.wardrobe.SetUnlocked(*skins.insert(draw(GetDefs<DefHeroSkin>())).first, true); break;
        case 3: profile.album.stickers.Set(*stickers.insert(draw(GetDefs<DefSticker>())).first, true); break;
        }
        profile.RequestSave();
    }

    // Expects at least the recorded levels, on whichever device they were gained. The sequence in
    // the message is also the seed that repeats the failure.
    void ExpectIn(const PlayerProfile& profile, int sequence) const
    {
        for (const auto& [powerup, level] : powerups)
            EXPECT_GE(profile.powerups.GetLevel(powerup), level) << sequence;
        for (const auto& [badge, level] : badges)
            EXPECT_GE(profile.badges.GetLevel(badge), level) << sequence;
        for (const DefHeroSkin* skin : skins)
            EXPECT_TRUE(profile.wardrobe.IsUnlocked(skin)) << sequence;
        for (const DefSticker* sticker : stickers)
            EXPECT_TRUE(profile.album.stickers.IsUnlocked(sticker)) << sequence;
    }
};

class CloudSaveTest : public testing::Test
{
protected:
    // The definitions are loaded once and shared by all tests of the suite.
    static void SetUpTestSuite() { content = LoadProjectContent(); }
    static void TearDownTestSuite() { content.reset(); }
    CloudSaveTest() { GetWorkerPool().EnsureWorkers(1); }
    // This runs before the members are destroyed, so the files are unmounted while their folder
    // still exists.
    ~CloudSaveTest() override { FileSystem::GetInstance().Unmount("save"); }

    static inline std::unique_ptr<GameContent> content;
    const TestFolder folder;
    TestDevice device;
    // Optional so that a test can replace the cloud service while it runs, as the one about the
    // first account does.
    std::optional<PlayersCloud> cloud{std::in_place, std::make_unique<Line>()};
};

// Thousands of saves are written, so they are kept in memory if there is a folder for that.
class MemoryFolder
{
public:
    MemoryFolder()
    {
        const char* parent = std::filesystem::exists("/dev/shm") ? "/dev/shm" : "/tmp";
        // The process id keeps test programs that run at the same time out of each other's
        // folders.
        path = std::filesystem::path(parent) / ("quillmere_cloud_" + std::to_string(getpid()));
    }
    ~MemoryFolder()
    {
        // With an error code the removal reports a failure instead of throwing, which a destructor
        // must not do.
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }

    std::filesystem::path path;
};
}

// The devices play alternately and at the same time, with a connection that can fail at any moment.
TEST_F(CloudSaveTest, NothingIsLostBetweenTwoDevices)
{
    const MemoryFolder memory;
    for (int sequence = 0; sequence < 200; ++sequence)
    {
        // Each sequence has its own seed, so one that fails can be repeated without the others.
        std::mt19937 random{unsigned(sequence)};
        const std::filesystem::path place = memory.path / std::to_string(sequence);
        Device devices[] = {{place / "one", place / "cloud"}, {place / "two", place / "cloud"}};
        Collection collection;
        for (int step = 0; step < 10; ++step)
        {
            Device& device = devices[random() % 2];
            // One step in five closes the device, one changes its connection and the other three
            // give it something.
            switch (random() % 5)
            {
            case 0: device.Close(); break;
            // Gives 0, 50 or 100 percent.
            case 1: device.SetFailures(int(random() % 3) * 50); break;
            // Between 0 and 5 frames: often too few for the upload, so the next step finds it in
            // any state.
            default: collection.GetSomething(device.Use(), random); device.Play(int(random() % 6));
            }
        }
        for (Device& device : devices)
            device.SetFailures(0);
        // The first device has to go twice: it brings its things, the second adds its own and
        // takes both, and then the first fetches what it lacks.
        for (Device* device : {&devices[0], &devices[1], &devices[0]})
            device->Synchronise();
        for (Device& device : devices)
        {
            collection.ExpectIn(device.Use(), sequence);
            device.Close();
            collection.ExpectIn(device.Use(), sequence); // as in its own save
            device.Close();
        }
        // It isn't enough that all things are there: no file with .bad in its path may have come
        // about on the way either.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(place))
            EXPECT_EQ(entry.path().string().find(".bad"), std::string::npos) << entry.path();
        std::filesystem::remove_all(place);
    }
}

TEST_F(CloudSaveTest, TheCloudReplacesADamagedFile)
{
    Device phone(folder / "one", folder / "cloud");
    phone.Synchronise();
    phone.Close();
    const DefHeroSkin* skin = &GetDefs<DefHeroSkin>()[3];
    // This is the second start, so the save from its beginning doesn't have the skin yet, while
    // the cloud gets it.
    phone.Use().wardrobe.SetUnlocked(skin, true);
    phone.Synchronise();
    phone.Close();

    // An object that is never closed, so the file can't be read as JSON.
    std::ofstream(folder / "one/user_profile_slot_0.json") << "{";
    EXPECT_FALSE(phone.Use().wardrobe.IsUnlocked(skin)); // falls back to the save from its last start
    phone.Synchronise();
    EXPECT_TRUE(phone.Use().wardrobe.IsUnlocked(skin));
    phone.Close();
}

TEST_F(CloudSaveTest, ADamagedCopyInTheCloudIsReplaced)
{
    const std::filesystem::path record = folder / "cloud/private/slot_0.record";
    Device one(folder / "one", folder / "cloud"), two(folder / "two", folder / "cloud");
    const DefHeroSkin* skins[] = {&GetDefs<DefHeroSkin>()[3], &GetDefs<DefHeroSkin>()[4]};
    one.Use().wardrobe.SetUnlocked(skins[0], true);
    one.Synchronise();
    // The record is cut to each of these lengths in turn, from an empty file to one with only its
    // beginning left.
    for (const uintmax_t size : {0, 10, 32, 100})
    {
        std::filesystem::resize_file(record, size);
        two.Use().wardrobe.SetUnlocked(skins[1], true);
        // The second device finds the damaged record first. The other one then adds its own skin,
        // which the second can fetch only in another round.
        two.Synchronise();
        one.Synchronise();
        two.Synchronise();
        for (Device* device : {&one, &two})
            for (const DefHeroSkin* skin : skins)
                EXPECT_TRUE(device->Use().wardrobe.IsUnlocked(skin)) << size;
    }
    // The last length tried. The damaged record is kept under another name, and each new one takes
    // the place of the one before.
    EXPECT_EQ(std::filesystem::file_size(folder / "cloud/private/slot_0_damaged.record"), 100u);
    one.Close();
    two.Close();
}

// During a run, and until the player is back in the menu, the cloud's copy isn't merged.
TEST_F(CloudSaveTest, TheLastRunReachesTheCloudBeforeTheProgramEnds)
{
    Device one(folder / "one", folder / "cloud"), two(folder / "two", folder / "cloud");
    one.Synchronise();
    one.Use().wallet.Add(Currency::Coins, 300, EarnReason::EndRace);
    one.Use().RequestSave();
    // The last argument stands for not being in the menu, so the upload has to be finished without
    // a merge.
    one.Use().Update(0, 1'700'000'000, false);
    one.Use().FinishUpload();
    one.Close();
    two.Synchronise();
    // The 300 from the run and the 100 that a new game starts with.
    EXPECT_EQ(two.Use().wallet.Get(Currency::Coins), 400);
    two.Close();
}

TEST_F(CloudSaveTest, ADeletedGameIsDeletedOnAllDevices)
{
    Device one(folder / "one", folder / "cloud"), two(folder / "two", folder / "cloud");
    one.Use().wallet.Add(Currency::Coins, 5000, EarnReason::EndRace);
    one.Synchronise();
    two.Synchronise();
    EXPECT_EQ(two.Use().wallet.Get(Currency::Coins), 5100);

    one.Use().NewProfile();
    // The cloud must have the new game before this device closes. The second device still has 5100
    // coins and must take over the 100 instead of bringing its own back.
    one.Use().ReplaceCloudCopy();
    one.Close();
    two.Synchronise();
    EXPECT_EQ(two.Use().wallet.Get(Currency::Coins), 100);
    two.Close();
}

TEST_F(CloudSaveTest, TheFirstAccountTakesOverTheGame)
{
    {
        // Mounted by hand, because a Device would bring a cloud account with it.
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "one").c_str(), false), "save", 2);
        cloud.emplace(); // no folder is set yet
        ICloudSave::GetInstance().SignIn();
        PlayerProfile game;
        game.Load(0);
        game.wallet.Add(Currency::Coins, 300, EarnReason::EndRace);
        for (int i = 0; i < 5; ++i)
        {
            game.RequestSave(true);
            game.Update(0, 1'700'000'000);
            MainThreadQueue::GetInstance().RunPending();
        }
        game.FinishSaving();
        // Puts the usual connection back before the phone is used. The phone has the same save
        // folder and so finds the game that was played without an account.
        cloud.emplace(std::make_unique<Line>());
    }
    Device phone(folder / "one", folder / "cloud");
    phone.Synchronise();
    EXPECT_EQ(phone.Use().wallet.Get(Currency::Coins), 400);
    // A game that had no account counts as belonging to the first one, not as taken from another
    // player.
    EXPECT_FALSE(phone.Use().HasCloudUserChanged());
    phone.Close();
}

TEST_F(CloudSaveTest, AnotherAccountHasItsOwnGame)
{
    Device one(folder / "one", folder / "ana");
    one.Use().wallet.Add(Currency::Coins, 300, EarnReason::EndRace);
    one.Synchronise();
    one.Close();

    Device other(folder / "two", folder / "ben");
    other.Use().wallet.Add(Currency::Coins, 5000, EarnReason::EndRace);
    other.Synchronise();
    other.Close();

    Device borrowed(folder / "one", folder / "ben"); // the same device, signed in to the other player's account
    borrowed.Synchronise();
    // Neither 400 nor 5400: the second account's game has taken the place of the local one and
    // wasn't merged with it.
    EXPECT_EQ(borrowed.Use().wallet.Get(Currency::Coins), 5100);
    EXPECT_TRUE(borrowed.Use().HasCloudUserChanged());
    borrowed.Close();

    Device returned(folder / "one", folder / "ana");
    returned.Synchronise();
    // Back in the first account the device gets its old game again, without a coin from the other.
    EXPECT_EQ(returned.Use().wallet.Get(Currency::Coins), 400);
    returned.Close();
}
