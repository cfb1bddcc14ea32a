#pragma once

#include "engine/core/AsciiString.h"
#include "engine/render/RenderStateSnapshot.h"
#include "engine/render/UniformBlock.h"

#include <array>
#include <memory>
#include <vector>

namespace Tavrel
{
using ShaderDefines = std::vector<AsciiString>;

struct TextureSlot
{
    AsciiString name;
    int index = 0;
};

// A shader file, compiled with a list of defines. NAME.metal has the functions NAME_v and NAME_f.
class MetalShaderProgram
{
public:
    MetalShaderProgram(uint32_t programId, const AsciiString& shaderName, const ShaderDefines& shaderDefines);

    bool Compile(); // if it returns false, the log says where the errors are
    void Release(); // before the device is destroyed; uniforms keep their values

    uint32_t GetId() const { return id; }
    uint32_t GetSerial() const { return serial; } // unique while the process runs
    const AsciiString& GetName() const { return name; }
    const ShaderDefines& GetDefines() const { return defines; }
    const AsciiString& GetPath() const { return path; }
    const std::shared_ptr<const Gpu::Function>& GetVertexFunction() const { return vertexFunction; }
    const std::shared_ptr<const Gpu::Function>& GetFragmentFunction() const { return fragmentFunction; }
    const std::vector<TextureSlot>& GetTextureSlots() const { return textureSlots; }

    // Both functions get the same block.
    UniformBlock& GetUniformBlock() { return uniforms; }
    const UniformBlock& GetUniformBlock() const { return uniforms; }
    bool IsUniformBlockUsedByFragments() const { return isUsedByFragments; }

    // Sets matrices, depth range and display colour, if the program uses them.
    void WriteStandardUniforms(const RenderStateSnapshot& state);

private:
    enum StandardUniform
    {
        WorldMatrix,
        ViewMatrix,
        ProjectionMatrix,
        TextureMatrix,
        WorldMatrixRotation,
        DisplayColour,
        Znear,
        Zfar,
        StandardUniformCount
    };

    bool Reflect();

    uint32_t id;
    uint32_t serial;
    AsciiString name;
    ShaderDefines defines;
    AsciiString path;
    std::shared_ptr<const Gpu::Function> vertexFunction;
    std::shared_ptr<const Gpu::Function> fragmentFunction;

    UniformBlock uniforms;
    std::array<const Uniform*, StandardUniformCount> standard{};
    bool isUsedByFragments = false;
    std::vector<TextureSlot> textureSlots;
};
}
