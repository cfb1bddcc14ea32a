#pragma once

#include "engine/render/TextureSource.h"

namespace Tavrel
{
// Cuts or pads another source's picture to a new size, with the picture in the top left corner. The descriptor's
// content rectangle says where it is.
class TextureCrop final : public CachedTextureSource
{
public:
    enum class Mode : int
    {
        PowerOfTwoAbove,
        PowerOfTwoBelow,
        Size
    };

    TextureCrop(SmartPtr<TextureSource> source, Mode mode, int width = 0, int height = 0);
    ~TextureCrop() override;

    AsciiString Describe() const override { return "Crop(" + source->Describe() + ")"; }
    AsciiString GetName() const override { return source->GetName(); }

protected:
    TextureImage* CreateImage() override;
    void DestroyImage(TextureImage* image) override;

private:
    void OnRegionChanged(IntRectangle) { NotifyRegionChanged(WholeImage); }
    int TargetSize(int size, int explicitSize) const;

    SmartPtr<TextureSource> source;
    Mode mode;
    int width;
    int height;
    bool isPassedThrough = false; // the image is the source's own
};
}
