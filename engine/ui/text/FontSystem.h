#pragma once

#include "engine/core/Event.h"
#include "engine/core/Mutex.h"
#include "engine/render/TextureAtlas.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/MarkupStyle.h"

namespace Tavrel
{
struct VelloUIProjectConfiguration;

// Fonts that belong together. A screen selects them as its font display group.
struct FontFamily
{
    AsciiString name;
    AsciiString defaultFont;                     // for texts without a font, or with an unknown one
    std::vector<float> sizes;                    // allowed sizes; empty: any
    std::map<AsciiString, SmartPtr<Font>> fonts; // by path
    std::map<AsciiString, Font*> fontsByName;    // by paths and aliases as texts write them
};

// All fonts and the pictures of their glyphs. Workers and the main thread lay out texts under one lock. The glyphs can
// be refreshed at any time; texts keep their old ones until their next layout.
class FontSystem
{
public:
    static FontSystem& GetInstance();

    bool Initialise(const VelloUIProjectConfiguration& project); // false if FreeType can't be started
    void Shutdown();
    bool IsInitialised() const { return library != nullptr; }
    Mutex& GetLock() { return lock; }

    // Fonts, by file path or alias. An unknown family means the default one.
    SmartPtr<Font> GetFont(const AsciiString& name, const AsciiString& family = {}); // null if it can't be read
    bool FontExists(const AsciiString& name);
    FontFamily& GetFamily(const AsciiString& name);
    FontFamily& AddFamily(const AsciiString& name);
    void AddFontAlias(const AsciiString& path, const AsciiString& alias); // the first path set for an alias is kept
    void AddFallbackFont(const AsciiString& path, const AsciiString& fallback);

    // Styles that can be used in markup
    const MarkupStyle* FindNamedStyle(const AsciiString& name);

    // Glyphs are drawn at the screen's resolution. The scale is the number of pixels per layout unit.
    float GetScale() const { return scale; }
    void SetGlobalScaleAndRefresh(float newScale); // 1 to 4; refreshes the glyphs if it has changed

    void RefreshFontCache();                              // main thread only
    Event<> refreshed;                                    // all texts need a new layout
    uint32_t GetGeneration() const { return generation; } // changes with each refresh
    const SmartPtr<TextureAtlas>& GetAtlas() const { return atlas; }

    const std::shared_ptr<FT_LibraryRec_>& GetLibrary() const { return library; }

private:
    FontSystem();

    SmartPtr<Font> LoadFont(const AsciiString& path, FontFamily& family);
    void ForgetNames();
    void RebuildAtlas();
    void DropGlyphs();

    Mutex lock;
    std::shared_ptr<FT_LibraryRec_> library;
    SmartPtr<TextureAtlas> atlas;
    std::atomic<float> scale = 1;
    std::atomic<uint32_t> generation = 0;
    std::map<AsciiString, std::unique_ptr<FontFamily>> families;
    std::map<AsciiString, AsciiString> aliases;   // lower-case alias to path
    std::map<AsciiString, AsciiString> fallbacks; // path to path
    std::map<AsciiString, MarkupStyle> namedStyles;
};
}
