#pragma once

#include "engine/core/WeakPtr.h"
#include "engine/render/Texture2D.h"

#include <map>
#include <unordered_set>

namespace Tavrel
{
// How a file's picture becomes a texture. Other settings make another texture.
struct TextureSettings
{
    bool hasMipMaps = true;
    bool wraps = true;
    bool isFiltered = true;
    RescaleMode rescaleMode = RescaleMode::Scale;
    int downScale = 1; // 2: loads it at half its size

    auto operator<=>(const TextureSettings&) const = default;
};

// Textures by file name. All users of a picture with the same settings share one texture. Its pixels are loaded and
// freed as needed: a worker can read them in advance for Share, otherwise the first draw reads them, and ReleaseUndrawn
// frees them. Main thread.
class TextureLibrary
{
public:
    // Null if the file is missing or not a picture
    SmartPtr<Texture2D> LoadTextureByPath(const AsciiString& path, const TextureSettings& settings = {});
    // The same without reading the picture, for callers that know its size. The first draw reads it.
    SmartPtr<Texture2D> GetTexture(const AsciiString& path, const TextureSettings& settings);

    // Reads a file into a separate texture, on any thread. Share then moves its pixels to the shared texture and
    // returns that one.
    static SmartPtr<Texture2D> ReadTexture(const AsciiString& path, const TextureSettings& settings);
    SmartPtr<Texture2D> Share(const AsciiString& path, const TextureSettings& settings, SmartPtr<Texture2D> read);

    void Manage(Texture2D& texture);      // ReleaseUndrawn also frees this texture, which isn't from a file
    void Forget(const AsciiString& path); // after its file has changed
    // Frees the pixels of textures that haven't been drawn for a second, except for the kept ones.
    void ReleaseUndrawn(const std::unordered_set<const Texture2D*>& kept);

private:
    using Key = std::pair<AsciiString, TextureSettings>;

    static Key MakeKey(const AsciiString& path, const TextureSettings& settings);

    std::map<Key, WeakPtr<Texture2D>> textures;
    std::vector<WeakPtr<Texture2D>> otherTextures;
};

TextureLibrary& GetTextureLibrary();
}
