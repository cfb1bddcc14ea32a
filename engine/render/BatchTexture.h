#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/BlendState.h"
#include "engine/render/Texture2D.h"

namespace Tavrel
{
// A part of a texture, as an atlas hands it out.
struct TextureRegion
{
    SmartPtr<Texture2D> texture;
    Rectangle coordinates{0, 0, 1, 1};
    int width = 0; // in pixels
    int height = 0;
};

// Tells a batch which picture some geometry shows. The geometry's texture coordinates run from 0 to 1 over it.
class BatchTexture
{
public:
    virtual ~BatchTexture() = default;

    virtual Texture2D* GetTexture() const = 0; // may be none
    virtual Rectangle GetCoordinates() const { return {0, 0, 1, 1}; }
    virtual int GetWidth() const = 0; // in pixels
    virtual int GetHeight() const = 0;
    virtual BlendMode GetBlendMode() const { return BlendMode::Alpha; }

    bool IsSameTexture(const BatchTexture& other) const { return GetTexture() == other.GetTexture(); }
};

// A whole texture, or a region of an atlas.
class AtlasBatchTexture final : public RefCountedBase, public BatchTexture
{
public:
    AtlasBatchTexture() = default;
    explicit AtlasBatchTexture(SmartPtr<Texture2D> texture) { SetTexture(std::move(texture)); }
    explicit AtlasBatchTexture(TextureRegion shownRegion) : region(std::move(shownRegion)) {}

    void SetTexture(SmartPtr<Texture2D> texture);
    void SetRegion(TextureRegion shownRegion) { region = std::move(shownRegion); }
    void SetBlendMode(BlendMode mode) { blendMode = mode; }

    Texture2D* GetTexture() const override { return region.texture.Get(); }
    Rectangle GetCoordinates() const override { return region.texture ? region.coordinates : Rectangle(); }
    int GetWidth() const override { return region.width; }
    int GetHeight() const override { return region.height; }
    BlendMode GetBlendMode() const override { return blendMode; }

private:
    TextureRegion region;
    BlendMode blendMode = BlendMode::Alpha;
};
}
