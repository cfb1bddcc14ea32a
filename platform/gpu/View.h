#pragma once

#include "platform/gpu/Device.h"

#include <optional>

namespace Gpu
{

// The window as something to draw into. Its picture is an ordinary texture that is copied to the surface at the end, so
// screenshots and runs without a window need no code of their own.
class View
{
public:
    View(Device& owner, Surface& target) : device(owner), surface(target) {}

    std::shared_ptr<Device> GetDevice() const { return device.shared_from_this(); }
    Size PixelSize() const { return surface.PixelSize(); }

    // A pass that clears the view to opaque black and draws into it; nothing while the surface has no size.
    std::optional<PassDescriptor> CurrentPass();

    // False if nobody sees the frame. Its draws are then recorded but not executed.
    bool isSeen = true;

    // The latest picture; null before the first one
    const std::shared_ptr<Texture>& Picture() const { return colour; }

private:
    friend class CommandBuffer;

    Device& device;
    Surface& surface;
    std::shared_ptr<Texture> colour;
    std::shared_ptr<Texture> depth;
};

}
