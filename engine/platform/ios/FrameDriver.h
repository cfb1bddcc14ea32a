#pragma once

#include "engine/core/Singleton.h"

namespace Tavrel
{
class TavrelGame;

// Runs each frame of the engine in three steps, and decides how much game time it covers.
class FrameDriver : public Singleton<FrameDriver>
{
public:
    static constexpr float FixedStep = 1.0f / 60;
    static constexpr float LongestStep = 0.1f; // after a longer one, the game is slower than the clock

    // Fixed steps make a run repeatable, if there are no workers either: their jobs are then done at the end of the
    // frame that submits them.
    FrameDriver(bool hasFixedSteps, bool hasWorkers);
    ~FrameDriver();

    void SetRefreshRate(float newRate) { refreshRate = newRate; } // of the display, per second

    void Stop() { isRunning = false; } // the program ends after this frame
    bool IsRunning() const { return isRunning; }

    bool BeginFrame(TavrelGame& game); // updates the clock, the game and its interface; false if nothing was done
    void RunFrame(TavrelGame& game);   // draws, then ends the frame
    void EndFrame();                   // delivers the results of other threads
    bool IsInFrame() const { return isInFrame; }

private:
    float TakeTimeStep();
    float Settle(float seconds);

    const bool hasFixedSteps;
    const bool hasWorkers;
    bool isRunning = true;
    bool isInFrame = false;
    float refreshRate = 60;
    float drift = 0; // the time by which frames were longer than counted
};
}
