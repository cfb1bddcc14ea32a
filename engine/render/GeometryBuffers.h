#pragma once

#include "engine/render/FrameBufferPool.h"
#include "engine/render/ShaderInstance.h"
#include "engine/render/VertexLayout.h"

namespace Tavrel
{
// For systems that build their own triangles, such as particles, skeletons, backgrounds and models: choose a shader and
// its values, fill and bind vertices and indices, draw. Blending, depth test and textures are those that the renderer
// has at that moment; faces are visible from both sides. Main thread.

// Vertices or indices for this frame. The pointer is for writing only, and null while there is nothing to draw into.
struct TransientBuffer
{
    std::byte* data = nullptr;
    size_t length = 0; // in bytes
    BufferRange range;
};

TransientBuffer AllocTransientVertices(uint32_t vertexCount, const VertexLayout& layout);
TransientBuffer AllocTransientIndices(uint32_t indexCount); // with 16 bits each

// Vertices or indices that never change
using StaticBuffer = std::shared_ptr<Gpu::Buffer>;
StaticBuffer CreateStaticBuffer(std::span<const std::byte> bytes); // null without bytes or device

void SetCurrentShader(const ShaderInstance& shader);
const Uniform* FindShaderUniform(const ShaderInstance& shader, std::string_view name); // null if the shader has none
void SetShaderUniform(const Uniform& uniform, std::span<const std::byte> value);       // of the current shader
template <typename T>
void SetShaderUniform(const Uniform& uniform, const T& value)
{
    SetShaderUniform(uniform, std::as_bytes(std::span(&value, 1)));
}

// Bind vertices again after changing the blending.
void BindTransientVertices(const TransientBuffer& vertices, const VertexLayout& layout);
void BindStaticVertices(const StaticBuffer& vertices, const VertexLayout& layout);
void SetTransientIndices(const TransientBuffer& indices);
void SetStaticIndices(const StaticBuffer& indices);

// Uses the textures of the three stages, and draws nothing without one at stage 0.
void DrawIndexedTriangles(uint32_t indexCount, uint32_t firstIndex = 0);
}
