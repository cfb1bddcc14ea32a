#pragma once

#include "engine/render/TextureSource.h"

namespace Tavrel
{
// Scales another source's picture. Without a size, and for pictures of fixed size, it passes the original on.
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
    void OnRegionChanged(IntRectangle region) { NotifyRegionChanged(isPassedThrough ? region : WholeImage); }

    SmartPtr<TextureSource> source;
    int width;
    int height;
    bool isPassedThrough = false; // the image is the source's own
};
}
