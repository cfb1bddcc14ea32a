#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/WeakPtr.h"
#include "engine/render/Texture2D.h"
#include "engine/render/TextureAtlas.h"
#include "engine/render/VectorImage.h"

#include <map>
#include <vector>

namespace Tavrel
{
class Component;
class PreparedPictures;

// The pictures of the interface. Each is loaded once and lives as long as it is used.
class UITextures
{
public:
    // Null if there is no such picture.
    SmartPtr<Texture2D> Get(const AsciiString& name, RescaleMode rescale, bool noMipMaps, bool wraps);
    SmartPtr<TextureAtlas> GetAtlas(const AsciiString& name);
    static SmartPtr<TextureAtlas> LoadAtlas(const AsciiString& path, int downScale); // from any thread
    SmartPtr<VectorImage> GetDrawing(const AsciiString& name);
    SmartPtr<Texture2D> GetDrawingTexture(const AsciiString& name, uint32_t width, uint32_t height, bool wraps);

    // What a component draws, for others that show "@name". None takes it back.
    void SetDrawnTexture(const AsciiString& name, SmartPtr<Texture2D> texture);
    SmartPtr<Texture2D> FindDrawnTexture(const AsciiString& name) const;

    // Pictures for a screen that loads in the background: a worker reads those that aren't loaded yet.
    std::unique_ptr<PreparedPictures> StartPreparing() const;
    void Use(const std::shared_ptr<const PreparedPictures>& pictures) { prepared.push_back(pictures); }

    void Forget(const AsciiString& path); // its file has changed; later requests get the new picture
    void Clear();

    // Coarse screens load pictures reduced by this divisor. After a change components reload theirs.
    void SetDownScale(int divisor);
    int GetDownScale() const { return downScale; }

    // May return a picture that isn't a file; it isn't cached here.
    Delegate<SmartPtr<Texture2D>(const AsciiString& name)> provider;

    // Where components get their textures from instead, when the content has bundles: these keep them as long as the
    // component's screen lives.
    Delegate<SmartPtr<Texture2D>(const Component& owner, const AsciiString& name, RescaleMode rescale, bool noMipMaps,
                                 bool wraps)>
        bundles;

private:
    struct Key
    {
        AsciiString name;
        RescaleMode rescale = RescaleMode::Scale;
        bool noMipMaps = false;
        bool wraps = false;
        uint32_t width = 0; // of drawings
        uint32_t height = 0;
        auto operator<=>(const Key&) const = default;
    };

    template <typename Found>
    SmartPtr<Found> FindPrepared(SmartPtr<Found> (PreparedPictures::*find)(const AsciiString&) const,
                                 const AsciiString& path);

    int downScale = 1;
    std::map<Key, WeakPtr<Texture2D>> textures;
    std::map<AsciiString, WeakPtr<TextureAtlas>> atlases;
    std::vector<SmartPtr<TextureAtlas>> recentAtlases; // kept, for screens that are soon opened again
    std::vector<std::weak_ptr<const PreparedPictures>> prepared;
    std::map<AsciiString, WeakPtr<VectorImage>> drawings;
    std::map<AsciiString, SmartPtr<Texture2D>> drawnTextures;
};
}
