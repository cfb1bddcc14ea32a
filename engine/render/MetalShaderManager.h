#pragma once

#include "engine/render/DeviceResource.h"
#include "engine/render/MetalShaderProgram.h"

namespace Tavrel
{
// Owns all shader programs and the current matrices. Main thread.
class MetalShaderManager : public DeviceResource
{
public:
    // The engine's own programs
    static constexpr uint32_t TexturedProgram = 0;
    static constexpr uint32_t UntexturedProgram = 2;
    static constexpr uint32_t Simple2DProgram = 3;
    static constexpr uint32_t AnyProgram = 6; // any other, found by its name and defines; numbers continue from here

    static MetalShaderManager& GetInstance();

    // Compiles it on first use. Null if that fails, which is logged once.
    MetalShaderProgram* GetProgram(const AsciiString& name, uint32_t id = AnyProgram,
                                   const ShaderDefines& defines = {});
    MetalShaderProgram* GetProgram(uint32_t id) const; // null if there is none

    // Matrices of the next draws, which multiply from the left: position * world * view * projection
    void SetWorldMatrix(const Matrix44& matrix) { current.world = matrix; }
    void SetViewMatrix(const Matrix44& matrix) { current.view = matrix; }
    void SetProjectionMatrix(const Matrix44& matrix); // also sets the depth range
    void SetTextureMatrix(const Matrix44& matrix) { current.texture = matrix; }
    void ResetMatrices();

    RenderStateSnapshot GetUniformSnapshot() const;
    void RestoreSnapshot(const RenderStateSnapshot& snapshot); // after other code has drawn

    void ReleaseDeviceObjects() override;
    void RestoreDeviceObjects() override;

private:
    MetalShaderManager() : DeviceResource(0) {}

    std::vector<std::unique_ptr<MetalShaderProgram>> programs;
    uint32_t lastId = AnyProgram;
    RenderStateSnapshot current; // its matrices and depth range only
};
}
