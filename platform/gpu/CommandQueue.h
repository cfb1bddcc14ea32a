#pragma once

#include "platform/gpu/RenderEncoder.h"

namespace Gpu
{

class Device;
class View;

// Passes that are played together, in the order in which their encoders were created.
class CommandBuffer
{
public:
    explicit CommandBuffer(std::shared_ptr<Backend> player) : backend(std::move(player)) {}

    RenderEncoder& NewRenderEncoder(const PassDescriptor& target); // valid while the command buffer exists

    void Present(View& view) { presented = &view; } // shows the view's picture after the passes
    void Commit();

private:
    friend class CommandQueue;

    std::shared_ptr<Backend> backend;
    std::vector<std::unique_ptr<RenderEncoder>> encoders;
    size_t usedEncoders = 0;
    View* presented = nullptr;
    bool isCommitted = false;
};

class CommandQueue
{
public:
    explicit CommandQueue(std::shared_ptr<Backend> player) : backend(std::move(player)) {}

    // Committed command buffers are reused with their memory once nobody else holds them.
    std::shared_ptr<CommandBuffer> NewCommandBuffer();

private:
    std::shared_ptr<Backend> backend;
    std::vector<std::shared_ptr<CommandBuffer>> buffers;
};

}
