/*
 * Loads skeletons from text and checks poses, skins, blending, events, clipping and the file
 * format. Load sends each text through the whole chain: it is read, fitted to a made-up atlas,
 * written as bytes and read back, so all tests that use it also cover the format. Time then runs
 * through AnimationState: SetAnimation chooses, Update moves the time on and Apply writes the pose
 * into the Skeleton. World positions are only right after UpdateWorldTransforms, so tests that
 * look at the local pose leave that step out.
 */
#include "platform/skeleton/AnimationState.h"
#include "platform/skeleton/Clipper.h"
#include "platform/skeleton/SkeletonFile.h"
#include "platform/skeleton/SkeletonSource.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <sstream>

using namespace Skeletal;

namespace
{

// The tests rely on the order here: slot 0 is the pole and slot 1 the cloth, attachment 0 is the
// stick and attachment 1 the red cloth with its mesh.
constexpr std::string_view Flag = R"(
scale 2
bones
    root
    pole root at 0 -10
    cloth pole at 0 -10
slots
    pole  pole
    cloth cloth = red
skin default
    pole      = stick
    cloth red = cloth bends pole cloth grid 1 4
skin night
    cloth red = dark
skin bare
    pole = nothing
animation wave 1 loops
    cloth turn 0: 0, 0.5: 90
    cloth shows 0.5: nothing
    order 0.5: cloth under pole
    event 0 up
    event 0.5 down
animation still 0
)";

// Makes an atlas without any pictures: each part that the skeleton names gets the same place and
// size. Find keeps a part used by several attachments from being added twice, and attachments
// without a part need no entry.
Atlas MakeAtlas(const SkeletonSource& source)
{
    Atlas atlas;
    atlas.pages.push_back({"page.png", 100, 100, nullptr});
    for (const Attachment& each : source.data.attachments)
        if (!each.part.empty() && atlas.Find(each.part) < 0)
            atlas.parts.push_back({each.part, 0, 0, 0, 20, 20, -5, -5, 2});
    return atlas;
}

std::unique_ptr<SkeletonData> Load(std::string_view text)
{
    std::string error;
    std::optional<SkeletonSource> source = SkeletonSource::Read(text, error);
    EXPECT_TRUE(source) << error;
    const Atlas atlas = MakeAtlas(*source);
    EXPECT_TRUE(source->FitTo(atlas, error)) << error;
    std::unique_ptr<SkeletonData> data = ReadSkeleton(WriteSkeleton(source->data), atlas, 1, error);
    EXPECT_TRUE(data) << error;
    return data;
}

std::unique_ptr<SkeletonData> LoadFile(const std::filesystem::path& path)
{
    std::ifstream file(path);
    std::stringstream text;
    text << file.rdbuf();
    return Load(text.str());
}

// The two strings are joined by the compiler, so PROJECT_FOLDER has to be defined as a string
// literal.
const std::filesystem::path Figures = PROJECT_FOLDER "/content/skeletons";

float Distance(Point a, Point b) { return std::hypot(a.x - b.x, a.y - b.y); }

}

TEST(Skeleton, PosesBonesMeshesAndOrder)
{
    const auto data = Load(Flag);
    Skeleton flag(*data);
    AnimationState state(*data);
    state.SetAnimation(0, *data->FindAnimation("wave"), true);
    // Exactly the time of the second keys: the turn is complete, the cloth is hidden and the order
    // has changed, so a key counts from its own moment on.
    state.Update(0.5f);
    state.Apply(flag);
    flag.UpdateWorldTransforms();

    const int cloth = data->FindBone("cloth");
    // The pole and the cloth each lie at -10, together -20; turned upwards and at scale 2 this
    // gives 40.
    EXPECT_LT(Distance(flag.GetPosition(cloth), {0, 40}), 0.01f); // drawn downwards, at half the size
    EXPECT_NEAR(flag.GetRotation(cloth), -90, 0.01f);             // a quarter clockwise
    EXPECT_EQ(flag.GetAttachment(data->FindSlot("cloth")), nullptr);
    // Slot 1, the cloth, is now drawn first and so lies under the pole.
    EXPECT_EQ(flag.pose.drawOrder, (std::vector<uint16_t>{1, 0}));

    // The mesh's edge at the pole stays in place, its far edge rotates with the cloth.
    const Attachment& mesh = data->attachments[1];
    // The mesh is taken from the data, because the slot itself shows nothing at this time.
    std::vector<Point> points(mesh.GetVertexCount());
    flag.ComputeVertices(1, mesh, points.data());
    EXPECT_LT(Distance(points.front(), {10, 50}), 0.01f);
    flag.SetScale(-1, 1);
    // The new scale reaches the vertices only through the world transforms. Only x is mirrored, so
    // 10 becomes -10 and 50 stays.
    flag.UpdateWorldTransforms();
    flag.ComputeVertices(1, mesh, points.data());
    EXPECT_LT(Distance(points.front(), {-10, 50}), 0.01f);
}

