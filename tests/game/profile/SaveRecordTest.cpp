/*
 * Checks that a player's game survives damaged, missing and blocked files, a killed process and a
 * change of account. A test earns coins, asks for a save and calls FinishSaving to have it
 * written. Then it harms the folder and calls Start to load again, and the balance tells which
 * game came back. When the save can't be used, the game of the last good start is loaded, and
 * without one a new game begins. An unusable file is put aside under another name before a new
 * save takes its place. Blocked writes are staged with a directory where a file should go.
 */
#include "engine/core/Random.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/game/profile/ProfileFixture.h"

#include <sys/wait.h>

#include <csignal>
#include <fstream>

using namespace Tavrel;

namespace
{
class SaveRecordTest : public ProfileFixture
{
};
}

TEST_F(SaveRecordTest, ASaveThatCannotBeUsedIsKeptAndTheLastStartGoesOn)
{
    FileSystem& files = FileSystem::GetInstance();
    const AsciiString name = GetProfileFileName(0);
    const auto earn = [](int coins)
    {
        GetProfile()->wallet.Add(Currency::Coins, coins, EarnReason::EndRace);
        GetProfile()->RequestSave();
        GetProfile()->FinishSaving();
    };
    // Writes to the folder directly and not through the file system, so that the change looks like
    // one from outside. The bytes are returned for comparison with the copy that the game puts
    // aside.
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
    // This makes a file of 300 GB without writing its contents. Loading has to refuse it instead
    // of reading it all into memory.
    std::filesystem::resize_file(folder / "save" / name.CString(), 300LL << 30); // the disk is damaged
    Start();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers);

    // Start succeeds with 600 coins, which makes this the game to fall back on. The 70 coins after
    // it are just in the save itself.
    earn(500);
    Start();
    earn(70);
    for (int bit = 0; bit < 40; ++bit) // many of them leave a file that can still be read, but as another game
    {
        const FileBytes whole = *files.Load(name, Saves);
        // The changed byte moves through the file in 40 steps, and the bit within it goes from 0
        // to 6. Whatever is hit, the balance may be 670 if the save still counts or 600 if the
        // last start is used, but no other number.
        damage([bit](FileBytes& bytes) { bytes[bytes.size() * size_t(bit) / 40] ^= std::byte(1 << bit % 7); });
        Start();
        const int coins = GetProfile()->wallet.Get(Currency::Coins);
        EXPECT_TRUE(coins == CoinsOfNewPlayers + 500 || coins == CoinsOfNewPlayers + 570) << coins;
        // A save that is still pending has to be written first. Otherwise it could replace the
        // whole file that is put back for the next round.
        GetProfile()->FinishSaving();
        files.Save(name, std::span<const std::byte>(whole), Saves);
    }

    const JsonPtr changed = LoadSaveJson(name); // still valid JSON; only the checksum is wrong
    json_object_set_new(json_object_get(changed.get(), "user_profile"), "clear_counter", json_integer(7));
    SaveJson(name, changed.get());
    Start();
    // The value 7 is readable but doesn't match the checksum, so the file is refused and the
    // counter comes from the last start.
    EXPECT_EQ(GetProfile()->GetClearCounter(), 0);
}

TEST_F(SaveRecordTest, AMissingSaveCostsOnlyTheLastSession)
{
    const AsciiString name = GetProfileFileName(0);
    GetProfile()->wallet.Add(Currency::Coins, 500, EarnReason::EndRace);
    GetProfile()->RequestSave();
    // The save is still pending here. It is written when the old game ends, and the new one starts
    // from it.
    Start();
    for (int start = 0; start < 2; ++start)
    {
        GetProfile()->FinishSaving();
        // The second round also needs a file to delete, so the game that was brought back must
        // have been saved again.
        EXPECT_TRUE(FileSystem::GetInstance().Delete(name, Saves));
        Start();
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 500) << start;
    }
}

