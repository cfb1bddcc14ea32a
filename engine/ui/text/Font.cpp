/*
 * Opens font files with FreeType and finds which font in a tree of fallbacks can draw a character.
 * Load reads the whole file and hands it to the constructor, which makes the face; a face that
 * stays null is how a failure gets back to Load. Sized versions are made on demand and kept until
 * the glyphs are dropped.
 */
#include "engine/ui/text/Font.h"

#include "engine/core/Log.h"
#include "engine/ui/text/FontSystem.h"

#include <ft2build.h>

#include <algorithm>
#include FT_FREETYPE_H

namespace Tavrel
{
SmartPtr<Font> Font::Load(const AsciiString& path, FontFamily& family)
{
    std::optional<FileBytes> file = FileSystem::GetInstance().Load(path);
    const auto& library = FontSystem::GetInstance().GetLibrary();
    if (!file || !library)
        return nullptr;
    const SmartPtr<Font> font(new Font(path, family, std::move(*file), library));
    if (font->face)
        return font;
    LogOnce("{0} isn't a font that can be read", path);
    return nullptr;
}

Font::Font(const AsciiString& path, FontFamily& family, FileBytes bytes, std::shared_ptr<FT_LibraryRec_> library)
    : path(path), family(family), file(std::move(bytes)), library(std::move(library))
{
    constexpr int WindowsPlatform = 3;
    constexpr int UnicodeEncoding = 1;

    const auto* first = reinterpret_cast<const FT_Byte*>(file.data());
    if (FT_New_Memory_Face(this->library.get(), first, FT_Long(file.size()), 0, &face) != 0)
    {
        // A null face tells Load to return nothing and the destructor to skip FT_Done_Face.
        face = nullptr;
        return;
    }
    const std::span maps(face->charmaps, size_t(std::max(face->num_charmaps, 0)));
    const auto unicode = std::find_if(
        maps.begin(), maps.end(),
        [](FT_CharMap map) { return map->platform_id == WindowsPlatform && map->encoding_id == UnicodeEncoding; });
    // Without a Windows Unicode map the first one is taken, so that a font with other maps still
    // gets one.
    if (!maps.empty())
        FT_Set_Charmap(face, unicode == maps.end() ? maps[0] : *unicode);
}

Font::~Font()
{
    const MutexLock guard(FontSystem::GetInstance().GetLock()); // FreeType isn't thread-safe
    if (face)
        FT_Done_Face(face);
    // Released by hand while the guard is held: this may be the last reference, whose deleter ends
    // FreeType.
    library.reset();
}

SizedFont& Font::AtSize(int size)
{
    std::unique_ptr<SizedFont>& sized = sizes[size];
    if (!sized)
        sized = std::make_unique<SizedFont>(*this, size);
    return *sized;
}

bool Font::HasGlyph(char32_t character) const { return FT_Get_Char_Index(face, character) != 0; }

Font* Font::FindFontWithGlyph(char32_t character)
{
    if (HasGlyph(character))
        return this;
    for (const SmartPtr<Font>& fallback : fallbacks)
        if (Font* owner = fallback->FindFontWithGlyph(character))
            return owner;
    return nullptr;
}

void Font::AddFallback(Font& font)
{
    // The middle test prevents a cycle, which would make the recursive searches endless; the last
    // one skips fonts that can already be reached.
    if (&font != this && !font.HasFallback(*this) && !HasFallback(font))
        fallbacks.emplace_back(&font);
}

bool Font::HasFallback(const Font& font) const
{
    return std::any_of(fallbacks.begin(), fallbacks.end(),
                       [&](const SmartPtr<Font>& own) { return own == &font || own->HasFallback(font); });
}
}
