/*
 * Works out which value a property of a UI component has for a given SKU, and where it is set.
 * Find asks the nearest place first: the state or keyframe, the component, the prefabs it comes
 * from, the styles, and at last the default of its type. FindIn does the search within one
 * element, including the SKU fallbacks. Prefab and style files are parsed once and kept in
 * "documents", so the element pointers handed out stay valid as long as this object lives.
 */
#include "tools/compiler/ComponentValues.h"

#include "engine/core/Format.h"
#include "engine/core/XmlFile.h"
#include "engine/ui/core/Component.h"
#include "engine/ui/core/ComponentStyles.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <algorithm>

namespace Tavrel::ContentCompiler
{
using namespace XmlFile;

namespace
{
// Prefab chains have the same limit, which ends the search if files refer to each other in a
// circle.
constexpr int DeepestStyle = 16; // deeper ones must be based on each other

struct ValueElement
{
    std::string_view element;
    const char* nameAttribute;
    const char* valueAttribute;
};
// The same information has different attribute names depending on the element, so the searches go
// through this table.
constexpr ValueElement ValueElements[] = {
    {"property", "name", "value"}, {"keyframeValue", "property", "value"}, {"propertyDefinition", "name", "default"}};

const ValueElement* GetKind(const TiXmlElement& element)
{
    const auto found = std::find_if(std::begin(ValueElements), std::end(ValueElements),
                                    [&](const ValueElement& kind) { return IsNamed(element, kind.element); });
    return found == std::end(ValueElements) ? nullptr : found;
}

// "~" means the value of another SKU, or the one at an animation's start.
bool IsOwnValue(const char* text) { return text && *text != '~'; }
}

AsciiString ComponentValues::Subject::GetTypeName(const TiXmlElement& component)
{
    return component.Attribute("type") ? component.Attribute("type") : "ComponentScreen";
}

// The type may be unknown, so Find copes with a null instance, for which it skips the styles, and
// with a null type, for which the default is empty.
ComponentValues::Subject ComponentValues::Subject::Of(const TiXmlElement& component)
{
    const AsciiString typeName = GetTypeName(component);
    const ComponentTypeDescriptor* known = ComponentTypeRegistry::GetInstance().Find(typeName);
    const SmartPtr<GameCore::GameCoreEntity> instance = known ? known->CreateInstance() : nullptr;
    return {component, GameCore::Cast<Component>(instance.Get()),
            ComponentDefinitions::GetInstance().Find(ComponentTypeId(typeName))};
}

// Calls the function for each state and keyframe, with a subject that has it as its moment, but
// not for the component on its own. Only the four container elements are searched further, so
// moments of child components aren't included.
void ComponentValues::ForEachMoment(const Subject& subject, const std::function<void(const Subject&)>& function)
{
    // A lambda can't name itself, so it is passed to itself for the recursion.
    const auto search = [&](const auto& searchBelow, const TiXmlElement& parent) -> void
    {
        for (const TiXmlElement& child : Children(parent))
            if (IsNamed(child, "states") || IsNamed(child, "animation") || IsNamed(child, "skuAnims") ||
                IsNamed(child, "sku"))
                searchBelow(searchBelow, child);
            else if (IsNamed(child, "state") || IsNamed(child, "keyframe"))
                function({subject.element, subject.instance, subject.type, &child});
    };
    search(search, subject.element);
}

// A texture can name its own atlas, which then replaces the given one: "Main" and "Menu#Button"
// give "Menu" and "Button", while "Main" and "Button" stay as they are.
std::pair<std::string, std::string> ComponentValues::SplitPicture(const std::string& atlas, const std::string& texture)
{
    const size_t mark = texture.find('#');
    return mark == texture.npos ? std::pair(atlas, texture)
                                : std::pair(texture.substr(0, mark), texture.substr(mark + 1));
}

// A style is stored under its name without the prefix, so both spellings lead to the same file and
// the same entry in "documents".
std::string ComponentValues::GetStyleFile(const AsciiString& style)
{
    constexpr std::string_view Prefix = ComponentStyles::OriginalPrefix;
    return Format("ui/styles/{0}.uistyle", style.StartsWith(Prefix) ? style.Substring(Prefix.size()) : style).CString();
}

ComponentValues::ComponentValues(Job& job, const VelloUIProjectConfiguration& project) : job(job), project(project) {}

ComponentValues::~ComponentValues() = default;

// Looks at direct children only and returns the first match, whether or not it has a usable value.
const TiXmlElement* ComponentValues::FindElement(const TiXmlElement& parent, std::string_view property)
{
    for (const TiXmlElement& child : Children(parent))
        if (const ValueElement* kind = GetKind(child);
            kind && GetAttribute(child, kind->nameAttribute).EqualsNoCase(property))
            return &child;
    return nullptr;
}

// A result without a place means that nothing was found. The text can't tell, because an empty
// value is a valid one.
ComponentValues::Value ComponentValues::FindIn(const TiXmlElement& parent, std::string_view property,
                                               const SkuDefinition& sku) const
{
    const TiXmlElement* element = FindElement(parent, property);
    if (!element)
        return {};
    const SkuDefinition* asked = &sku;
    // Each round tries one SKU and then moves on to its fallback. If A and B fall back to each
    // other, the two definitions allow two rounds, A and B, and then the element's general value
    // is used. A "~" counts as not set, so the search goes on past it.
    for (size_t i = 0; asked && i < project.skuDefinitions.size(); ++i) // fallbacks can be circular
    {
        for (const TiXmlElement& child : Children(*element))
            if (GetAttribute(child, "sku").EqualsNoCase(asked->name) && IsOwnValue(child.Attribute("value")))
                return {child.Attribute("value"), &child};
        const auto fallback =
            std::find_if(project.skuDefinitions.begin(), project.skuDefinitions.end(),
                         [&](const SkuDefinition& other) { return other.name.EqualsNoCase(asked->fallback); });
        // A SKU with no known fallback ends the chain.
        asked = fallback == project.skuDefinitions.end() ? nullptr : &*fallback;
    }
    const char* text = element->Attribute(GetKind(*element)->valueAttribute);
    return IsOwnValue(text) ? Value{text, element} : Value();
}

// The document is stored even if it turns out to have no root, so such a file gives null each time
// without being read again. Reading through the job makes the file one of its dependencies.
const TiXmlElement* ComponentValues::ReadRoot(const std::string& file)
{
    auto& document = documents[file];
    if (!document)
    {
        document = std::make_unique<TiXmlDocument>();
        XmlFile::Read(job.Read(file), *document);
    }
    return document->RootElement();
}

// Lists the elements that this component inherits from, nearest first. A prefab's root can name
// another prefab, and the chain is followed from there.
std::vector<const TiXmlElement*> ComponentValues::FindOriginals(const TiXmlElement& component)
{
    std::vector<const TiXmlElement*> originals;
    const auto addPrefabs = [&](const TiXmlElement* copy)
    {
        for (int i = 0; copy && i < DeepestStyle; ++i)
        {
            const AsciiString prefab = GetAttribute(*copy, "prefab");
            copy = prefab.IsEmpty() ? nullptr : ReadRoot(Format("ui/prefabs/{0}.prefab", prefab).CString());
            if (copy)
                originals.push_back(copy);
        }
    };
    // If the parent comes from a prefab, this component may override a part in it with the same
    // Id. For an "Ok" button below a copy of a dialog prefab, the prefab's own "Ok" comes first,
    // then the prefabs of that part, and only then those that the button names itself. The
    // recursion ends at the root, whose parent isn't an element.
    if (const TiXmlElement* parent = component.Parent() ? component.Parent()->ToElement() : nullptr)
        for (const TiXmlElement* whole : FindOriginals(*parent))
            for (const TiXmlElement& part : Children(*whole))
                if (IsNamed(part, "component") && GetAttribute(part, "Id").EqualsNoCase(GetAttribute(component, "Id")))
                {
                    originals.push_back(&part);
                    addPrefabs(&part);
                }
    addPrefabs(&component);
    return originals;
}

const TiXmlElement* ComponentValues::FindStyle(const TiXmlElement& component)
{
    const AsciiString name = GetAttribute(component, "style");
    return name.IsEmpty() ? nullptr : ReadRoot(GetStyleFile(name));
}

ComponentValues::Value ComponentValues::Find(const Subject& subject, std::string_view property,
                                             const SkuDefinition& sku)
{
    // Only these two return a place, as the value is then set in the component itself. Inherited
    // values and defaults come with a null place.
    for (const TiXmlElement* own : {subject.moment, &subject.element})
        if (const Value value = own ? FindIn(*own, property, sku) : Value(); value.place)
            return value;

    const TiXmlElement* style = FindStyle(subject.element);
    for (const TiXmlElement* original : FindOriginals(subject.element))
    {
        if (const Value value = FindIn(*original, property, sku); value.place)
            return {value.text, nullptr};
        // The nearest style wins: the component's own, or else that of the first original that has
        // one. It is only searched after all originals, so a value in a prefab beats one in a
        // style.
        style = style ? style : FindStyle(*original);
    }

    const AsciiString name = property;
    // A style can be based on another: if "Big" names "Normal" as its style, "Big" is asked first.
    // Properties that the component doesn't accept from styles go straight to the default.
    for (int i = 0; style && i < DeepestStyle && subject.instance && subject.instance->AcceptsStyleProperty(name); ++i)
    {
        if (const Value value = FindIn(*style, property, sku); value.place)
            return {value.text, nullptr};
        style = FindStyle(*style);
    }
    const PropertyDefinitionGeneric* definition = subject.type ? subject.type->FindPropertyDefinition(name) : nullptr;
    return {definition ? definition->GetDefaultText().CString() : "", nullptr};
}
}
