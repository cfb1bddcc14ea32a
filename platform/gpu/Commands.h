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

// Everything that is bound and set for a draw. Most draws share it with the previous one.
struct DrawState
{
    const Pipeline* pipeline = nullptr;
    const Buffer* vertices = nullptr;
    const Buffer* indices = nullptr;
    const Sampler* sampler = nullptr;
    std::array<const Texture*, MaxTextures> textures = {};
    DepthState depth;
    CullMode cullMode = CullMode::None;
    Winding frontFacing = Winding::Clockwise;
};

struct DrawCall
{
    uint32_t state = 0; // index into Pass::states
    Primitive primitive = Primitive::Triangles;
    uint32_t indexCount = 0;
    size_t vertexOffset = 0;
    size_t indexOffset = 0;
    ByteRange vertexBytes;   // in Pass::bytes
    ByteRange fragmentBytes; // in Pass::bytes
};

// What one encoder recorded.
struct Pass
{
    PassDescriptor target;
    std::vector<DrawState> states;
    std::vector<DrawCall> draws;
    std::vector<std::byte> bytes;
};

}
