#pragma once

#include "engine/render/IRenderer.h"
#include "engine/render/MetalShaderProgram.h"
#include "platform/gpu/RenderEncoder.h"

namespace Tavrel
{
// Without the test every pixel passes, and is still written when writing is on.
void SetDepthState(Gpu::RenderEncoder& encoder, bool isTested, bool isWritten, Gpu::CompareFunction function);
void SetCulling(Gpu::RenderEncoder& encoder, CullMode mode);

// Hands the program's values over as they are now.
void SetUniforms(Gpu::RenderEncoder& encoder, const MetalShaderProgram& program);
}
