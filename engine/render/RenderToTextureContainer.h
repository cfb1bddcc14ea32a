#pragma once

#include "platform/gpu/Device.h"

namespace Tavrel
{
// One pass into a texture: what is drawn while it is the innermost goes there.
class RenderToTextureContainer
{
public:
    RenderToTextureContainer(Gpu::CommandQueue& queue, const Gpu::PassDescriptor& pass)
        : commandBuffer(queue.NewCommandBuffer()), encoder(commandBuffer->NewRenderEncoder(pass))
    {
    }

    Gpu::RenderEncoder& getCommandEncoder() const { return encoder; }

    void finish() // the texture can be drawn with from then on
    {
        encoder.End();
        commandBuffer->Commit();
    }

private:
    std::shared_ptr<Gpu::CommandBuffer> commandBuffer;
    Gpu::RenderEncoder& encoder;
};
}
