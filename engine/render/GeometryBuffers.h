#pragma once

#include "engine/render/FrameBufferPool.h"
#include "engine/render/ShaderInstance.h"
#include "engine/render/VertexLayout.h"

namespace Tavrel
{
// Drawing for systems that build their own triangles, as particles, skeletons, backgrounds and models do: choose a
// shader and its values, fill and bind vertices and indices, draw. Blending, depth test and textures are the renderer's
// at that moment; faces are seen from both sides. Main thread.

// Vertices or indices that last for this frame. They are written through the pointer, which can't be read from, and is
// none while there is nothing to draw into.
struct TransientBuffer
{
    std::byte* data = nullptr;
    size_t length = 0; // in bytes
    BufferRange range;
};

TransientBuffer AllocTransientVertices(uint32_t vertexCount, const VertexLayout& layout);
TransientBuffer AllocTransientIndices(uint32_t indexCount); // of 16 bits

// Vertices or indices that never change; they live as long as the caller keeps them.
using StaticBuffer = std::shared_ptr<Gpu::Buffer>;
StaticBuffer CreateStaticBuffer(std::span<const std::byte> bytes); // none for no bytes or device

void SetCurrentShader(const ShaderInstance& shader);
const Uniform* FindShaderUniform(const ShaderInstance& shader, std::string_view name); // none when the shader lacks it
void SetShaderUniform(const Uniform& uniform, std::span<const std::byte> value);       // of the current shader
template <typename T>
void SetShaderUniform(const Uniform& uniform, const T& value)
{
    SetShaderUniform(uniform, std::as_bytes(std::span(&value, 1)));
}

// Vertices are bound again after the blending changed.
void BindTransientVertices(const TransientBuffer& vertices, const VertexLayout& layout);
void BindStaticVertices(const StaticBuffer& vertices, const VertexLayout& layout);
void SetTransientIndices(const TransientBuffer& indices);
void SetStaticIndices(const StaticBuffer& indices);

// With the textures of the three stages; nothing is drawn without one at stage 0.
void DrawIndexedTriangles(uint32_t indexCount, uint32_t firstIndex = 0);
}
