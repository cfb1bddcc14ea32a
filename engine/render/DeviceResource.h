#pragma once

#include <vector>

namespace Tavrel
{
// Something with a part on the GPU. All of them can be released and restored, in a fixed order. Main thread.
class DeviceResource
{
public:
    DeviceResource(const DeviceResource&) = delete;
    DeviceResource& operator=(const DeviceResource&) = delete;

    virtual void ReleaseDeviceObjects() = 0;
    virtual void RestoreDeviceObjects() = 0;

    static void ReleaseAll();
    static void RestoreAll();

protected:
    explicit DeviceResource(int order); // lower ones are restored first and released last
    virtual ~DeviceResource();

private:
    static std::vector<DeviceResource*> Sorted();

    int order;
};
}