TEST(Skeleton, CombinesSkins)
{
    const auto data = Load(Flag), other = Load(Flag);
    Skeleton flag(*data);
    // Gives the name of the part that a slot shows now, or "nothing" for an empty slot.
    const auto partOf = [&](std::string_view slot)
    {
        const Attachment* attachment = flag.GetAttachment(data->FindSlot(slot));
        return attachment ? attachment->part : "nothing";
    };
    EXPECT_EQ(partOf("cloth"), "cloth");
    // The names joined by + work together: night changes the cloth and bare takes the pole away.
    EXPECT_TRUE(flag.SetSkin("night+bare"));
    EXPECT_EQ(partOf("cloth") + ", " + partOf("pole"), "dark, nothing");
    // An unknown skin is refused and leaves the current one on, as the next line shows.
    EXPECT_FALSE(flag.SetSkin("snow"));
    EXPECT_EQ(partOf("cloth"), "dark");

    // An attachment of another skeleton's data can be worn too. It is passed as a pointer, and the
    // other data outlives the figure here.
    flag.Wear(data->FindSlot("pole"), &other->attachments[0]);
    EXPECT_EQ(partOf("pole"), "stick");
    flag.Wear(data->FindSlot("pole"), nullptr);
    EXPECT_EQ(partOf("pole"), "nothing");
}

TEST(AnimationState, ReportsEachEventOnceAtAnyFrameRate)
{
    const auto data = Load(Flag);
    // The steps range from far below the distance between two events to 2.6, which passes more
    // than two rounds in one update. The step of 0.5 lands on the events themselves.
    for (float step : {1 / 144.0f, 1 / 60.0f, 0.3f, 0.5f, 2.6f})
    {
        AnimationState state(*data);
        int up = 0, down = 0;
        state.SetEventListener([&](int, const std::string& name) { ++(name == "up" ? up : down); });
        state.SetAnimation(0, *data->FindAnimation("wave"), true);
        float time = 0;
        for (; time < 7.7f; time += step)
            state.Update(step);
        // "up" comes at 0, 1, 2 and so on, "down" at 0.5, 1.5 and so on, and an event at the very
        // end of a step counts. With steps of 2.6 the time ends at 7.8: "up" was heard at 0 to 7,
        // eight times, and "down" at 0.5 to 7.5, also eight times.
        EXPECT_EQ(up, 1 + int(time)) << step;
        EXPECT_EQ(down, int(time + 0.5f)) << step;
    }
}

