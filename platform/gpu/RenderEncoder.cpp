/*
 * Turns set and draw calls into a Pass whose draws refer to their state by index. The setters
 * change a working state, and DrawIndexed copies it into the pass only if it has changed since the
 * last copy, so similar draws in a row share one entry. Draws count only between Begin and End.
 */
#include "platform/gpu/RenderEncoder.h"

namespace Gpu
{

void RenderEncoder::Begin(const PassDescriptor& target)
{
    pass.target = target;
    // The state holds bare pointers, and Forget drops the references behind them, so none may
    // carry over from an earlier pass.
    state = {};
    vertexOffset = 0;
    vertexBytes = {};
    fragmentBytes = {};
    isStateRecorded = false;
    isOpen = true;
}

void RenderEncoder::Forget()
{
    pass.target = {};
    pass.states.clear();
    pass.draws.clear();
    pass.bytes.clear();
    kept.clear();
    isOpen = false;
}

void RenderEncoder::SetVertexBuffer(const std::shared_ptr<Buffer>& buffer, size_t offset)
{
    Bind(state.vertices, buffer);
    vertexOffset = offset;
}

void RenderEncoder::SetVertexBytes(std::span<const std::byte> bytes) { vertexBytes = Store(bytes); }
void RenderEncoder::SetFragmentBytes(std::span<const std::byte> bytes) { fragmentBytes = Store(bytes); }

// The driver counts in units of 16 bytes, so each piece is padded to a multiple of them.
ByteRange RenderEncoder::Store(std::span<const std::byte> bytes)
{
    const size_t start = pass.bytes.size();
    pass.bytes.insert(pass.bytes.end(), bytes.begin(), bytes.end());
    // Earlier pieces end on a multiple of 16, so this length alone decides: 20 bytes grow to 32,
    // and the returned range covers all 32.
    if (bytes.size() % 16 != 0)
        pass.bytes.resize((pass.bytes.size() + 15) / 16 * 16);
    return {static_cast<uint32_t>(start), static_cast<uint32_t>(pass.bytes.size() - start)};
}

void RenderEncoder::SetFragmentTexture(const std::shared_ptr<Texture>& texture, int index)
{
    if (index >= 0 && index < MaxTextures)
        Bind(state.textures[static_cast<size_t>(index)], texture);
}

void RenderEncoder::SetFragmentSampler(const std::shared_ptr<Sampler>& sampler) { Bind(state.sampler, sampler); }

void RenderEncoder::DrawIndexed(Primitive primitive, uint32_t indexCount, const std::shared_ptr<Buffer>& indices,
                                size_t offset)
{
    if (!isOpen || !state.pipeline || !state.vertices || !indices || indexCount == 0)
        return;
    // Comes before the check, because a different index buffer also needs a new state entry.
    Bind(state.indices, indices);
    if (!isStateRecorded)
        pass.states.push_back(state);
    isStateRecorded = true;

    pass.draws.push_back({static_cast<uint32_t>(pass.states.size() - 1), primitive, indexCount, vertexOffset, offset,
                          vertexBytes, fragmentBytes});
}

void RenderEncoder::End() { isOpen = false; }

}
