/*
 * Checks the places that files can come from: a folder, a zip archive, memory, and the FileSystem
 * that searches several of them by priority. The fixture makes a temporary folder with a file
 * beside the root, which paths must not reach. Two tests save the same file over and over, while a
 * process is killed or threads compete, and then expect one complete version. Read turns a failed
 * load into "none", so that results can be compared as text.
 */
#include "engine/core/FileRoots.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

using namespace Tavrel;

namespace
{
class FileRoots : public testing::Test
{
protected:
    FileRoots() : folder(std::filesystem::temp_directory_path() / ("quillmere-" + std::to_string(getpid())))
    {
        std::filesystem::create_directories(folder / "inside");
        std::ofstream(folder / "outside.txt") << "secret";
    }
    ~FileRoots() override { std::filesystem::remove_all(folder); }

    std::unique_ptr<FileRoot> MakeRoot(bool isReadOnly = false) const
    {
        return MakeFolderRoot((folder / "inside").c_str(), isReadOnly);
    }

    static void Write(FileRoot& root, const char* path, FileMode mode, std::string_view text)
    {
        const auto stream = root.Open(path, mode);
        ASSERT_TRUE(stream);
        stream->Write(std::as_bytes(std::span(text)));
        EXPECT_TRUE(stream->Close());
    }

    static std::string Read(FileRoot& root, const char* path)
    {
        const auto bytes = root.Load(path);
        return bytes ? std::string(AsText(*bytes)) : "none";
    }

    const std::filesystem::path folder;
};
}

TEST_F(FileRoots, FolderKeepsTheOldFileUntilTheNewOneIsClosed)
{
    const auto root = MakeRoot();
    Write(*root, "saves/slot.json", FileMode::Create, "old");
    const auto stream = root->Open("saves/slot.json", FileMode::Create);
    stream->Write(std::as_bytes(std::span(std::string_view("new"))));
    // The new text isn't visible before Close, so a reader finds the old file and not a part of
    // the new one.
    EXPECT_EQ(Read(*root, "saves/slot.json"), "old");
    EXPECT_TRUE(stream->Close());
    EXPECT_EQ(Read(*root, "saves/SLOT.json"), "new");

    Write(*root, "a.txt", FileMode::Create, "12345");
    // Update writes over the start and keeps the rest, so 12345 becomes AB345.
    Write(*root, "a.txt", FileMode::Update, "AB");
    EXPECT_EQ(Read(*root, "A.txt"), "AB345");
}

TEST_F(FileRoots, FolderRefusesPathsThatLeaveIt)
{
    const auto root = MakeRoot();
    // The second path leaves the folder only once its steps are worked out, the third uses
    // backslashes, and the last two name the folder itself.
    for (const char* path : {"../outside.txt", "a/../../outside.txt", "..\\outside.txt", "", "."})
    {
        EXPECT_FALSE(root->Exists(path)) << path;
        EXPECT_FALSE(root->Open(path, FileMode::Create)) << path;
        EXPECT_FALSE(root->Delete(path)) << path;
    }
    EXPECT_FALSE(MakeRoot(true)->Open("a.txt", FileMode::Create));
}

TEST_F(FileRoots, KilledWhileSavingLeavesAWholeFile)
{
    const auto root = MakeRoot();
    // Different letters and lengths, so that a cut or mixed file matches neither text.
    const std::string texts[] = {std::string(100'000, 'a'), std::string(150'000, 'b')};
    Write(*root, "slot.json", FileMode::Create, texts[0]);
    for (int round = 0; round < 12; ++round)
    {
        const pid_t child = fork();
        // The child saves until it is killed and never returns to the test framework.
        if (child == 0)
            for (int i = 0;; ++i)
            {
                const auto stream = root->Open("slot.json", FileMode::Create);
                stream->Write(std::as_bytes(std::span(texts[i % 2])));
                stream->Close();
            }
        // From 1 ms in the first round to 8.7 ms in the last, to hit different moments of a save.
        usleep(useconds_t(1000 + 700 * round));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const std::string found = Read(*root, "slot.json");
        ASSERT_TRUE(found == texts[0] || found == texts[1]) << found.size();
    }
}

