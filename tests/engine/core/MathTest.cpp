/*
 * Checks the engine's numeric helpers against values worked out by hand: easing curves found by
 * index or name, movement by time, angles, powers of two, clipped polygons and matrices that know
 * their kind. The tests share no state and need no order.
 */
#include "engine/core/ConvexPolygon.h"
#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"
#include "engine/core/TaggedMatrix.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Tavrel;

TEST(LerpModes, RunFromStartToEnd)
{
    const auto names = LerpModes::AllNames();
    ASSERT_EQ(names.size(), 39u);
    for (int mode = 0; mode < int(names.size()); ++mode)
    {
        EXPECT_EQ(LerpModes::FromName(names[size_t(mode)]), mode);
        if (names[size_t(mode)] == "Snap" || names[size_t(mode)] == "SCurve")
            continue;
        EXPECT_NEAR(LerpModes::Apply(mode, 0), 0, 1e-3) << names[size_t(mode)];
        EXPECT_NEAR(LerpModes::Apply(mode, 1), 1, 1e-3) << names[size_t(mode)];
    }
    // With 39 names the last index is 38, so 39 is the first one without a curve and gives t back.
    // The lookup below minds upper and lower case.
    EXPECT_EQ(LerpModes::Apply(39, 0.3f), 0.3f);
    EXPECT_EQ(LerpModes::FromName("easeinquad"), LerpModes::Invalid);
}

TEST(LerpModes, FollowTheirCurves)
{
    // Two of them by hand: EaseOutCubic at 0.5 is 1 - 0.5 * 0.5 * 0.5 = 0.875, and EaseInOutQuart
    // at 0.25 is 8 times 0.25 to the fourth, 0.03125. EaseOutEaseIn gets -3 to show that a t
    // before the start is held at 0.
    struct
    {
        const char* name;
        float t;
        float value;
    } const cases[] = {
        {"EaseInQuad", 0.5f, 0.25f},
        {"EaseOutCubic", 0.5f, 0.875f},
        {"EaseInOutQuart", 0.25f, 0.03125f},
        {"EaseOutBack", 0.5f, 1.0876975f},
        {"EaseInBounce", 0.5f, 0.234375f},
        {"EaseInOutElastic", 0.5f, 0.5f},
        {"EaseInOutBack", 0.5f, 0.5f},
        {"EaseInOutCirc", 0.5f, 0.5f},
        {"LinearOutEaseIn", 0.5f, 190.5f / 255},
        {"EaseOutEaseIn", -3.0f, 0.0f},
        {"Sin", 0.5f, 0.5f},
        {"SCurve", 0.5f, 0.5f},
    };
    for (const auto& [name, t, value] : cases)
        EXPECT_NEAR(LerpModes::Apply(LerpModes::FromName(name), t), value, 1e-5) << name;
}

TEST(MathHelpers, ApproachDependsOnTimeNotOnFrames)
{
    EXPECT_FLOAT_EQ(Approach(0.0f, 10.0f, 0.5f, 0.016666668f), 5);
    // One and a half sixtieths of a second: the whole one leaves 5 of the 10, the half one covers
    // half of 0.5, a quarter of that rest, so 5 + 1.25 = 6.25.
    EXPECT_NEAR(Approach(0.0f, 10.0f, 0.5f, 0.025f), 6.25f, 1e-3);
    // Halving 10 six times leaves 0.156, seven times 0.078, which is below 0.1: seven sixtieths. A
    // factor of 0 gets no nearer, which -1 reports.
    EXPECT_NEAR(TimeToApproach(0, 10, 0.5f, 0.1f), 7 / 60.0f, 1e-4);
    EXPECT_EQ(TimeToApproach(0, 10, 0, 0.1f), -1);
}

TEST(MathHelpers, HandlesOddValues)
{
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    // A comparison with NaN is false, so the check also proves that infinities and NaN come out as
    // a number.
    for (const float angle : {7.0f, -7.0f, 1e30f, Infinity, -Infinity, std::nanf("")})
        EXPECT_LE(std::abs(WrapAngle(angle)), 3.1416f) << angle;
    EXPECT_EQ(Clamp(5, 10, 0), 10);
    EXPECT_EQ(Clamp(std::nanf(""), 1, 2), 1);
    EXPECT_EQ(NextPowerOfTwo(5), 8u);
    EXPECT_EQ(NextPowerOfTwo(0), 0u);
    EXPECT_EQ(PreviousPowerOfTwo(0), 1u);
}

TEST(ConvexPolygon, IntersectsAndClips)
{
    const ConvexPolygon square(Rectangle{0, 0, 10, 10});
    const ConvexPolygon overlap = square.Intersection(ConvexPolygon(Rectangle{5, -5, 20, 5}));
    EXPECT_EQ(overlap.GetBounds(), (Rectangle{5, 0, 10, 5}));
    EXPECT_TRUE(square.Intersection(ConvexPolygon(Rectangle{10, 0, 20, 10})).IsEmpty()); // they only touch
    EXPECT_TRUE(square.Contains({0, 5}));
    EXPECT_FALSE(square.Contains({-0.1f, 5}));
    EXPECT_EQ(square.Classify({1, 1, 9, 9}), ConvexPolygon::Side::Inside);
    EXPECT_EQ(square.Classify({-1, 1, 9, 9}), ConvexPolygon::Side::Across);
    EXPECT_EQ(square.Classify({11, 1, 19, 9}), ConvexPolygon::Side::Outside);

    ConvexPolygon textured(Rectangle{-10, 0, 10, 10});
    // u runs from 0 at x = -10 to 1 at x = 10, thus u = 0.5 + x / 20; the corners cut at x = 0
    // need 0.5.
    textured.SetTexture({0, 0, 1, 1});
    std::vector<Vertex> fan(textured.GetVertices().begin(), textured.GetVertices().end());
    square.Clip(fan);
    ASSERT_EQ(fan.size(), 4u);
    for (const Vertex& vertex : fan)
        EXPECT_FLOAT_EQ(vertex.texCoords.x, 0.5f + vertex.position.x / 20);
}

TEST(TaggedMatrix, ProductsAndInversesAgreeWithTheirKind)
{
    using Kind = TaggedMatrix::Kind;
    const auto moved = TaggedMatrix::Compose({3, 4, 0}, Vector3::One, 0);
    const auto turned = TaggedMatrix::Compose({}, Vector3::One, 90);
    const auto all = TaggedMatrix::Compose({3, 4, 0}, {2, 3, 1}, 30);
    EXPECT_EQ((moved * moved).GetKind(), Kind::Translation);
    EXPECT_EQ((moved * turned).GetKind(), Kind::General);
    EXPECT_NEAR(turned.TransformPoint(Vector2{1, 0}).y, 1, 1e-6);
    EXPECT_NEAR(all.GetRotationZ(), 30, 1e-3);
    EXPECT_NEAR(all.GetScale().y, 3, 1e-4);

    for (const TaggedMatrix& matrix : {moved, turned, all})
    {
        TaggedMatrix inverse;
        ASSERT_TRUE(matrix.Invert(inverse));
        const Vector2 back = inverse.TransformPoint(matrix.TransformPoint(Vector2{7, -2}));
        EXPECT_TRUE(NearlyEqual(back, {7, -2}, 1e-4f));
    }
    TaggedMatrix none;
    // A scale of 0 flattens x, which no inverse can undo.
    EXPECT_FALSE(TaggedMatrix::Compose({}, {0, 1, 1}, 0).Invert(none));
}
