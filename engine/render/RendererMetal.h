#pragma once

#include "engine/render/IRenderer.h"

namespace Tavrel
{
// The renderer, based on MetalRenderer, whose view must be set before Initialise.
class RendererMetal final : public IRenderer
{
public:
    bool Initialise() override;
    void Shutdown() override;
    void BeginFrame() override;
    void EndFrame() override;
};
}
