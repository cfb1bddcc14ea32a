/*
 * Builds property definitions from XML. Create picks the typed class for a run-time type, and
 * ReadXml then fills the common fields and calls the typed ReadItems for the list of choices.
 * ReadItems depends on what ReadXml has stored before: the default, the source's name and the
 * restriction to items. Named sources such as the project's fonts are copied into the definition,
 * so DSFontNames::Set must run before the definitions that use them are read.
 */
#include "engine/entity/PropertyDefinition.h"

#include "engine/core/LerpModes.h"
#include "engine/core/XmlFile.h"

#include <algorithm>
#include <optional>

namespace Tavrel
{
using namespace XmlFile;

namespace
{
// The values that a named source offers, and the one to use as the default. An empty preferred
// value leaves the default alone.
struct Choice
{
    std::vector<AsciiString> items;
    AsciiString preferred;
};

Choice& GetFonts()
{
    static Choice& fonts = *new Choice;
    return fonts;
}

std::optional<Choice> FindDropDownSource(const AsciiString& name)
{
    // The optional holds a copy, so a later change of the fonts doesn't reach definitions that
    // were already read.
    if (Tavrel::EqualsNoCase(name, "fontnames"))
        return GetFonts();
    if (name == "UIAnimationLerp")
        return Choice{LerpModes::AllNames(), LerpModes::ToName(LerpModes::Linear)};
    return std::nullopt;
}
}

void DSFontNames::Set(std::vector<AsciiString> fonts, const AsciiString& defaultFont)
{
    GetFonts() = {std::move(fonts), defaultFont};
}

std::unique_ptr<PropertyDefinitionGeneric> PropertyDefinitionGeneric::Create(UIPropertyType type, PropertyId name)
{
    // The lambda is instantiated for each property type, which turns the run-time value into the
    // template argument T.
    return WithPropertyType(type,
                            [&]<typename T>() -> std::unique_ptr<PropertyDefinitionGeneric>
                            { return std::make_unique<PropertyDefinition<T>>(name); });
}

PropertyDefinitionGeneric::Alias PropertyDefinitionGeneric::ParseAlias(std::string_view target)
{
    // Only the first dot separates: "label.text" gives component "label" and property "text",
    // while "a.b.c" gives "a" and "b.c".
    const size_t dot = target.find('.');
    if (dot == target.npos)
        return {ComponentId(), PropertyId(AsciiString(target))};
    return {ComponentId(AsciiString(target.substr(0, dot))), PropertyId(AsciiString(target.substr(dot + 1)))};
}

void PropertyDefinitionGeneric::ReadXml(const TiXmlElement& element)
{
    // A missing or empty attribute leaves the field as it was, so the initial values in the class
    // act as defaults.
    const auto withText = [&](const char* attribute, auto set)
    {
        if (const AsciiString text = GetAttributeNoCase(element, attribute); !text.IsEmpty())
            set(text);
    };
    const auto readFloat = [&](const char* attribute, float& value)
    { withText(attribute, [&](const AsciiString& text) { value = PropertyValueFromString<float>(text); }); };
    const auto readBool = [&](const char* attribute, bool& value)
    { withText(attribute, [&](const AsciiString& text) { value = StringToBool(text); }); };
    const auto readName = [&](const char* attribute, DefaultId& value)
    { withText(attribute, [&](const AsciiString& text) { value = text; }); };

    withText("default", [&](const AsciiString& text) { SetDefaultText(text); });
    readName("category", category);
    readName("friendlyName", friendlyName);
    readName("description", description);
    readName("dropDownSource", dropDownSource);
    readName("editorParam", editorParam);
    readName("sortPriority", sortPriority);
    readFloat("min", min);
    readFloat("max", max);
    readFloat("increment", increment);
    withText("backgroundColour", [&](const AsciiString& text) { backgroundColour = StringToColour(text); });
    readBool("isEditable", isEditable);
    readBool("affectsLayout", affectsLayout);
    readBool("affectsParentLayout", affectsParentLayout);
    readBool("affectsTransform", affectsTransform);
    // The attribute's text doesn't matter: some files write "false", but still mean the restriction.
    allowsItemsOnly = !GetAttributeNoCase(element, "dropDownItemsOnly").IsEmpty();

    // This has to come after the attributes, because it uses hasDefault, dropDownSource and
    // allowsItemsOnly.
    ReadItems(element);
    for (const TiXmlElement& child : Children(element))
        if (const AsciiString target = GetAttribute(child, "target"); IsNamed(child, "alias") && !target.IsEmpty())
            aliases.push_back(ParseAlias(target));
}

template <typename T>
void PropertyDefinition<T>::ReadItems(const TiXmlElement& element)
{
    // Whether the current default may stay when only listed items are allowed.
    bool isDefaultAllowed = false;
    if (const std::optional<Choice> source = FindDropDownSource(dropDownSource.Get()))
    {
        if constexpr (std::is_same_v<T, AsciiString>)
        {
            items = source->items;
            // The project's font has priority over the definition's.
            const bool isFont = Tavrel::EqualsNoCase(dropDownSource.Get(), "fontnames");
            if (!source->preferred.IsEmpty() && (isFont || !hasDefault))
                SetDefaultText(source->preferred);
        }
        // A default is accepted with a known source even if the source doesn't list it.
        isDefaultAllowed = hasDefault;
    }

    // Items are compared with the default as text, before conversion and without regard to case:
    // "big" matches "Big", but "1.0" doesn't match "1".
    const AsciiString defaultText = GetAttributeNoCase(element, "default");
    for (const TiXmlElement& child : Children(element))
    {
        const bool isLabeled = IsNamed(child, "labeledItem");
        if (!isLabeled && !IsNamed(child, "item"))
            continue;
        if (const AsciiString text = isLabeled ? GetAttribute(child, "value") : GetText(child); !text.IsEmpty())
        {
            items.push_back(PropertyValueFromString<T>(text));
            isDefaultAllowed |= hasDefault && text.EqualsNoCase(defaultText);
        }
        if (const AsciiString label = isLabeled ? GetAttribute(child, "name") : AsciiString();
            !label.IsEmpty() && !items.empty())
        {
            // Items without a label before this one get an empty label: after two plain items, a
            // labeled third gives "", "" and its own label. Plain items at the end add none, so
            // itemLabels can be shorter than items.
            itemLabels.resize(items.size()); // labels have the same index as their items
            itemLabels.back() = label;
        }
    }
    // With the items 1, 2 and 3, a default of 5 is replaced by 1 if only items are allowed. A
    // property without a default gets the first item too.
    if (!isDefaultAllowed && allowsItemsOnly && !items.empty())
    {
        defaultValue = items.front();
        hasDefault = true;
    }
}

// ReadItems is defined in this file, so a type that isn't instantiated here fails to link.
template class PropertyDefinition<bool>;
template class PropertyDefinition<AsciiString>;
template class PropertyDefinition<Vector3>;
template class PropertyDefinition<Vector2>;
template class PropertyDefinition<float>;
template class PropertyDefinition<Rotation>;
template class PropertyDefinition<int32_t>;
template class PropertyDefinition<Colour>;
template class PropertyDefinition<Vector4>;
template class PropertyDefinition<uint32_t>;
}
