/*
 * Packs blend factors into one key, ties the viewport to the screen size, and passes work for the
 * GPU on to the drawing device's queue.
 */
#include "engine/render/IRenderer.h"

#include "engine/render/DrawingDevice.h"

namespace Tavrel
{
void IRenderer::RunOnDrawingThread(Delegate<void()> job) { Tavrel::RunOnDrawingThread(std::move(job)); }
void IRenderer::RunQueuedJobs() { RunQueuedDrawingJobs(); }

void IRenderer::SetBlendFunc(BlendFactor source, BlendFactor destination)
{
    SetBlendFuncSeparate(source, destination, source, destination);
}

void IRenderer::SetBlendFuncSeparate(BlendFactor source, BlendFactor destination, BlendFactor sourceAlpha,
                                     BlendFactor destinationAlpha)
{
    blendFactors = MakeBlendKey(source, destination, sourceAlpha, destinationAlpha);
}

void IRenderer::Set2DDefaults()
{
    SetBlendEnable(true);
    // The source counts in full, so its colours must already be multiplied by their alpha.
    SetBlendFunc(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
}

void IRenderer::SetScreenSize(int width, int height)
{
    screenSize = {width, height};
    // Replaces a viewport set earlier, so set a smaller one after this call.
    viewport = {0, 0, width, height};
}

bool IRenderer::ResolveFilterLinear(TextureFilter filter) const
{
    // If the default is itself Default, the switch answers linear.
    if (filter == TextureFilter::Default)
        filter = defaultMinFilter;
    switch (filter)
    {
    case TextureFilter::Nearest:
    case TextureFilter::NearestOfNearestMipmap:
    case TextureFilter::NearestBetweenMipmaps: return false;
    default: return true;
    }
}
}
