/*
 * Paints a vector drawing into a bitmap of a requested size. The placement maps the drawing's
 * bounds to a unit square around the origin, applies the caller's axes and offset there, and then
 * stretches the result to pixels.
 */
#include "engine/render/VectorImage.h"

#include "engine/render/svg/AggVectorRenderer.h"

namespace Tavrel
{
namespace
{
constexpr uint64_t MaxPixels = 4096 * 4096;

constexpr PixelFormat PaintedFormat = MakePixelFormat("B8G8R8A8");

// From the drawing's units to pixels
AffineTransform GetPlacement(const Rectangle& bounds, const VectorImageRenderParams& params)
{
    // Moves the bounds to -0.5 to 0.5 on both axes. It divides by their size, so Rasterise has to
    // sort out empty bounds first.
    const AffineTransform toCentredParts{1 / bounds.Width(),
                                         0,
                                         0,
                                         1 / bounds.Height(),
                                         -bounds.left / bounds.Width() - 0.5f,
                                         -bounds.top / bounds.Height() - 0.5f};
    const AffineTransform placed{params.axisX.x, params.axisX.y,  params.axisY.x,
                                 params.axisY.y, params.offset.x, params.offset.y};
    const float width = float(params.width);
    const float height = float(params.height);
    // The rightmost transform applies first. With unit axes and no offset, -0.5 lands on pixel 0
    // and 0.5 on the full width.
    return AffineTransform{width, 0, 0, height, width / 2, height / 2} * placed * toCentredParts;
}
}

std::unique_ptr<TextureImage> VectorImage::Rasterise(const VectorImageRenderParams& params) const
{
    // The product is taken in 64 bits so that it can't overflow. 8192 by 2048 is just allowed,
    // 8192 by 4096 gives null.
    if (params.width == 0 || params.height == 0 || params.width > 0xFFFF || params.height > 0xFFFF ||
        uint64_t(params.width) * params.height > MaxPixels)
        return nullptr;
    auto bitmap = std::make_unique<AllocatedTextureImage>(PaintedFormat, int(params.width), int(params.height));
    const Rectangle bounds = GetBounds();
    // An empty drawing isn't a failure: it gives a bitmap with nothing painted.
    if (bounds.IsEmpty())
        return bitmap;
    AggVectorRenderer renderer(bitmap->GetPixels(), int(params.width), int(params.height));
    SvgRenderStyle style;
    style.transform = GetPlacement(bounds, params);
    document->Draw(style, renderer);
    return bitmap;
}

void VectorImageTextureSource::SetRenderParams(const VectorImageRenderParams& newParams)
{
    params = newParams;
    // Tells listeners to fetch the picture again, even if the parameters are the same as before.
    NotifyChanged();
}
}
