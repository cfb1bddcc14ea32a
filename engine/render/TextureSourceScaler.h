#pragma once

#include "engine/render/TextureSource.h"

namespace Tavrel
{
// Hands out another source's picture in a new size. Without a size it hands the picture through, as it does with
// pictures of fixed size.
class TextureSourceScaler final : public CachedTextureSource
{
public:
    explicit TextureSourceScaler(SmartPtr<TextureSource> source, int width = 0, int height = 0);
    ~TextureSourceScaler() override;

    AsciiString Describe() const override { return "TextureSourceScaler(" + source->Describe() + ")"; }
    AsciiString GetName() const override { return source->GetName(); }

protected:
    TextureImage* CreateImage() override;
    void DestroyImage(TextureImage* image) override;

private:
    void OnRegionChanged(IntRectangle) { NotifyRegionChanged(WholeImage); }

    SmartPtr<TextureSource> source;
    int width;
    int height;
    bool isPassedThrough = false; // the image is the source's own
};
}
