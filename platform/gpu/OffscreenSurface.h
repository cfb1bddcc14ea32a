#pragma once

#include "platform/gpu/Surface.h"

#include <memory>
#include <string>

namespace Gpu
{

// A context without a window, for tests and tools. Null, with the reason in `error`, if there is no OpenGL ES 3 driver.
std::unique_ptr<Surface> CreateOffscreenSurface(Size size, std::string& error);

}
