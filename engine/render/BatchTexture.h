#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/BlendState.h"
#include "engine/render/Texture2D.h"

namespace Tavrel
{
// A part of a texture, such as a picture in an atlas
struct TextureRegion
{
    SmartPtr<Texture2D> texture; // null: plain colours
    Rectangle coordinates{0, 0, 1, 1};
    int width = 0; // in pixels
    int height = 0;
};

// Tells a batch which picture some geometry shows. The geometry's texture coordinates run from 0 to 1 over the picture.
// Owners keep one and change it; that doesn't affect what they have already drawn.
class BatchTexture : public RefCountedBase
{
public:
    BatchTexture() = default;
    explicit BatchTexture(const SmartPtr<Texture2D>& texture) { SetTexture(texture); }
    explicit BatchTexture(TextureRegion shownRegion) : region(std::move(shownRegion)) {}

    void SetTexture(const SmartPtr<Texture2D>& texture)
    {
        region = {texture, {0, 0, 1, 1}, texture ? texture->GetWidth() : 0, texture ? texture->GetHeight() : 0};
    }
    void SetRegion(TextureRegion shownRegion) { region = std::move(shownRegion); }

    const TextureRegion& GetRegion() const { return region; }
    Texture2D* GetTexture() const { return region.texture.Get(); }

private:
    TextureRegion region;
};
}
