/*
 * Turns the collected textures, figures, sounds and models into one XML tree and hands its text to
 * the job. Each asset becomes a reference element with an id and property children, and animations
 * nest one level deeper, inside their model. Sets and a map hold the assets, so the references of
 * a kind come out sorted, whatever order they were added in; only a model's animations keep the
 * order they were given in.
 */
#include "tools/compiler/BundleFile.h"

#include "engine/core/Format.h"
#include "engine/ui/files/ComponentDefinitionWriter.h"
#include "tools/compiler/Step.h"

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

void BundleFile::Write(Job& job, const std::string& name, bool isLoadedOnStartup) const
{
    TiXmlElement bundle = MakeReference("BundleEntity", name);
    if (isLoadedOnStartup)
        bundle.InsertEndChild(MakeProperty("Load On Startup", "true"));
    for (const Texture& texture : textures)
    {
        // A dot would end the name where a path is written.
        TiXmlElement reference = MakeReference("BundleTextureReference", WithExtension(texture.file, ""));
        reference.InsertEndChild(MakeProperty("TextureName", texture.file));
        // Only settings that differ from the defaults in Texture are written: a page gets
        // TextureName alone, a picture gets TextureWrap as well.
        if (!texture.isRepeated)
            reference.InsertEndChild(MakeProperty("TextureWrap", "false"));
        if (!texture.mayDownScale)
            reference.InsertEndChild(MakeProperty("MayDownScale", "false"));
        // TinyXML inserts a copy, so the reference has to be complete by now. A property added to
        // it later wouldn't reach the bundle.
        bundle.InsertEndChild(reference);
    }
    for (const Figure& figure : figures)
    {
        TiXmlElement reference = MakeReference("BundleFigureReference", figure.atlas + " " + figure.skin);
        reference.InsertEndChild(MakeProperty("AtlasName", figure.atlas));
        reference.InsertEndChild(MakeProperty("SkeletonName", figure.skeleton));
        reference.InsertEndChild(MakeProperty("Skin", figure.skin));
        bundle.InsertEndChild(reference);
    }
    for (const std::string& sound : sounds)
    {
        TiXmlElement reference = MakeReference("BundleSoundReference", sound);
        reference.InsertEndChild(MakeProperty("SoundName", sound));
        bundle.InsertEndChild(reference);
    }
    for (const auto& [file, animations] : models)
    {
        TiXmlElement reference = MakeReference("BundleModelReference", WithExtension(file, ""));
        reference.InsertEndChild(MakeProperty("ModelName", file));
        for (const std::string& animation : animations)
        {
            TiXmlElement part = MakeReference("BundleAnimationReference", WithExtension(animation, ""));
            part.InsertEndChild(MakeProperty("AnimationName", animation));
            reference.InsertEndChild(part);
        }
        bundle.InsertEndChild(reference);
    }
    // If the content has a bundle of this name, spelt like this or in lower case, that one counts.
    const AsciiString path = Format("bundles/{0}.xml", name);
    // For the name "MainMenu", either bundles/MainMenu.xml or bundles/mainmenu.xml is enough to
    // drop the generated bundle.
    if (!job.Exists(path.CString()) && !job.Exists(path.ToLower().CString()))
        job.Write(path.CString(), ToText(bundle));
}
}
