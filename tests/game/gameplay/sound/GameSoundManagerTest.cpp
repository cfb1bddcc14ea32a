/*
 * Feeds small tables of cues, categories and music tracks to the sound manager and moves its time
 * by hand to check limits, fades, ducking and the order of music. The fixture mounts the real
 * content folder, reads the tables and only then creates the manager, which the tests reach
 * through its singleton. PlaySound gives a number for the sound, or 0 when a rule refused it, and
 * FindSound tells whether that number is still alive. The last test does without the fixture and
 * compares the project's own definitions with the sound files that exist.
 */
#include "game/gameplay/sound/GameSoundManager.h"

#include "engine/audio/SoundBank.h"
#include "engine/core/FileRoots.h"
#include "game/defs/JsonFiles.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
// Only "menus" plays on while the game is paused, which is what lets "single" survive
// StopAllSounds(true).
constexpr const char* Categories = R"({"soundcue_categories": [
    {"guid": "00000000-0000-0000-0000-0000000000a1", "id": "music"},
    {"guid": "00000000-0000-0000-0000-0000000000a2", "id": "menus", "play_while_gameplay_paused": true}]})";

// The cues differ in the rule they bring into play: a single instance, replacement with a fade and
// a closing cue, a replay interval, ducking, distance, and a part that waits for another.
constexpr const char* Cues = R"({"soundcues": [
    {"guid": "00000000-0000-0000-0000-000000000001", "id": "single", "throttle": "dont_play",
     "category": "00000000-0000-0000-0000-0000000000a2",
     "parts": [{"variations": [{"sample": "jetpack_loop"}]}]},
    {"guid": "00000000-0000-0000-0000-000000000002", "id": "latest", "throttle": "replace", "throttle_instances": 2,
     "fade_out_duration": 0.5, "soundcue_play_on_stop": "00000000-0000-0000-0000-000000000003",
     "parts": [{"variations": [{"sample": "jetpack_loop"}]}]},
    {"guid": "00000000-0000-0000-0000-000000000003", "id": "rare", "min_replay_interval": 1,
     "parts": [{"variations": [{"sample": "jetpack_loop"}]}]},
    {"guid": "00000000-0000-0000-0000-000000000004", "id": "loud",
     "parts": [{"variations": [{"sample": "jetpack_loop"}]}],
     "ducking": {"enabled": true, "fade_in_time": 0.5, "fade_out_time": 1,
                 "categories": [{"category": "00000000-0000-0000-0000-0000000000a1", "volume": 0.2}]}},
    {"guid": "00000000-0000-0000-0000-000000000005", "id": "far", "positional": true, "min_distance": 100,
     "max_distance": 200, "play_ignored_when_out_of_view": true,
     "parts": [{"variations": [{"sample": "jetpack_loop"}]}]},
    {"guid": "00000000-0000-0000-0000-000000000006", "id": "sequence",
     "parts": [{"guid": "00000000-0000-0000-0000-0000000000c1"},
               {"guid": "00000000-0000-0000-0000-0000000000c2",
                "delayed_by_part": "00000000-0000-0000-0000-0000000000c1"}]}]})";

// "menu" needs 1 second to fade out and "run" waits 2 seconds before it starts. The music tests
// add up these times.
constexpr const char* Tracks = R"({"musictracks": [
    {"guid": "00000000-0000-0000-0000-0000000000b1", "id": "menu", "music": "menu", "fade_out_duration": 1},
    {"guid": "00000000-0000-0000-0000-0000000000b2", "id": "run", "music": "hall", "fade_in_duration": 1, "delay": 2}]})";

