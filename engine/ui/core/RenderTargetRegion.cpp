/*
 * Draws a part of the interface into a texture that is created on demand. The setters only record
 * what changed: a new rectangle drops the texture, a new transform marks it as outdated. Render()
 * then makes the texture if needed and runs the caller's drawing with matrices set for this
 * region.
 */
#include "engine/ui/core/RenderTargetRegion.h"

#include "engine/render/MetalShaderManager.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "engine/ui/core/ScreenProjection.h"

namespace Tavrel
{
void RenderTargetRegion::SetRect(const IntRectangle& newRect)
{
    if (newRect == rect)
        return;
    // Without a texture NeedsRedraw() is true, and the next Render() creates one of the new size.
    target.Reset();
    rect = newRect;
}

void RenderTargetRegion::SetTransform(const Matrix44& newTransform)
{
    if (newTransform == transform)
        return;
    transform = newTransform;
    MarkNeedsRedraw();
}

void RenderTargetRegion::MarkNeedsRedraw()
{
    if (target)
        target->MarkNeedsRedraw();
}

bool RenderTargetRegion::Render(const std::function<void()>& draw)
{
    if (!IsRectValid())
        return false;
    if (!target)
        target = CreateRenderTarget(GetWidth(), GetHeight());
    if (!target->BeginCapture({1, 1, 1}))
        return false;
    MetalShaderManager& matrices = MetalShaderManager::GetInstance();
    // Taken before the reset, so that the caller's matrices come back after draw(), whatever it
    // sets.
    const RenderStateSnapshot former = matrices.GetUniformSnapshot();
    matrices.ResetMatrices();
    matrices.SetViewMatrix(transform);
    matrices.SetProjectionMatrix(
        MakeScreenProjection({float(rect.left), float(rect.top), float(rect.right), float(rect.bottom)}));
    draw();
    matrices.RestoreSnapshot(former);
    target->EndCapture(nullptr);
    return true;
}
}
