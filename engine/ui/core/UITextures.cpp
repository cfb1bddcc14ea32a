/*
 * Hands out the interface's pictures and remembers files by normalized, lower-case path. Plain
 * textures come from the provider or else from the texture library. Atlases and component-drawn
 * textures are held here, but drawings and the textures painted from them only by weak pointers,
 * so they last while somebody else uses them. SetDownScale affects later loads, and Forget clears
 * the entries made from a changed file.
 */
#include "engine/ui/core/UITextures.h"

#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/render/Texture2D_iPhone.h"
#include "engine/render/TextureLibrary.h"
#include "engine/render/svg/SvgParser.h"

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
    if (const SmartPtr<Texture2D> given = provider ? provider(PathNormalize(name)) : nullptr)
    {
        SetWrap(*given, wraps);
        return given;
    }
    return GetTextureLibrary().LoadTextureByPath(
        name, {.hasMipMaps = !noMipMaps, .wraps = wraps, .rescaleMode = rescale, .downScale = downScale});
}

SmartPtr<TextureAtlas> UITextures::GetAtlas(const AsciiString& name)
{
    const AsciiString path = PathNormalize(name);
    SmartPtr<TextureAtlas>& known = atlases[path.ToLower()];
    if (known)
        return known;
    // The size doesn't matter: the pages come from the file.
    auto atlas = MakeSmart<TextureAtlas>(1, 1, 0, TextureAtlas::Format::Rgba8, false, uint32_t(downScale));
    // Only a loaded atlas is stored. After a failure the entry stays null, so the next request
    // tries again.
    if (atlas->LoadFromFile(path))
        known = std::move(atlas);
    return known;
}

SmartPtr<VectorImage> UITextures::GetDrawing(const AsciiString& name)
{
    const AsciiString path = PathNormalize(name);
    WeakPtr<VectorImage>& known = drawings[path.ToLower()];
    // The entry outlives the drawing: if the last user has let go, Lock gives null and the file is
    // parsed anew.
    if (SmartPtr<VectorImage> drawing = known.Lock())
        return drawing;
    const FileBytes file = FileSystem::GetInstance().Load(path).value_or(FileBytes());
    auto document = ParseSvgText({reinterpret_cast<const char*>(file.data()), file.size()});
    if (!document)
    {
        LogOnce("{0}: no drawing that can be read", path);
        return nullptr;
    }
    auto drawing = MakeSmart<VectorImage>(std::move(document), path);
    known = drawing;
    return drawing;
}

SmartPtr<Texture2D> UITextures::GetDrawingTexture(const AsciiString& name, uint32_t width, uint32_t height, bool wraps)
{
    if (width == 0 || height == 0)
        return nullptr;
    // Size and wrapping are part of the key, as they belong to the texture: one drawing shown at
    // 32x32 and 64x64 gives two textures, which can share one VectorImage.
    WeakPtr<Texture2D>& known = drawingTextures[{PathNormalize(name).ToLower(), wraps, width, height}];
    SmartPtr<Texture2D> texture = known.Lock();
    if (texture)
        return texture;
    const SmartPtr<VectorImage> drawing = GetDrawing(name);
    if (!drawing)
        return nullptr;
    const auto source =
        MakeSmart<VectorImageTextureSource>(drawing, VectorImageRenderParams{.width = width, .height = height});
    texture = iPhone::Texture2D_iPhone::Create(source, true, RescaleMode::Scale, false);
    auto& painted = static_cast<iPhone::Texture2D_iPhone&>(*texture);
    painted.SetExpectedSize(int(width), int(height));
    // Painting takes several frames. The content compiler has painted the drawing, too, at a size that suits most
    // displays, and the screen's bundle has read that picture.
    const AsciiString picture = name.Substring(0, PathGetElements(name).extension) + ".tex";
    // For "icons/star.svg" this looks for "icons/star.tex". Without that file, nothing stands in
    // during the painting.
    if (FileSystem::GetInstance().Exists(picture))
        painted.SetStandIn(GetTextureLibrary().GetTexture(picture, {.wraps = false, .downScale = downScale}));
    SetWrap(*texture, wraps);
    GetTextureLibrary().Manage(*texture);
    known = texture;
    return texture;
}

void UITextures::SetDrawnTexture(const AsciiString& name, SmartPtr<Texture2D> texture)
{
    // These names aren't treated as paths, only lower-cased. The texture is held until it is
    // replaced or removed.
    if (texture)
        drawnTextures[name.ToLower()] = std::move(texture);
    else
        drawnTextures.erase(name.ToLower());
}

SmartPtr<Texture2D> UITextures::FindDrawnTexture(const AsciiString& name) const
{
    const auto found = drawnTextures.find(name.ToLower());
    return found == drawnTextures.end() ? nullptr : found->second;
}

void UITextures::Forget(const AsciiString& changedPath)
{
    const AsciiString path = PathNormalize(changedPath).ToLower();
    // The atlas knows its page files, so the library must forget them before the entry goes. A
    // failed load has left a null atlas, which has no pages to go through.
    if (const auto atlas = atlases.find(path); atlas != atlases.end())
    {
        for (size_t i = 0; atlas->second && i < atlas->second->GetPageCount(); ++i)
            GetTextureLibrary().Forget(atlas->second->GetPage(i).GetImageFile());
        atlases.erase(atlas);
    }
    GetTextureLibrary().Forget(path);
    // The drawing may be cached at several sizes and with both wrappings, so all keys are searched
    // for its name.
    std::erase_if(drawingTextures, [&](const auto& entry) { return entry.first.name == path; });
    drawings.erase(path);
}

// Textures can be cached at several sizes, atlases only at the current one.
void UITextures::SetDownScale(int divisor)
{
    if (divisor != downScale)
        atlases.clear();
    downScale = divisor;
}
}