TEST_F(FileRoots, ConcurrentSavesLeaveAWholeFile)
{
    const auto root = MakeRoot();
    const auto save = [&](char letter)
    {
        for (int i = 0; i < 100; ++i)
            Write(*root, "slot.json", FileMode::Create, std::string(50'000, letter));
    };
    std::thread threads[] = {std::thread(save, 'a'), std::thread(save, 'b'), std::thread(save, 'c')};
    for (std::thread& thread : threads)
        thread.join();
    const std::string found = Read(*root, "slot.json");
    // Any of the three letters may win, but the whole file has to consist of it.
    EXPECT_EQ(found, std::string(50'000, found.front()));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder / "inside"), {}), 1) << "no file is left over";
}

TEST_F(FileRoots, ArchiveIsReadLikeAFolder)
{
    const std::string archive = folder / "assets.zip";
    zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE, nullptr);
    zip_file_add(zip, "ui/menu.xml", zip_source_buffer(zip, "0123456789", 10, 0), 0);
    ASSERT_EQ(zip_close(zip), 0);

    const auto root = MakeZipRoot(archive.c_str());
    ASSERT_TRUE(root);
    EXPECT_EQ(Read(*root, "UI\\Menu.xml"), "0123456789");
    EXPECT_FALSE(root->Open("ui/menu.xml", FileMode::Create));
    const auto stream = root->Open("ui/menu.xml", FileMode::Read);
    std::byte bytes[4];
    // The offset counts back from the end: 10 - 1 = 9, which leaves one byte to read.
    EXPECT_TRUE(stream->Seek(SeekOrigin::End, 1));
    EXPECT_EQ(stream->Tell(), 9);
    EXPECT_EQ(stream->Read(bytes), 1u);

    // Changes the content but not its checksum, so the archive still opens and only loading the
    // file fails. The search works because the ten digits are stored uncompressed.
    std::string damaged(std::istreambuf_iterator(std::ifstream(archive).rdbuf()), {});
    damaged[damaged.find("0123456789")] = 'x';
    std::ofstream(archive) << damaged;
    EXPECT_EQ(Read(*MakeZipRoot(archive.c_str()), "ui/menu.xml"), "none");

    // A zip archive has its directory at the end, which is cut off here.
    std::filesystem::resize_file(archive, std::filesystem::file_size(archive) / 2);
    EXPECT_FALSE(MakeZipRoot(archive.c_str()));
}

TEST_F(FileRoots, RootsAreSearchedByPriority)
{
    FileSystem& files = FileSystem::GetInstance();
    const auto mount = [&](const char* name, int priority)
    {
        auto root = MakeMemoryRoot();
        const std::string_view text = name;
        const auto bytes = std::as_bytes(std::span(text));
        root->Add("who.txt", FileBytes(bytes.begin(), bytes.end()));
        files.Mount(std::move(root), name, priority);
    };
    const auto who = [&](FileSystem::RootId root)
    {
        const auto bytes = files.Load("who.txt", root);
        return bytes ? std::string(AsText(*bytes)) : "none";
    };
    mount("hidden", FileSystem::Hidden);
    // Load with AnyRoot passes over a hidden root, but Open without a root still finds the file.
    EXPECT_EQ(who(FileSystem::AnyRoot), "none");
    EXPECT_TRUE(files.Open("who.txt", FileMode::Read));
    mount("first", 1);
    mount("second", 1);
    // Among equal priorities, the root that was mounted first wins.
    EXPECT_EQ(who(FileSystem::AnyRoot), "first");
    mount("patch", 5);
    EXPECT_EQ(who(FileSystem::AnyRoot), "patch");
    EXPECT_EQ(who(AsciiString("second").GetHash()), "second");
    // The file system outlives this test, so its roots must not stay behind for others.
    for (const char* name : {"hidden", "first", "second", "patch"})
        files.Unmount(name);
}
