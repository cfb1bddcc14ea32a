/*
 * Checks handwritten bundle files against the engine's registered entity types and passes them on
 * unchanged. CheckBundle parses a file and CheckEntity walks down its tree, comparing each entity
 * with its parent and each property with the entity's property map. Findings go two ways: errors
 * are stored in the job and hold back the output, while warnings only reach the log.
 */
#include "engine/core/Log.h"
#include "engine/core/XmlFile.h"
#include "engine/ui/files/EntityFileReader.h"
#include "tools/compiler/Step.h"
#include "tools/compiler/XmlStep.h"

namespace Tavrel::ContentCompiler
{
namespace
{
void CheckEntity(Job& job, const TiXmlElement& element, const ComponentTypeDescriptor* parent)
{
    const auto report = [&](const TiXmlElement& where, const AsciiString& text)
    { job.Error(job.GetSource(), where.Row(), text); };
    // For what doesn't keep the game from using the bundle
    const auto warn = [&](const TiXmlElement& where, const AsciiString& text)
    { Log("{0}:{1}: {2}", job.GetSource(), where.Row(), text); };

    // The instance is needed because the property map is asked of an object. Without one, the
    // properties here are skipped and the children are checked with a null parent, so one unknown
    // type gives one warning and not a series of false errors below it.
    const ComponentTypeDescriptor* type = ComponentTypeRegistry::GetInstance().Find(AsciiString(element.Value()));
    const SmartPtr<GameCore::GameCoreEntity> entity = type ? type->CreateInstance() : nullptr;
    if (!entity)
        warn(element, Format("there is no entity type \"{0}\"", element.Value()));
    else if (parent && !parent->AcceptsChildrenOf(*type))
        report(element, Format("a {0} can't be in a {1}", type->GetName(), parent->GetName()));

    for (const TiXmlElement& child : XmlFile::Children(element))
        if (GameCore::IsEntityElement(child))
            CheckEntity(job, child, entity ? type : nullptr);
        else if (entity && XmlFile::IsNamed(child, "property") && !child.Attribute("type"))
        {
            const AsciiString name = XmlFile::GetAttribute(child, "name");
            const AsciiString value = XmlFile::GetAttribute(child, "data");
            const UIPropertyMapEntryGeneric* property = entity->FindProperty(name);
            if (!property)
                warn(child, Format("{0} has no property \"{1}\"", type->GetName(), name));
            else if (!IsPropertyValue(property->GetType(), value))
                report(child, Format("\"{0}\" isn't a valid {1} for \"{2}\"", value,
                                     UIPropertyType_ToExposedName(property->GetType()), name));
            else if (name.EqualsNoCase(std::string_view("CrowdRender")) && StringToBool(value))
                warn(child, "CrowdRender has no effect: the game draws no crowds");
        }
}

// Bundles are only checked: the game reads the source format.
void CheckBundle(Job& job)
{
    TiXmlDocument document;
    if (!ReadXml(job, job.GetSource(), document))
        return;
    if (!XmlFile::IsNamed(*document.RootElement(), "BundleManager")) // the root is the list of bundles
        CheckEntity(job, *document.RootElement(), nullptr);
    // With an error nothing is written, and the compiler keeps the file from the last good run.
    // Otherwise the source text is copied as it is, not the parsed document.
    if (!job.HasErrors())
        job.Write(job.GetSource(), job.Read(job.GetSource()));
}

const RegisterStep step({.name = "bundles", .groupOf = ByExtension({".xml"}, "bundles/"), .compile = CheckBundle});
}
}
