#pragma once

#include "engine/render/TextureAtlas.h"
#include "engine/render/TextureSource.h"

#include <map>
#include <set>

namespace Tavrel
{
class ComponentInstantiationDefinition;

// The pictures that a screen names, read and decoded before it appears. A worker fills this; as long as it lives,
// UITextures makes its textures from it without a look at the files.
class PreparedPictures
{
public:
    using Names = std::set<AsciiString>;                                       // in the form that GetKey gives
    using Pages = std::map<AsciiString, std::vector<SmartPtr<TextureSource>>>; // by their atlas

    PreparedPictures(Names loaded, Pages unusedPages, int downScale,
                     bool hasBundles) // which load single pictures themselves
        : loaded(std::move(loaded)), unusedPages(std::move(unusedPages)), downScale(downScale), hasBundles(hasBundles)
    {
    }
    static AsciiString GetKey(const AsciiString& name);

    void Read(const ComponentInstantiationDefinition& component); // with all below it that is shown at first

    int GetDownScale() const { return downScale; }
    SmartPtr<TextureSource> FindPicture(const AsciiString& key) const; // null if it isn't among them
    SmartPtr<TextureAtlas> FindAtlas(const AsciiString& key) const;

private:
    struct Picture
    {
        SmartPtr<TextureSource> source;
        AcquiredImage image;
    };
    struct Atlas
    {
        SmartPtr<TextureAtlas> atlas;
        std::vector<AcquiredImage> pages;
    };

    void ReadPicture(const AsciiString& name);
    void ReadAtlas(const AsciiString& name);

    Names loaded;      // when the screen was asked for
    Pages unusedPages; // of atlases that are loaded
    int downScale;
    bool hasBundles;
    std::map<AsciiString, Picture> pictures;
    std::map<AsciiString, Atlas> atlases;
};
}
