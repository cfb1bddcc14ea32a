#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/render/MetalShaderProgram.h"

namespace Tavrel
{
// The kinds of value that a shader or an effect can be given.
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

// A shader as the engine's clients hold it: its program and what can be set on it.
class ShaderInstance : public RefCountedBase
{
public:
    bool Load(const AsciiString& shaderName, const ShaderDefines& defines = {}); // the name's extension is ignored

    const AsciiString& GetName() const { return name; }
    MetalShaderProgram* GetProgram() const { return program; } // lives as long as the process
    const std::vector<ShaderParameter>& GetParameters() const { return parameters; }

private:
    AsciiString name;
    MetalShaderProgram* program = nullptr;
    std::vector<ShaderParameter> parameters;
};

// The one shared instance for a name, made on first use; none when the shader doesn't load.
SmartPtr<ShaderInstance> FindOrAddNamedEntry(const AsciiString& name);
}
