#pragma once

#include "engine/render/TextureSource.h"
#include "engine/render/svg/SvgDocument.h"

namespace Tavrel
{
// Where a drawing is in the bitmap. Positions are fractions of the bitmap, from its centre. By default the drawing
// fills it; other axes turn and scale it.
struct VectorImageRenderParams
{
    uint32_t width = 0;
    uint32_t height = 0;
    Vector2 axisX{1, 0};
    Vector2 axisY{0, 1};
    Vector2 offset{0, 0};
};

// A drawing that can be painted in any size
class VectorImage final : public RefCountedBase
{
public:
    explicit VectorImage(std::unique_ptr<SvgDocument> drawing, AsciiString file = {})
        : document(std::move(drawing)), file(std::move(file))
    {
    }

    const AsciiString& GetFile() const { return file; } // for the log; empty if it comes from memory
    Rectangle GetBounds() const { return document->GetBounds(); }

    // Null for empty or unreasonably large bitmaps.
    std::unique_ptr<TextureImage> Rasterise(const VectorImageRenderParams& params) const;

private:
    std::unique_ptr<SvgDocument> document;
    AsciiString file;
};

// Provides bitmaps of a drawing, and a new one whenever size or placement change.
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
    AsciiString GetName() const override { return image->GetFile().IsEmpty() ? Describe() : image->GetFile(); }

private:
    SmartPtr<VectorImage> image;
    VectorImageRenderParams params;
};
}
