#include "engine/platform/ios/FrameDriver.h"

#include "engine/core/MainThreadQueue.h"
#include "engine/core/Timing.h"
#include "engine/core/WorkerPool.h"
#include "engine/platform/ios/TavrelGame.h"
#include "engine/render/IRenderer.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
FrameDriver::FrameDriver(bool hasFixedSteps, bool hasWorkers) : hasFixedSteps(hasFixedSteps), hasWorkers(hasWorkers)
{
    GetWorkerPool().SetWorkerless(!hasWorkers);
    Timing::GetInstance().Tick();
}

FrameDriver::~FrameDriver() { GetWorkerPool().SetWorkerless(false); }

// The display shows each frame for whole refreshes, but frames are only measured roughly. Things would move unevenly if
// the difference was made up for at once.
float FrameDriver::Settle(float seconds)
{
    constexpr float Correction = 0.1f; // part of the difference that a frame makes up for
    const float whole = std::round(seconds * refreshRate) / refreshRate;
    drift += seconds - whole;
    const float corrected = std::max(whole + drift * Correction, 0.0f);
    drift -= corrected - whole;
    return corrected;
}

// The step is the length of the previous frame: the time between the last two ticks.
float FrameDriver::TakeTimeStep()
{
    Timing& timing = Timing::GetInstance();
    const float step = hasFixedSteps ? FixedStep : Settle(std::min(float(timing.GetLastFrameSeconds()), LongestStep));
    if (hasFixedSteps)
        timing.Tick(FixedStep);
    else
        timing.Tick();
    return step;
}

bool FrameDriver::BeginFrame(TavrelGame& game)
{
    if (isInFrame)
        return false;
    isInFrame = true;
    if (!isRunning)
        return false;
    game.Update(TakeTimeStep());
    return true;
}

void FrameDriver::RunFrame(TavrelGame& game)
{
    if (!isInFrame)
        return;
    if (isRunning)
    {
        IRenderer& renderer = GetRenderer();
        renderer.BeginFrame();
        game.Render();
        renderer.EndFrame();
        renderer.Unlock();
    }
    EndFrame();
}

void FrameDriver::EndFrame()
{
    if (isRunning)
    {
        if (!hasWorkers)
            GetWorkerPool().RunQueued();
        MainThreadQueue::GetInstance().RunPending();
    }
    isInFrame = false;
}
}
