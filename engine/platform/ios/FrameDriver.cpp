#include "engine/platform/ios/FrameDriver.h"

#include "engine/core/MainThreadQueue.h"
#include "engine/core/Timing.h"
#include "engine/core/WorkerPool.h"
#include "engine/platform/ios/TavrelGame.h"
#include "engine/render/IRenderer.h"

#include <algorithm>

namespace Tavrel
{
FrameDriver::FrameDriver(bool hasFixedSteps) : hasFixedSteps(hasFixedSteps)
{
    GetWorkerPool().SetWorkerless(hasFixedSteps);
    Timing::GetInstance().Tick();
}

FrameDriver::~FrameDriver() { GetWorkerPool().SetWorkerless(false); }

// The step is the length of the previous frame: the time between the last two ticks.
void FrameDriver::TakeTimeStep()
{
    Timing& timing = Timing::GetInstance();
    lastStep = hasFixedSteps ? FixedStep : std::min(float(timing.GetLastFrameSeconds()), LongestStep);
    totalTime += lastStep;
    if (hasFixedSteps)
        timing.Tick(FixedStep);
    else
        timing.Tick();
}

bool FrameDriver::BeginFrame(TavrelGame& game)
{
    if (isInFrame)
        return false;
    isInFrame = true;
    if (!isRunning)
        return false;
    TakeTimeStep();
    game.Update(lastStep);
    game.UpdateInterface(lastStep);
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
        if (hasFixedSteps)
            GetWorkerPool().RunQueued();
        MainThreadQueue::GetInstance().RunPending();
    }
    isInFrame = false;
}
}
