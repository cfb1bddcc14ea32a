#pragma once

#include "platform/gpu/Commands.h"

namespace Gpu
{

// Records the draws of one pass. Nothing reaches the driver before the command buffer is committed, so encoders of
// several command buffers can be open at once. State lasts until the encoder ends, and starts as DrawCall shows it.
class RenderEncoder
{
public:
    void SetPipeline(const std::shared_ptr<Pipeline>& pipeline);
    void SetDepthState(DepthState state) { current.depth = state; }
    void SetCullMode(CullMode mode) { current.cullMode = mode; }
    void SetFrontFacing(Winding winding) { current.frontFacing = winding; }

    void SetVertexBuffer(const std::shared_ptr<Buffer>& buffer, size_t offset);
    void SetVertexBytes(std::span<const std::byte> bytes);                       // copied; the functions' buffer 1
    void SetFragmentBytes(std::span<const std::byte> bytes);                     // copied; the functions' buffer 1
    void SetFragmentTexture(const std::shared_ptr<Texture>& texture, int index); // may be none
    void SetFragmentSampler(const std::shared_ptr<Sampler>& sampler);            // serves all textures

    // Indices have 16 bits. A draw without pipeline or buffers is left out.
    void DrawIndexed(Primitive primitive, uint32_t indexCount, const std::shared_ptr<Buffer>& indices, size_t offset);

    void End();

    const Pass& Recorded() const { return pass; }

private:
    friend class CommandBuffer;

    void Begin(const PassDescriptor& target);
    void Forget(); // drops what was recorded and keeps the memory
    ByteRange Store(std::span<const std::byte> bytes);
    void Keep(std::shared_ptr<const void> object) { kept.push_back(std::move(object)); }

    Pass pass;
    DrawCall current;
    std::vector<std::shared_ptr<const void>> kept; // resources live until their draws were played
    bool isOpen = false;
};

}
