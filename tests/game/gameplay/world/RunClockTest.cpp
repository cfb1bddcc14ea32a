/*
 * Checks how a clock turns uneven frame times into steps of a sixtieth of a second.
 */
#include "game/gameplay/world/RunClock.h"

#include "engine/core/Random.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(RunClock, MovesEvenlyThoughFramesAreMeasuredRoughly)
{
    Random random(1);
    RunClock clock;
    int uneven = 0;
    // One minute of frames, each up to a millisecond off, may give at most ten that don't move
    // exactly one step.
    for (int frame = 0; frame < 3600; ++frame)
        uneven += clock.TakeSteps(RunClock::Step + random.NextBetween(-0.001f, 0.001f), 1) != 1;
    EXPECT_LE(uneven, 10);
}

TEST(RunClock, KeepsTheTimeAtAnyFrameRate)
{
    for (const float rate : {30.0f, 50.0f, 59.94f, 60.0f, 72.0f, 75.0f, 144.0f})
    {
        RunClock clock;
        int steps = 0;
        // A minute at any rate should come to 60 * 60 = 3600 steps.
        for (int frame = 0; frame < int(rate * 60); ++frame)
            steps += clock.TakeSteps(1 / rate, 1);
        EXPECT_NEAR(steps, 3600, 4) << rate;
    }
}

TEST(RunClock, ShowsEvenMovementBetweenSteps)
{
    for (const float rate : {72.0f, 75.0f, 90.0f, 144.0f, 165.0f})
    {
        RunClock clock;
        int steps = 0;
        for (int frame = 1; frame < 600; ++frame)
        {
            steps += clock.TakeSteps(1 / rate, 1);
            // Whole steps and the part towards the next make up the time passed: at 144 frames per
            // second the third frame stands at 1.25, one step and a quarter.
            EXPECT_NEAR(float(steps) + clock.GetNextPart(), float(frame) * 60 / rate, 0.01f) << rate;
        }
    }
}
