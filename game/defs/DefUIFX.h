#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// A hint over a screen: a pointing hand, a text and a shadow, each with its own position.
class DefUIFX : public DefRecord
{
public:
    struct Place
    {
        enum class Mode
        {
            TopLeft,
            Center,
            Component, // on an element of another screen
            Entity     // follows it
        };
        void Bind(JsonSerializer& json);

        Mode mode = Mode::TopLeft;
        Vector2 position;
        Vector2 offset;
        Vector2 offset3D; // while the 3D view is on; the same if the file has none
        AsciiString screen;
        AsciiString component;
        DefRef<DefEntity> entity;
    };
    enum class Alignment
    {
        TopLeft,
        TopCenter,
        TopRight,
        CenterLeft,
        CenterCenter,
        CenterRight,
        BottomLeft,
        BottomCenter,
        BottomRight
    };

    void Bind(JsonSerializer& json) override;

    struct Hand
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false;
        Place place;
        AsciiString animation;
        AsciiString animation3D; // replaces it while the 3D view is on; may be empty
        bool isFlipped = false;
    } hand;
    struct Text
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false;
        AsciiString text; // key in the text tables
        Place place;
        bool usesDefaultFontSize = true;
        int fontSize = 32;
        float width = 300;
        Alignment alignment = Alignment::CenterCenter;
    } text;
    struct Shadow
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false;
        bool isSpotlight = false;
        Place place;
        Vector2 scale = Vector2::One;
        bool usesDefaultColour = true;
        Colour colour{0x8C000000};
    } shadow;
};
template <>
inline constexpr auto NamesOf<DefUIFX::Alignment> = MakeNames("TopLeft", "TopCenter", "TopRight", "CenterLeft",
                                                              "CenterCenter", "CenterRight", "BottomLeft",
                                                              "BottomCenter", "BottomRight");

class DefUIFXList : public DefList<DefUIFX>
{
public:
    Colour defaultShadowColour{0x8C000000};
    int defaultFontSize = 32;
    DefRef<DefSprite> handSprite;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefUIFX>
{
    using Type = DefUIFXList;
};
}
