/*
 * Records passes in reusable encoders and plays them on Commit. The passes go to the backend in
 * order, then the presented picture is shown, and then the frame is finished. `usedEncoders` goes
 * back to 0 afterwards, but the encoders stay for the next use.
 */
#include "platform/gpu/CommandQueue.h"

#include "platform/gpu/Backend.h"
#include "platform/gpu/View.h"

namespace Gpu
{

RenderEncoder& CommandBuffer::NewRenderEncoder(const PassDescriptor& target)
{
    if (usedEncoders == encoders.size())
        encoders.push_back(std::make_unique<RenderEncoder>());
    RenderEncoder& encoder = *encoders[usedEncoders++];
    encoder.Begin(target);
    return encoder;
}

void CommandBuffer::Commit()
{
    backend->BeginCommit();
    for (size_t i = 0; i < usedEncoders; ++i)
    {
        const Pass& pass = encoders[i]->Recorded();
        if (backend->watcher)
            backend->watcher(pass);
        // If the view can't be seen, only passes that draw into its own picture are skipped.
        // Passes into other textures are still played, as later frames may use them.
        const bool isUnseen = presented && !presented->isSeen && pass.target.colour == presented->Picture();
        if (pass.target.colour && !isUnseen)
            backend->Play(pass);
        encoders[i]->Forget();
    }
    if (presented && presented->isSeen && presented->Picture())
        backend->Show(*presented->Picture(), presented->surface);
    if (presented)
        backend->FinishFrame();
    usedEncoders = 0;
    presented = nullptr;
    isCommitted = true;
}

std::shared_ptr<CommandBuffer> CommandQueue::NewCommandBuffer()
{
    for (const std::shared_ptr<CommandBuffer>& buffer : buffers)
    {
        // A count of 1 means that only this list still holds the buffer.
        if (buffer->isCommitted && buffer.use_count() == 1)
        {
            buffer->isCommitted = false;
            return buffer;
        }
    }
    return buffers.emplace_back(std::make_shared<CommandBuffer>(backend));
}

}
