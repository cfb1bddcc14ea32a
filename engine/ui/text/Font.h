#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/FileSystem.h"
#include "engine/core/SmartPtr.h"
#include "engine/ui/text/SizedFont.h"

#include <map>

using FT_Face = struct FT_FaceRec_*;
using FT_Library = struct FT_LibraryRec_*;

namespace Tavrel
{
struct FontFamily;

// One font file. Letters that it lacks come from its fallbacks. Its functions are called under the font system's lock.
class Font : public RefCountedBase
{
public:
    static SmartPtr<Font> Load(const AsciiString& path, FontFamily& family); // null if it isn't a font
    ~Font() override;

    const AsciiString& GetPath() const { return path; }
    FontFamily& GetFamily() const { return family; }
    SizedFont& AtSize(int size); // lives until the glyphs are dropped
    void DropGlyphs() { sizes.clear(); }

    bool HasGlyph(char32_t character) const;
    Font* FindFontWithGlyph(char32_t character); // itself or a fallback
    void AddFallback(Font& font);                // unless that closes a circle
    bool HasFallback(const Font& font) const;    // at any depth

private:
    friend class SizedFont;

    Font(const AsciiString& path, FontFamily& family, FileBytes file, std::shared_ptr<FT_LibraryRec_> library);

    AsciiString path;
    FontFamily& family;
    FileBytes file; // the face reads from it
    std::shared_ptr<FT_LibraryRec_> library;
    FT_Face face = nullptr;
    long chosenSize = 0;                   // of the face, in 64ths of a pixel
    std::vector<SmartPtr<Font>> fallbacks; // never in a circle
    std::map<int, std::unique_ptr<SizedFont>> sizes;
};
}
