#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/WeakPtr.h"
#include "engine/render/Texture2D.h"
#include "engine/render/TextureAtlas.h"
#include "engine/render/VectorImage.h"

#include <map>

namespace Tavrel
{
class Component;

// The pictures of the interface. Each is loaded once and lives as long as it is used.
class UITextures
{
public:
    // Null if there is no such picture.
    SmartPtr<Texture2D> Get(const AsciiString& name, RescaleMode rescale, bool noMipMaps, bool wraps);
    SmartPtr<TextureAtlas> GetAtlas(const AsciiString& name);
    SmartPtr<VectorImage> GetDrawing(const AsciiString& name);
    SmartPtr<Texture2D> GetDrawingTexture(const AsciiString& name, uint32_t width, uint32_t height, bool wraps);

    // What a component draws, for others that show "@name". None takes it back.
    void SetDrawnTexture(const AsciiString& name, SmartPtr<Texture2D> texture);
    SmartPtr<Texture2D> FindDrawnTexture(const AsciiString& name) const;

    void Forget(const AsciiString& path); // its file has changed; later requests get the new picture
    void Clear();

    // Coarse screens load pictures reduced by this divisor. After a change components reload theirs.
    void SetDownScale(int divisor);
    int GetDownScale() const { return downScale; }

    // May return a picture that isn't a file; it isn't cached here.
    Delegate<SmartPtr<Texture2D>(const AsciiString& name)> provider;

private:
    struct Key // of a drawing as it is shown somewhere
    {
        AsciiString name;
        bool wraps = false;
        uint32_t width = 0;
        uint32_t height = 0;
        auto operator<=>(const Key&) const = default;
    };

    int downScale = 1;
    std::map<AsciiString, SmartPtr<TextureAtlas>> atlases; // small: the library has the textures of their pages
    std::map<AsciiString, WeakPtr<VectorImage>> drawings;
    std::map<Key, WeakPtr<Texture2D>> drawingTextures;
    std::map<AsciiString, SmartPtr<Texture2D>> drawnTextures;
};
}
