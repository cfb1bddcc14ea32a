/*
 * Walks through a screen's XML and hands the bundle each picture, figure and model it finds.
 * AddComponent visits a component, its children and its prefab; AddValues looks up the values for
 * each SKU, and AddPicture turns them into a texture file or pages of an atlas. Atlases are loaded
 * once and kept for the life of the object. The same picture can reach the bundle several times,
 * as SKUs and moments often agree.
 */
#include "tools/compiler/ShownPictures.h"

#include "engine/core/Format.h"
#include "engine/core/XmlFile.h"
#include "engine/render/TextureAtlas.h"
#include "engine/ui/core/Component.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "game/defs/JsonFiles.h"
#include "tools/compiler/Step.h"
#include "tools/compiler/XmlStep.h"

namespace Tavrel::ContentCompiler
{
using namespace XmlFile;

// The job, the project and the bundle are kept as references and must outlive this object.
ShownPictures::ShownPictures(Job& job, const VelloUIProjectConfiguration& project, BundleFile& bundle)
    : job(job), project(project), values(job, project), bundle(bundle)
{
}

// Defined here because the header only declares TextureAtlas, and destroying the map's pointers
// needs the whole class.
ShownPictures::~ShownPictures() = default;

void ShownPictures::AddComponent(const TiXmlElement& element)
{
    const auto subject = ComponentValues::Subject::Of(element);
    AddValues(subject);
    // Values can differ from moment to moment, so each one is looked up like the component's first
    // state.
    ComponentValues::ForEachMoment(subject, [this](const ComponentValues::Subject& then) { AddValues(then); });
    if (subject.GetTypeName(element) == "ComponentLaboratory")
        AddModels();
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, "component") || IsNamed(child, "screen"))
            AddComponent(child);
    TiXmlDocument prefab;
    // The attribute has neither folder nor extension: "Card" is read from
    // "ui/prefabs/Card.prefab". If that can't be read, ReadXml reports it and nothing is added.
    if (const AsciiString name = GetAttribute(element, "prefab"); !name.IsEmpty())
        if (ReadXml(job, Format("ui/prefabs/{0}.prefab", name).CString(), prefab))
            AddComponent(*prefab.RootElement());
}

void ShownPictures::AddValues(const ComponentValues::Subject& subject)
{
    // Code or data may change the picture of components with a handle or a binding.
    const bool isFixed =
        !ComponentValues::FindElement(subject.element, "handle") && !FindChild(subject.element, "DataSourceBindings");
    for (const SkuDefinition& sku : project.skuDefinitions)
    {
        const auto [atlas, texture] = ComponentValues::SplitPicture(values.Find(subject, "textureAtlas", sku).text,
                                                                    values.Find(subject, "texture", sku).text);
        AddPicture(atlas, texture, isFixed);
        if (const std::string figure = values.Find(subject, "spineFile", sku).text; !figure.empty())
            bundle.AddFigure(
                {figure, values.Find(subject, "spineFileSkel", sku).text, values.Find(subject, "spineSkin", sku).text});
    }
}

// All 3D models are in the laboratory.
void ShownPictures::AddModels()
{
    const std::string text = job.ReadText("json/3d_models.json");
    const JsonPtr file(json_loadb(text.data(), text.size(), 0, nullptr)); // the records' step reports mistakes
    const json_t* records = json_object_get(file.get(), "3d_models");
    // If the file couldn't be parsed, records is null, its size counts as 0 and nothing is added.
    for (size_t i = 0; i < json_array_size(records); ++i)
        if (const char* name = json_string_value(json_object_get(json_array_get(records, i), "filename")))
        {
            std::vector<std::string> animations;
            // "models/cat.glb" may have "models/cat.anim" and "models/cat_rest.anim"; only those
            // that exist are added.
            for (const char* clip : {".anim", "_rest.anim"})
                if (const std::string animation = WithExtension(name, "") + clip; job.Exists(animation))
                    animations.push_back(animation);
            bundle.AddModel(name, std::move(animations));
        }
}

void ShownPictures::AddPicture(const std::string& atlas, const std::string& texture, bool isFixed)
{
    if (atlas.empty())
    {
        // "@" is a picture drawn by another component. A drawing's picture is shown until the game has painted the
        // drawing at the size at which it is visible.
        if (!texture.empty() && !texture.starts_with('@'))
            bundle.AddPicture(texture.ends_with(".svg") ? WithExtension(texture, ".tex") : texture);
        return;
    }
    TextureAtlas* pages = FindAtlas(atlas);
    // A fixed picture needs only the page its frame is on: one of three, say. If it isn't fixed,
    // all three are added, and if the atlas has no such frame, none.
    const AtlasNode* frame = pages && isFixed ? pages->FindByName(AsciiString(texture)) : nullptr;
    for (size_t i = 0; pages && i < pages->GetPageCount(); ++i)
        if (!isFixed || (frame && frame->page == &pages->GetPage(i)))
            bundle.AddPage(pages->GetPage(i).GetImageFile().CString());
}

TextureAtlas* ShownPictures::FindAtlas(const std::string& path)
{
    // A new entry starts as null and stays so if loading fails, so a missing atlas is tried only
    // once. The map owns the atlas; callers get a plain pointer.
    const auto [known, isNew] = atlases.try_emplace(path);
    if (isNew)
    {
        auto atlas = MakeSmart<TextureAtlas>(1, 1, 0, TextureAtlas::Format::Rgba8);
        if (atlas->Load(job.ReadBuilt(path), path.c_str(), false))
            known->second = std::move(atlas);
    }
    return known->second.Get();
}
}
