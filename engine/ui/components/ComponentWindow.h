#pragma once

#include "engine/ui/components/ComponentTexture.h"

#include <array>

namespace Tavrel
{
// How a frame's picture is divided: corners keep their size, edges and middle stretch.
struct Segmentation
{
    enum Cell
    {
        TopLeft,
        Top,
        TopRight,
        Left,
        Middle,
        Right,
        BottomLeft,
        Bottom,
        BottomRight,
        CellCount
    };

    IntRectangle whole{0, 0, 32, 32}; // in pixels of the picture
    std::array<IntRectangle, CellCount> cells{{{0, 0, 15, 15},
                                               {15, 0, 16, 15},
                                               {16, 0, 32, 15},
                                               {0, 15, 15, 16},
                                               {15, 15, 16, 16},
                                               {16, 15, 32, 16},
                                               {0, 16, 15, 32},
                                               {15, 16, 16, 32},
                                               {16, 16, 32, 32}}};
};

// A frame of any size, made from a small picture that is divided into nine cells.
class ComponentWindow : public ComponentTexture
{
public:
    Property<float> componentScale{this, "componentscale", 1}; // scale of the cells that don't stretch
    Property<AsciiString> smetaFile{this, "smetafile"};        // describes how the picture is divided
    Property<AsciiString> mainBody{this, "mainbody"};          // another picture for the middle
    Property<bool> drawNinePatch{this, "drawninepatch", true};
    // Draws the middle without blending while the colour is opaque
    Property<bool> opaqueMidSection{this, "opaquemidsection", true};
    Property<bool> scaleIfTooSmall{this, "scaleIfTooSmall", false};

    void Render(DrawList& list) override;
    void Update(float seconds) override;
    bool AcceptsStyleProperty(const AsciiString& name) const override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnFileChanged(const AsciiString& path) override;

protected:
    void OnOutlineChanged() override;

private:
    struct Cut
    {
        Segmentation place;
        Segmentation texture;
        bool isRead = false; // from its file
    };

    static const Cut& FindCut(const AsciiString& file); // returns the built-in one if there is no such file
    static void ReadCut(const AsciiString& file, Cut& cut);
    Rectangle PlaceOf(int cell, Vector2 scale) const;
    Rectangle TextureOf(const IntRectangle& cell) const;

    const Cut* cut = nullptr;
    ComponentTextureHandler middle;
};
}
