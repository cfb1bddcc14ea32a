#pragma once

#include "engine/core/Delegate.h"

#include <memory>

namespace Gpu
{
class Device;
}

namespace Tavrel
{
// The GPU, and work from other threads that needs it. The renderer sets the device at its start and removes it at its
// end.
void SetDrawingDevice(std::shared_ptr<Gpu::Device> device);
const std::shared_ptr<Gpu::Device>& GetDrawingDevice(); // main thread

// Runs at once on the main thread if there is a device; otherwise it waits, in order, for RunQueuedDrawingJobs.
void RunOnDrawingThread(Delegate<void()> job);
void RunQueuedDrawingJobs();
}
