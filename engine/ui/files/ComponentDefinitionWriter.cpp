#include "engine/ui/files/ComponentDefinitionWriter.h"

#include "engine/ui/core/Component.h"

namespace Tavrel
{
std::vector<const ComponentTypeDescriptor*> GetComponentTypes()
{
    std::vector<const ComponentTypeDescriptor*> types;
    for (const ComponentTypeDescriptor* type : ComponentTypeRegistry::GetInstance().GetAll())
        if (type->IsKindOf(ComponentTypeDescriptor::Of<Component>()) && !type->IsAbstract())
            types.push_back(type);
    return types;
}

TiXmlElement MakeComponentDefinition(const ComponentTypeDescriptor& type)
{
    TiXmlElement definition("componentDefinition");
    const SmartPtr<GameCore::GameCoreEntity> instance = type.CreateInstance();
    SmartPtr<GameCore::GameCoreEntity> base;
    if (&type != &ComponentTypeDescriptor::Of<Component>())
    {
        const ComponentTypeDescriptor* baseType = type.GetBase();
        while (baseType->IsAbstract()) // abstract types have no definition
            baseType = baseType->GetBase();
        base = baseType->CreateInstance();
        definition.SetAttribute("baseDefinition", baseType->GetName().CString());
    }

    const UIPropertyMap& properties = instance->GetPropertyMap();
    for (size_t i = 0; i < properties.GetCount(); ++i)
    {
        const UIPropertyMapEntryGeneric& property = properties[i];
        const UIPropertyMapEntryGeneric* inherited = base ? base->GetPropertyMap().Find(property.GetName()) : nullptr;
        if (inherited && inherited->Equals(property))
            continue;
        TiXmlElement element("propertyDefinition");
        element.SetAttribute("name", property.GetName().CString());
        element.SetAttribute("type", UIPropertyType_ToExposedName(property.GetType()));
        element.SetAttribute("default", property.ToString().CString());
        definition.InsertEndChild(element);
    }
    return definition;
}

std::string ToText(const TiXmlElement& element)
{
    TiXmlPrinter printer;
    element.Accept(&printer);
    return printer.Str();
}
}
