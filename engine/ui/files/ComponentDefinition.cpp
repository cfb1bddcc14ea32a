#include "engine/ui/files/ComponentDefinition.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/UIPropertyMap.h"
#include "engine/ui/files/ComponentXmlReader.h"

#include <algorithm>

namespace Tavrel
{
using namespace XmlFile;

const PropertyDefinitionGeneric* ComponentDefinition::FindPropertyDefinition(const AsciiString& name) const
{
    const auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

UIPropertyType ComponentDefinition::GetPropertyType(const AsciiString& name) const
{
    const PropertyDefinitionGeneric* property = FindPropertyDefinition(name);
    return property ? property->type : UIPropertyType::Invalid;
}

bool ComponentDefinition::IsBasedOn(const ComponentDefinition& other) const
{
    return this == &other || (parent && parent->IsBasedOn(other));
}

void ComponentDefinition::CollectLinks()
{
    for (const PropertyDefinitionGeneric* property : properties)
        for (const PropertyDefinitionGeneric::Alias& alias : property->aliases)
            allLinks.push_back({property->name, alias.component, alias.property});
    for (const ComponentDefinition* definition = this; definition; definition = definition->parent)
        allLinks.insert(allLinks.end(), definition->aliasLinks.begin(), definition->aliasLinks.end());
}

const std::vector<const PropertyDefinitionGeneric*>&
ComponentDefinition::GetOwnDefaults(const UIPropertyMap& fresh) const
{
    if (!ownDefaults)
    {
        ownDefaults.emplace();
        for (const PropertyDefinitionGeneric* property : properties)
        {
            // Compares texts, because generated files round the code's values to five decimals.
            const UIPropertyMapEntryGeneric* entry = fresh.Find(property->name);
            if (!entry || (property->hasDefault && entry->ToString() != property->GetDefaultText()))
                ownDefaults->push_back(property);
        }
    }
    return *ownDefaults;
}

void ComponentDefinition::LoadFromXml(const TiXmlElement& root, const AsciiString& path)
{
    if (!IsNamed(root, "componentDefinition"))
    {
        Log("{0}:{1}: expected <componentDefinition>, found <{2}>", path, root.Row(), root.Value());
        return;
    }
    const auto readComponent = [&](const TiXmlElement& element, Descriptions& list, bool isPartOfDefinition)
    {
        auto& description = list.emplace_back(std::make_unique<ComponentInstantiationDefinition>());
        description->isPartOfDefinition = isPartOfDefinition;
        ComponentXmlReader(LogMistakes(path)).Read(element, *description);
    };
    if (parent)
    {
        properties = parent->properties;
        byName = parent->byName;
    }
    for (const TiXmlElement& child : Children(root))
        if (IsNamed(child, "propertyDefinition"))
            ReadProperty(child, path);
        else if (IsNamed(child, "propertyAlias"))
            ReadAlias(child, path);
    CollectLinks();
    std::ranges::copy_if(properties, std::back_inserter(placingProperties),
                         [](const PropertyDefinitionGeneric* property) {
                             return property->affectsLayout || property->affectsParentLayout ||
                                    property->affectsTransform;
                         });

    // Inner components may be of this type, so its properties must be known first.
    for (const TiXmlElement& child : Children(root))
        if (IsNamed(child, "component"))
            readComponent(child, components, true);
        else if (IsNamed(child, "editorPrefabs"))
            for (const TiXmlElement& prefab : Children(child))
                if (IsNamed(prefab, "component"))
                    readComponent(prefab, editorPrefabs, false);
}

void ComponentDefinition::ReadProperty(const TiXmlElement& element, const AsciiString& path)
{
    const AsciiString name = GetAttributeNoCase(element, "name");
    const UIPropertyType valueType = UIPropertyType_Parse(GetAttributeNoCase(element, "type"));
    auto property = Tavrel::EqualsNoCase(name, "id") || name.IsEmpty()
                        ? nullptr
                        : PropertyDefinitionGeneric::Create(valueType, PropertyId(name));
    if (!property)
    {
        Log("{0}:{1}: property \"{2}\" needs a name and a type of value", path, element.Row(), name);
        return;
    }
    if (const PropertyDefinitionGeneric* known = FindPropertyDefinition(name); known && known->type != valueType)
    {
        Log("{0}:{1}: property \"{2}\" is already defined with another type", path, element.Row(), name);
        return;
    }
    property->ReadXml(element);
    SetProperty(property.get());
    ownProperties.push_back(std::move(property));
}

void ComponentDefinition::ReadAlias(const TiXmlElement& element, const AsciiString& path)
{
    const AsciiString name = GetAttributeNoCase(element, "propertyName");
    const AsciiString target = GetAttributeNoCase(element, "target");
    if (name.IsEmpty() || target.IsEmpty())
    {
        Log("{0}:{1}: an alias needs \"propertyName\" and \"target\"", path, element.Row());
        return;
    }
    const PropertyDefinitionGeneric::Alias alias = PropertyDefinitionGeneric::ParseAlias(target);
    aliasLinks.push_back({PropertyId(name), alias.component, alias.property});
}

// Replaces an inherited property of the same name.
void ComponentDefinition::SetProperty(PropertyDefinitionGeneric* property)
{
    const auto [known, isNew] = byName.emplace(property->name.Get(), property);
    if (isNew)
        properties.push_back(property);
    else
    {
        std::replace(properties.begin(), properties.end(), known->second, property);
        known->second = property;
    }
}

ComponentDefinitions& ComponentDefinitions::GetInstance()
{
    static ComponentDefinitions& definitions = *new ComponentDefinitions;
    return definitions;
}

void ComponentDefinitions::SetFolder(const AsciiString& interfaceRoot)
{
    const MutexLock guard(lock);
    folder = interfaceRoot + "/components/";
    definitions.clear();
}

AsciiString ComponentDefinitions::GetPath(ComponentTypeId type) const
{
    return (folder + type.Get() + ".xml").ToLower();
}

const ComponentDefinition* ComponentDefinitions::Find(ComponentTypeId type)
{
    if (type.IsEmpty())
        return nullptr;
    const MutexLock guard(lock);
    if (const auto known = definitions.find(type); known != definitions.end())
        return known->second.get();

    // While it is being read it counts as missing, so a definition that is based on itself finds nothing.
    definitions[type] = nullptr;
    const AsciiString path = GetPath(type);
    TiXmlDocument document;
    if (!XmlFile::Load(path, document))
        return nullptr;

    auto definition = std::make_unique<ComponentDefinition>(type);
    const TiXmlElement& root = *document.RootElement();
    if (const AsciiString base = GetAttributeNoCase(root, "baseDefinition"); !base.IsEmpty())
    {
        definition->parent = Find(ComponentTypeId(base));
        if (!definition->parent)
        {
            Log("{0}: its base definition \"{1}\" is missing or damaged", path, base);
            return nullptr;
        }
    }
    ComponentDefinition& loaded = *(definitions[type] = std::move(definition));
    loaded.LoadFromXml(root, path);
    return &loaded;
}

bool ComponentDefinitions::OverrideDefault(ComponentTypeId type, PropertyId property, std::string_view value)
{
    const MutexLock guard(lock);
    Find(type);
    ComponentDefinition* definition = definitions[type].get();
    const PropertyDefinitionGeneric* known = definition ? definition->FindPropertyDefinition(property.Get()) : nullptr;
    if (!known)
        return false;
    // An inherited definition is shared with the base type, so it must be copied.
    auto changed = known->Clone();
    changed->SetDefaultText(value);
    for (const auto& [name, other] : definitions)
        if (other && other->IsBasedOn(*definition) && other->FindPropertyDefinition(property.Get()) == known)
        {
            other->SetProperty(changed.get());
            other->ownDefaults.reset();
        }
    definition->ownProperties.push_back(std::move(changed));
    return true;
}
}
