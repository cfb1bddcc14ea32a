/*
 * Keeps a registry of all living GPU resources, which constructors and destructors update under a
 * mutex. Releasing and restoring work on a sorted copy of it, in opposite directions.
 */
#include "engine/render/DeviceResource.h"

#include <algorithm>
#include <mutex>
#include <unordered_set>

namespace Tavrel
{
namespace
{
struct Registry
{
    std::mutex mutex; // workers create textures, too
    std::unordered_set<DeviceResource*> resources;

    bool Contains(DeviceResource* resource)
    {
        const std::lock_guard lock(mutex);
        return resources.contains(resource);
    }
};

// Never destroyed: static objects may own resources that outlive this file's statics.
Registry& GetRegistry()
{
    static auto* registry = new Registry;
    return *registry;
}
}

DeviceResource::DeviceResource(int order) : order(order)
{
    const std::lock_guard lock(GetRegistry().mutex);
    GetRegistry().resources.insert(this);
}

DeviceResource::~DeviceResource()
{
    const std::lock_guard lock(GetRegistry().mutex);
    GetRegistry().resources.erase(this);
}

// Resources with the same order come in no particular sequence.
std::vector<DeviceResource*> DeviceResource::Sorted()
{
    const std::lock_guard lock(GetRegistry().mutex);
    std::vector<DeviceResource*> resources(GetRegistry().resources.begin(), GetRegistry().resources.end());
    std::sort(resources.begin(), resources.end(),
              [](const DeviceResource* a, const DeviceResource* b) { return a->order < b->order; });
    return resources;
}

// The mutex is not held during the calls, since a resource that creates or destroys another one
// there would lock it again. Contains must therefore look each pointer up before it is used.
void DeviceResource::ReleaseAll()
{
    const std::vector<DeviceResource*> resources = Sorted();
    for (auto resource = resources.rbegin(); resource != resources.rend(); ++resource)
        if (GetRegistry().Contains(*resource)) // one may have destroyed another
            (*resource)->ReleaseDeviceObjects();
}

void DeviceResource::RestoreAll()
{
    // Resources that are created during this pass are not in the copy, so they aren't visited.
    for (DeviceResource* resource : Sorted())
        if (GetRegistry().Contains(resource))
            resource->RestoreDeviceObjects();
}
}
