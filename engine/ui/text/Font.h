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

// A font file. Missing characters are taken from its fallbacks. Call its functions only while the font system is
// locked.
class Font : public RefCountedBase
{
public:
    static SmartPtr<Font> Load(const AsciiString& path, FontFamily& family); // null if the file isn't a font
    ~Font() override;

    const AsciiString& GetPath() const { return path; }
    FontFamily& GetFamily() const { return family; }
    SizedFont& AtSize(int size); // valid until the glyphs are discarded
    void DropGlyphs() { sizes.clear(); }

    bool HasGlyph(char32_t character) const;
    Font* FindFontWithGlyph(char32_t character); // may be a fallback; null if none has it
    void AddFallback(Font& font);                // ignored if it would create a cycle
    bool HasFallback(const Font& font) const;    // direct or indirect

private:
    friend class SizedFont;

    Font(const AsciiString& path, FontFamily& family, FileBytes file, std::shared_ptr<FT_LibraryRec_> library);

    AsciiString path;
    FontFamily& family;
    FileBytes file; // used by the face, so it must stay in memory
    std::shared_ptr<FT_LibraryRec_> library;
    FT_Face face = nullptr;
    long chosenSize = 0;                   // current size of the face, in 1/64 pixels
    std::vector<SmartPtr<Font>> fallbacks; // without cycles
    std::map<int, std::unique_ptr<SizedFont>> sizes;
};
}
