#pragma once

#include "engine/core/WeakPtr.h"
#include "engine/render/Texture2D.h"

#include <map>

namespace Tavrel
{
// Textures by file name. Everybody who shows the same picture shares one. Main thread.
class TextureLibrary
{
public:
    SmartPtr<Texture2D> LoadTextureByPath(const AsciiString& path); // null if the file is missing or not a picture
    // The same, with a source for this file that another thread may already have decoded.
    SmartPtr<Texture2D> LoadTexture(const AsciiString& path, const SmartPtr<TextureSource>& source);

private:
    std::map<AsciiString, WeakPtr<Texture2D>> textures;
};

TextureLibrary& GetTextureLibrary();
}
