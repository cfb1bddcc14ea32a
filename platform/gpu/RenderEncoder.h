#pragma once

#include "platform/gpu/Commands.h"

namespace Gpu
{

// Records the draws of one pass. Nothing reaches the driver before the command buffer is committed, so several encoders
// can be open at once. State begins with the defaults of DrawState and lasts until the encoder ends.
class RenderEncoder
{
public:
    void SetPipeline(const std::shared_ptr<Pipeline>& pipeline) { Bind(state.pipeline, pipeline); }
    void SetDepthState(DepthState depth) { Change(state.depth, depth); }
    void SetCullMode(CullMode mode) { Change(state.cullMode, mode); }
    void SetFrontFacing(Winding winding) { Change(state.frontFacing, winding); }

    void SetVertexBuffer(const std::shared_ptr<Buffer>& buffer, size_t offset);
    void SetVertexBytes(std::span<const std::byte> bytes);                       // copied; the functions' buffer 1
    void SetFragmentBytes(std::span<const std::byte> bytes);                     // copied; the functions' buffer 1
    void SetFragmentTexture(const std::shared_ptr<Texture>& texture, int index); // or null
    void SetFragmentSampler(const std::shared_ptr<Sampler>& sampler);            // serves all textures

    // Indices have 16 bits. A draw without pipeline or buffers is ignored.
    void DrawIndexed(Primitive primitive, uint32_t indexCount, const std::shared_ptr<Buffer>& indices, size_t offset);

    void End();

    const Pass& Recorded() const { return pass; }

private:
    friend class CommandBuffer;

    void Begin(const PassDescriptor& target);
    void Forget(); // drops the recorded draws but keeps the memory
    ByteRange Store(std::span<const std::byte> bytes);

    template <typename T>
    void Change(T& member, const T& value)
    {
        isStateRecorded = isStateRecorded && member == value;
        member = value;
    }
    template <typename T>
    void Bind(const T*& member, const std::shared_ptr<T>& object)
    {
        if (member == object.get())
            return;
        member = object.get();
        isStateRecorded = false;
        kept.push_back(object);
    }

    Pass pass;
    DrawState state;
    bool isStateRecorded = false;
    size_t vertexOffset = 0;
    ByteRange vertexBytes;
    ByteRange fragmentBytes;
    std::vector<std::shared_ptr<const void>> kept; // keeps resources alive until their draws have been played
    bool isOpen = false;
};

}
