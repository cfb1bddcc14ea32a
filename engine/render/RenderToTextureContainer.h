#pragma once

#include "platform/gpu/Device.h"

namespace Tavrel
{
// A pass into a texture. Draws go to the innermost one.
class RenderToTextureContainer
{
public:
    RenderToTextureContainer(Gpu::CommandQueue& queue, const Gpu::PassDescriptor& pass)
        : commandBuffer(queue.NewCommandBuffer()), encoder(commandBuffer->NewRenderEncoder(pass))
    {
    }

    Gpu::RenderEncoder& getCommandEncoder() const { return encoder; }

    void finish() // afterwards the texture can be used
    {
        encoder.End();
        commandBuffer->Commit();
    }

private:
    std::shared_ptr<Gpu::CommandBuffer> commandBuffer;
    Gpu::RenderEncoder& encoder;
};
}
