#include "engine/ui/core/GameCoreEntity.h"
#include "engine/ui/files/XmlFile.h"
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

// The properties that the type has and its base hasn't, as its class declares them.
void AddProperties(TiXmlElement& definition, const ComponentTypeDescriptor& type)
{
    const SmartPtr<GameCore::GameCoreEntity> instance = type.CreateInstance();
    const SmartPtr<GameCore::GameCoreEntity> base = type.GetBase() ? type.GetBase()->CreateInstance() : nullptr;
    const bool hasBaseDefinition = definition.Attribute("baseDefinition");
    const UIPropertyMap& properties = instance->GetPropertyMap();
    for (size_t i = 0; i < properties.GetCount(); ++i)
    {
        const UIPropertyMapEntryGeneric& property = properties[i];
        const UIPropertyMapEntryGeneric* inherited =
            hasBaseDefinition && base ? base->GetPropertyMap().Find(property.GetName()) : nullptr;
        if (inherited && inherited->Equals(property))
            continue;
        TiXmlElement element("propertyDefinition");
        element.SetAttribute("name", property.GetName().CString());
        element.SetAttribute("type", UIPropertyType_ToExposedName(property.GetType()));
        element.SetAttribute("default", property.ToString().CString());
        definition.InsertEndChild(element);
    }
}

TiXmlElement* FindProperty(TiXmlElement& definition, const AsciiString& name)
{
    for (TiXmlElement* element = definition.FirstChildElement(); element; element = element->NextSiblingElement())
        if (XmlFile::GetAttribute(*element, "name").EqualsNoCase(name))
            return element;
    return nullptr;
}

// A file beside the generated definitions adds to one: defaults, aliases, components inside.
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
        if (!known)
        {
            definition.InsertEndChild(element);
            continue;
        }
        for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
            known->SetAttribute(attribute->Name(), attribute->Value());
        for (const TiXmlElement& child : XmlFile::Children(element))
            known->InsertEndChild(child);
    }
}

void WriteDefinitions(Job& job)
{
    std::set<std::string> written(job.GetSources().begin(), job.GetSources().end());
    const ComponentTypeRegistry& registry = ComponentTypeRegistry::GetInstance();
    const ComponentTypeDescriptor* component = registry.Find("Component");
    for (const ComponentTypeDescriptor* type : registry.GetAll())
    {
        if (!component || !type->IsKindOf(*component) || type->IsAbstract())
            continue;
        TiXmlDocument document;
        TiXmlElement* definition = document.InsertEndChild(TiXmlElement("componentDefinition"))->ToElement();
        if (type != component)
            definition->SetAttribute("baseDefinition", type->GetBase()->GetName().CString());
        AddProperties(*definition, *type);

        TiXmlDocument additions;
        const std::string path = PathOf(*type);
        if (written.erase(path) > 0 && ReadXml(job, path, additions))
            AddWritten(*definition, *additions.RootElement(), job, path);
        TiXmlPrinter printer;
        document.Accept(&printer);
        job.Write(path, std::string_view(printer.CStr(), printer.Size()));
    }
    for (const std::string& path : written)
        job.Error(path, 0, "there is no component type of this name");
}

const RegisterStep step({.name = "component definitions",
                         .groupOf = ByExtension(".xml", Folder),
                         .runsAlways = true,
                         .compile = WriteDefinitions});
}
}
