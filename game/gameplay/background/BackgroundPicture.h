#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/render/GeometryBuffers.h"
#include "engine/render/Texture2D.h"

#include <map>

namespace Tavrel
{
struct SpineView;

// A part of the world, between two edges
struct Stretch
{
    float left = 0;
    float right = 0;
};

// A scenery picture with a mesh of its opaque and translucent areas: most of it is drawn without blending, and empty
// areas aren't drawn at all.
class BackgroundPicture
{
public:
    explicit BackgroundPicture(const AsciiString& name); // without extension

    float GetWidth(float height) const; // when drawn at that height

    struct Place // in world units
    {
        float left;
        float right;
        float middle; // its vertical middle
        float height;
        bool isRepeated; // vertically, over the whole screen
        int count = 1;   // copies side by side; 1 if repeated
        Stretch seen;    // only this part is visible
    };
    static constexpr int MaxSideBySide = 2; // more are hardly ever visible
    void Draw(const Place& place, const SpineView& view, float depth) const;

private:
    struct Part
    {
        StaticBuffer vertices;
        StaticBuffer indices;
        uint32_t indexCount = 0; // per copy; the buffers hold MaxSideBySide copies
    };
    void LoadMesh(const AsciiString& file);
    static void DrawPart(const Part& part, int count, bool isBlended);

    SmartPtr<Texture2D> texture;
    Part solid;
    Part clear;
};

// The scenery pictures that are loaded, by name.
class BackgroundPictures
{
public:
    const BackgroundPicture& Get(const AsciiString& name); // stays at its place until Clear
    void OnFileChanged(const AsciiString& path);           // reloads the picture that uses it
    void Clear() { pictures.clear(); }

private:
    std::map<AsciiString, std::unique_ptr<BackgroundPicture>> pictures;
};
}
