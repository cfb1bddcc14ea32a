#pragma once

#include "engine/core/Mutex.h"
#include "engine/entity/PropertyDefinition.h"
#include "engine/ui/files/ComponentInstantiationDefinition.h"

#include <unordered_map>

namespace Tavrel
{
class UIPropertyMap;

// What a component type's file tells: its properties with types and defaults, those that stand for properties of
// components inside, and these components. A type has all that its base definition has.
class ComponentDefinition
{
public:
    struct PropertyAliasLink
    {
        PropertyId property;
        ComponentId targetComponent; // empty: the component itself
        PropertyId targetProperty;
    };

    explicit ComponentDefinition(ComponentTypeId type) : type(type) {}

    ComponentTypeId GetType() const { return type; }
    const ComponentDefinition* GetParent() const { return parent; }

    const std::vector<PropertyDefinitionGeneric*>& GetProperties() const { return properties; } // inherited ones first
    const PropertyDefinitionGeneric* FindPropertyDefinition(const AsciiString& name) const;
    UIPropertyType GetPropertyType(const AsciiString& name) const; // Invalid if there is no such property
    const std::vector<const PropertyDefinitionGeneric*>& GetPlacingProperties() const { return placingProperties; }
    const std::vector<PropertyAliasLink>& GetAllPropertyAliasLinks() const { return allLinks; } // inherited ones last

    using Descriptions = std::vector<std::unique_ptr<ComponentInstantiationDefinition>>;
    const Descriptions& GetComponents() const { return components; } // that each instance has inside
    const Descriptions& GetEditorPrefabs() const { return editorPrefabs; }

    // The defaults that a new component of this type doesn't have by itself, given its fresh properties.
    const std::vector<const PropertyDefinitionGeneric*>& GetOwnDefaults(const UIPropertyMap& fresh) const;

private:
    friend class ComponentDefinitions;

    void LoadFromXml(const TiXmlElement& root, const AsciiString& path);
    void ReadProperty(const TiXmlElement& element, const AsciiString& path);
    void ReadAlias(const TiXmlElement& element, const AsciiString& path);
    void SetProperty(PropertyDefinitionGeneric* property);
    void CollectLinks();
    bool IsBasedOn(const ComponentDefinition& other) const; // or is it

    ComponentTypeId type;
    const ComponentDefinition* parent = nullptr;
    std::vector<std::unique_ptr<PropertyDefinitionGeneric>> ownProperties;
    std::vector<PropertyDefinitionGeneric*> properties;
    struct EqualNoCase
    {
        bool operator()(const AsciiString& a, const AsciiString& b) const { return a.EqualsNoCase(b); }
    };
    std::unordered_map<AsciiString, PropertyDefinitionGeneric*, std::hash<AsciiString>, EqualNoCase> byName;
    std::vector<PropertyAliasLink> aliasLinks;
    std::vector<PropertyAliasLink> allLinks;                         // with those of single properties and of the base
    std::vector<const PropertyDefinitionGeneric*> placingProperties; // that say so: layout or transform follow them
    Descriptions components;
    Descriptions editorPrefabs;
    mutable std::optional<std::vector<const PropertyDefinitionGeneric*>> ownDefaults;
};

// The definitions of all types, each read when it is first asked for. From any thread.
class ComponentDefinitions
{
public:
    static ComponentDefinitions& GetInstance();

    void SetFolder(const AsciiString& interfaceRoot); // forgets all definitions; pointers to them become invalid
    AsciiString GetPath(ComponentTypeId type) const;
    const ComponentDefinition* Find(ComponentTypeId type); // null if its file, or that of a base, is missing

    // Another default for a property, from the project's settings. False if there is no such property.
    bool OverrideDefault(ComponentTypeId type, PropertyId property, std::string_view value);

private:
    Mutex lock;
    AsciiString folder = "ui/components/";
    std::unordered_map<ComponentTypeId, std::unique_ptr<ComponentDefinition>> definitions; // nothing: there is no file
};
}
