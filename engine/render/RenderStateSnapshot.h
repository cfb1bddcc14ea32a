#pragma once

#include "engine/core/Matrix44.h"
#include "engine/render/IRenderer.h"

namespace Tavrel
{
// The renderer's state and the matrices for the next draw
struct RenderStateSnapshot
{
    Matrix44 world;
    Matrix44 view;
    Matrix44 projection;
    Matrix44 texture;
    float znear = 0;
    float zfar = 0;
    Colour displayColour;

    bool isDepthTested = false;
    bool isDepthWritten = false;
    Gpu::CompareFunction depthFunction = Gpu::CompareFunction::Always;
    CullMode cullMode = CullMode::None;
};
}
