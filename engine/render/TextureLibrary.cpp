#include "engine/render/TextureLibrary.h"

#include "engine/render/TextureLoader.h"

namespace Tavrel
{
SmartPtr<Texture2D> TextureLibrary::LoadTextureByPath(const AsciiString& path)
{
    if (SmartPtr<Texture2D> texture = textures[path.ToLower()].Lock())
        return texture;
    return LoadTexture(path, CreateTextureLoaderFromFile(path));
}

SmartPtr<Texture2D> TextureLibrary::LoadTexture(const AsciiString& path, const SmartPtr<TextureSource>& source)
{
    WeakPtr<Texture2D>& known = textures[path.ToLower()];
    if (SmartPtr<Texture2D> texture = known.Lock())
        return texture;
    SmartPtr<Texture2D> texture = source ? Texture2D::Create(source, RescaleMode::Scale) : nullptr;
    known = texture;
    return texture;
}

TextureLibrary& GetTextureLibrary()
{
    static auto& library = *new TextureLibrary; // outlives everybody with textures
    return library;
}
}