TEST_F(SaveRecordTest, ADamagedSaveOnAFullDiskCostsOnlyTheLastSession)
{
    GetProfile()->wallet.Add(Currency::Coins, 500, EarnReason::EndRace);
    GetProfile()->RequestSave();
    Start();
    GetProfile()->FinishSaving();
    const std::filesystem::path file = folder / "save" / GetProfileFileName(0).CString();
    std::filesystem::create_directory(file.string() + "tmp"); // no room for a new file
    std::filesystem::resize_file(file, 10);
    // The damaged file can't be replaced while the directory is in the way. Each start meets it
    // again, and falling back must not use up the copy.
    for (int start = 0; start < 3; ++start)
    {
        Start();
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 500) << start;
    }
}

// A directory in the way of the temporary file stands for a full disk.
TEST_F(SaveRecordTest, AFailedSaveIsTriedAgainUntilItWorks)
{
    const std::filesystem::path file = folder / "save" / GetProfileFileName(0).CString();
    const std::filesystem::path obstacle = file.string() + "tmp";
    const auto play = [](int seconds)
    {
        // Saving happens on a worker thread in real time, so the loop sleeps between its steps and
        // stops as soon as the save is done. The number of seconds is just an upper limit.
        for (int i = 0; i < seconds && !GetProfile()->IsSaved(); ++i)
        {
            GetProfile()->Update(1, Noon + i);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    };
    GetWorkerPool().EnsureWorkers(1);
    std::filesystem::create_directories(obstacle);
    GetProfile()->wallet.Add(Currency::Coins, 70, EarnReason::EndRace);
    GetProfile()->RequestSave(true);
    play(20);
    EXPECT_FALSE(GetProfile()->IsSaved()) << "what the player has bought would be lost";
    std::filesystem::remove(obstacle);
    // Nobody asks for a save again; the profile has to repeat the failed one by itself.
    play(2000);
    EXPECT_TRUE(GetProfile()->IsSaved());
    EXPECT_TRUE(std::filesystem::exists(file));
}

TEST_F(SaveRecordTest, ADamagedTextDoesNotSpoilTheRest)
{
    // The first name isn't valid UTF-8. The second one consists of zero bytes and needs its
    // length, as it would otherwise end before the first of them.
    for (const std::string_view account : {std::string_view("an\xff"), std::string_view("\0\0", 2)})
    {
        cloud->name = account;
        // The update lets the profile notice the new name, which then becomes part of the save.
        PassTime(1);
        const int coins = GetProfile()->wallet.Get(Currency::Coins);
        GetProfile()->wallet.Add(Currency::Coins, 70, EarnReason::EndRace);
        GetProfile()->RequestSave(true);
        Start();
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coins + 70) << account;
    }
}

TEST_F(SaveRecordTest, AnotherAccountWaitsUntilTheGameCanBePutAside)
{
    cloud->name = "ana";
    PassTime(1);
    GetProfile()->wallet.Add(Currency::Coins, 70, EarnReason::EndRace);
    GetProfile()->RequestSave(true);
    GetProfile()->FinishSaving();

    // The first player's game is put aside in a file with the account's name at its end. The
    // directory takes the place of its temporary file, so this fails.
    const std::filesystem::path waiting = folder / "save" / (GetProfileFileName(0) + ".anatmp").CString();
    std::filesystem::create_directories(waiting);
    cloud->name = "ben";
    cloud->isAnswering = true;
    for (int i = 0; i < 20; ++i)
        GetProfile()->Update(1, Noon + i);
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 70);
    EXPECT_EQ(cloud->writes, 0) << "it would replace the other player's game";
    EXPECT_FALSE(GetProfile()->HasCloudUserChanged());

    std::filesystem::remove(waiting);
    // With the way free, ten seconds are enough for another attempt. The first game is put aside
    // and the second player gets a new one.
    GetProfile()->Update(10, Noon);
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers);
    cloud->name = "ana";
    PassTime(1);
    // The first player's game was kept, and it comes back with the account.
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 70);
}

