#pragma once

#include "engine/render/IRenderer.h"
#include "engine/render/MetalShaderProgram.h"
#include "platform/gpu/RenderEncoder.h"

namespace Tavrel
{
// Without the test every pixel passes; writing is independent of it.
void SetDepthState(Gpu::RenderEncoder& encoder, bool isTested, bool isWritten, Gpu::CompareFunction function);
void SetCulling(Gpu::RenderEncoder& encoder, CullMode mode);

// Passes the program's present values to the encoder.
void SetUniforms(Gpu::RenderEncoder& encoder, const MetalShaderProgram& program);
}
