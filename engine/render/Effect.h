#pragma once

#include "engine/render/ShaderInstance.h"

namespace Tavrel
{
// A value that each user of an effect sets separately
struct EffectProperty
{
    static constexpr int NoComponent = -1;

    AsciiString name;
    ShaderParameterType type = ShaderParameterType::Float;
    int count = 1;                     // number of elements; 0 means 1
    int vertexComponent = NoComponent; // 0 to 2: passed in this component of the vertices' normals instead of a uniform
};

// A shader that batches can use instead of their own, and its parameters
class Effect : public RefCountedBase
{
public:
    explicit Effect(SmartPtr<ShaderInstance> effectShader) : shader(std::move(effectShader)) {}

    const ShaderInstance& GetShader() const { return *shader; }
    const std::vector<EffectProperty>& GetProperties() const { return properties; }

    void Declare(EffectProperty property);

    // Then one draw can have different values.
    bool HasOnlyVertexValues() const;

private:
    SmartPtr<ShaderInstance> shader;
    std::vector<EffectProperty> properties;
};
}
