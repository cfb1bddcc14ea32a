#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/Texture2D.h"

namespace Tavrel
{
class Component;
class TextureAtlas;

// Loads the picture that a screen file names: a texture file, a frame of an atlas ("atlas#frame"), a drawing (".svg"),
// or "@name" for a picture that another component draws. What the atlas lacks is looked for among the files.
class ComponentTextureHandler
{
public:
    ComponentTextureHandler();
    ~ComponentTextureHandler();

    void SetTextureName(const AsciiString& name); // a name with "#" also sets the atlas
    void SetTextureAtlasName(const AsciiString& name);
    void SetRescaleMode(RescaleMode mode) { Change(rescaleMode, mode); }
    void SetNoMipMaps(bool value) { Change(noMipMaps, value); }
    void SetWrap(bool value) { Change(wraps, value); }
    void SetDrawingSize(Vector2 pixels);             // size on the screen; drawings are rasterised at this size
    void SetTexture(SmartPtr<Texture2D> newTexture); // instead of loading one by name; null: loads that one again

    bool NeedsReload() const; // also true if the screen now needs another resolution
    void MarkForReload() { needsReload = true; }
    bool Load(const Component& owner); // false if there is no picture; logs the owner's name
    bool ComesFrom(const AsciiString& path) const
    {
        return textureName.EqualsNoCase(path) || atlasName.EqualsNoCase(path);
    }
    void Release();

    const SmartPtr<Texture2D>& GetTexture() const { return texture; }
    SmartPtr<Texture2D> GetGivenTexture() const { return isGiven ? texture : nullptr; } // null if it loads one by name
    bool IsVectorImage() const;
    Vector2 GetSize() const; // original size of the picture, in pixels
    // Converts an area of the picture to texture coordinates. Both range from 0 to 1.
    Rectangle MapTexCoords(Vector2 position, Vector2 size) const;
    AsciiString DumpToString() const;

private:
    bool LoadFrame(); // false if the name isn't that of a frame
    void ChangeName(AsciiString& setting, const AsciiString& value);

    template <typename T>
    void Change(T& setting, const T& value)
    {
        if (setting != value)
            MarkForReload();
        setting = value;
    }

    AsciiString textureName;
    AsciiString atlasName;
    RescaleMode rescaleMode = RescaleMode::Scale;
    bool noMipMaps = false;
    bool wraps = true;
    bool needsReload = true;
    bool isGiven = false;    // set by SetTexture, not loaded by name
    int loadedDownScale = 0; // 0: nothing was loaded by name
    Vector2 drawingSize;

    SmartPtr<Texture2D> texture;
    SmartPtr<TextureAtlas> atlas;
    Rectangle frame{0, 0, 1, 1}; // the picture's area in the atlas
    Vector2 frameSize;           // in pixels; zero: the whole texture
};
}
