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

// The interface's pictures. Each is loaded once and stays in memory while it is used.
class UITextures
{
public:
    // Null if there is no such picture.
    SmartPtr<Texture2D> Get(const AsciiString& name, RescaleMode rescale, bool noMipMaps, bool wraps);
    SmartPtr<TextureAtlas> GetAtlas(const AsciiString& name);
    SmartPtr<VectorImage> GetDrawing(const AsciiString& name);
    SmartPtr<Texture2D> GetDrawingTexture(const AsciiString& name, uint32_t width, uint32_t height, bool wraps);

    // A picture drawn by a component, which others show as "@name". Null removes it.
    void SetDrawnTexture(const AsciiString& name, SmartPtr<Texture2D> texture);
    SmartPtr<Texture2D> FindDrawnTexture(const AsciiString& name) const;

    void Forget(const AsciiString& path); // call it when the file has changed; later requests reload it

    // On low-resolution screens, pictures are loaded at 1/divisor of their size. After a change, components reload
    // theirs.
    void SetDownScale(int divisor);
    int GetDownScale() const { return downScale; }

    // Can provide pictures that aren't files. They aren't cached here.
    Delegate<SmartPtr<Texture2D>(const AsciiString& name)> provider;

private:
    struct Key // a drawing at the size at which it is shown
    {
        AsciiString name;
        bool wraps = false;
        uint32_t width = 0;
        uint32_t height = 0;
        auto operator<=>(const Key&) const = default;
    };

    int downScale = 1;
    std::map<AsciiString, SmartPtr<TextureAtlas>> atlases; // small: the library holds their textures
    std::map<AsciiString, WeakPtr<VectorImage>> drawings;
    std::map<Key, WeakPtr<Texture2D>> drawingTextures;
    std::map<AsciiString, SmartPtr<Texture2D>> drawnTextures;
};
}
