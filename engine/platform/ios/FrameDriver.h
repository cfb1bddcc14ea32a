#pragma once

#include "engine/core/Singleton.h"

namespace Tavrel
{
class TavrelGame;

// One frame of the engine in its three steps, and the length of time that it stands for.
class FrameDriver : public Singleton<FrameDriver>
{
public:
    static constexpr float FixedStep = 1.0f / 60;
    static constexpr float LongestStep = 0.1f; // a frame that comes later than that slows the game down

    // Fixed steps make a run repeatable: jobs of other threads are then done at the end of the frame that asks for
    // them.
    explicit FrameDriver(bool hasFixedSteps);
    ~FrameDriver();

    void Stop() { isRunning = false; } // the program ends after this frame
    bool IsRunning() const { return isRunning; }

    bool BeginFrame(TavrelGame& game); // the clock, the game, its interface; false when nothing is due
    void RunFrame(TavrelGame& game);   // draws, then ends the frame
    void EndFrame();                   // hands over what other threads have finished
    bool IsInFrame() const { return isInFrame; }

    float GetLastStep() const { return lastStep; }
    float GetTotalTime() const { return totalTime; }

private:
    void TakeTimeStep();

    const bool hasFixedSteps;
    bool isRunning = true;
    bool isInFrame = false;
    float lastStep = 0;
    float totalTime = 0;
};
}