// When blending from any moment of the run to flight and back, no bone may move faster than in a full swing.
TEST(AnimationState, BlendsTheHeroFromRunIntoFlightWithoutAJump)
{
    const auto data = LoadFile(Figures / "hero.skeleton");
    for (float start : {0.0f, 0.13f, 0.26f, 0.4f})
    {
        Skeleton hero(*data);
        AnimationState state(*data);
        std::vector<Point> before(data->bones.size());
        float furthest = 0;
        // Moves the time on and notes the greatest distance that any bone has gone in one step
        // since furthest was last set to 0.
        const auto step = [&](float seconds)
        {
            state.Update(seconds);
            state.Apply(hero);
            hero.UpdateWorldTransforms();
            for (size_t i = 0; i < before.size(); ++i)
            {
                furthest = std::max(furthest, Distance(before[i], hero.GetPosition(int(i))));
                before[i] = hero.GetPosition(int(i));
            }
        };
        state.SetAnimation(0, *data->FindAnimation("run"), true);
        // Fills the list of earlier positions. The distances measured here start from zero points
        // and mean nothing, which is why furthest is reset below.
        step(start);
        for (const char* next : {"fly", "run", "fly"})
        {
            furthest = 0;
            state.SetAnimation(0, *data->FindAnimation(next), true, 0.2f);
            // No time passes, so this shows only what the change itself does: at its first moment
            // the blend must still give the old pose.
            step(0);
            EXPECT_LT(furthest, 0.01f) << next;
            // Five frames are 0.083 seconds, less than the blend of 0.2, so the next change comes
            // in the middle of it. Thirty frames are half a second, and the blend is complete.
            for (int frame = 0; frame < (start > 0.2f ? 5 : 30); ++frame) // some blend back halfway
                step(1 / 60.0f);
            EXPECT_LT(furthest, 14) << next; // of 130 units of height
        }
    }
}

TEST(AnimationState, FadesWhatOnlyOneAnimationShows)
{
    // The hat is off at rest and only "dressed" shows it, so "bare" has no key from which a blend
    // could learn about it.
    const auto data = Load("bones\n    root\nslots\n    hat root = off\nskin default\n    hat worn = hat\n"
                           "animation dressed 1\n    hat shows 0: worn\nanimation bare 1\n");
    Skeleton figure(*data);
    AnimationState state(*data);
    // A hidden hat counts as alpha 0, so it doesn't matter whether a faded hat is still attached.
    const auto getAlphaAfter = [&](float seconds)
    {
        state.Update(seconds);
        state.Apply(figure);
        return figure.GetAttachment(0) ? figure.pose.slots[0].colour.alpha : 0;
    };
    state.SetAnimation(0, *data->FindAnimation("bare"), false, 0);
    EXPECT_EQ(getAlphaAfter(0), 0);
    // After 0.1 of 0.2 seconds the hat is half visible in both directions. On the way to "bare" it
    // therefore has to stay attached until it has faded.
    for (const auto& [next, end] : {std::pair("dressed", 1.0f), std::pair("bare", 0.0f)})
    {
        state.SetAnimation(0, *data->FindAnimation(next), false, 0.2f);
        EXPECT_NEAR(getAlphaAfter(0.1f), 0.5f, 0.01f) << next;
        EXPECT_EQ(getAlphaAfter(0.2f), end) << next;
    }
}

// What grows out of something else begins small, not on the way from its size at rest.
TEST(AnimationState, FadesWhatAppearsInItsPlace)
{
    const auto data = Load("bones\n    root\n    arm root\n    hand arm\nslots\n    hand hand\n    ring arm = off\n"
                           "skin default\n    hand = hand\n    ring worn = ring\nanimation bare 1\n"
                           "animation dressed 1\n    ring shows 0: worn\n    arm move 0: 10 0\n"
                           "animation jewel 1\n    hand shows 0: nothing\n    hand size 0: 0.2\n");
    Skeleton figure(*data);
    AnimationState state(*data);
    // Starts from "bare" without a blend and stops halfway into the next animation. The checks
    // read the bones' local values, so no world transforms are needed.
    const auto blendTo = [&](const char* next)
    {
        state.SetAnimation(0, *data->FindAnimation("bare"), false, 0);
        state.SetAnimation(0, *data->FindAnimation(next), false, 0.2f);
        state.Update(0.1f);
        state.Apply(figure);
    };
    blendTo("jewel");
    // "jewel" hides the hand and sets its size to 0.2. Blending the size too would give 0.6
    // halfway, but something that is vanishing keeps the size it had.
    EXPECT_EQ(figure.pose.bones[2].scaleX, 1) << "the hand shrinks while it fades";
    blendTo("dressed");
    // The ring on the arm is new, but the hand below the arm was visible all along. The arm
    // therefore has to blend as usual, halfway from 0 to 10.
    EXPECT_NEAR(figure.pose.bones[1].x, 5, 0.01f) << "the arm carries a hand that was there before";
}

