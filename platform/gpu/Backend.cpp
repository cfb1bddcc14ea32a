/*
 * Queues discarded objects under a lock and hands them over by swapping two vectors, which keeps
 * their memory.
 */
#include "platform/gpu/Backend.h"

namespace Gpu
{

void Backend::Discard(DiscardedObject object)
{
    std::lock_guard lock(mutex);
    discarded.push_back(object);
}

std::vector<DiscardedObject>& Backend::TakeDiscarded()
{
    std::lock_guard lock(mutex);
    taken.clear();
    taken.swap(discarded);
    return taken;
}

}
