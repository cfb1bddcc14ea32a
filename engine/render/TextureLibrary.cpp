/*
 * Hands out shared textures from a map of weak references, so a texture lives as long as somebody
 * outside the library holds it. A miss builds a texture whose picture is read later, by Load or by
 * a draw. Reading in advance takes two steps: ReadTexture fills a texture that the map doesn't
 * know, then Share files it or hands its picture to the one already there. ReleaseUndrawn unloads
 * idle textures and drops entries whose texture has died.
 */
#include "engine/render/TextureLibrary.h"

#include "engine/core/Path.h"
#include "engine/core/Timing.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/render/Texture2D_iPhone.h"

namespace Tavrel
{
namespace
{
SmartPtr<Texture2D> MakeTexture(const AsciiString& path, const TextureSettings& settings)
{
    const SmartPtr<Texture2D> texture =
        iPhone::Texture2D_iPhone::Create(MakeTextureSource(PathNormalize(path), true, settings.downScale),
                                         !settings.hasMipMaps, settings.rescaleMode, false);
    if (!texture)
        return nullptr;
    const TextureWrap wrap = settings.wraps ? TextureWrap::Repeat : TextureWrap::Clamp;
    texture->SetWrap(wrap, wrap);
    if (!settings.isFiltered)
        texture->SetSampler(TextureFilter::Nearest, TextureFilter::Nearest);
    return texture;
}
}

TextureLibrary::Key TextureLibrary::MakeKey(const AsciiString& path, const TextureSettings& settings)
{
    // Lower case lets spellings that differ in case share one texture. MakeTexture gets the path
    // with its case kept.
    return {PathNormalize(path).ToLower(), settings};
}

SmartPtr<Texture2D> TextureLibrary::GetTexture(const AsciiString& path, const TextureSettings& settings)
{
    // The reference stays valid below, because a std::map doesn't move its entries. A new or dead
    // entry locks to null.
    WeakPtr<Texture2D>& known = textures[MakeKey(path, settings)];
    SmartPtr<Texture2D> texture = known.Lock();
    if (!texture)
    {
        known = texture = MakeTexture(path, settings);
        TextureSettings former = settings; // when the window grows or shrinks
        // 1 looks for the texture at half size, 2 for the one at full size.
        former.downScale = settings.downScale == 1 ? 2 : 1;
        const auto other = textures.find(MakeKey(path, former));
        if (texture && other != textures.end())
            static_cast<iPhone::Texture2D_iPhone&>(*texture).SetStandIn(other->second.Lock());
    }
    return texture;
}

SmartPtr<Texture2D> TextureLibrary::LoadTextureByPath(const AsciiString& path, const TextureSettings& settings)
{
    const SmartPtr<Texture2D> texture = GetTexture(path, settings);
    if (texture && !texture->IsLoaded())
        texture->Load();
    return texture && texture->IsLoaded() ? texture : nullptr;
}

SmartPtr<Texture2D> TextureLibrary::ReadTexture(const AsciiString& path, const TextureSettings& settings)
{
    SmartPtr<Texture2D> texture = MakeTexture(path, settings);
    return texture && static_cast<iPhone::Texture2D_iPhone&>(*texture).Read() ? texture : nullptr;
}

SmartPtr<Texture2D> TextureLibrary::Share(const AsciiString& path, const TextureSettings& settings,
                                          SmartPtr<Texture2D> read)
{
    WeakPtr<Texture2D>& known = textures[MakeKey(path, settings)];
    SmartPtr<Texture2D> texture = known.Lock();
    if (!texture)
    {
        // If nothing was read either, the entry stays empty and the result is null.
        known = texture = std::move(read);
        if (texture)
            texture->Load();
    }
    else if (read)
        static_cast<iPhone::Texture2D_iPhone&>(*texture).ShowPictureOf(static_cast<iPhone::Texture2D_iPhone&>(*read));
    return texture;
}

void TextureLibrary::Manage(Texture2D& texture) { otherTextures.emplace_back(&texture); }

void TextureLibrary::Forget(const AsciiString& path)
{
    const AsciiString key = PathNormalize(path).ToLower();
    // Holders keep their old texture. The next request finds no entry and makes a new one.
    std::erase_if(textures, [&](const auto& entry) { return entry.first.first == key; });
}

void TextureLibrary::ReleaseUndrawn(const std::unordered_set<const Texture2D*>& kept)
{
    constexpr uint64_t FramesWithoutDraw = 60;
    const uint64_t now = Timing::GetInstance().GetFrameNumber();
    const auto releaseIfUndrawn = [&](const WeakPtr<Texture2D>& weak)
    {
        const SmartPtr<Texture2D> texture = weak.Lock();
        // Adding on the left avoids the unsigned wrap of a subtraction if the last use is newer
        // than now. A texture last used in frame 100 goes in frame 161, as 160 < 161.
        if (texture && !kept.contains(texture.Get()) &&
            static_cast<iPhone::Texture2D_iPhone&>(*texture).GetLastUse() + FramesWithoutDraw < now)
            texture->Unload();
        // True removes the entry. A texture that is unloaded but still held keeps its entry, so
        // later requests find it.
        return !texture;
    };
    std::erase_if(textures, [&](const auto& entry) { return releaseIfUndrawn(entry.second); });
    std::erase_if(otherTextures, releaseIfUndrawn);
}

TextureLibrary& GetTextureLibrary()
{
    static auto& library = *new TextureLibrary; // never destroyed: textures may live until the end
    return library;
}
}
