#pragma once

#include "platform/gpu/Pipeline.h"

namespace Gpu
{

constexpr int MaxTextures = 8;

struct ByteRange
{
    uint32_t start = 0;
    uint32_t length = 0;
};

// One draw with everything that was set for it.
struct DrawCall
{
    const Pipeline* pipeline = nullptr;
    const Buffer* vertices = nullptr;
    const Buffer* indices = nullptr;
    const Sampler* sampler = nullptr;
    std::array<const Texture*, MaxTextures> textures = {};
    size_t vertexOffset = 0;
    size_t indexOffset = 0;
    uint32_t indexCount = 0;
    ByteRange vertexBytes;   // in Pass::bytes
    ByteRange fragmentBytes; // in Pass::bytes
    DepthState depth;
    CullMode cullMode = CullMode::None;
    Winding frontFacing = Winding::Clockwise;
    Primitive primitive = Primitive::Triangles;
};

// What one encoder recorded.
struct Pass
{
    PassDescriptor target;
    std::vector<DrawCall> draws;
    std::vector<std::byte> bytes;
};

}
