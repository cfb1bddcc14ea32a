/*
 * Finds a shader's program by name and lists what a client can set on it: first the uniforms of
 * its block, then its texture slots. Instances requested by name are kept in one table for the
 * life of the process, so callers that ask for the same name share one object.
 */
#include "engine/render/ShaderInstance.h"

#include "engine/core/Path.h"
#include "engine/render/MetalShaderManager.h"

#include <optional>
#include <unordered_map>

namespace Tavrel
{
namespace
{
std::optional<ShaderParameterType> ParameterTypeOf(Gpu::DataType type)
{
    switch (type)
    {
    case Gpu::DataType::Float: return ShaderParameterType::Float;
    case Gpu::DataType::Float2: return ShaderParameterType::Float2;
    case Gpu::DataType::Float3: return ShaderParameterType::Float3;
    case Gpu::DataType::Float4: return ShaderParameterType::Float4;
    case Gpu::DataType::Float4x4: return ShaderParameterType::Matrix;
    // No parameter type matches a 3x3 matrix, so Load leaves such uniforms out of the list.
    case Gpu::DataType::Float3x3: break;
    }
    return std::nullopt;
}
}

bool ShaderInstance::Load(const AsciiString& shaderName, const ShaderDefines& defines)
{
    name = shaderName;
    const size_t extension = PathGetElements(name).extension;
    const AsciiString baseName = extension > 0 ? name.Substring(0, extension) : name;
    program = MetalShaderManager::GetInstance().GetProgram(baseName, MetalShaderManager::AnyProgram, defines);
    // Cleared before the check, so that a failed reload doesn't keep the previous program's
    // parameters.
    parameters.clear();
    if (!program)
        return false;

    for (const Uniform& uniform : program->GetUniformBlock().GetUniforms())
        if (const std::optional<ShaderParameterType> type = ParameterTypeOf(uniform.type))
            parameters.push_back({uniform.name, uniform.count, *type});
    for (const TextureSlot& slot : program->GetTextureSlots())
        parameters.push_back({slot.name, 1, ShaderParameterType::Texture});
    return true;
}

SmartPtr<ShaderInstance> FindOrAddNamedEntry(const AsciiString& name)
{
    // Never deleted, so the table stays usable during exit. Its key is the full name: "a" and
    // "a.fx" get separate instances.
    static auto* instances = new std::unordered_map<AsciiString, SmartPtr<ShaderInstance>>;
    if (const auto known = instances->find(name); known != instances->end())
        return known->second;
    SmartPtr<ShaderInstance> instance = MakeSmart<ShaderInstance>();
    // A failure isn't stored, so the next request for this name tries again.
    if (!instance->Load(name))
        return nullptr;
    return instances->emplace(name, instance).first->second;
}
}
