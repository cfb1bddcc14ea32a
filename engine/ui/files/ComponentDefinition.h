#pragma once

#include "engine/core/Mutex.h"
#include "engine/entity/PropertyDefinition.h"
#include "engine/ui/files/ComponentInstantiationDefinition.h"

#include <unordered_map>

namespace Tavrel
{
class UIPropertyMap;

// The definition file of a component type: its properties with types and defaults, the components inside it, and
// aliases for their properties. A definition includes everything from its base definition.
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
    const Descriptions& GetComponents() const { return components; } // components that each instance contains
    const Descriptions& GetEditorPrefabs() const { return editorPrefabs; }

    // Defaults that differ from those in the code. `fresh` holds the properties of a new component.
    const std::vector<const PropertyDefinitionGeneric*>& GetOwnDefaults(const UIPropertyMap& fresh) const;

private:
    friend class ComponentDefinitions;

    void LoadFromXml(const TiXmlElement& root, const AsciiString& path);
    void ReadProperty(const TiXmlElement& element, const AsciiString& path);
    void ReadAlias(const TiXmlElement& element, const AsciiString& path);
    void SetProperty(PropertyDefinitionGeneric* property);
    void CollectLinks();
    bool IsBasedOn(const ComponentDefinition& other) const; // true if both are the same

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
    std::vector<PropertyAliasLink> allLinks; // includes those of single properties and of the base
    std::vector<const PropertyDefinitionGeneric*> placingProperties; // they affect layout or transform
    Descriptions components;
    Descriptions editorPrefabs;
    mutable std::optional<std::vector<const PropertyDefinitionGeneric*>> ownDefaults;
};

// The definitions of all types. Each is loaded when it is first needed. Thread-safe.
class ComponentDefinitions
{
public:
    static ComponentDefinitions& GetInstance();

    void SetFolder(const AsciiString& interfaceRoot); // discards all definitions; pointers to them become invalid
    AsciiString GetPath(ComponentTypeId type) const;
    const ComponentDefinition* Find(ComponentTypeId type); // null if its file, or that of a base, is missing

    // Overrides a property's default, as the project's settings say. Returns false if there is no such property.
    bool OverrideDefault(ComponentTypeId type, PropertyId property, std::string_view value);

private:
    Mutex lock;
    AsciiString folder = "ui/components/";
    std::unordered_map<ComponentTypeId, std::unique_ptr<ComponentDefinition>> definitions; // null: there is no file
};
}
