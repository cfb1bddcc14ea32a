#pragma once

#include "engine/core/Rectangle.h"
#include "engine/ui/text/GlyphEffect.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace Tavrel
{
class Font;
class TextureAtlasPage;

// Lengths are in layout units, regardless of the screen's resolution. y points down, and the baseline is at 0.
struct Glyph
{
    float GetAdvance() const { return leftBearing + inkWidth + rightBearing; }

    float leftBearing = 0;
    float inkWidth = 0;
    float rightBearing = 0;
    Rectangle picture; // the visible part; empty for invisible characters
    Rectangle texture;
    TextureAtlasPage* page = nullptr;
};

// The glyphs of a font at one size. Each is measured and drawn only once. Call its functions only while the font system
// is locked.
class SizedFont
{
public:
    SizedFont(Font& font, int size) : font(font), size(size) {}

    const Glyph& GetGlyphMetrics(char32_t character) { return *Find(measured, character); }
    const Glyph* GetGlyph(char32_t character, const GlyphEffect& effect); // with its picture if that isn't too large
    float GetKerning(char32_t left, char32_t right);

private:
    // Most texts use only the first characters, so these have a table.
    struct Table
    {
        GlyphEffect effect;
        bool hasPictures = false;
        std::vector<std::unique_ptr<Glyph>> first;
        std::unordered_map<char32_t, std::unique_ptr<Glyph>> others;
    };

    const Glyph* Find(Table& table, char32_t character);
    std::unique_ptr<Glyph> Make(char32_t character, Table& table);
    void AddPicture(Glyph& glyph, const GlyphEffect& effect);
    void SelectSize() const;
    float ReadKerning(char32_t left, char32_t right) const;

    Font& font;
    int size;
    Table measured;
    std::vector<std::unique_ptr<Table>> drawn; // one per effect
    std::vector<float> kerning;                // for pairs of ASCII characters
};
}
