/*
 * Hands out compiled shader programs and keeps the matrices for the next draws. Programs are
 * looked up by number, or by name and defines, and are made when missing. GetUniformSnapshot joins
 * the matrices with the renderer's colour, depth and cull state, and RestoreSnapshot puts both
 * halves back. When the device goes, programs lose their functions but stay in place, so pointers
 * to them remain valid.
 */
#include "engine/render/MetalShaderManager.h"

#include <cmath>

namespace Tavrel
{
MetalShaderManager& MetalShaderManager::GetInstance()
{
    static auto* manager = new MetalShaderManager; // never destroyed: static objects refer to it until the end
    return *manager;
}

MetalShaderProgram* MetalShaderManager::GetProgram(uint32_t id) const
{
    for (const std::unique_ptr<MetalShaderProgram>& program : programs)
        if (program->GetId() == id)
            return program.get();
    return nullptr;
}

MetalShaderProgram* MetalShaderManager::GetProgram(const AsciiString& name, uint32_t id, const ShaderDefines& defines)
{
    // Below AnyProgram the number alone decides: name and defines matter only when the program is
    // made. The first one without a fixed number gets 7.
    const bool isNumbered = id < AnyProgram;
    if (MetalShaderProgram* program = isNumbered ? GetProgram(id) : nullptr)
        return program;
    for (const std::unique_ptr<MetalShaderProgram>& program : programs)
        if (!isNumbered && program->GetName() == name && program->GetDefines() == defines)
            return program.get();

    auto program = std::make_unique<MetalShaderProgram>(isNumbered ? id : ++lastId, name, defines);
    // A failed program isn't kept, so the next request compiles again.
    return program->Compile() ? programs.emplace_back(std::move(program)).get() : nullptr;
}

void MetalShaderManager::SetProjectionMatrix(const Matrix44& matrix)
{
    current.projection = matrix;

    // Depth is (scale * z + offset) / w. A projection without perspective has no such range.
    const float scale = matrix.m[10];
    const float offset = matrix.m[14];
    // This is far / near. For near 1 and far 3, scale is -2 and offset is -3: ratio = -3 / -1 = 3,
    // znear = -3 * -2 / 6 = 1, and zfar = 3 * 1 = 3.
    const float ratio = (scale - 1) / (scale + 1);
    const float znear = offset * (1 - ratio) / (2 * ratio);
    const bool hasRange = std::isfinite(znear) && std::isfinite(ratio * znear);
    current.znear = hasRange ? znear : 0;
    current.zfar = hasRange ? ratio * znear : 0;
}

void MetalShaderManager::ResetMatrices() { current = {}; }

RenderStateSnapshot MetalShaderManager::GetUniformSnapshot() const
{
    const IRenderer& renderer = GetRenderer();
    // The colour, depth and cull fields of this copy can be old, so all five are overwritten.
    RenderStateSnapshot snapshot = current;
    snapshot.displayColour = renderer.GetDisplayColour();
    snapshot.isDepthTested = renderer.GetDepthTest();
    snapshot.isDepthWritten = renderer.GetDepthWrite();
    snapshot.depthFunction = renderer.GetDepthFunc();
    snapshot.cullMode = renderer.GetCullMode();
    return snapshot;
}

void MetalShaderManager::RestoreSnapshot(const RenderStateSnapshot& snapshot)
{
    current = snapshot;
    IRenderer& renderer = GetRenderer();
    renderer.SetDisplayColour(snapshot.displayColour);
    renderer.SetDepthTest(snapshot.isDepthTested);
    renderer.SetDepthWrite(snapshot.isDepthWritten);
    renderer.SetDepthFunc(snapshot.depthFunction);
    renderer.SetCullMode(snapshot.cullMode);
}

void MetalShaderManager::ReleaseDeviceObjects()
{
    for (const std::unique_ptr<MetalShaderProgram>& program : programs)
        program->Release();
}

void MetalShaderManager::RestoreDeviceObjects()
{
    for (const std::unique_ptr<MetalShaderProgram>& program : programs)
        program->Compile();
}
}
