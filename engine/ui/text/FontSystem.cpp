/*
 * Keeps the project's fonts, aliases, fallbacks and named styles, and the atlas with the glyph
 * pictures. A font name is first looked up as the text wrote it, then turned into a path or
 * replaced through an alias, and the file is loaded if the family doesn't have it yet. A refresh
 * replaces the atlas, drops the glyphs of the loaded fonts, raises the generation and then tells
 * the texts. Functions here call one another with the lock held, so the mutex must let a thread
 * take it again.
 */
#include "engine/ui/text/FontSystem.h"

#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <ft2build.h>

#include <algorithm>
#include FT_FREETYPE_H

namespace Tavrel
{
namespace
{
AsciiString ToPath(const AsciiString& name) { return PathNormalize(name.Trim()).ToLower(); }
}

FontSystem& FontSystem::GetInstance()
{
    // Never deleted, so a font destroyed while the program ends can still take the lock.
    static FontSystem& system = *new FontSystem;
    return system;
}

// The default family must exist before anything else, because GetFamily falls back to it without a
// check.
FontSystem::FontSystem() { AddFamily({}); }

bool FontSystem::Initialise(const VelloUIProjectConfiguration& project)
{
    const MutexLock guard(lock);
    FT_Library started = nullptr;
    if (!library)
    {
        if (FT_Init_FreeType(&started) != 0)
        {
            Log("FreeType failed to initialise; there will be no texts");
            return false;
        }
        library = {started, [](FT_Library ended) { FT_Done_FreeType(ended); }};
    }
    RebuildAtlas();
    // Aliases go first: a fallback may be named by an alias, and it is looked up at once if its
    // font is already loaded.
    for (const auto& [alias, path] : project.fontAliases)
        AddFontAlias(path, alias);
    for (const auto& [path, fallback] : project.fontFallbacks)
        AddFallbackFont(path, fallback);
    GetFamily({}).defaultFont = project.defaultFont;
    for (const ColourMapping& mapping : project.colourMappings)
        namedStyles[mapping.name] = {mapping.colour, {}, mapping.font, mapping.size, mapping.sizeDelta};
    return true;
}

void FontSystem::Shutdown()
{
    const MutexLock guard(lock);
    namedStyles.clear();
    aliases.clear();
    fallbacks.clear();
    DropGlyphs(); // a worker may still hold their fonts
    // These are plain pointers, so they have to go before the fonts they point to are released
    // below.
    ForgetNames();
    for (const auto& [name, family] : families)
        family->fonts.clear();
    atlas.Reset();
    // Gives up this reference only. A font that is still held elsewhere has its own, and the last
    // one ends FreeType.
    library.reset();
}

// Fonts

FontFamily& FontSystem::AddFamily(const AsciiString& name)
{
    const MutexLock guard(lock);
    std::unique_ptr<FontFamily>& family = families[name];
    if (!family)
    {
        family = std::make_unique<FontFamily>();
        family->name = name;
    }
    return *family;
}

FontFamily& FontSystem::GetFamily(const AsciiString& name)
{
    const MutexLock guard(lock);
    const auto found = families.find(name);
    return found == families.end() ? *families[AsciiString::Empty()] : *found->second;
}

SmartPtr<Font> FontSystem::GetFont(const AsciiString& name, const AsciiString& familyName)
{
    const MutexLock guard(lock);
    FontFamily& family = GetFamily(familyName);
    if (const auto known = family.fontsByName.find(name); known != family.fontsByName.end())
        return known->second;
    AsciiString path = ToPath(name);
    if (const auto alias = aliases.find(path); alias != aliases.end())
        path = alias->second;
    const SmartPtr<Font> font = LoadFont(path, family);
    if (font)
        family.fontsByName[name] = font.Get();
    return font;
}

SmartPtr<Font> FontSystem::LoadFont(const AsciiString& path, FontFamily& family)
{
    if (const auto known = family.fonts.find(path); known != family.fonts.end())
        return known->second;
    if (path.IsEmpty() || !FileSystem::GetInstance().Exists(path))
        return nullptr;
    const SmartPtr<Font> font = Font::Load(path, family);
    if (font)
    {
        // Stored before its fallback is fetched, or two fonts that name each other would load
        // forever. With a to b and b to a, loading a loads b, which finds a here and takes it as
        // fallback; a then refuses b, as that would be a cycle.
        family.fonts[path] = font;
        if (const auto fallback = fallbacks.find(path); fallback != fallbacks.end())
            if (const SmartPtr<Font> other = GetFont(fallback->second, family.name))
                font->AddFallback(*other);
    }
    return font;
}

void FontSystem::ForgetNames()
{
    for (const auto& [name, family] : families)
        family->fontsByName.clear();
}

bool FontSystem::FontExists(const AsciiString& name)
{
    const MutexLock guard(lock);
    const AsciiString path = ToPath(name);
    return !path.IsEmpty() && (aliases.contains(path) ||
                               std::any_of(families.begin(), families.end(),
                                           [&](const auto& family) { return family.second->fonts.contains(path); }) ||
                               FileSystem::GetInstance().Exists(path));
}

void FontSystem::AddFontAlias(const AsciiString& path, const AsciiString& alias)
{
    const MutexLock guard(lock);
    // A name looked up earlier may mean another font once the alias exists.
    ForgetNames();
    if (FontExists(path))
        aliases.try_emplace(alias.Trim().ToLower(), ToPath(path));
    else
        LogOnce("The font {0} isn't there, which the project calls \"{1}\"", path, alias);
}

void FontSystem::AddFallbackFont(const AsciiString& path, const AsciiString& fallback)
{
    const MutexLock guard(lock);
    fallbacks[ToPath(path)] = fallback;
    for (const auto& [name, family] : families)
        if (const auto loaded = family->fonts.find(ToPath(path)); loaded != family->fonts.end())
            if (const SmartPtr<Font> font = GetFont(fallback, name))
                loaded->second->AddFallback(*font);
}

const MarkupStyle* FontSystem::FindNamedStyle(const AsciiString& name)
{
    const MutexLock guard(lock);
    const auto found = namedStyles.find(name);
    if (found == namedStyles.end())
        return nullptr;
    MarkupStyle& style = found->second;
    // The font is loaded at the first use. Taking the name out means that a failed load isn't
    // tried again.
    if (!style.fontName.IsEmpty())
        style.font = GetFont(std::exchange(style.fontName, {}));
    return &style;
}

// Glyphs

void FontSystem::DropGlyphs()
{
    for (const auto& [name, family] : families)
        for (const auto& [path, font] : family->fonts)
            font->DropGlyphs();
    ++generation;
}

void FontSystem::RebuildAtlas()
{
    constexpr uint32_t PageSize = 512;
    constexpr uint32_t Padding = 1;
    atlas = MakeSmart<TextureAtlas>(PageSize, PageSize, Padding, TextureAtlas::Format::Rgba8);
    atlas->SetNoMipMaps(true);
    DropGlyphs(); // their pictures are in the old atlas
}

void FontSystem::SetGlobalScaleAndRefresh(float newScale)
{
    constexpr float LargestScale = 4;
    newScale = std::clamp(newScale, 1.0f, LargestScale);
    if (newScale == scale)
        return;
    {
        const MutexLock guard(lock); // so that no text is laid out with two scales
        scale = newScale;
    }
    RefreshFontCache();
}

void FontSystem::RefreshFontCache()
{
    // Before the start there is no atlas to replace. A scale set by then is kept, and Initialise
    // makes the atlas.
    if (!IsInitialised())
        return;
    {
        const MutexLock guard(lock);
        RebuildAtlas();
    }
    // Called after the lock is released, so that workers needn't wait for the listeners.
    refreshed();
}
}
