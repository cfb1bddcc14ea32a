/*
 * Plays emitters that are described as text and checks their particles through counts, bounds and
 * written vertices. Read turns a text into data and fits it to an atlas with a single part; an
 * Emitter is then built from that data and a seed, moved, updated and drawn. The position has to
 * be set before Update, since particles are born there. The reader is tested by itself with faulty
 * texts and with texts that are cut short.
 */
#include "platform/particles/Emitter.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Particles;

namespace
{

constexpr std::string_view Fountain = R"(
emitter fountain 0.7 loops
spray drop
    rate      31
    life      0.4 to 1
    from      disc 5
    speed     50 to 90
    direction -90 spread 20
    gravity   100
    drag      2
    spin      90
    size      0: 0, 0.2: 1, 1: 0.5
spray drop
    burst     5
    time      0.1 to 0.3
    attached
    additive
)";

std::vector<EmitterData> Read(std::string_view text)
{
    std::string error;
    std::optional<std::vector<EmitterData>> emitters = ReadEmitters(text, error);
    EXPECT_TRUE(emitters) << error;
    Formats::Atlas atlas;
    atlas.pages.push_back({"page", 10, 10, nullptr});
    atlas.parts.push_back({"drop", 0, 0, 0, 5, 5, -1, -1, 2.5f});
    EXPECT_TRUE(emitters && FitTo(atlas, *emitters, error)) << error;
    return emitters.value_or(std::vector<EmitterData>());
}

// The caller provides the space: four vertices for each particle alive now, so no Update may come
// between counting and writing.
std::vector<Vertex> Draw(Emitter& emitter)
{
    std::vector<Vertex> vertices(4 * emitter.GetParticleCount());
    emitter.WriteVertices(vertices);
    return vertices;
}

TEST(Emitter, ShowsTheSameAtAnyFrameRate)
{
    const std::vector<EmitterData> data = Read(Fountain);
    // Plays three seconds with the same seed 7 each time, so only the length of the steps differs
    // between two results.
    const auto play = [&](int frameRate)
    {
        Emitter emitter(data.front(), 7);
        for (int frame = 1; frame <= 3 * frameRate; ++frame)
        {
            // The emitter ends at x = 120 at any rate. At 7 frames a second it moves by almost 6
            // units per frame, far more than the tolerance of 0.05, so births must be spread along
            // the way and not gathered where a frame ends.
            emitter.SetPosition({40.0f * float(frame) / float(frameRate), 0}); // the trail must be just as even
            emitter.Update(1.0f / float(frameRate));
        }
        return Draw(emitter);
    };
    const std::vector<Vertex> expected = play(60);
    // More than 40 vertices are more than ten particles; without this, two empty results would
    // count as equal.
    ASSERT_GT(expected.size(), 40u);
    for (int frameRate : {7, 25, 144})
    {
        const std::vector<Vertex> found = play(frameRate);
        // This has to end the test on failure, because the loop below uses the same index for both
        // vectors.
        ASSERT_EQ(found.size(), expected.size()) << frameRate;
        for (size_t i = 0; i < found.size(); ++i)
        {
            EXPECT_NEAR(found[i].place.x, expected[i].place.x, 0.05f) << frameRate;
            EXPECT_NEAR(found[i].place.y, expected[i].place.y, 0.05f) << frameRate;
        }
    }
}

