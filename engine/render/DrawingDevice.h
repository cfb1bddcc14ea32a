#pragma once

#include "engine/core/Delegate.h"

#include <memory>

namespace Gpu
{
class Device;
}

namespace Tavrel
{
// The GPU, and the work of other threads that needs it. The renderer sets the device when it starts, and takes it back
// before it ends.
void SetDrawingDevice(std::shared_ptr<Gpu::Device> device);
const std::shared_ptr<Gpu::Device>& GetDrawingDevice(); // main thread

// At once on the main thread when there is a device; otherwise it waits, in order, for RunQueuedDrawingJobs.
void RunOnDrawingThread(Delegate<void()> job);
void RunQueuedDrawingJobs();
}