class GameSoundManagerTest : public testing::Test
{
protected:
    GameSoundManagerTest()
    {
        FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "content", 0);
        Read("soundcue_categories", Categories);
        Read("soundcues", Cues);
        Read("musictracks", Tracks);
        sound.emplace();
    }
    ~GameSoundManagerTest() override
    {
        // The manager goes before its files are unmounted, the reverse of the order in the
        // constructor.
        sound.reset();
        FileSystem::GetInstance().Unmount("content");
    }

    void Read(std::string_view list, const char* text)
    {
        const JsonPtr file = ParseJson(text, AsciiString(list));
        for (const DefDatabase::Entry& entry : database.GetEntries())
            if (entry.name == list)
                database.Read(entry, file.get(), reading);
        // Faults gather over all reads, so the first text shown belongs to the first table that
        // had one. The assertion only leaves this function, not the constructor that called it.
        ASSERT_TRUE(reading.GetFaults().empty()) << reading.GetFaults()[0].text;
    }

    // Time passes in steps of an eighth of a second and is rounded up to whole steps, so 0.3
    // becomes three steps, or 0.375. The small margin keeps rounding errors from adding a step.
    void Advance(float seconds)
    {
        for (float time = 0; time < seconds - 0.001f; time += 0.125f)
            Sound().Update({}, 0.125f);
    }
    static GameSoundManager& Sound() { return *GameSoundManager::GetInstance(); }

    DefDatabase database;
    DefReading reading;
    std::optional<GameSoundManager> sound;
};
}

TEST_F(GameSoundManagerTest, LimitsHowOftenACuePlays)
{
    EXPECT_EQ(Sound().PlaySound("unknown"), 0);
    const int single = Sound().PlaySound("single");
    EXPECT_NE(single, 0);
    EXPECT_EQ(Sound().PlaySound("single"), 0);

    const int first = Sound().PlaySound("latest");
    const int second = Sound().PlaySound("latest");
    // Two instances are allowed, so the third pushes out the oldest, and at once, without its fade
    // of 0.5 seconds. The closing cue isn't played either, or "rare" would be refused a few lines
    // below.
    EXPECT_NE(Sound().PlaySound("latest"), 0);
    EXPECT_FALSE(Sound().FindSound(first));
    EXPECT_TRUE(Sound().FindSound(second));

    EXPECT_NE(Sound().PlaySound("rare"), 0);
    EXPECT_EQ(Sound().PlaySound("rare"), 0);
    Advance(1.125f);
    EXPECT_NE(Sound().PlaySound("rare"), 0);

    const DefSoundCue* far = GetDefs<DefSoundCue>().FindById("far");
    // A distance of 250 lies beyond the cue's maximum of 200 and is refused, while 150 is within
    // it.
    EXPECT_EQ(Sound().PlaySoundDef(far, {-250, 0}), 0);
    EXPECT_NE(Sound().PlaySoundDef(far, {-150, 0}), 0);

    Sound().StopAllSounds(true);
    EXPECT_TRUE(Sound().FindSound(single));
    EXPECT_FALSE(Sound().FindSound(second));
}

TEST_F(GameSoundManagerTest, APartPlaysAfterTheOneThatDelaysIt)
{
    // The second part names the first by its guid and can begin only after it, and the cue lives
    // until both are over.
    const int sequence = Sound().PlaySound("sequence");
    EXPECT_TRUE(Sound().FindSound(sequence));
    Advance(0.5f); // its parts are silent, so they end at once
    EXPECT_FALSE(Sound().FindSound(sequence));
}

TEST_F(GameSoundManagerTest, StoppedCuesFadeOutAndPlayTheirEnd)
{
    const int cue = Sound().PlaySound("latest");
    Sound().StopSound(cue);
    EXPECT_EQ(Sound().PlaySound("rare"), 0); // the stopped cue has just played it as its end
    // The fade takes 0.5 seconds: after 0.25 the cue is still there, and after 0.625 it's gone.
    Advance(0.25f);
    EXPECT_TRUE(Sound().FindSound(cue));
    Advance(0.375f);
    EXPECT_FALSE(Sound().FindSound(cue));
}

