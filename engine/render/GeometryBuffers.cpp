/*
 * Draws triangles that callers build themselves, through the Metal renderer. The shader, vertex
 * and index functions fill one shared record, which DrawIndexedTriangles combines with the
 * renderer's depth state and the bound textures. The shader must be chosen before the vertices are
 * bound, because binding picks the pipeline from shader, layout and blending. If the encoder, a
 * buffer or the texture is missing, nothing is drawn.
 */
#include "engine/render/GeometryBuffers.h"

#include "engine/render/MetalRenderer.h"
#include "engine/render/RenderState.h"
#include "engine/render/Texture2D.h"

namespace Tavrel
{
namespace
{
// State of the next draw. The frame's pool or the caller keeps the buffers alive.
struct CurrentGeometry
{
    // Not owned, so the program must stay alive until another shader is set.
    MetalShaderProgram* program = nullptr;
    BufferRange indices;
    bool isReady = false; // the pipeline fits the vertices
};
CurrentGeometry current;

TransientBuffer AllocTransient(size_t length)
{
    MetalRenderer& metal = MetalRenderer::instance();
    TransientBuffer result;
    // The empty result has null data, which callers must check before they write.
    if (length == 0 || !metal.getCurrentRenderCommandEncoder())
        return result;
    result.length = length;
    result.range = metal.newBufferWithLength(length);
    result.data = result.range.GetContents();
    return result;
}

BlendKey GetBlendStateKey()
{
    // Without blending the factors don't matter, so one key serves for all of them and no extra
    // pipelines are asked for.
    const IRenderer& renderer = GetRenderer();
    return renderer.GetBlendEnable() ? renderer.GetBlendFactors() : OpaqueBlendKey;
}

void BindVertices(const BufferRange& vertices, const VertexLayout& layout)
{
    MetalRenderer& metal = MetalRenderer::instance();
    Gpu::RenderEncoder* encoder = metal.getCurrentRenderCommandEncoder();
    // Cleared first, so that a bind that fails can't leave the next draw running with the previous
    // vertices.
    current.isReady = false;
    if (!encoder || !current.program || !vertices.buffer)
        return;
    const std::shared_ptr<Gpu::Pipeline>& pipeline =
        metal.getRenderPipeline(&layout, *current.program, GetBlendStateKey());
    encoder->SetPipeline(pipeline);
    encoder->SetVertexBuffer(vertices.buffer, vertices.offset);
    current.isReady = pipeline != nullptr;
}
}

TransientBuffer AllocTransientVertices(uint32_t vertexCount, const VertexLayout& layout)
{
    // Both factors are widened before the multiplication, so the product isn't cut to 32 bits.
    return AllocTransient(size_t(vertexCount) * size_t(layout.GetStride()));
}

TransientBuffer AllocTransientIndices(uint32_t indexCount) { return AllocTransient(size_t(indexCount) * 2); }

StaticBuffer CreateStaticBuffer(std::span<const std::byte> bytes)
{
    // Comes from the device and not from the frame's pool, so its content lasts as long as
    // somebody holds the pointer.
    const std::shared_ptr<Gpu::Device>& device = MetalRenderer::instance().device();
    return bytes.empty() || !device ? nullptr : device->NewBuffer(bytes);
}

// The pipeline changes only at the next vertex bind, while uniforms set from now on go to this
// program at once.
void SetCurrentShader(const ShaderInstance& shader) { current.program = shader.GetProgram(); }

const Uniform* FindShaderUniform(const ShaderInstance& shader, std::string_view name)
{
    return shader.GetProgram() ? shader.GetProgram()->GetUniformBlock().Find(name) : nullptr;
}

void SetShaderUniform(const Uniform& uniform, std::span<const std::byte> value)
{
    // The value is stored in the program's block and passed on at the draw, so it must be set
    // before drawing.
    if (current.program)
        current.program->GetUniformBlock().Set(uniform, value);
}

void BindTransientVertices(const TransientBuffer& vertices, const VertexLayout& layout)
{
    BindVertices(vertices.range, layout);
}

void BindStaticVertices(const StaticBuffer& vertices, const VertexLayout& layout)
{
    BindVertices({vertices, 0}, layout);
}

void SetTransientIndices(const TransientBuffer& indices) { current.indices = indices.range; }
void SetStaticIndices(const StaticBuffer& indices) { current.indices = {indices, 0}; }

void DrawIndexedTriangles(uint32_t indexCount, uint32_t firstIndex)
{
    Texture2D* texture = Texture2D::GetBound(0);
    MetalRenderer& metal = MetalRenderer::instance();
    Gpu::RenderEncoder* encoder = metal.getCurrentRenderCommandEncoder();
    if (!texture || !encoder || !current.isReady || !current.indices.buffer || !texture->GetGpuTexture())
        return; // the texture may still be loading

    const IRenderer& renderer = GetRenderer();
    SetDepthState(*encoder, renderer.GetDepthTest(), renderer.GetDepthWrite(), renderer.GetDepthFunc());
    encoder->SetCullMode(Gpu::CullMode::None);
    // The one sampler set here takes its wrapping from the texture at stage 0.
    encoder->SetFragmentSampler(metal.getSamplerDescriptor(TextureFilter::Linear, TextureFilter::Linear,
                                                           texture->GetHorizontalWrap(), texture->GetVerticalWrap()));
    // A stage without a texture is left as the encoder has it.
    for (int stage = 0; stage < Texture2D::StageCount; ++stage)
        if (Texture2D* bound = Texture2D::GetBound(stage))
            encoder->SetFragmentTexture(bound->GetGpuTexture(), stage);
    SetUniforms(*encoder, *current.program);
    // Indices take 2 bytes each, so a first index of 6 adds 12 bytes to the start of the range.
    encoder->DrawIndexed(Gpu::Primitive::Triangles, indexCount, current.indices.buffer,
                         current.indices.offset + size_t(firstIndex) * 2);
}
}
