/*
 * Writes one definition for each registered component type and one for each remaining source that
 * defines a type by itself. WriteDefinitions generates a definition from the type's descriptor,
 * merges the source of the same lower-case name into it and strikes that source off its set.
 * Whatever is left in the set goes to WriteOwnType.
 */
#include "engine/core/XmlFile.h"
#include "engine/ui/files/ComponentDefinitionWriter.h"
#include "tools/compiler/Step.h"
#include "tools/compiler/XmlStep.h"

#include <algorithm>
#include <set>

namespace Tavrel::ContentCompiler
{
namespace
{
constexpr const char* Folder = "ui/components/";

std::string PathOf(const ComponentTypeDescriptor& type)
{
    return Folder + std::string(type.GetName().ToLower()) + ".xml";
}

TiXmlElement* FindProperty(TiXmlElement& definition, const AsciiString& name)
{
    for (TiXmlElement* element = definition.FirstChildElement(); element; element = element->NextSiblingElement())
        if (XmlFile::GetAttribute(*element, "name").EqualsNoCase(name))
            return element;
    return nullptr;
}

// A file in content/ui/components adds to a generated definition: defaults, aliases, inner components.
void AddWritten(TiXmlElement& definition, const TiXmlElement& written, Job& job, const std::string& path)
{
    for (const TiXmlElement& element : XmlFile::Children(written))
    {
        TiXmlElement* known = nullptr;
        if (XmlFile::IsNamed(element, "propertyDefinition"))
        {
            known = FindProperty(definition, XmlFile::GetAttributeNoCase(element, "name"));
            if (!known && XmlFile::GetAttributeNoCase(element, "type").IsEmpty())
                job.Error(path, element.Row(), "a property that the type doesn't declare itself needs a \"type\"");
        }
        // Elements other than a propertyDefinition, and properties that the generated definition
        // lacks, are added whole, even after the error above.
        if (!known)
        {
            definition.InsertEndChild(element);
            continue;
        }
        // For a known property, a written attribute replaces the generated one of the same name
        // and the other generated ones stay. Inner elements are added after those already there.
        for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
            known->SetAttribute(attribute->Name(), attribute->Value());
        for (const TiXmlElement& child : XmlFile::Children(element))
            known->InsertEndChild(child);
    }
}

// A type may be its definition alone, based on another one: the class of its nearest base builds it.
void WriteOwnType(Job& job, const std::string& path)
{
    TiXmlDocument definition;
    if (!ReadXml(job, path, definition))
        return;
    const AsciiString base = XmlFile::GetAttributeNoCase(*definition.RootElement(), "baseDefinition");
    const std::string basePath = Folder + std::string(base.ToLower()) + ".xml";
    const auto& sources = job.GetSources();
    // The base is a registered type or another source of this job. A base "Panel" is looked for as
    // "ui/components/panel.xml"; the comparison with path keeps a definition from being its own
    // base.
    const bool hasBase = ComponentTypeRegistry::GetInstance().Find(ComponentTypeId(base)) ||
                         (basePath != path && std::ranges::find(sources, basePath) != sources.end());
    if (hasBase)
        job.Write(path, ToText(*definition.RootElement()));
    else
        job.Error(path, 0, "there is no component type of this name, nor a \"baseDefinition\" for a new one");
}

void WriteDefinitions(Job& job)
{
    std::set<std::string> written(job.GetSources().begin(), job.GetSources().end());
    for (const ComponentTypeDescriptor* type : GetComponentTypes())
    {
        TiXmlElement definition = MakeComponentDefinition(*type);
        TiXmlDocument additions;
        const std::string path = PathOf(*type);
        // The erase must come first: a source that can't be read then still counts as used, and
        // WriteOwnType doesn't take it up again. The generated definition is written in that case
        // without additions.
        if (written.erase(path) > 0 && ReadXml(job, path, additions))
            AddWritten(definition, *additions.RootElement(), job, path);
        job.Write(path, ToText(definition));
    }
    for (const std::string& path : written)
        WriteOwnType(job, path);
}

const RegisterStep step({.name = "component definitions",
                         .groupOf = ByExtension({".xml"}, Folder),
                         .runsAlways = true,
                         .compile = WriteDefinitions});
}
}
