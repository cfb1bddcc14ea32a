#pragma once

#include "engine/render/TextureSource.h"
#include "engine/render/svg/SvgDocument.h"

namespace Tavrel
{
// Where a drawing lies in the bitmap. Positions are parts of the bitmap, counted from its centre: as it stands, the
// drawing fills it; other axes turn and scale it.
struct VectorImageRenderParams
{
    uint32_t width = 0;
    uint32_t height = 0;
    Vector2 axisX{1, 0};
    Vector2 axisY{0, 1};
    Vector2 offset{0, 0};
};

// A drawing that can be turned into pixels of any size.
class VectorImage final : public RefCountedBase
{
public:
    explicit VectorImage(std::unique_ptr<SvgDocument> drawing) : document(std::move(drawing)) {}

    const SvgDocument& GetDocument() const { return *document; }
    Rectangle GetBounds() const { return viewRect.value_or(document->GetBounds()); }
    void SetViewRect(std::optional<Rectangle> rectangle) { viewRect = rectangle; } // none: the document's own

    // Colours are as drawn, not multiplied by their alpha. None for an empty bitmap or one beyond all use.
    std::unique_ptr<TextureImage> Rasterise(const VectorImageRenderParams& params) const;

private:
    std::unique_ptr<SvgDocument> document;
    std::optional<Rectangle> viewRect;
};

// Hands out bitmaps of a drawing, and a new one whenever size or placement change.
class VectorImageTextureSource final : public TextureSource
{
public:
    VectorImageTextureSource(SmartPtr<VectorImage> image, const VectorImageRenderParams& params)
        : image(std::move(image)), params(params)
    {
    }

    void SetRenderParams(const VectorImageRenderParams& newParams);

    TextureImage* AcquireImage() override { return image->Rasterise(params).release(); }
    void ReleaseImage(TextureImage* bitmap) override { delete bitmap; }
    AsciiString Describe() const override { return "Vector image"; }

private:
    SmartPtr<VectorImage> image;
    VectorImageRenderParams params;
};
}
