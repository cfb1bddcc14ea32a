/*
 * Walks through a screen's description and loads the textures and atlases it names, so that they
 * can be looked up by key later. Read visits the components and passes each name to ReadPicture or
 * ReadAtlas. Both record keys in the same set, which keeps a name from being loaded twice, and
 * also from being tried again after a failure.
 */
#include "engine/ui/core/PreparedPictures.h"

#include "engine/core/Path.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/files/ComponentInstantiationDefinition.h"

namespace Tavrel
{
// Keys are in lower case for comparison only; files are opened with the case in which the name is
// written.
AsciiString PreparedPictures::GetKey(const AsciiString& name) { return PathNormalize(name).ToLower(); }

void PreparedPictures::Read(const ComponentInstantiationDefinition& component)
{
    const auto textOf = [&](const char* property)
    {
        const UIPropertySkuValueGeneric* value = component.properties.Find(property);
        return value ? value->GetValueText() : AsciiString();
    };
    // A component without this property counts as enabled. A disabled one is skipped together with
    // all its children.
    if (const AsciiString enabled = textOf("enabled"); !enabled.IsEmpty() && !StringToBool(enabled))
        return;

    const AsciiString texture = textOf("texture");
    const AsciiString atlas = textOf("textureAtlas");
    // The part before the mark names the atlas: "icons#coin" reads "icons". An atlas takes
    // precedence over a single picture.
    if (const int mark = texture.IndexOf('#'); mark >= 0)
        ReadAtlas(texture.Substring(0, size_t(mark)));
    else if (!atlas.IsEmpty())
        ReadAtlas(atlas);
    else if (!hasBundles)
        ReadPicture(texture);
    for (const auto& child : component.children)
        Read(*child);
}

void PreparedPictures::ReadPicture(const AsciiString& name)
{
    // Drawings are rasterised in the size in which they are seen, which isn't known yet.
    const AsciiString key = GetKey(name);
    if (name.IsEmpty() || name.StartsWith("@") || name.EndsWith(".svg") || !loaded.insert(key).second)
        return;
    if (SmartPtr<TextureSource> source = MakeTextureSource(PathNormalize(name), true, downScale))
        pictures[key] = {source, AcquiredImage(source)};
}

void PreparedPictures::ReadAtlas(const AsciiString& name)
{
    const AsciiString key = GetKey(name);
    // An atlas listed in the unused pages gets past this only if its key isn't among the loaded
    // names that the constructor received.
    if (!loaded.insert(key).second)
        return;
    // Here the atlas exists already and only its pages are acquired. The entry's atlas stays null,
    // so FindAtlas gives null for it.
    if (const auto found = unusedPages.find(key); found != unusedPages.end())
        for (const SmartPtr<TextureSource>& page : found->second)
            atlases[key].pages.emplace_back(page);
    else if (SmartPtr<TextureAtlas> atlas = UITextures::LoadAtlas(PathNormalize(name), downScale))
        atlases[key] = {atlas, atlas->AcquirePages()};
}

SmartPtr<TextureSource> PreparedPictures::FindPicture(const AsciiString& key) const
{
    const auto found = pictures.find(key);
    return found == pictures.end() ? nullptr : found->second.source;
}

SmartPtr<TextureAtlas> PreparedPictures::FindAtlas(const AsciiString& key) const
{
    const auto found = atlases.find(key);
    return found == atlases.end() ? nullptr : found->second.atlas;
}
}