TEST(AnimationState, AddsAReactionToAnotherTrack)
{
    // "strike" sets values of its own, while "hurt" is marked with "adds" and changes whatever the
    // track below has given.
    const auto data =
        Load("bones\n    root\n    arm root\nslots\n    arm arm\nskin default\n    arm = arm\n"
             "animation strike 1\n    arm turn 0: -60\n    arm size 0: 2\n"
             "animation hurt 0.2 adds\n    arm turn 0: 0, 0.1: -20, 0.2: 0\n    arm size 0: 1, 0.1: 1.5, 0.2: 1\n");
    Skeleton figure(*data);
    AnimationState state(*data);
    state.SetAnimation(0, *data->FindAnimation("strike"), false, 0);
    state.SetAnimation(1, *data->FindAnimation("hurt"), false, 0);
    // The first number is the length of a step, so the times are 0, 0.1 and 0.2. At 0.1 the turns
    // are added, 60 + 20 = 80, but the sizes are multiplied, 2 * 1.5 = 3. At 0.2 the reaction is
    // over and only the strike is left.
    for (const auto& [seconds, turn, size] : {std::tuple(0.0f, 60.0f, 2.0f), {0.1f, 80.0f, 3.0f}, {0.1f, 60.0f, 2.0f}})
    {
        state.Update(seconds);
        state.Apply(figure);
        EXPECT_NEAR(figure.pose.bones[1].rotation, turn, 0.01f);
        EXPECT_NEAR(figure.pose.bones[1].scaleX, size, 0.01f);
    }
}

// Otherwise a figure jumps when it is hit.
TEST(AnimationState, ReactionsOfAllFiguresBeginAndEndWhereTheFigureIs)
{
    for (const auto& file : std::filesystem::directory_iterator(Figures))
    {
        if (file.path().extension() != ".skeleton")
            continue;
        const auto data = LoadFile(file.path());
        for (const Animation& animation : data->animations)
            for (const float time : {0.0f, animation.duration})
            {
                // Animations that don't add leave this pose at rest and so pass without being
                // tested.
                Pose pose = data->setup;
                if (animation.adds)
                    animation.Apply(time, data->setup, pose);
                for (size_t i = 0; i < data->slots.size(); ++i)
                {
                    const size_t bone = size_t(data->slots[i].bone);
                    const BonePose &now = pose.bones[bone], &rest = data->setup.bones[bone];
                    // Only slots that show something at rest are compared; a bone that carries
                    // nothing visible may begin or end elsewhere.
                    if (data->setup.slots[i].look >= 0)
                        EXPECT_LT(std::hypot(now.x - rest.x, now.y - rest.y, now.rotation - rest.rotation) +
                                      std::hypot(now.scaleX - rest.scaleX, now.scaleY - rest.scaleY),
                                  0.01f)
                            << file.path().filename() << ' ' << animation.name << ' ' << data->bones[bone].name;
                }
            }
    }
}

