#pragma once

#include "engine/platform/ios/TavrelGame.h"
#include "platform/gpu/Device.h"

namespace Tavrel
{
// Shows at a glance whether the device draws correctly. It needs no content: "--screen testcard". The left half is
// drawn into the window, the right half into a texture within a texture. Both must look the same, with an upright F.
class TestCard final : public TavrelGame
{
public:
    const char* GetName() const override { return "Test card"; }

    bool Init() override;
    void Render() override;

private:
    struct Place;
    static const Place WholeTarget;
    static const Place LeftHalf;
    static const Place RightHalf;

    bool MakePipeline();
    void MakeQuads();
    void DrawCard(Gpu::RenderEncoder& encoder, const Place& place) const;
    void SetPlace(Gpu::RenderEncoder& encoder, const Place& place) const;
    void DrawQuad(Gpu::RenderEncoder& encoder, const std::shared_ptr<Gpu::Texture>& texture, int quad) const;
    void DrawNestedTargets() const;

    std::shared_ptr<Gpu::Pipeline> pipeline;
    std::shared_ptr<Gpu::Sampler> sampler;
    std::shared_ptr<Gpu::Buffer> quads;
    std::shared_ptr<Gpu::Texture> letter;
    std::shared_ptr<Gpu::Texture> white;
    std::shared_ptr<Gpu::Texture> inner;
    std::shared_ptr<Gpu::Texture> outer;
};
}
