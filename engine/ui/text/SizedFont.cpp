/*
 * Makes the glyphs of one font at one size when they are first asked for, and keeps them. Find
 * looks a character up in a table and lets Make fill an empty place. Make takes the glyph from
 * another font if that one has to stand in, or else loads it with FreeType, and AddPicture puts
 * its picture into the atlas. Each effect has a table of its own. All sizes of a font share one
 * FreeType face, so SelectSize has to run before glyphs or kerning are read from it.
 */
#include "engine/ui/text/SizedFont.h"

#include "engine/ui/text/FontSystem.h"
#include "engine/ui/text/GlyphBitmap.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <cmath>
#include <limits>

namespace Tavrel
{
namespace
{
constexpr char32_t TableSize = 0x250; // covers Latin letters with all their accents
constexpr char32_t KerningSize = 128;
// Marks a pair that hasn't been read yet. 0 can't do that, as it is a normal distance.
constexpr float Unknown = std::numeric_limits<float>::infinity();
constexpr float LargestEffect = 256;

struct Padding
{
    int x;
    int y;
};

Padding PaddingOf(const GlyphEffect& effect)
{
    switch (effect.kind)
    {
    case GlyphEffect::Kind::None:
    case GlyphEffect::Kind::InnerGlow: return {0, 1};
    case GlyphEffect::Kind::Bevel: return {1, 1};
    case GlyphEffect::Kind::Stroke:
    case GlyphEffect::Kind::SoftShadow: break;
    }
    // A stroke of 2.4 pixels arrives here rounded up to 3, and gets 4 columns on each side and 5
    // rows above and below.
    const int reach = int(effect.size + 1);
    return {reach, reach + 1};
}

// Characters that only affect the layout, such as joiners and soft hyphens. Many fonts lack them, or draw them.
bool IsInvisible(char32_t c)
{
    return (c < 0x20 && c != U'\t') || (c >= 0x7F && c < 0xA0) || c == 0xAD || (c >= 0x200B && c <= 0x200F) ||
           (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF;
}

bool IsRareSpace(char32_t c)
{
    return c == U'\t' || (c >= 0x2000 && c <= 0x200A) || c == 0x202F || c == 0x205F || c == 0x3000;
}

GlyphEffect InPixels(GlyphEffect effect, float scale)
{
    effect.size = effect.size > 0 ? std::min(effect.size * scale, LargestEffect) : 0;
    if (effect.kind != GlyphEffect::Kind::Bevel)
        effect.size = std::ceil(effect.size);
    return effect;
}

int64_t nextPictureNumber = 0;
}

const Glyph* SizedFont::Find(Table& table, char32_t character)
{
    if (character < TableSize && table.first.empty())
        table.first.resize(TableSize);
    // This reference stays valid while Make looks up the ordinary space: that can only resize
    // `first` if `glyph` lies in `others`.
    std::unique_ptr<Glyph>& glyph = character < TableSize ? table.first[character] : table.others[character];
    if (!glyph)
        glyph = Make(character, table);
    return glyph.get();
}

const Glyph* SizedFont::GetGlyph(char32_t character, const GlyphEffect& effect)
{
    for (const std::unique_ptr<Table>& table : drawn)
        if (table->effect == effect)
            return Find(*table, character);
    Table& table = *drawn.emplace_back(std::make_unique<Table>());
    table.effect = effect;
    table.hasPictures = true;
    return Find(table, character);
}

void SizedFont::SelectSize() const
{
    constexpr FT_UInt PixelsPerPoint = 72; // makes a font's size its height in pixels
    const float scale = FontSystem::GetInstance().GetScale();
    // FreeType counts in 1/64 pixel: size 20 at scale 1.5 gives 1920.
    const auto wanted = FT_F26Dot6(float(size) * scale * 64);
    if (std::exchange(font.chosenSize, wanted) != wanted) // changing the size is slower than loading a glyph
        FT_Set_Char_Size(font.face, 0, wanted, 0, PixelsPerPoint);
}

std::unique_ptr<Glyph> SizedFont::Make(char32_t character, Table& table)
{
    if (IsInvisible(character))
        return std::make_unique<Glyph>();

    // If no font has the character, this font's sign for missing characters is used.
    Font* owner = font.FindFontWithGlyph(character);
    if (!owner && IsRareSpace(character))
        return std::make_unique<Glyph>(*Find(table, U' '));
    if (owner && owner != &font)
    {
        SizedFont& other = owner->AtSize(size);
        // The copy refers to the same picture in the atlas, so the letter isn't drawn again for
        // this font.
        return std::make_unique<Glyph>(table.hasPictures ? *other.GetGlyph(character, table.effect)
                                                         : other.GetGlyphMetrics(character));
    }

    SelectSize();
    auto glyph = std::make_unique<Glyph>();
    const FT_UInt index = FT_Get_Char_Index(font.face, character);
    // A glyph that can't be loaded stays empty in the table and isn't tried again.
    if (FT_Load_Glyph(font.face, index, table.hasPictures ? FT_LOAD_RENDER : FT_LOAD_DEFAULT) != 0)
        return glyph;
    const FT_Glyph_Metrics& metrics = font.face->glyph->metrics; // whole pixels, stored in 1/64 units
    const float unit = 1 / FontSystem::GetInstance().GetScale();
    const auto toUnits = [unit](FT_Pos length) { return std::floor(float(length) / 64) * unit; };
    glyph->leftBearing = toUnits(metrics.horiBearingX);
    glyph->inkWidth = toUnits(metrics.width);
    // The rest of the advance: with an advance of 10 pixels, a bearing of 1 and ink of 8, this is
    // 1.
    glyph->rightBearing = toUnits(metrics.horiAdvance - metrics.horiBearingX - metrics.width);
    // Reads the picture from the face's slot, so no other glyph may be loaded in between.
    if (table.hasPictures)
        AddPicture(*glyph, InPixels(table.effect, FontSystem::GetInstance().GetScale()));
    return glyph;
}

void SizedFont::AddPicture(Glyph& glyph, const GlyphEffect& effect)
{
    const FT_GlyphSlot slot = font.face->glyph;
    const FT_Bitmap& letter = slot->bitmap;
    const Padding padding = PaddingOf(effect);
    const auto width = int(letter.width) + 2 * padding.x;
    const auto height = int(letter.rows) + 2 * padding.y;
    constexpr int LargestPicture = 2048;
    // The copy below needs one byte per pixel. A glyph without a picture, such as a space, still
    // keeps its metrics.
    if (letter.width == 0 || letter.rows == 0 || letter.pixel_mode != FT_PIXEL_MODE_GRAY || width > LargestPicture ||
        height > LargestPicture)
        return;

    GlyphBitmap bitmap(width, height);
    for (int y = 0; y < int(letter.rows); ++y)
        std::copy_n(letter.buffer + ptrdiff_t(y) * letter.pitch, letter.width, &bitmap.At(padding.x, padding.y + y));
    bitmap.Apply(effect);

    // White, so that vertex colours can tint it
    std::vector<uint32_t> pixels(bitmap.coverage.size());
    // A coverage of 0x80 becomes 0x80808080, so the colour is already multiplied by the alpha.
    std::transform(bitmap.coverage.begin(), bitmap.coverage.end(), pixels.begin(),
                   [](uint8_t coverage) { return uint32_t(coverage) * 0x01010101; });
    const SmartPtr<TextureAtlas>& atlas = FontSystem::GetInstance().GetAtlas();
    // All fonts and sizes count with the same number, which gives each picture its own key in the
    // atlas they share.
    const AtlasKey key{uint64_t(++nextPictureNumber), 0};
    const AtlasNode* node = // the atlas is gone once the font system has shut down
        atlas ? atlas->AddImage(std::as_bytes(std::span(pixels)), uint32_t(width), uint32_t(height), key) : nullptr;
    if (!node)
        return;
    const float unit = 1 / FontSystem::GetInstance().GetScale();
    // bitmap_top counts upwards from the baseline, while y points down: a top of 12 with one row
    // of padding gives -13. The left edge is relative to the ink, as leftBearing holds the
    // distance to it.
    const auto top = float(-slot->bitmap_top - padding.y);
    const auto left = float(-padding.x);
    glyph.picture = {left * unit, top * unit, (left + float(width)) * unit, (top + float(height)) * unit};
    glyph.texture = {node->u0, node->v0, node->u1, node->v1};
    glyph.page = node->page;
}

float SizedFont::GetKerning(char32_t left, char32_t right)
{
    if (!FT_HAS_KERNING(font.face))
        return 0;
    if (left >= KerningSize || right >= KerningSize)
        return ReadKerning(left, right);
    if (kerning.empty())
        kerning.resize(size_t(KerningSize) * KerningSize, Unknown);
    // 'A' and 'V' are at 65 * 128 + 86 = 8406.
    float& known = kerning[left * KerningSize + right];
    if (known == Unknown)
        known = ReadKerning(left, right);
    return known;
}

float SizedFont::ReadKerning(char32_t left, char32_t right) const
{
    SelectSize();
    FT_Vector distance{};
    if (FT_Get_Kerning(font.face, FT_Get_Char_Index(font.face, left), FT_Get_Char_Index(font.face, right),
                       FT_KERNING_DEFAULT, &distance) != 0)
        return 0;
    // -128 at scale 2 is a distance of -2 pixels, or -1 in the text's units.
    return float(distance.x) / 64 / FontSystem::GetInstance().GetScale();
}
}
