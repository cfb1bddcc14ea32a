#pragma once

#include "engine/ui/components/ComponentTextureHandler.h"
#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A picture that fills the component's rectangle.
class ComponentTexture : public ComponentVisual
{
public:
    Property<AsciiString> texture{this, "texture"};
    Property<AsciiString> textureAtlas{this, "textureAtlas"};
    Property<AsciiString> nonPow2RescaleMode{this, "nonPow2RescaleMode", "Scale"}; // or "Pad"
    Property<AsciiString> blendMode{this, "blendMode"}; // "alpha", "none", "add", "premultiplied", "usetextureblend"
    // The size of the whole picture, in the units of texCoordPos and texCoordSize
    Property<Vector2> texCoordRange{this, "texCoordRange", Vector2::One};
    Property<Vector2> texCoordPos{this, "texCoordPos"};
    Property<Vector2> texCoordSize{this, "texCoordSize", Vector2::One};
    Property<int32_t> depthFunc{this, "depthFunc", -1};
    Property<bool> clearTextureOnDisable{this, "clearTextureOnDisable", false};
    Property<bool> loadTextureOnLoad{this, "loadTextureOnLoad", false}; // otherwise with the first update
    Property<bool> autoTilingEnabled{this, "autoTilingEnabled", false}; // repeats the picture at its original size
    Property<bool> autoTilingKeepAspect{this, "autoTilingKeepAspect", false};
    Property<bool> forceNoMipMaps{this, "forceNoMipMaps", false};
    Property<bool> uvWrapping{this, "uvWrapping", true};
    Property<Vector4> colourBoost{this, "colourBoost"}; // added to red, green and blue
    Property<Colour> colourTopLeft{this, "colourTopLeft", ColourWhite};
    Property<Colour> colourTopRight{this, "colourTopRight", ColourWhite};
    Property<Colour> colourBottomRight{this, "colourBottomRight", ColourWhite};
    Property<Colour> colourBottomLeft{this, "colourBottomLeft", ColourWhite};

    static std::optional<BlendMode> ParseBlendMode(const AsciiString& name); // nothing if the name is unknown

    void SetTexture(SmartPtr<Texture2D> newTexture); // overrides the texture's name; null: no longer
    const ComponentTextureHandler& GetHandler() const { return handler; }

    SmartPtr<GameCoreEntity> Clone() const override;
    Rectangle GetTexCoordRect() const override;
    void Render(DrawList& list) override;
    void Update(float seconds) override;
    void FinishDeferredLoading() override;
    void SetDataValue(const AsciiString& text) override { texture = text; }
    bool AcceptsStyleProperty(const AsciiString& name) const override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnFileChanged(const AsciiString& path) override;

protected:
    virtual Vector2 GetTexCoordPos() const;  // top left corner of the visible part, 0 to 1
    virtual Vector2 GetTexCoordSize() const; // above 1 the picture repeats
    void BuildQuadVertices(std::vector<Vertex>& corners) const override;
    void OnOutlineChanged() override;
    AsciiString DumpHead() const override;

    DrawStyle GetDrawStyle() const { return {handler.GetTexture(), blend, boost}; }

private:
    void LoadTexture();
    void LoadTextureIfReady();
    void FitPicture();
    void ApplyBlendMode();
    void ApplyColourBoost();
    Vector2 InTexCoordUnits(Vector2 value) const;

    ComponentTextureHandler handler;
    BlendMode blend = BlendMode::Alpha;
    bool isRepeated = false;              // has been repeated at least once
    bool isPlaced = false;                // the layout has given it a size on the screen
    SmartPtr<EffectPropertyValues> boost; // set while colourBoost is used
};
}
