#pragma once

#include "engine/render/ShaderInstance.h"

namespace Tavrel
{
// A value that each user of an effect sets for itself.
struct EffectProperty
{
    static constexpr int NoComponent = -1;

    AsciiString name;
    ShaderParameterType type = ShaderParameterType::Float;
    int count = 1;                     // of elements; 0 is one, too
    int vertexComponent = NoComponent; // 0 to 2: lies in this component of each vertex's normal, not in a uniform
};

// A shader that batches can draw with in place of their own, and the values it takes.
class Effect : public RefCountedBase
{
public:
    explicit Effect(SmartPtr<ShaderInstance> effectShader) : shader(std::move(effectShader)) {}

    const ShaderInstance& GetShader() const { return *shader; }
    const std::vector<EffectProperty>& GetProperties() const { return properties; }

    void Declare(EffectProperty property);

    // Different values then fit into one draw.
    bool HasOnlyVertexValues() const;

private:
    SmartPtr<ShaderInstance> shader;
    std::vector<EffectProperty> properties;
};
}
