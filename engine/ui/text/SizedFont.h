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

// Lengths are in the units of layout, whatever the screen's resolution; y points down, the baseline lies at 0.
struct Glyph
{
    float GetAdvance() const { return leftBearing + inkWidth + rightBearing; }

    float leftBearing = 0;
    float inkWidth = 0;
    float rightBearing = 0;
    Rectangle picture; // from where the ink begins; empty for what can't be seen
    Rectangle texture;
    TextureAtlasPage* page = nullptr;
};

// The glyphs of a font at one size, each measured and drawn once. Its functions are called under the font system's
// lock.
class SizedFont
{
public:
    SizedFont(Font& font, int size) : font(font), size(size) {}

    const Glyph& GetGlyphMetrics(char32_t character) { return *Find(measured, character); }
    const Glyph* GetGlyph(char32_t character, const GlyphEffect& effect); // with its picture, unless that is too large
    float GetKerning(char32_t left, char32_t right);

private:
    // Nearly all texts need few characters beyond the first ones.
    struct Table
    {
        GlyphEffect effect;
        bool hasPictures = false;
        std::vector<std::unique_ptr<Glyph>> first;
        std::unordered_map<char32_t, std::unique_ptr<Glyph>> others;
    };

    const Glyph* Find(Table& table, char32_t character);
    std::unique_ptr<Glyph> Make(char32_t character, const Table& table);
    void AddPicture(Glyph& glyph, char32_t character, const GlyphEffect& effect);
    void SelectSize() const;
    float ReadKerning(char32_t left, char32_t right) const;

    Font& font;
    int size;
    Table measured;
    std::vector<std::unique_ptr<Table>> drawn; // by effect
    std::vector<float> kerning;                // of pairs of ASCII characters
};
}
