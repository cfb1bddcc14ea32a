/*
 * Makes a region cover a whole texture, with its size in pixels, or zero without one.
 */
#include "engine/render/BatchTexture.h"

namespace Tavrel
{
void AtlasBatchTexture::SetTexture(SmartPtr<Texture2D> texture)
{
    region = {std::move(texture), {0, 0, 1, 1}, 0, 0};
    if (region.texture)
    {
        region.width = region.texture->GetWidth();
        region.height = region.texture->GetHeight();
    }
}
}
