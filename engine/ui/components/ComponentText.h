#pragma once

#include "engine/core/InvokeJob.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/text/TextBox.h"

#include <cmath>

namespace Tavrel
{
class RenderTargetRegion;
class StringTable;

// Shows a text, either its own or one from a string table. The layout is updated after each change.
class ComponentText : public ComponentVisual
{
public:
    ComponentText();
    ~ComponentText() override;

    // Its text
    Property<AsciiString> text{this, "text"};
    Property<bool> localiseText{this, "localiseText", false}; // `text` is a key of the string table
    Property<AsciiString> stringTable{this, "stringtable", "< use parent screen >"};
    Property<AsciiString> charType{this, "charType"};   // "Uppercase" or "Lowercase"
    Property<AsciiString> valueType{this, "valueType"}; // "Integer" or "Decimal": adds commas between thousands
    Property<int32_t> decimalPlaces{this, "decimalPlaces", -1};
    Property<AsciiString> colourisation{this, "colourisation"}; // how to treat markup: "Colourise" or "StripTagsOnly"

    // Letters. Sizes are in layout units, which scale with the screen.
    Property<AsciiString> fontName{this, "fontName"}; // path or alias; empty: the screen's font
    Property<float> fontSize{this, "fontSize", 1};
    Property<int32_t> horizontalSpacing{this, "horizontalSpacing", 1}; // extra pixels after each letter
    Property<float> strokeSize{this, "strokeSize", 1};
    Property<Colour> strokeColour{this, "strokeColour", ColourWhite};
    Property<float> secondStrokeSize{this, "secondStrokeSize", 0};
    Property<Colour> secondStrokeColour{this, "secondStrokeColour", ColourWhite};
    Property<Vector2> secondStrokeOffset{this, "secondStrokeOffset"}; // y points up, as in the shadow's offset
    Property<int32_t> dropShadowStyle{this, "dropShadowStyle", 0};    // 0: soft; 1: hard
    Property<float> softShadowSize{this, "softShadowSize", 1};
    Property<Colour> softShadowColour{this, "softShadowColour", ColourWhite};
    Property<Vector3> softShadowOffset{this, "softShadowOffset"};
    Property<float> innerGlowSize{this, "innerGlowSize", 0};
    Property<Colour> innerGlowColour{this, "innerGlowColour", ColourWhite};
    Property<bool> bevelEnabled{this, "bevelEnabled", false};
    Property<float> bevelSize{this, "bevelSize", 0};
    Property<float> bevelDepth{this, "bevelDepth", 0};
    Property<float> bevelAzimuth{this, "bevelAzimuth", 0}; // direction of the light, in radians
    Property<float> bevelZenith{this, "bevelZenith", 0};
    Property<Colour> bevelColourA{this, "bevelColourA", ColourWhite};
    Property<Colour> bevelColourB{this, "bevelColourB", ColourWhite};
    Property<bool> useGradient{this, "useGradient", false};
    Property<Colour> outsideColour{this, "outsideColour", ColourWhite}; // colour at the top
    Property<Colour> insideColour{this, "insideColour", ColourWhite};   // colour at the bottom
    Property<bool> useMetallicGradient{this, "useMetallicGradient", false};
    Property<Colour> metallicColourA{this, "metallicColourA", ColourWhite}; // four colours from top to bottom
    Property<Colour> metallicColourB{this, "metallicColourB", ColourWhite};
    Property<Colour> metallicColourC{this, "metallicColourC", ColourWhite};
    Property<Colour> metallicColourD{this, "metallicColourD", ColourWhite};
    Property<Vector4> colourBoost{this, "colourBoost"}; // added to red, green and blue

    // Position in the box
    Property<AsciiString> alignment{this, "alignment"}; // "TopLeft" to "BottomRight"; see TextAlignment
    Property<bool> alignToFontMeshBounds{this, "alignToFontMeshBounds", false}; // aligns the letters' visible part
    Property<int32_t> maxLines{this, "maxLines", 1};
    Property<int32_t> verticalSpacing{this, "verticalSpacing", 1};
    Property<bool> confineToWidth{this, "confineToWidth", true};    // wraps the text, and shrinks it until it fits
    Property<bool> confineToHeight{this, "confineToHeight", false}; // shrinks the text until it fits
    Property<int32_t> marginsTop{this, "marginsTop", 0};
    Property<int32_t> marginsBottom{this, "marginsBottom", 0};
    Property<int32_t> marginsLeft{this, "marginsLeft", 0};
    Property<int32_t> marginsRight{this, "marginsRight", 0};
    Property<bool> autoSizeWidthToText{this, "autoSizeWidthToText", false}; // fits the box to the text
    Property<bool> autoSizeHeightToText{this, "autoSizeHeightToText", false};
    Property<int32_t> maxAutoSizeWidth{this, "maxAutoSizeWidth", 0};
    Property<float> radius{this, "radius", 0}; // bends the text around the box's centre
    Property<int32_t> maxArcDegrees{this, "MaxArcDegrees", 153};
    Property<bool> snapTextToPixel{this, "snapTextToPixel", false};

    Property<AsciiString> clip{this, "clip"};                       // only used by editors
    Property<bool> useRenderTarget{this, "useRenderTarget", false}; // fades the text as a single picture
    Property<bool> loadTextAsync{this, "loadTextAsync", false};     // uses a worker; the old text stays until then

    virtual std::string GetText() const { return BuildDisplayText(); }
    virtual std::string BuildDisplayText() const; // the text to draw
    virtual std::string GetLocalisedText(const AsciiString& keyOrText, bool isKey) const;
    const TextBox* GetTextBox() const { return box.Get(); } // null before the first layout
    void RefreshText();                                     // updates the layout now if anything has changed

    void Update(float seconds) override;
    void Render(DrawList& list) override;
    bool IsDrawnInWholePixels() const override { return snapTextToPixel; }
    void SetDataValue(const AsciiString& value) override { text = value; }
    AsciiString GetStringTableName() const override;
    // Resolves a "stringtable" property: the component's own table, the screen's or the project's
    static AsciiString ResolveStringTable(const Component& component, AsciiString name);
    bool AcceptsStyleProperty(const AsciiString& name) const override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;
    void OnStringTableChanged() override { MarkTextDirty(); }
    void OnAllowedFontSizesChanged() override { MarkTextDirty(); }
    void FinishDeferredLoading() override { RefreshText(); }
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void MarkTextDirty();
    virtual Vector2 GetTextOffset() const; // position of the text box, in the component's coordinates

private:
    // ComponentTextBake.cpp
    SmartPtr<Font> GetFont() const;
    float GetSnappedFontSize() const;
    TextAlignment GetAlignment() const;
    TextStyle BuildStyle() const;
    TextBoxSettings BuildSettings() const;
    void Bake(bool inBackground);
    void Install(SmartPtr<TextBox> newBox);
    void AutoSize();

    bool IsOnArc() const { return std::abs(radius) >= 1e-4f; }
    const ClipRegion& GetTextClip() const;
    bool RenderThroughTarget(DrawList& list);

    SmartPtr<TextBox> box;
    SmartPtr<VelloUI::Async::InvokeJob> job;    // set while a worker updates the layout
    std::unique_ptr<RenderTargetRegion> target; // the texture for useRenderTarget
    SmartPtr<EffectPropertyValues> boost;
    bool needsRebake = true;
};
}