TEST(Emitter, GoesThroughItsLife)
{
    const std::vector<EmitterData> data = Read("emitter once 0.5\nspray drop\n  rate 20\n  life 0.5\n");
    Emitter emitter(data.front(), 1);
    // At 20 a second a particle comes every 0.05 seconds, which makes ten in 0.49 seconds, and
    // none has reached its age of 0.5 yet.
    emitter.Update(0.49f);
    EXPECT_EQ(emitter.GetParticleCount(), 10u);
    // Interrupt lets living particles finish: some are left at 0.79 seconds, but those born last,
    // before 0.49, are gone by 0.99 and thus at 1.09.
    emitter.Interrupt();
    emitter.Update(0.3f);
    EXPECT_TRUE(emitter.IsAlive());
    emitter.Update(0.3f);
    EXPECT_FALSE(emitter.IsAlive());

    emitter.Restart();
    EXPECT_TRUE(emitter.IsAlive());
    // Half a second of births and half a second of life are over after 1.0.
    emitter.Update(1.1f);
    EXPECT_FALSE(emitter.IsAlive());

    emitter.SetLooping(true);
    emitter.Restart();
    // One step covers 100000 rounds of half a second, yet only the particles of the last half
    // second may be left: 20 * 0.5 = 10, give or take one at the edges.
    emitter.Update(50000); // as after a long sleep
    EXPECT_NEAR(emitter.GetParticleCount(), 10, 1);
    // Unlike Interrupt, Stop removes the particles at once, which also empties the bounds.
    emitter.Stop();
    EXPECT_FALSE(emitter.IsAlive());
    EXPECT_EQ(emitter.GetBounds().right, 0);
}

TEST(Emitter, MovesAttachedParticlesOnly)
{
    const std::vector<EmitterData> data =
        Read("emitter both\nspray drop\n  burst 1\nspray drop\n  burst 1\n  attached\n  additive\n");
    Emitter emitter(data.front(), 1);
    emitter.SetScale(2);
    emitter.SetPosition({10, 0});
    emitter.Update(0.1f);
    emitter.SetPosition({30, 0});
    emitter.Update(0.1f);

    std::vector<Vertex> vertices(8);
    const std::span<const Particles::Run> runs = emitter.WriteVertices(vertices);
    // The free particle stays where it was born: 10 - 1 * 2 = 8 at scale 2. The attached one
    // follows the emitter to 30, which gives 28 below.
    EXPECT_EQ(vertices[0].place.x, 8); // the picture's left edge is at -1
    EXPECT_EQ(vertices[4].place.x, 28);
    ASSERT_EQ(runs.size(), 2u);
    // A change of blending starts a new run, and a run counts particles, not their four vertices
    // each.
    EXPECT_TRUE(!runs[0].isAdditive && runs[1].isAdditive && runs[1].count == 1);
    const Bounds bounds = emitter.GetBounds();
    EXPECT_TRUE(bounds.left <= 8 && bounds.right >= 32 && bounds.right < 40) << bounds.left << ' ' << bounds.right;
}

TEST(EmitterReader, ReportsTheLineOfAMistake)
{
    // In the case with rate 9000, neither line is wrong alone; together they give 9000 * 2 = 18000
    // particles, so the mistake is reported at the last line and not at the rate.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"spray drop", "line 1: a spray needs an emitter before it"},
        {"emitter a\nspray drop\n  weight 3", "line 3: a spray has no \"weight\""},
        {"emitter a\nspray drop\n  life 0", "line 3: this number lies outside its bounds"},
        {"emitter a\nspray drop\n  colour blue", "line 3: expected a colour like ffcf33, found \"blue\""},
        {"emitter a\nspray drop\n  burst 1\nemitter a", "line 4: there is an emitter \"a\" already"},
        {"emitter a\nspray drop\n  rate 9000\n  life 2",
         "line 4: the emitter before may have more than 8192 particles at a time"},
        {"emitter a\nspray drop\n  size 0: 1, 0.5", "line 3: expected : and a value after the time"},
    };
    for (const auto& [text, expected] : cases)
    {
        std::string error;
        EXPECT_FALSE(ReadEmitters(text, error)) << text;
        EXPECT_EQ(error, expected);
    }
    // Cuts the text at each of its characters. Either result is fine, but whatever the reader
    // accepts must survive an update, even without having been fitted to an atlas.
    for (size_t length = 0; length < Fountain.size(); ++length)
    {
        std::string error;
        if (std::optional<std::vector<EmitterData>> emitters = ReadEmitters(Fountain.substr(0, length), error))
            for (const EmitterData& data : *emitters)
                Emitter(data, 1).Update(1);
    }
}

}
