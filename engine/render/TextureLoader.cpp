/*
 * Decodes a picture from a file or from bytes in memory, on behalf of the caching base class. File
 * bytes are loaded for each new image and dropped with it, while bytes given in memory stay, as
 * they couldn't be fetched again.
 */
#include "engine/render/TextureLoader.h"

#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/render/decoders/ImageDecoders.h"

#include <cstdio>

namespace Tavrel
{
TextureLoader::TextureLoader(FileBytes file) : bytes(std::move(file))
{
    // The text takes 17 characters with its end: 8 of prefix, 8 digits and the zero.
    char text[32];
    std::snprintf(text, sizeof text, " mem: 0x%08x", uint32_t(reinterpret_cast<uintptr_t>(bytes.data())));
    description = text;
}

TextureLoader::TextureLoader(const AsciiString& path, FileSystem::RootId root)
    : description(path), identity(HashPath(path)), root(root), isFile(true)
{
}

TextureImage* TextureLoader::CreateImage()
{
    if (isFile)
        bytes = FileSystem::GetInstance().Load(description, root).value_or(FileBytes());
    image = DecodePicture(bytes);
    if (!image)
    {
        LogOnce("{0}: no picture that can be read", description);
        // The base class doesn't destroy a null image, so the loaded bytes have to be dropped
        // here.
        DestroyImage(nullptr);
    }
    return image.get();
}

void TextureLoader::DestroyImage(TextureImage*)
{
    // The image goes before the bytes that it may point into.
    image.reset();
    if (isFile)
        bytes = {};
}

SmartPtr<TextureSource> CreateTextureLoaderFromFile(const AsciiString& path, FileSystem::RootId root)
{
    const AsciiString name = path.ReplaceChar('\\', '/');
    if (!FileSystem::GetInstance().Exists(name, root))
        return nullptr;
    return MakeSmart<TextureLoader>(name, root);
}

SmartPtr<TextureSource> CreateTextureLoaderFromMemory(FileBytes file)
{
    return MakeSmart<TextureLoader>(std::move(file));
}
}
