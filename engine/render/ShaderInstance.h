#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/render/MetalShaderProgram.h"

namespace Tavrel
{
// Types of the values for shaders and effects
enum class ShaderParameterType : int
{
    Float = 1,
    Matrix = 3,
    Float2,
    Float3,
    Float4,
    Texture
};

struct ShaderParameter
{
    AsciiString name;
    int count = 1;
    ShaderParameterType type = ShaderParameterType::Float;
};

// A shader for the engine's clients: its program and its parameters
class ShaderInstance : public RefCountedBase
{
public:
    bool Load(const AsciiString& shaderName, const ShaderDefines& defines = {}); // ignores the name's extension

    const AsciiString& GetName() const { return name; }
    MetalShaderProgram* GetProgram() const { return program; } // exists as long as the process
    const std::vector<ShaderParameter>& GetParameters() const { return parameters; }

private:
    AsciiString name;
    MetalShaderProgram* program = nullptr;
    std::vector<ShaderParameter> parameters;
};

// The shared instance of that name, created on first use; null if the shader doesn't load
SmartPtr<ShaderInstance> FindOrAddNamedEntry(const AsciiString& name);
}
