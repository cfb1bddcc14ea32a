#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/render/GeometryBuffers.h"
#include "engine/render/Texture2D.h"

#include <map>

namespace Tavrel
{
struct SpineView;

// A picture of the scenery and a mesh that tells where it is solid and where one can look through, so that most of it
// is drawn without blending, and what is empty not at all.
class BackgroundPicture
{
public:
    explicit BackgroundPicture(const AsciiString& name); // without extension

    bool IsLoaded() const { return texture != nullptr; }
    float GetWidth(float height) const; // when it is drawn that high; 0 for a picture that isn't there

    struct Place // in units of the world
    {
        float left;
        float right;
        float middle; // its height
        float height;
        bool isRepeated; // upwards and downwards, as far as one can see
        int count = 1;   // side by side from there to the right; one if it is repeated
    };
    static constexpr int MostSideBySide = 2; // more than that are hardly ever seen
    void Draw(const Place& place, const SpineView& view, float depth) const;

private:
    struct Part
    {
        StaticBuffer vertices;
        StaticBuffer indices;
        uint32_t indexCount = 0; // of one picture; the buffers hold as many as are drawn side by side
    };
    void LoadMesh(const AsciiString& file);
    static void DrawPart(const Part& part, int count, bool isBlended);

    SmartPtr<Texture2D> texture;
    Part solid;
    Part clear;
};

// The pictures that a run has shown so far.
class BackgroundPictures
{
public:
    const BackgroundPicture& Get(const AsciiString& name);
    void Clear() { pictures.clear(); }

private:
    std::map<AsciiString, std::unique_ptr<BackgroundPicture>> pictures;
};
}
