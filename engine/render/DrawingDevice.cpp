/*
 * Holds the GPU device and the jobs that wait for it. A job runs at once on the main thread while
 * there is a device; otherwise it is queued under the mutex until RunQueuedDrawingJobs takes the
 * queue and runs it.
 */
#include "engine/render/DrawingDevice.h"

#include "engine/core/MainThreadQueue.h"

#include <mutex>
#include <vector>

namespace Tavrel
{
namespace
{
struct DrawingJobs
{
    std::shared_ptr<Gpu::Device> device;
    std::mutex mutex;
    std::vector<Delegate<void()>> waiting;
};

DrawingJobs& GetJobs()
{
    static auto* jobs = new DrawingJobs; // textures of static objects need it until the end
    return *jobs;
}
}

void SetDrawingDevice(std::shared_ptr<Gpu::Device> device) { GetJobs().device = std::move(device); }

const std::shared_ptr<Gpu::Device>& GetDrawingDevice() { return GetJobs().device; }

void RunOnDrawingThread(Delegate<void()> job)
{
    DrawingJobs& jobs = GetJobs();
    // The thread is checked first, so other threads don't read the device here, which the mutex
    // doesn't guard.
    if (MainThreadQueue::IsMainThread() && jobs.device)
        return job();
    const std::lock_guard lock(jobs.mutex);
    jobs.waiting.push_back(std::move(job));
}

void RunQueuedDrawingJobs()
{
    DrawingJobs& jobs = GetJobs();
    std::vector<Delegate<void()>> running;
    // Jobs run without the lock and may queue others, so this repeats until a pass finds none.
    do
    {
        running.clear();
        {
            const std::lock_guard lock(jobs.mutex);
            running.swap(jobs.waiting);
        }
        for (const Delegate<void()>& job : running)
            job();
    } while (!running.empty());
}
}
