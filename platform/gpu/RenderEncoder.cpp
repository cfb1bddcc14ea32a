#include "platform/gpu/RenderEncoder.h"

#include <cstring>

namespace Gpu
{

void RenderEncoder::Begin(const PassDescriptor& target)
{
    pass.target = target;
    current = {};
    isOpen = true;
}

void RenderEncoder::Forget()
{
    pass.target = {};
    pass.draws.clear();
    pass.bytes.clear();
    kept.clear();
    isOpen = false;
}

void RenderEncoder::SetPipeline(const std::shared_ptr<Pipeline>& pipeline)
{
    if (current.pipeline == pipeline.get())
        return;
    current.pipeline = pipeline.get();
    Keep(pipeline);
}

void RenderEncoder::SetVertexBuffer(const std::shared_ptr<Buffer>& buffer, size_t offset)
{
    current.vertexOffset = offset;
    if (current.vertices == buffer.get())
        return;
    current.vertices = buffer.get();
    Keep(buffer);
}

// Each piece starts at a multiple of 16 bytes and is padded to one, the size of the driver's own units.
ByteRange RenderEncoder::Store(std::span<const std::byte> bytes)
{
    ByteRange range{static_cast<uint32_t>(pass.bytes.size()), static_cast<uint32_t>((bytes.size() + 15) / 16 * 16)};
    pass.bytes.resize(pass.bytes.size() + range.length);
    if (!bytes.empty())
        std::memcpy(pass.bytes.data() + range.start, bytes.data(), bytes.size());
    return range;
}

void RenderEncoder::SetVertexBytes(std::span<const std::byte> bytes) { current.vertexBytes = Store(bytes); }
void RenderEncoder::SetFragmentBytes(std::span<const std::byte> bytes) { current.fragmentBytes = Store(bytes); }

void RenderEncoder::SetFragmentTexture(const std::shared_ptr<Texture>& texture, int index)
{
    if (index < 0 || index >= MaxTextures || current.textures[static_cast<size_t>(index)] == texture.get())
        return;
    current.textures[static_cast<size_t>(index)] = texture.get();
    if (texture)
        Keep(texture);
}

void RenderEncoder::SetFragmentSampler(const std::shared_ptr<Sampler>& sampler)
{
    if (current.sampler == sampler.get())
        return;
    current.sampler = sampler.get();
    Keep(sampler);
}

void RenderEncoder::DrawIndexed(Primitive primitive, uint32_t indexCount, const std::shared_ptr<Buffer>& indices,
                                size_t offset)
{
    if (!isOpen || !current.pipeline || !current.vertices || !indices || indexCount == 0)
        return;
    if (current.indices != indices.get())
        Keep(indices);
    current.indices = indices.get();
    current.indexOffset = offset;
    current.indexCount = indexCount;
    current.primitive = primitive;
    pass.draws.push_back(current);
}

void RenderEncoder::End() { isOpen = false; }

}
