#include "tools/compiler/BundleFile.h"

#include "engine/ui/files/ComponentDefinitionWriter.h"
#include "platform/formats/Atlas.h"

#include <tinyxml.h>

namespace Tavrel::ContentCompiler
{
namespace
{
TiXmlElement MakeProperty(const char* name, const std::string& value)
{
    TiXmlElement property("property");
    property.SetAttribute("name", name);
    property.SetAttribute("data", value.c_str());
    return property;
}

TiXmlElement MakeReference(const char* type, const std::string& id)
{
    TiXmlElement reference(type);
    reference.SetAttribute("id", id.c_str());
    return reference;
}
}

void BundleFile::AddFigure(Job& job, const std::string& atlas)
{
    std::string error;
    const FileBytes bytes = job.ReadBuilt(atlas);
    const std::optional<Formats::Atlas> read = Formats::Atlas::Read(AsText(bytes), error);
    if (!read)
        return;
    for (const Formats::Atlas::Page& page : read->pages)
        AddScenery(std::filesystem::path(atlas).replace_filename(page.image).generic_string());
}

void BundleFile::Write(Job& job, const std::string& name) const
{
    TiXmlElement bundle = MakeReference("BundleEntity", name);
    for (const Texture& texture : textures)
    {
        TiXmlElement reference = MakeReference("BundleTextureReference", texture.file);
        reference.InsertEndChild(MakeProperty("TextureName", texture.file));
        if (!texture.isRepeated)
            reference.InsertEndChild(MakeProperty("TextureWrap", "false"));
        if (!texture.mayDownScale)
            reference.InsertEndChild(MakeProperty("MayDownScale", "false"));
        bundle.InsertEndChild(reference);
    }
    for (const std::string& sound : sounds)
    {
        TiXmlElement reference = MakeReference("BundleSoundReference", sound);
        reference.InsertEndChild(MakeProperty("SoundName", sound));
        bundle.InsertEndChild(reference);
    }
    job.Write("bundles/" + name + ".xml", ToText(bundle));
}
}
