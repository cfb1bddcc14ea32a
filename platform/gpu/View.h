#pragma once

#include "platform/gpu/Device.h"

#include <optional>

namespace Gpu
{

// The window as something to draw into. Its picture lives in a texture like any other, which is copied to the surface
// when it is presented; so screenshots and runs without a window need nothing of their own.
class View
{
public:
    View(Device& owner, Surface& target) : device(owner), surface(target) {}

    std::shared_ptr<Device> GetDevice() const { return device.shared_from_this(); }
    Size PixelSize() const { return surface.PixelSize(); }

    // The pass that clears the view to opaque black and draws into it; none while the surface has no size.
    std::optional<PassDescriptor> CurrentPass();

    // False for a frame that nobody looks at: it is drawn as always, but its commands go nowhere.
    bool isSeen = true;

    // The picture drawn last; none before the first.
    const std::shared_ptr<Texture>& Picture() const { return colour; }

private:
    friend class CommandBuffer;

    Device& device;
    Surface& surface;
    std::shared_ptr<Texture> colour;
    std::shared_ptr<Texture> depth;
};

}
