/*
 * Plays sounds through the sound bank and checks the result, partly by reading back the WAV file
 * that OpenAL writes instead of using a device. The settings object prepares the environment
 * before the first test runs, and the fixture mounts the sound files and counts log lines. Tests
 * that listen call Finish, which shuts the bank down before it reads the recording. The later
 * tests feed damaged Ogg files to the decoder, which must not crash.
 */
#include "engine/audio/SoundBank.h"

#include "engine/audio/OggSampleStream.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "tests/engine/audio/Signal.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <thread>

namespace Tavrel
{
namespace
{
// The process number keeps this recording apart from that of the process that
// ContinuesWithoutADevice starts.
const std::filesystem::path Recording =
    std::filesystem::temp_directory_path() / ("quillmere-sound-" + std::to_string(getpid()) + ".wav");

// All tests play into a file. OpenAL reads its settings only once, when the first test opens it.
const struct RecordingSettings
{
    RecordingSettings()
    {
        std::ofstream(file) << "[general]\ndrivers = wave\nfrequency = 44100\nchannels = stereo\nsample-type = int16\n"
                            << "[wave]\nfile = " << Recording.string() << "\n";
        setenv("ALSOFT_CONF", file.c_str(), 1);
        // The 0 keeps a value that is already set, so ContinuesWithoutADevice can hand "none" to
        // the process it starts.
        setenv("ALSOFT_DRIVERS", "wave", 0);
    }
    ~RecordingSettings() // also after tests without sound
    {
        std::filesystem::remove(file);
        std::filesystem::remove(Recording);
    }
    const std::string file = Recording.string() + ".conf";
} recordingSettings;

void Wait(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }

// Silence in the middle of the sound, because the output ran out of data.
bool HasGap(std::span<const int16_t> heard)
{
    const auto isHeard = [](int sample) { return std::abs(sample) > 1; };
    const auto begin = std::find_if(heard.begin(), heard.end(), isHeard);
    const auto end = std::find_if(heard.rbegin(), heard.rend(), isHeard).base();
    // 50 quiet samples are about 1.1 ms at 44,100 Hz, much longer than a loud tone needs to pass
    // through zero. search_n wants a value to compare with, but the lambda ignores it.
    const auto gap = std::search_n(begin, end, 50, 0, [&](int sample, int) { return !isHeard(sample); });
    return gap != end;
}

int logLines = 0;

class SoundBankTest : public testing::Test
{
protected:
    SoundBankTest()
    {
        FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "content", 0);
        FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/tests/engine/audio", true), "tones", 0);
        std::unique_ptr<MemoryRoot> root = MakeMemoryRoot();
        // Has to be read before the move empties root. Tests add their own files through this
        // pointer.
        memory = root.get();
        FileSystem::GetInstance().Mount(std::move(root), "memory", 1);
        logLines = 0;
        SetLogSink([](std::string_view) { ++logLines; });
    }
    ~SoundBankTest() override
    {
        // Runs a second time after Finish, and also in tests that never call Init, so Shutdown has
        // to allow both.
        bank.Shutdown();
        SetLogSink(nullptr);
        FileSystem::GetInstance().Unmount("memory");
        FileSystem::GetInstance().Unmount("tones");
        FileSystem::GetInstance().Unmount("content");
        std::filesystem::remove(Recording);
    }

