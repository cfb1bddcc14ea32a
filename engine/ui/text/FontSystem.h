#pragma once

#include "engine/core/Event.h"
#include "engine/core/Mutex.h"
#include "engine/render/TextureAtlas.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/MarkupStyle.h"

namespace Tavrel
{
struct VelloUIProjectConfiguration;

// Fonts that belong together: a screen names one as its font display group.
struct FontFamily
{
    AsciiString name;
    AsciiString defaultFont;                     // of texts that name none, or one that isn't there
    std::vector<float> sizes;                    // that texts may have; empty: any
    std::map<AsciiString, SmartPtr<Font>> fonts; // by path
};

// All fonts, and the pictures of their glyphs. Texts are laid out on workers and on the main thread, under one lock.
// The pictures may be dropped at any time: texts keep theirs until they are laid out again.
class FontSystem
{
public:
    static FontSystem& GetInstance();

    bool Initialise(const VelloUIProjectConfiguration& project); // false if FreeType doesn't start
    void Shutdown();
    bool IsInitialised() const { return library != nullptr; }
    Mutex& GetLock() { return lock; }

    // Fonts, by the path of their file or an alias. An unknown family means the default one.
    SmartPtr<Font> GetFont(const AsciiString& name, const AsciiString& family = {}); // nothing if it can't be read
    bool FontExists(const AsciiString& name);
    FontFamily& GetFamily(const AsciiString& name);
    FontFamily& AddFamily(const AsciiString& name);
    void AddFontAlias(const AsciiString& path, const AsciiString& alias); // the first target of an alias stays
    void AddFallbackFont(const AsciiString& path, const AsciiString& fallback);

    // Styles that markup may name
    const MarkupStyle* FindNamedStyle(const AsciiString& name);

    // Glyphs are drawn in the screen's resolution, a number of pixels for each unit of layout.
    float GetScale() const { return scale; }
    void SetGlobalScaleAndRefresh(float newScale); // 1 to 4; another one refreshes the glyphs

    void RefreshFontCache();                              // on the main thread
    Event<> refreshed;                                    // all texts have to be laid out again
    uint32_t GetGeneration() const { return generation; } // changes with each refresh
    const SmartPtr<TextureAtlas>& GetAtlas() const { return atlas; }

    const std::shared_ptr<FT_LibraryRec_>& GetLibrary() const { return library; }

private:
    FontSystem();

    void RebuildAtlas();
    void DropGlyphs();

    Mutex lock;
    std::shared_ptr<FT_LibraryRec_> library;
    SmartPtr<TextureAtlas> atlas;
    std::atomic<float> scale = 1;
    std::atomic<uint32_t> generation = 0;
    std::map<AsciiString, std::unique_ptr<FontFamily>> families;
    std::map<AsciiString, AsciiString> aliases;   // lower-cased, to paths
    std::map<AsciiString, AsciiString> fallbacks; // from path to path
    std::map<AsciiString, MarkupStyle> namedStyles;
};
}
