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

// One shader file, compiled with a list of defines. The file NAME.metal holds the functions NAME_v and NAME_f.
class MetalShaderProgram
{
public:
    MetalShaderProgram(uint32_t programId, const AsciiString& shaderName, const ShaderDefines& shaderDefines);

    bool Compile(); // false with lines in the log that name file and line
    void Release(); // before the device goes; the values of the uniforms stay

    uint32_t GetId() const { return id; }
    uint32_t GetSerial() const { return serial; } // tells programs apart for as long as the process runs
    const AsciiString& GetName() const { return name; }
    const ShaderDefines& GetDefines() const { return defines; }
    const AsciiString& GetPath() const { return path; }
    const std::shared_ptr<const Gpu::Function>& GetVertexFunction() const { return vertexFunction; }
    const std::shared_ptr<const Gpu::Function>& GetFragmentFunction() const { return fragmentFunction; }
    const std::vector<TextureSlot>& GetTextureSlots() const { return textureSlots; }

    // Both functions are given the same block.
    UniformBlock& GetUniformBlock() { return uniforms; }
    const UniformBlock& GetUniformBlock() const { return uniforms; }
    bool IsUniformBlockUsedByFragments() const { return isUsedByFragments; }

    // Fills in matrices, depth range and display colour, as far as the program asks for them.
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
