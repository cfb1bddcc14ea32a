#pragma once

#include "engine/entity/IDString.h"
#include "engine/entity/PropertyText.h"

#include <memory>
#include <vector>

class TiXmlElement;

namespace Tavrel
{
// A property as described in a component's definition file.
class PropertyDefinitionGeneric
{
public:
    // The property is an alias for that of an inner component: "label.text".
    struct Alias
    {
        ComponentId component; // empty: the component itself
        PropertyId property;
    };

    PropertyDefinitionGeneric(PropertyId name, UIPropertyType type) : name(name), type(type) {}
    virtual ~PropertyDefinitionGeneric() = default;

    static std::unique_ptr<PropertyDefinitionGeneric> Create(UIPropertyType type, PropertyId name);
    static Alias ParseAlias(std::string_view target);
    void ReadXml(const TiXmlElement& element);
    virtual std::unique_ptr<PropertyDefinitionGeneric> Clone() const = 0;

    virtual AsciiString GetDefaultText() const = 0;
    virtual void SetDefaultText(std::string_view text) = 0;

    PropertyId name;
    UIPropertyType type;
    bool hasDefault = false; // false: uses the type's default
    std::vector<Alias> aliases;

    // If there is a list of values, only these are allowed.
    bool allowsItemsOnly = true;
    std::vector<DefaultId> itemLabels;

    bool affectsLayout = false;
    bool affectsParentLayout = false;
    bool affectsTransform = false;

    // Shown in editors
    DefaultId category;
    DefaultId friendlyName;
    DefaultId description;
    DefaultId dropDownSource;
    DefaultId editorParam;
    DefaultId sortPriority;
    float min = 0;
    float max = 0;
    float increment = 0;
    Colour backgroundColour = ColourWhite;
    bool isEditable = true;

protected:
    virtual void ReadItems(const TiXmlElement& element) = 0;
};

// The project's fonts: the choices for properties with the source "fontnames".
struct DSFontNames
{
    static void Set(std::vector<AsciiString> fonts, const AsciiString& defaultFont);
};

template <typename T>
class PropertyDefinition final : public PropertyDefinitionGeneric
{
public:
    explicit PropertyDefinition(PropertyId name) : PropertyDefinitionGeneric(name, PropertyTypeOf<T>) {}

    AsciiString GetDefaultText() const override { return PropertyValueToString(defaultValue); }
    void SetDefaultText(std::string_view text) override
    {
        defaultValue = PropertyValueFromString<T>(text);
        hasDefault = true;
    }

    std::unique_ptr<PropertyDefinitionGeneric> Clone() const override
    {
        return std::make_unique<PropertyDefinition>(*this);
    }

    T defaultValue{};
    std::vector<T> items; // the choices in an editor's list

private:
    void ReadItems(const TiXmlElement& element) override;
};
}
