/*
 * Describes each frame's pass, keeping the same two textures until the surface's size changes.
 */
#include "platform/gpu/View.h"

namespace Gpu
{

std::optional<PassDescriptor> View::CurrentPass()
{
    Size size = surface.PixelSize();
    if (size.IsEmpty())
        return std::nullopt;
    if (!colour || Size{colour->Width(), colour->Height()} != size)
    {
        colour = device.NewTexture({PixelFormat::Bgra8, size.width, size.height, true});
        depth = device.NewTexture({PixelFormat::Depth32, size.width, size.height, true});
    }
    // Without a colour texture there is no pass, and the next call tries again.
    if (!colour)
        return std::nullopt;
    return PassDescriptor{colour, depth, LoadAction::Clear, {0, 0, 0, 1}};
}

}