TEST_F(SaveRecordTest, ASaveIsNeverReplacedBeforeItIsKept)
{
    FileSystem& files = FileSystem::GetInstance();
    const AsciiString name = GetProfileFileName(0);
    const std::string_view damaged = "no game";
    const std::filesystem::path obstacle = folder / "save" / (name + ".bad1").CString();
    std::filesystem::create_directories(obstacle);
    files.Save(name, damaged, Saves);
    Start();
    // In the first round the damaged file can't be put aside, so the save has to leave it alone,
    // even though it was asked for with true. In the second round the way is free: the file moves
    // to its new name and the save takes its place.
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
    // A version that is too high means that the file may hold things this game would drop when
    // saving. It is therefore kept byte for byte before it is replaced.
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

TEST_F(SaveRecordTest, LoadsAfterBeingKilledAtAnyMoment)
{
    // The fixed seed gives the same waiting times in each run.
    Random random(7);
    for (int i = 0; i < 12; ++i)
    {
        int saves[2];
        ASSERT_EQ(pipe(saves), 0);
        const int coins = GetProfile()->wallet.Get(Currency::Coins);
        // It also means that this process has nothing left to write, so the Start below can't
        // replace what the other one has saved.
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
        // Waits for the first finished save. From then on at least one more coin is in the file,
        // which is what the comparison with coins relies on.
        ASSERT_EQ(read(saves[0], &done, 1), 1);
        usleep(random.NextBelow(50'000));
        kill(player, SIGKILL);
        // The process has to be gone before the file is read, or it could still be writing.
        waitpid(player, nullptr, 0);

        Start();
        ASSERT_GT(GetProfile()->wallet.Get(Currency::Coins), coins);
        ASSERT_EQ(GetProfile()->jetpacks.GetNumPurchased(), 1);
        close(saves[0]);
        close(saves[1]);
    }
}

TEST_F(SaveRecordTest, SlotsKeepTheirGamesApart)
{
    for (int slot = 0; slot < SaveSlotCount; ++slot)
    {
        SaveSlotIndex(slot); // so that pending saves of the previous game go to its own slot
        Start();
        // Each slot gets another sum, so that a mix-up would show.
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
    // A stored slot outside the range is moved to the nearest valid one: 7 becomes 2 and -1
    // becomes 0.
    for (const auto& [stored, expected] : {std::pair(R"({"slot": 7})", 2), {R"({"slot": -1})", 0}})
    {
        SaveJson("slot.json", ParseJson(stored, "test").get());
        LoadSlotIndex();
        EXPECT_EQ(GetCurrentSlot(), expected);
    }
}

TEST_F(SaveRecordTest, AnAutomaticTestLeavesThePlayersGameAlone)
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
    // The cloud doesn't answer in this test, so this can be true just because the automatic test
    // doesn't wait for it.
    EXPECT_TRUE(GetProfile()->IsCloudFinished());
    play(7);
    OpenedUrl::GetInstance().SetOpenedUrl("");
    Start();
    // The 7 coins of the automatic test are gone, and the player's own 500 are still there.
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 500);
}

TEST_F(SaveRecordTest, SavesOnlyWhatTheStoryAllows)
{
    const auto isWritten = [] { return FileSystem::GetInstance().Exists("user_profile_slot_0.json", Saves); };
    GetProfile()->SetSaveAllowed(false);
    GetProfile()->RequestSave();
    GetProfile()->FinishSaving();
    EXPECT_FALSE(isWritten());
    // A request with true is written even while saving isn't allowed.
    GetProfile()->RequestSave(true);
    GetProfile()->FinishSaving();
    EXPECT_TRUE(isWritten());

    const Guid save = GetProfile()->GetSaveGuid();
    const Guid game = GetProfile()->GetLocalGuid();
    GetProfile()->RequestSave(true);
    GetProfile()->FinishSaving();
    // Each save gets an identity of its own, while the one of the game stays the same through all
    // its saves.
    EXPECT_NE(GetProfile()->GetSaveGuid(), save);
    EXPECT_EQ(GetProfile()->GetLocalGuid(), game);
}
