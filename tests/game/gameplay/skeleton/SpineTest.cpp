/*
 * Loads small skeletons from a memory folder and checks their blending, clocks, bone places,
 * attack tables, drawing and behaviour with damaged files. The fixture mounts the figures and
 * catches the log before a test and undoes both afterwards. A test loads a SpineInstance, picks an
 * animation, moves it on with Update and then either asks for bones and tracks or draws it with
 * the shared view. Whether Update computes a pose depends on the frame number it gets: AnyFrame
 * does so without a drawing, while a numbered frame needs the figure to have been drawn.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/skeleton/SpineBatch.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/support/AllocationCounter.h"
#include "tests/support/SkeletonFiles.h"

using namespace Tavrel;

namespace
{
// The root's own offset makes mistakes in scaling and turning visible. Only jump has attack
// events, and only the slap has a bone named after it, so the attack table can be checked for what
// it leaves out.
constexpr std::string_view Figure = R"(
bones
    root at 1 -1
    arm root at 10 0
    position_of_attack_slap root at 2 -3
slots
    body root
    glow root additive
    hat  root
skin default
    body = body
    glow = body
    hat  = body
skin bald
    hat = nothing
animation walk 1 loops
    arm turn 0: 0, 0.5: 10
animation coin_basic_idle 1 loops
    arm turn 0: 0, 0.5: 10
animation jump 0.5
    arm turn 0: 90
    position_of_attack_slap move 0: 0 0, 0.5: 10 0
    event 0.25 attack_size_slap
    event 0.25 attack_size_kick
)";

// It stands outside the fixture so that the log sink, which captures nothing, can reach it.
std::vector<std::string> logLines;

class SpineTest : public RendererFixture
{
protected:
    static constexpr int Frame = 7;

    void SetUp() override
    {
        RendererFixture::SetUp();
        std::unique_ptr<MemoryRoot> files = MakeMemoryRoot();
        for (const char* name : {"figures/a", "figures/b", "figures/cut", "figures/torn"})
            ASSERT_TRUE(AddSkeletonFiles(*files, name, Figure));
        // Half a file is left in both cases: "cut" loses the end of its skeleton and "torn" the
        // end of its atlas, while their other files stay whole.
        for (const char* name : {"figures/cut.skel", "figures/torn.atlas"})
        {
            FileBytes bytes = *files->Load(name);
            bytes.resize(bytes.size() / 2);
            files->Add(name, bytes);
        }
        FileSystem::GetInstance().Mount(std::move(files), "figures", 2);

        // The lines are cleared and the sink is set last, so what mounting the files may log isn't
        // counted by a test.
        logLines.clear();
        formerSink = SetLogSink([](std::string_view line) { logLines.emplace_back(line); });
    }

    void TearDown() override
    {
        SetLogSink(formerSink);
        FileSystem::GetInstance().Unmount("figures");
        RendererFixture::TearDown();
    }

    // Loads a figure with a white page.
    static void Load(SpineInstance& instance, const char* name)
    {
        ASSERT_TRUE(instance.LoadByNames(name, ""));
        // Instances of the same figure share their data, so the page may already have its texture
        // from an earlier load. Replacing it would give the figures a new texture halfway through
        // a test.
        if (SpineTexture& page = *instance.GetData()->textures.front(); !page.texture)
            page.texture = MakeTexture(1, 1, {~0u});
    }

    // The number of draw calls for the figures.
    int CountDraws(std::vector<SpineInstance>& instances)
    {
        int draws = 0;
        DrawFrame(
            [&]
            {
                BeginSpineDrawing();
                for (SpineInstance& instance : instances)
                    DrawSpineInstance(instance, view, 0.5f);
                // The flush sends what is still gathered in the batch, so the count is read only
                // after it.
                FlushSpineBatch();
                draws = GetSpineDrawCount();
            });
        return draws;
    }

    // Drawing with this view ties the figure to the number Frame, the one that
    // KeepsClocksButNotThePoseWhileUnseen passes to Update.
    SpineView view{{0, 0}, {Width, Height}, 32, Frame, true};
    LogSink formerSink = nullptr;
};
}

TEST_F(SpineTest, BlendsAsItsDefinitionSays)
{
    DefSprite sprite;
    sprite.filename = "figures/a";
    sprite.defaultMix = 0.1f;
    // The pair from walk to jump overrides the default of 0.1 seconds, and the zero in the other
    // direction means a change without any blending.
    sprite.mixes = {{"walk", "jump", 0.2f}, {"jump", "walk", 0}};
    SpineInstance figure;
    ASSERT_TRUE(figure.LoadFromDefinition(sprite));
    Vector2 before, after;
    // Measures how far the arm turns in the very moment of the change, with no Update in between.
    // A blended change gives almost nothing, a sudden one nearly the whole quarter turn.
    const auto jumpOfArm = [&](const char* name)
    {
        before = {figure.GetBoneRotation("arm"), 0};
        EXPECT_TRUE(figure.SetAnimation({name}));
        after = {figure.GetBoneRotation("arm"), 0};
        return std::abs(after.x - before.x);
    };
    figure.SetAnimation({"walk", true});
    EXPECT_LT(jumpOfArm("jump"), 0.01f);
    // This is half of the 0.2 seconds set for the pair. With the default mix of 0.1 the arm would
    // already have arrived at 1.57.
    figure.Update(SpineInstance::AnyFrame, 0.1f);
    EXPECT_NEAR(figure.GetBoneRotation("arm"), 0.8f, 0.1f); // halfway to a quarter turn
    figure.Update(SpineInstance::AnyFrame, 0.1f);
    EXPECT_NEAR(figure.GetBoneRotation("arm"), 1.5708f, 0.001f);
    EXPECT_GT(jumpOfArm("walk"), 1.5f); // at once

    EXPECT_FALSE(figure.SetAnimation({"swim"}));
    // The figure keeps looking at its definition, so a change to it is picked up by the next
    // Update, even one of no duration, and the running animation carries over. The definition
    // therefore has to outlive the figure.
    sprite.skin = "bald";
    sprite.filename = "figures/b";
    figure.Update(SpineInstance::AnyFrame, 0);
    EXPECT_EQ(figure.GetData()->atlasName, "figures/b");
    EXPECT_EQ(figure.GetData()->skinName, "bald");
    EXPECT_EQ(figure.GetTracks()[0].name, "walk");
}

TEST_F(SpineTest, KeepsClocksButNotThePoseWhileUnseen)
{
    SpineInstance figure;
    Load(figure, "figures/a");
    figure.SetAnimation({"walk", true});
    // Nothing has drawn the figure yet, so only the clock moves and the arm keeps the angle it was
    // loaded with.
    figure.Update(Frame, 0.5f);
    EXPECT_FLOAT_EQ(figure.GetTracks()[0].time, 0.5f);
    EXPECT_EQ(figure.GetBoneRotation("arm"), 0);
    DrawFrame([&] { DrawSpineInstance(figure, view, 0); });
    figure.Update(Frame, 0.5f);
    EXPECT_NE(figure.GetBoneRotation("arm"), 0);
    // The clock has reached the length of walk, 1 second, which counts as finished although the
    // animation loops. A track that was never used counts as finished too.
    EXPECT_TRUE(figure.IsTrackFinished(0));
    EXPECT_TRUE(figure.IsTrackFinished(9));
}

TEST_F(SpineTest, StartsWithinAnAnimation)
{
    SpineInstance figure;
    Load(figure, "figures/a");
    // The last value is a share of the animation's length, not a time: 0.6 of 0.5 seconds is 0.3.
    figure.SetAnimation({"jump", false, 0, 0.6f});
    EXPECT_FLOAT_EQ(figure.GetTracks()[0].time, 0.3f);
    figure.SetAnimation({"jump"}); // it is running
    EXPECT_FLOAT_EQ(figure.GetTracks()[0].time, 0.3f);

    for (auto [position, time] : {std::pair{Vector2{100, 600}, 0.0f}, {Vector2{0, 250}, 0.5f}})
    {
        // The start time of this animation follows from the figure's position, so the position has
        // to be set before SetAnimation.
        figure.position = position;
        figure.SetAnimation({"coin_basic_idle", true});
        EXPECT_NEAR(figure.GetTracks()[0].time, time, 0.001f);
    }
}

TEST_F(SpineTest, TellsWhereBonesAre)
{
    struct Case
    {
        Vector2 scale;
        bool flipX;
        float rotation;
        Vector2 expected;
    };
    constexpr float Quarter = 1.5707964f;
    // The arm lies at 1 + 10 = 11 to the side and at -1 in height, which gives 7.04 and -0.64. A
    // quarter turn takes (x, y) to (-y, x), so the last case expects (0.64, 7.04).
    constexpr float Arm = 11 * 0.64f, Up = -0.64f; // the game scales skeletons by 1.28, here by half of that
    for (const Case& each : {Case{{1, 1}, false, 0, {Arm, Up}}, Case{{2, 1}, false, 0, {Arm * 2, Up}},
                             Case{{1, 1}, true, 0, {-Arm, Up}}, Case{{1, 1}, false, Quarter, {-Up, Arm}}})
    {
        SpineInstance figure;
        Load(figure, "figures/a");
        figure.scale = each.scale;
        figure.flipX = each.flipX;
        figure.rotation = each.rotation;
        figure.SetAnimation({"walk"});
        // No time passes, but bone places come from the pose, and this call computes it.
        figure.Update(SpineInstance::AnyFrame, 0);
        Vector2 place;
        ASSERT_TRUE(figure.GetBonePosition("arm", place));
        EXPECT_LT((place - each.expected).Length(), 0.01f) << place.x << ", " << place.y;
    }
}

TEST_F(SpineTest, KnowsWhereAttacksHit)
{
    SpineInstance figure;
    Load(figure, "figures/a");
    const auto& tables = figure.GetData()->attackTables;
    ASSERT_EQ(tables.size(), 1u);
    ASSERT_EQ(tables.at("jump").size(), 1u); // the kick has no bone
    const SpineAttackTrack& slap = tables.at("jump")[0];
    EXPECT_EQ(slap.name, "attack_size_slap");
    // The frames are groups of three: time, x and y. The root at (1, -1) and the bone at (2, -3)
    // add up to (3, -4), the y changes its sign, and the move by 10 makes the second x 13. Unlike
    // the drawn figures, the table has the full scale of 1.28.
    const std::vector<float> expected = {0, 3 * 1.28f, 4 * 1.28f, 0.5f, 13 * 1.28f, 4 * 1.28f};
    ASSERT_EQ(slap.frames.size(), expected.size());
    for (size_t i = 0; i < expected.size(); ++i)
        EXPECT_FLOAT_EQ(slap.frames[i], expected[i]);
}

TEST_F(SpineTest, DrawsFiguresOfOnePageTogether)
{
    std::vector<SpineInstance> figures(50);
    for (size_t i = 0; i < figures.size(); ++i)
    {
        // Two files mean two pages, so the 50 figures need at least two draw calls. The additive
        // glow is hidden because a change of blending would split them further.
        Load(figures[i], i < 25 ? "figures/a" : "figures/b");
        figures[i].SetSlotVisible("glow", false);
    }
    EXPECT_EQ(CountDraws(figures), 2);
    EXPECT_EQ(Pixel(Width / 2, Height / 2), 0xFFFFFFFF);
    // The first body is one call, its glow the second, and its hat goes into the third together
    // with the other 24 figures of that page. The 25 figures of the other page make the fourth.
    figures[0].SetSlotVisible("glow", true); // now normal, additive, normal
    EXPECT_EQ(CountDraws(figures), 4);

    std::vector<SpineInstance> unseen(3);
    for (SpineInstance& figure : unseen)
        Load(figure, "figures/a");
    // These are three separate reasons for drawing nothing: a tint without alpha, a hidden figure,
    // and a place to the left of the view.
    unseen[0].tint = {0x00FFFFFF};
    unseen[1].visible = false;
    unseen[2].position = {-60, 0};
    EXPECT_EQ(CountDraws(unseen), 0);
}

TEST_F(SpineTest, AsksForNoMemoryWhilePlaying)
{
    DefSprite sprite;
    sprite.filename = "figures/a";
    // The mix takes 18 frames but the animation changes after 10, so a new blend begins while the
    // last one is still running. The first 20 frames go through both animations, which lets the
    // buffers grow before the count is taken.
    sprite.defaultMix = 0.3f;
    SpineInstance figure;
    ASSERT_TRUE(figure.LoadFromDefinition(sprite));
    DrawFrame(
        [&]
        {
            uint64_t before = 0;
            for (int frame = 0; frame < 100; ++frame)
            {
                if (frame == 20) // by then, all buffers have their final size
                    before = CountAllocations();
                if (frame % 10 == 0)
                    figure.SetAnimation({frame % 20 == 0 ? "walk" : "jump", true});
                BeginSpineDrawing();
                figure.Update(SpineInstance::AnyFrame, 1 / 60.0f);
                DrawSpineInstance(figure, view, 0);
            }
            EXPECT_EQ(CountAllocations(), before);
        });
}

TEST_F(SpineTest, TintsAndLightsUp)
{
    std::vector<SpineInstance> figures(1);
    SpineInstance& figure = figures[0];
    Load(figure, "figures/a");
    figure.SetSlotVisible("glow", false);
    const auto colourWith = [&](uint32_t tint)
    {
        figure.tint = {tint};
        CountDraws(figures);
        return Pixel(Width / 2, Height / 2) & 0xFFFFFF;
    };
    EXPECT_EQ(colourWith(0xFF80FFFF), 0xFFFFFFu); // 128 is full strength
    // Against a full strength of 128, 0x40 is half and gives 0x80, 0x00 stays black, and 0x80
    // gives 0xFF. Values above 128, as in the line before, stop at white.
    EXPECT_EQ(colourWith(0xFF400080) >> 16, 0x80u);
    EXPECT_EQ(colourWith(0xFF400080) & 0xFFFF, 0x00FFu);
}

TEST_F(SpineTest, TellsOfDamagedFilesAndShowsNothing)
{
    for (const char* name : {"figures/cut", "figures/torn", "figures/none"})
    {
        logLines.clear();
        std::vector<SpineInstance> figures(1);
        EXPECT_FALSE(figures[0].LoadByNames(name, "")) << name;
        const auto tellsOfIt = [name](const auto& line) { return line.find(name) != std::string::npos; };
        // One failed load has to leave exactly one line with the figure's name, neither silence
        // nor a line for each file that it tried.
        EXPECT_EQ(std::count_if(logLines.begin(), logLines.end(), tellsOfIt), 1) << name;
        // An instance that failed to load can still be used like any other: it refuses animations,
        // takes updates and adds no draw call.
        EXPECT_FALSE(figures[0].SetAnimation({"walk"}));
        figures[0].Update(SpineInstance::AnyFrame, 0.1f);
        EXPECT_EQ(CountDraws(figures), 0);
    }
}
