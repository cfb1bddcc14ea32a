#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/Texture2D.h"

namespace Tavrel
{
class Component;
class TextureAtlas;

// Finds and loads the picture that a name in a screen file stands for: a texture file, a frame of an atlas
// ("atlas#frame"), a drawing (".svg"), or "@name" for a picture that another component draws.
class ComponentTextureHandler
{
public:
    ComponentTextureHandler();
    ~ComponentTextureHandler();

    void SetTextureName(const AsciiString& name); // with "#" the atlas, too
    void SetTextureAtlasName(const AsciiString& name);
    void SetRescaleMode(RescaleMode mode) { Change(rescaleMode, mode); }
    void SetNoMipMaps(bool value) { Change(noMipMaps, value); }
    void SetWrap(bool value) { Change(wraps, value); }
    void SetDrawingSize(Vector2 pixels);             // on the screen; a drawing is made in that size
    void SetTexture(SmartPtr<Texture2D> newTexture); // in place of a name's

    bool NeedsReload() const; // also when the screen now asks for pictures of another size
    void MarkForReload() { needsReload = true; }
    bool Load(const Component& owner); // false if there is no picture, which is logged with the owner's name
    bool ComesFrom(const AsciiString& path) const
    {
        return (atlasName.IsEmpty() ? textureName : atlasName).EqualsNoCase(path);
    }
    void Release();

    const SmartPtr<Texture2D>& GetTexture() const { return texture; }
    bool HasGivenTexture() const { return isGiven; }
    const AsciiString& GetTextureName() const { return textureName; }
    bool IsVectorImage() const;
    Vector2 GetSize() const; // of the picture as it was made, in pixels
    // Where a part of the picture lies in the texture, both from 0 to 1.
    Rectangle MapTexCoords(Vector2 position, Vector2 size) const;
    AsciiString DumpToString() const;

private:
    void LoadFrame();
    void ChangeName(AsciiString& setting, const AsciiString& value);

    template <typename T>
    void Change(T& setting, const T& value)
    {
        needsReload |= setting != value;
        setting = value;
    }

    AsciiString textureName;
    AsciiString atlasName;
    RescaleMode rescaleMode = RescaleMode::Scale;
    bool noMipMaps = false;
    bool wraps = true;
    bool needsReload = true;
    bool isGiven = false;    // its texture doesn't come from the name
    int loadedDownScale = 0; // 0: what is shown, if anything, doesn't come from the name
    Vector2 drawingSize;

    SmartPtr<Texture2D> texture;
    SmartPtr<TextureAtlas> atlas;
    Rectangle frame{0, 0, 1, 1}; // of the atlas
    Vector2 frameSize;           // in pixels; zero: the texture's
};
}
