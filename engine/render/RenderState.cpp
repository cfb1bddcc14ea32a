/*
 * Translates the engine's depth, culling and uniform settings into calls on the encoder it is
 * given, and keeps no state of its own.
 */
#include "engine/render/RenderState.h"

namespace Tavrel
{
void SetDepthState(Gpu::RenderEncoder& encoder, bool isTested, bool isWritten, Gpu::CompareFunction function)
{
    encoder.SetDepthState({isWritten, isTested ? function : Gpu::CompareFunction::Always});
}

void SetCulling(Gpu::RenderEncoder& encoder, CullMode mode)
{
    // Back faces are culled in both other modes; the mode names the winding that counts as front
    // and stays visible.
    encoder.SetCullMode(mode == CullMode::None ? Gpu::CullMode::None : Gpu::CullMode::Back);
    encoder.SetFrontFacing(mode == CullMode::CounterClockwise ? Gpu::Winding::CounterClockwise
                                                              : Gpu::Winding::Clockwise);
}

void SetUniforms(Gpu::RenderEncoder& encoder, const MetalShaderProgram& program)
{
    const std::span<const std::byte> bytes = program.GetUniformBlock().GetBytes();
    if (bytes.empty())
        return;
    encoder.SetVertexBytes(bytes);
    if (program.IsUniformBlockUsedByFragments())
        encoder.SetFragmentBytes(bytes);
}
}