TEST_F(GameSoundManagerTest, ALoudCueMakesItsCategoriesSofter)
{
    const DefSoundCueCategory* music = GetDefs<DefSoundCueCategory>().FindById("music");
    const int loud = Sound().PlaySound("loud");
    // Half of the fade-in time of 0.5 seconds gives level 0.5. The volume moves from 1 towards 0.2
    // by that level: 1 - 0.8 * 0.5 = 0.6.
    Advance(0.25f);
    EXPECT_FLOAT_EQ(Sound().GetDuckingLevel(), 0.5f);
    EXPECT_FLOAT_EQ(music->GetVolume(GetDefs<DefSoundCue>().FindById("loud"), Sound().GetDuckingLevel()), 0.6f);
    Advance(0.5f);
    EXPECT_FLOAT_EQ(Sound().GetDuckingLevel(), 1.0f);
    Sound().StopSound(loud);
    Advance(0.125f); // it ends
    // The way back takes 1 second, so a quarter of a second lowers the level from 1 to 0.75. The
    // step before isn't part of it, because the level starts to fall only once the cue has ended.
    Advance(0.25f);
    EXPECT_FLOAT_EQ(Sound().GetDuckingLevel(), 0.75f);
    Advance(1.0f);
    EXPECT_EQ(Sound().GetDuckingLevel(), 0.0f);
}

TEST_F(GameSoundManagerTest, MusicWaitsFadesOutAndTheLastRequestCounts)
{
    // The run's music is started at 50 seconds and the menu's at 0, and the test is far shorter
    // than that, so the position alone tells which of them is playing.
    const auto isRunPlaying = [] { return SoundBank::GetInstance().GetMusicPosition() >= 50; };
    const DefMusicTrack* run = GetDefs<DefMusicTrack>().FindById("run");
    Sound().PlayMusic("menu");
    Advance(0.125f);
    EXPECT_TRUE(SoundBank::GetInstance().IsMusicPlaying());

    Sound().PlayMusicDef(run, 50);
    Advance(1.0f);
    Sound().PlayMusic("menu"); // before the run's music started
    // Had the run still been waiting, its music would have started within this time, since the
    // fade and the delay come to 3 seconds.
    Advance(4.0f);
    EXPECT_FALSE(isRunPlaying());

    Sound().PlayMusicDef(run, 50);
    // The menu's fade of 1 second and the run's delay of 2 follow one another, so the run starts
    // after about 3 seconds: not yet at 2.875, but by 3.25.
    Advance(2.0f + 0.875f);
    EXPECT_FALSE(isRunPlaying());
    Advance(0.375f);
    EXPECT_TRUE(isRunPlaying());

    Sound().PauseMusic();
    Advance(0.125f);
    // While the music is paused its position reads 0, yet the true position is kept, as the check
    // after ResumeMusic shows.
    EXPECT_EQ(Sound().GetMusicPosition(), 0);
    Sound().ResumeMusic();
    Advance(0.125f);
    EXPECT_GE(Sound().GetMusicPosition(), 50);

    Sound().StopMusic();
    Advance(0.25f);
    EXPECT_FALSE(SoundBank::GetInstance().IsMusicPlaying());
}

TEST_F(GameSoundManagerTest, MusicContinuesWhereAnotherPieceInterruptedIt)
{
    // Starting at 50 makes the remembered place easy to tell from a fresh start. By the time the
    // menu continues, the run's own music has played for only about a second.
    Sound().PlayMusicDef(GetDefs<DefMusicTrack>().FindById("menu"), 50);
    Advance(0.25f);
    Sound().PlayMusic("run");
    Advance(4.0f);
    EXPECT_LT(Sound().GetMusicPosition(), 50);
    Sound().ContinueMusic("menu");
    Advance(0.125f);
    EXPECT_GE(Sound().GetMusicPosition(), 50);
}

TEST(GameContent, HasEverySoundThatItsCuesAndTracksName)
{
    // The definitions in the loops below belong to this object, so it has to live until both are
    // done.
    const std::unique_ptr<GameContent> content = LoadProjectContent();
    FileSystem& files = FileSystem::GetInstance();
    files.Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "content", 0);
    // Expectations don't end the test, so one run names all missing files along with the cues that
    // want them.
    for (const DefSoundCue& cue : GetDefs<DefSoundCue>())
        for (const DefSoundCuePart& part : cue.parts)
            for (const DefSoundCueVariation& variation : part.variations)
                EXPECT_TRUE(files.Exists(AsciiString("sound/") + variation.sample + ".ogg")) << cue.GetId();
    for (const DefMusicTrack& track : GetDefs<DefMusicTrack>())
        EXPECT_TRUE(files.Exists(AsciiString("music/") + track.music + ".ogg")) << track.GetId();
    files.Unmount("content");
}
