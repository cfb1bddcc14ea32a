#pragma once

#include "engine/core/SmartPtr.h"
#include "tools/compiler/BundleFile.h"
#include "tools/compiler/ComponentValues.h"

namespace Tavrel
{
class TextureAtlas;
}

namespace Tavrel::ContentCompiler
{
// Adds the textures, figures and models that a screen needs to its bundle, so that the game can load them before the
// screen opens. If code or data may choose another picture from an atlas, the whole atlas is added.
class ShownPictures
{
public:
    ShownPictures(Job& job, const VelloUIProjectConfiguration& project, BundleFile& bundle);
    ~ShownPictures();

    void AddComponent(const TiXmlElement& element); // includes everything below it and in its prefab

private:
    void AddValues(const ComponentValues::Subject& subject);
    void AddModels();
    void AddPicture(const std::string& atlas, const std::string& texture, bool isFixed);
    TextureAtlas* FindAtlas(const std::string& path);

    Job& job;
    const VelloUIProjectConfiguration& project;
    ComponentValues values;
    BundleFile& bundle;
    std::map<std::string, SmartPtr<TextureAtlas>> atlases; // null if there is no such file
};
}
