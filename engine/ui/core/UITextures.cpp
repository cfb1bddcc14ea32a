#include "engine/ui/core/UITextures.h"

#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/render/Texture2D_iPhone.h"
#include "engine/render/svg/SvgParser.h"
#include "engine/ui/core/PreparedPictures.h"

namespace Tavrel
{
namespace
{
void SetWrap(Texture2D& texture, bool wraps)
{
    const TextureWrap wrap = wraps ? TextureWrap::Repeat : TextureWrap::Clamp;
    texture.SetWrap(wrap, wrap);
}
}

SmartPtr<Texture2D> UITextures::Get(const AsciiString& name, RescaleMode rescale, bool noMipMaps, bool wraps)
{
    if (name.IsEmpty())
        return nullptr;
    const AsciiString path = PathNormalize(name);
    WeakPtr<Texture2D>& known = textures[{path.ToLower(), rescale, noMipMaps, wraps}];
    SmartPtr<Texture2D> texture = known.Lock();
    if (texture)
        return texture;
    if (provider && (texture = provider(path)))
    {
        SetWrap(*texture, wraps);
        return texture;
    }
    SmartPtr<TextureSource> source = FindPrepared(&PreparedPictures::FindPicture, path);
    if (!source)
        source = MakeTextureSource(path, true, downScale);
    texture = iPhone::Texture2D_iPhone::Create(source, noMipMaps, rescale, true);
    if (!texture)
        return nullptr;
    SetWrap(*texture, wraps);
    known = texture;
    return texture;
}

SmartPtr<TextureAtlas> UITextures::GetAtlas(const AsciiString& name)
{
    const AsciiString path = PathNormalize(name);
    WeakPtr<TextureAtlas>& known = atlases[path.ToLower()];
    SmartPtr<TextureAtlas> atlas = known.Lock();
    if (!atlas)
        atlas = FindPrepared(&PreparedPictures::FindAtlas, path);
    if (!atlas)
        atlas = LoadAtlas(path, downScale);
    if (!atlas)
        return nullptr;
    known = atlas;
    constexpr size_t MostRecent = 4;
    std::erase(recentAtlases, atlas);
    recentAtlases.push_back(atlas);
    if (recentAtlases.size() > MostRecent)
        recentAtlases.erase(recentAtlases.begin());
    return atlas;
}

SmartPtr<TextureAtlas> UITextures::LoadAtlas(const AsciiString& path, int downScale)
{
    // Its pages come from the file.
    auto atlas = MakeSmart<TextureAtlas>(1, 1, 0, TextureAtlas::Format::Rgba8, false, uint32_t(downScale));
    return atlas->LoadFromFile(path) ? atlas : nullptr;
}

std::unique_ptr<PreparedPictures> UITextures::StartPreparing() const
{
    PreparedPictures::Names loaded;
    for (const auto& [key, texture] : textures)
        if (texture.Lock())
            loaded.insert(key.name);
    PreparedPictures::Atlases known;
    for (const auto& [name, weak] : atlases)
        if (SmartPtr<TextureAtlas> atlas = weak.Lock())
            known[name] = atlas;
    return std::make_unique<PreparedPictures>(std::move(loaded), std::move(known), downScale, bool(bundles));
}

template <typename Found>
SmartPtr<Found> UITextures::FindPrepared(SmartPtr<Found> (PreparedPictures::*find)(const AsciiString&) const,
                                         const AsciiString& path)
{
    std::erase_if(prepared, [](const auto& pictures) { return pictures.expired(); });
    for (const auto& weak : prepared)
        if (const auto pictures = weak.lock(); pictures->GetDownScale() == downScale)
            if (SmartPtr<Found> found = ((*pictures).*find)(path.ToLower()))
                return found;
    return nullptr;
}

SmartPtr<VectorImage> UITextures::GetDrawing(const AsciiString& name)
{
    const AsciiString path = PathNormalize(name);
    WeakPtr<VectorImage>& known = drawings[path.ToLower()];
    if (SmartPtr<VectorImage> drawing = known.Lock())
        return drawing;
    const FileBytes file = FileSystem::GetInstance().Load(path).value_or(FileBytes());
    auto document = ParseSvgText({reinterpret_cast<const char*>(file.data()), file.size()});
    if (!document)
    {
        LogOnce("{0}: no drawing that can be read", path);
        return nullptr;
    }
    auto drawing = MakeSmart<VectorImage>(std::move(document));
    known = drawing;
    return drawing;
}

SmartPtr<Texture2D> UITextures::GetDrawingTexture(const AsciiString& name, uint32_t width, uint32_t height, bool wraps)
{
    if (width == 0 || height == 0)
        return nullptr;
    WeakPtr<Texture2D>& known =
        textures[{PathNormalize(name).ToLower(), RescaleMode::Scale, true, wraps, width, height}];
    SmartPtr<Texture2D> texture = known.Lock();
    if (texture)
        return texture;
    const SmartPtr<VectorImage> drawing = GetDrawing(name);
    if (!drawing)
        return nullptr;
    const auto source =
        MakeSmart<VectorImageTextureSource>(drawing, VectorImageRenderParams{.width = width, .height = height});
    texture = iPhone::Texture2D_iPhone::Create(source, true, RescaleMode::Scale, true);
    if (texture)
        SetWrap(*texture, wraps);
    known = texture;
    return texture;
}

void UITextures::SetDrawnTexture(const AsciiString& name, SmartPtr<Texture2D> texture)
{
    if (texture)
        drawnTextures[name] = std::move(texture);
    else
        drawnTextures.erase(name);
}

SmartPtr<Texture2D> UITextures::FindDrawnTexture(const AsciiString& name) const
{
    const auto found = drawnTextures.find(name);
    return found == drawnTextures.end() ? nullptr : found->second;
}

void UITextures::Forget(const AsciiString& changedPath)
{
    const AsciiString path = PathNormalize(changedPath).ToLower();
    std::erase_if(textures, [&](const auto& entry) { return entry.first.name == path; });
    atlases.erase(path);
    recentAtlases.clear();
    drawings.erase(path);
    prepared.clear();
}

void UITextures::SetDownScale(int divisor)
{
    if (divisor == downScale)
        return;
    downScale = divisor;
    textures.clear();
    atlases.clear();
    recentAtlases.clear();
}

void UITextures::Clear()
{
    textures.clear();
    atlases.clear();
    recentAtlases.clear();
    drawings.clear();
    drawnTextures.clear();
}
}
