#pragma once

#include "engine/core/WeakPtr.h"
#include "engine/render/Texture2D.h"

#include <map>
#include <unordered_set>

namespace Tavrel
{
// How a file's picture becomes a texture. With other settings it is another texture.
struct TextureSettings
{
    bool hasMipMaps = true;
    bool wraps = true;
    bool isFiltered = true;
    RescaleMode rescaleMode = RescaleMode::Scale;
    int downScale = 1; // it is loaded at this part of its size

    auto operator<=>(const TextureSettings&) const = default;
};

// The textures of files: one for all who show the same picture with the same settings. A texture lives as long as
// somebody has it. Its pixels come and go meanwhile: a worker reads them ahead for Share, otherwise the first draw
// does, and ReleaseUndrawn lets them go. Main thread.
class TextureLibrary
{
public:
    // None when the file is missing or no picture.
    SmartPtr<Texture2D> LoadTextureByPath(const AsciiString& path, const TextureSettings& settings = {});
    // The same without a look at the picture, for those who know its size
    SmartPtr<Texture2D> GetTexture(const AsciiString& path, const TextureSettings& settings);

    // Another texture of the file, from any thread. Share lets all who have the file's texture see what was read, and
    // gives theirs.
    static SmartPtr<Texture2D> ReadTexture(const AsciiString& path, const TextureSettings& settings);
    SmartPtr<Texture2D> Share(const AsciiString& path, const TextureSettings& settings, SmartPtr<Texture2D> read);

    void Forget(const AsciiString& path); // its file has changed; who asks from now on gets the new picture
    // The pixels of all textures that weren't drawn for some time, but for those that are kept
    void ReleaseUndrawn(const std::unordered_set<const Texture2D*>& kept);

private:
    using Key = std::pair<AsciiString, TextureSettings>;

    static Key MakeKey(const AsciiString& path, const TextureSettings& settings);

    std::map<Key, WeakPtr<Texture2D>> textures;
};

TextureLibrary& GetTextureLibrary();
}