TEST(Clipper, CutsToPolygonsWithCorners)
{
    // A square of 10 by 10 with a notch, over a larger quad.
    const auto data = Load("bones\n    root\nslots\n    mask root\n    sheet root\nskin default\n"
                           "    mask = polygon 0 0 10 0 10 10 5 5 0 10 until sheet\n    sheet = sheet\n");
    Skeleton skeleton(*data);
    // The quad is 40 by 40 around the origin, and its texture coordinates run from 0 to 1 across
    // it.
    const std::vector<Point> quad{{-20, -20}, {20, -20}, {20, 20}, {-20, 20}},
        coordinates{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    const std::vector<uint16_t> triangles{0, 1, 2, 2, 3, 0};
    // Mirroring turns the polygon's corners to run the other way round. The clipper has to cope
    // with both directions.
    for (float mirror : {1.0f, -1.0f})
    {
        skeleton.SetScale(mirror, 1);
        skeleton.UpdateWorldTransforms();
        Clipper clipper;
        clipper.Start(skeleton, 0, data->attachments[0]);
        // The mask reaches until the sheet, which is slot 1. The end of slot 0 must therefore
        // leave the clipping on, and only End(1) below ends it.
        clipper.End(0);
        ASSERT_TRUE(clipper.IsClipping());
        clipper.Clip(quad, coordinates, triangles);
        float area = 0;
        for (size_t i = 0; i < clipper.triangles.size(); i += 3)
        {
            const Point a = clipper.points[clipper.triangles[i]], b = clipper.points[clipper.triangles[i + 1]],
                        c = clipper.points[clipper.triangles[i + 2]];
            // Half the cross product of two edges. Its sign depends on the triangle's direction,
            // so it is dropped before adding.
            area += std::abs((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) / 2;
            // Corners made by the cut need coordinates of their own, in proportion to their place:
            // x = 0 lies in the middle of the quad and gives 0.5.
            EXPECT_NEAR(clipper.coordinates[clipper.triangles[i]].x, (a.x + 20) / 40, 0.001f);
        }
        // The square has 100, and the notch from (10, 10) over (5, 5) to (0, 10) takes 10 * 5 / 2
        // = 25 away. Triangles that overlap or fill the notch would give more.
        EXPECT_NEAR(area, 75, 0.01f);
        clipper.End(1);
        EXPECT_FALSE(clipper.IsClipping());
    }
}

TEST(SkeletonFile, RefusesDamagedFiles)
{
    std::string error;
    std::optional<SkeletonSource> source = SkeletonSource::Read(Flag, error);
    const Atlas atlas = MakeAtlas(*source);
    ASSERT_TRUE(source->FitTo(atlas, error));
    const std::vector<std::byte> whole = WriteSkeleton(source->data);
    // A file that lacks even its last byte has to be refused.
    for (size_t length = 0; length < whole.size(); ++length)
        EXPECT_EQ(ReadSkeleton(std::span(whole).first(length), atlas, 1, error), nullptr) << length;
    for (size_t place = 0; place < whole.size(); ++place)
    {
        std::vector<std::byte> damaged = whole;
        // Inverts one byte at a time in a fresh copy, so each round has exactly one fault.
        damaged[place] ^= std::byte(0xff);
        if (const auto data = ReadSkeleton(damaged, atlas, 1, error)) // if it is accepted, it must be playable
        {
            Skeleton skeleton(*data);
            AnimationState state(*data);
            for (const Animation& animation : data->animations)
            {
                // From the second animation on, this also blends with the one before, so damaged
                // values pass through the mixing as well.
                state.SetAnimation(0, animation, true, 0.1f);
                state.Update(0.3f);
                state.Apply(skeleton);
                skeleton.UpdateWorldTransforms();
            }
        }
    }

    const std::string text = atlas.Write();
    // Writing, reading and writing again must give the same text.
    EXPECT_EQ(Atlas::Read(text, error)->Write(), text);
    // Checks texts that lack at least five characters; nothing is claimed about shorter cuts.
    for (size_t length = 0; length + 4 < text.size(); ++length)
        EXPECT_FALSE(Atlas::Read(text.substr(0, length), error)) << length;
}

TEST(SkeletonSource, ReportsTheLineOfAMistake)
{
    // The loop in the third case lasts 1 second and has a key at 1. That moment is already the
    // start of the next round, where the key at 0 holds, so a second value there is a mistake.
    constexpr std::pair<std::string_view, std::string_view> Faults[] = {
        {"bones\n    root\n    arm leg\n", "line 3: there is no bone \"leg\""},
        {"bones\n    root at 1\n", "line 2: the line ends too early"},
        {"bones\n    root\nanimation a 1 loops\n    root turn 0: 1, 1: 2\n",
         "line 4: a loop closes by itself: leave out the key at its end"},
        {"bones\n    root\nanimation a 1\n    root move 0: 1\n", "line 4: a key here takes 2 numbers"},
        {"bonse\n", "line 1: there is no section \"bonse\""},
    };
    for (auto [text, expected] : Faults)
    {
        std::string error;
        EXPECT_FALSE(SkeletonSource::Read(text, error));
        EXPECT_EQ(error, expected);
    }
}
