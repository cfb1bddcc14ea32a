#pragma once

#include "engine/core/WeakPtr.h"
#include "engine/render/Texture2D.h"

#include <map>

namespace Tavrel
{
// Textures by their files, one for all who show the same picture at a time. Main thread.
class TextureLibrary
{
public:
    SmartPtr<Texture2D> LoadTextureByPath(const AsciiString& path); // none when the file is missing or no picture
    // The same with a source of this file, which may have been read and decoded on another thread.
    SmartPtr<Texture2D> LoadTexture(const AsciiString& path, const SmartPtr<TextureSource>& source);

private:
    std::map<AsciiString, WeakPtr<Texture2D>> textures;
};

TextureLibrary& GetTextureLibrary();
}