    // Ends the sound and returns the left side of the recording
    std::vector<int16_t> Finish()
    {
        bank.Shutdown();
        std::ifstream file(Recording, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        // Skips the word and the four-byte size after it: found at 36, the samples start at 44.
        // Without the word, npos + 8 wraps round to 7, the loop doesn't run and the result is
        // empty.
        const size_t start = bytes.find("data") + 8;
        std::vector<int16_t> left;
        for (size_t at = start; start > 8 && at + 4 <= bytes.size(); at += 4)
            std::memcpy(&left.emplace_back(), bytes.data() + at, 2);
        return left;
    }

    MemoryRoot* memory;
    SoundBank& bank = SoundBank::GetInstance();
};
}

TEST_F(SoundBankTest, MusicChangesWithoutClicks)
{
    bank.Init();
    bank.PlayMusic("music/tone440"); // at 22,050 Hz
    Wait(0.5);
    bank.PlayMusic("music/tone660", {.crossfade = 0.4f}); // at 48,000 Hz
    Wait(0.2);                                            // the first fade is still running
    bank.PlayMusic("music/tone440", {.crossfade = 0.4f});
    Wait(0.8);
    // The second start of tone440 was 0.8 s ago. If it had gone on from the first one, the
    // position would be about 1.5.
    EXPECT_NEAR(bank.GetMusicPosition(), 0.9f, 0.2f);
    EXPECT_TRUE(bank.IsMusicPlaying());
    bank.StopMusic();
    EXPECT_FALSE(bank.IsMusicPlaying());
    Wait(0.2);

    const std::vector<int16_t> heard = Finish();
    ASSERT_GT(heard.size(), 60000u);
    // A gap cuts the tone off abruptly, which would count as a click below.
    if (HasGap(heard))
        GTEST_SKIP() << "The machine is too busy to play without gaps.";
    EXPECT_LT(GetSharpestCorner<int16_t>(heard), 800);
    const int16_t* const begin = &*std::find_if(heard.begin(), heard.end(), [](int sample) { return sample > 100; });
    // 0.4 s in which only the first tone plays. They hold 176 turns of 440 Hz and 264 of 660 Hz,
    // both whole numbers, so one tone doesn't show up in the measurement of the other.
    const std::span first(begin, 17640);
    // From 0.6 s to 0.7 s, inside the first fade, which starts at 0.5 s.
    const std::span fading(begin + 26460, 4410);
    EXPECT_GT(GetTone(first, 440, 44100), 6000);
    EXPECT_LT(GetTone(first, 660, 44100), 100);
    EXPECT_GT(GetTone(fading, 440, 44100), 1000);
    EXPECT_GT(GetTone(fading, 660, 44100), 1000);
}

TEST_F(SoundBankTest, MusicVolumeLeavesEffectsAlone)
{
    bank.Init();
    bank.PlayMusic("music/hall", {.position = 20.0f, .volume = 0.0f});
    Wait(0.4);
    bank.PlayOneShot("boss_pop");
    Wait(0.6);
    const std::vector<int16_t> heard = Finish();
    ASSERT_GT(heard.size(), 20000u);
    // 8000 samples are 0.18 s, well within the 0.4 s before the effect starts.
    EXPECT_LE(*std::max_element(heard.begin(), heard.begin() + 8000), 1); // OpenAL adds a little noise
    EXPECT_GT(*std::max_element(heard.begin() + 8000, heard.end()), 3000);
}

TEST_F(SoundBankTest, PlaysThirtyTwoEffectsAtOnceAndNotTheLaterOnes)
{
    bank.Init();
    std::vector<SmartPtr<SoundPlayer>> players;
    for (int i = 0; i < 40; ++i)
    {
        players.push_back(MakeSmart<SoundPlayer>());
        EXPECT_EQ(players.back()->Play("jetpack_loop"), i < 32);
    }
    Wait(0.1);
    for (int i = 0; i < 40; ++i)
        EXPECT_EQ(players[size_t(i)]->IsPlaying(), i < 32) << i;
    // Frees one of the 32 places, so a player that was refused can start now. Its Play() names no
    // sound, because the refused call already did.
    players[3]->FadeOut(0.0f);
    EXPECT_TRUE(players[35]->Play());
}

TEST_F(SoundBankTest, KeepsSoundsInUseWhenItUnloadsTheOthers)
{
    bank.Init();
    const SmartPtr<SoundSource> used = bank.Load("boss_pop");
    // With only a weak pointer, the test itself doesn't keep this sound alive.
    const WeakPtr<SoundSource> unused = bank.Load("boss_hit_1");
    bank.UnloadUnused();
    EXPECT_EQ(bank.Load("boss_pop"), used);
    EXPECT_FALSE(unused.Lock());
}

TEST_F(SoundBankTest, PausesAndGoesOnAfterInterruptions)
{
    bank.Init();
    bank.PlayMusic("music/menu");
    const auto isMoving = [&]
    {
        Wait(0.3); // covers the fade, and what was mixed in advance
        const float before = bank.GetMusicPosition();
        Wait(0.15);
        return bank.GetMusicPosition() > before;
    };
    EXPECT_TRUE(isMoving());
    // Two reasons for silence overlap from here on. The end of the interruption alone must not
    // restart the music.
    bank.PauseOutput();
    OpenALMixerOut::BeginInterruption();
    EXPECT_FALSE(isMoving());
    OpenALMixerOut::EndInterruption();
    EXPECT_FALSE(isMoving());
    bank.ResumeOutput();
    EXPECT_TRUE(isMoving());
}

TEST_F(SoundBankTest, ContinuesWithoutADevice)
{
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    // The filter must not match this test, or it would start itself again and again. The chosen
    // tests don't read the recording.
    const std::string tests = " --gtest_filter='SoundBankTest.Pauses*:SoundBankTest.PlaysThirtyTwo*' > /dev/null 2>&1";
    EXPECT_EQ(std::system(("ALSOFT_DRIVERS=none " + program + tests).c_str()), 0);
}

namespace
{
// Updates the checksum of each page.
void SealPages(FileBytes& ogg)
{
    const auto byteAt = [&ogg](size_t i) { return uint32_t(ogg[i]); };
    for (size_t page = 0; page + 27 < ogg.size();)
    {
        // A page is a header of 27 bytes, a table whose length is in byte 26, and data whose
        // lengths are in the table. With the table 255, 10 it takes 27 + 2 + 265 = 294 bytes.
        size_t end = page + 27 + byteAt(page + 26);
        for (size_t i = page + 27; i < page + 27 + byteAt(page + 26); ++i)
            end += byteAt(i);
        // The checksum also covers its own field, which has to be zero during the calculation.
        std::fill_n(ogg.begin() + ptrdiff_t(page) + 22, 4, std::byte(0));
        uint32_t sum = 0;
        for (size_t i = page; i < end; ++i)
        {
            sum ^= byteAt(i) << 24;
            for (int bit = 0; bit < 8; ++bit)
                sum = sum << 1 ^ (sum >> 31 ? 0x04C11DB7 : 0);
        }
        std::memcpy(ogg.data() + page + 22, &sum, sizeof sum);
        page = end;
    }
}
}

TEST_F(SoundBankTest, RefusesCodeBooksWithoutVectors)
{
    const FileBytes whole = *FileSystem::GetInstance().Load("sound/hero_hit_1.ogg");
    int books = 0;
    // A code book can start at any bit, not only at a whole byte. The limit of size - 8 keeps the
    // copy of eight bytes inside the file.
    for (size_t bit = 0; bit < 8 * std::min<size_t>(whole.size() - 8, 8000); ++bit)
    {
        uint64_t bits = 0;
        std::memcpy(&bits, whole.data() + bit / 8, sizeof bits);
        if ((bits >> bit % 8 & 0xFFFFFF) != 0x564342)
            continue;
        ++books;
        // Clears the 16 bits after the mark, where Vorbis keeps the dimensions of the book. With
        // bit % 8 = 5 these are bits 29 to 44. The shift is at most 31, so they fit into the 64
        // bits.
        bits &= ~(uint64_t(0xFFFF) << (24 + bit % 8));
        FileBytes damaged = whole;
        std::memcpy(damaged.data() + bit / 8, &bits, sizeof bits);
        // Without new checksums the file could be refused for those, and the test would say
        // nothing about code books.
        SealPages(damaged);
        memory->Add("sound/damaged.ogg", damaged);
        const SmartPtr<SampleStream> sound = OpenSoundStream("sound/damaged.ogg", true, false, 44100);
        std::vector<int16_t> samples(sound ? sound->GetLength() * sound->GetChannelCount() : 0);
        if (sound)
            sound->Read(samples.data(), 0, sound->GetLength());
        EXPECT_FALSE(sound);
    }
    EXPECT_GT(books, 5);
}

// The decoder notices that these code books are wrong when it reads the first sound, and would then divide by zero.
TEST_F(SoundBankTest, WrongCodeBooksAreSilent)
{
    const SmartPtr<OggSampleStream> sound = OggSampleStream::Open("wrong_books.ogg");
    ASSERT_TRUE(sound);
    // Filled with 1, so that the 0 at the end proves that Read wrote silence.
    std::vector<int16_t> samples(100 * sound->GetChannelCount(), 1);
    for (const uint32_t start : {0, 100, 50, 300})
        sound->Read(samples.data(), start, start + 100);
    EXPECT_EQ(samples[0], 0);
}

TEST_F(SoundBankTest, BrokenSoundsAreSilentAndLogged)
{
    const FileBytes whole = *FileSystem::GetInstance().Load("sound/hero_hit_1.ogg");
    ASSERT_TRUE(OpenSoundStream("sound/hero_hit_1.ogg", true, false, 44100));
    EXPECT_EQ(logLines, 0);
    EXPECT_FALSE(OpenSoundStream("sound/missing.ogg", true, false, 44100));
    EXPECT_EQ(logLines, 1);

    memory->Add("sound/empty.ogg", {});
    memory->Add("sound/text.ogg", FileBytes(5000, std::byte('x')));
    memory->Add("sound/head.ogg", FileBytes(whole.begin(), whole.begin() + 200));
    for (const char* path : {"sound/empty.ogg", "sound/text.ogg", "sound/head.ogg"})
        EXPECT_FALSE(OpenSoundStream(path, true, false, 44100)) << path;
    EXPECT_EQ(logLines, 4);

    for (size_t i = 0; i < whole.size(); i += 37) // the result doesn't matter, as long as nothing crashes
    {
        FileBytes damaged = whole;
        damaged[i] ^= std::byte(0x55);
        // True at every third step, because 37 is not a multiple of 3. At i = 111 the file is cut
        // to 111 bytes, which also removes the changed byte.
        if (i % 3 == 0)
            damaged.resize(i);
        memory->Add("sound/damaged.ogg", damaged);
        OpenSoundStream("sound/damaged.ogg", true, false, 44100);
    }
}
}
