/*
 * Turns a component element and everything below it into a ComponentInstantiationDefinition. Read
 * takes the attributes of the element first and then hands its children to the methods listed in
 * Sections; ReadChild calls Read again, so nested components are read depth first. The type name
 * has to be known before the first property, since the type's definition decides how a property's
 * text is converted. A method that returns false ends the reading through all levels above it,
 * while reading goes on after a problem reported with Pass.
 */
#include "engine/ui/files/ComponentXmlReader.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/ComponentTypeRegistry.h"
#include "engine/ui/files/ComponentDefinition.h"

#include <algorithm>

namespace Tavrel
{
using namespace XmlFile;

namespace
{
// Replaces an invalid value with the first allowed one.
template <typename T>
T Restrict(const T& value, const PropertyDefinition<T>& definition)
{
    // With the items 1, 2 and 4, a 3 becomes 1. Without the flag or without items there is nothing
    // to check against, and front() below needs a list that isn't empty.
    if (!definition.allowsItemsOnly || definition.items.empty())
        return value;
    const auto found = std::find_if(definition.items.begin(), definition.items.end(),
                                    [&](const T& item)
                                    {
                                        if constexpr (std::is_same_v<T, AsciiString>)
                                            return item.EqualsNoCase(value);
                                        else
                                            return item == value;
                                    });
    return found == definition.items.end() ? definition.items.front() : *found;
}
}

// Read uses the first entry whose name matches. An element that isn't listed is reported and
// skipped, so a new kind of element needs an entry here.
const ComponentXmlReader::Section ComponentXmlReader::Sections[] = {
    {"component", &ComponentXmlReader::ReadChild},
    {"screen", &ComponentXmlReader::ReadChild},
    {"property", &ComponentXmlReader::ReadOwnProperty},
    {"states", &ComponentXmlReader::ReadStates},
    {"animation", &ComponentXmlReader::ReadAnimation},
    {"skuAnims", &ComponentXmlReader::ReadSkuAnimations},
    {"event", &ComponentXmlReader::ReadEvent},
    {"workspace", &ComponentXmlReader::ReadWorkspace},
    {"DataSourceBindings", &ComponentXmlReader::ReadDataBindings},
};

MistakeListener LogMistakes(const AsciiString& path)
{
    return [path](int line, const AsciiString& text) { LogOnce("{0}:{1}: {2}", path, line, text); };
}

bool ComponentXmlReader::Fail(const TiXmlNode& where, const AsciiString& text)
{
    report(where.Row(), text);
    return false;
}

void ComponentXmlReader::Pass(const TiXmlNode& where, const AsciiString& text) { report(where.Row(), text); }

bool ComponentXmlReader::Read(const TiXmlElement& element, Description& description)
{
    if (!ReadHead(element, description))
        return false;
    for (const TiXmlElement& child : Children(element))
    {
        const auto section = std::find_if(std::begin(Sections), std::end(Sections),
                                          [&](const Section& known) { return IsNamed(child, known.name); });
        if (section == std::end(Sections))
            Pass(child, Format("a component has no <{0}>", child.Value()));
        else if (!(this->*section->read)(child, description))
            return false;
    }
    return true;
}

// A missing or empty id or style leaves the description's value as it is. An element other than a
// screen may lack a type if the caller has set typeName beforehand; a screen without one becomes a
// ComponentScreen.
bool ComponentXmlReader::ReadHead(const TiXmlElement& element, Description& description)
{
    const std::string_view kind = element.Value();
    if (kind != "component" && kind != "screen" && kind != "editorPrefab")
        return Fail(element, Format("expected <component> or <screen>, found <{0}>", kind));

    if (const AsciiString type = GetAttribute(element, "type"); !type.IsEmpty())
        description.typeName = type;
    else if (kind == "screen")
        description.typeName = "ComponentScreen";
    else if (description.typeName.IsEmpty())
        return Fail(element, Format("<{0}> has no \"type\"", kind));
    // An unknown type isn't fatal: the component and its children are still read. Its property
    // elements are dropped one by one in ReadProperty, apart from the id, because there is no
    // definition that gives their types.
    if (!ComponentTypeRegistry::GetInstance().Find(description.typeName) && !description.GetDefinition())
        Pass(element, Format("there is no component type \"{0}\"", description.typeName.Get()));

    if (description.IsScreen())
        description.version = GetAttribute(element, "version");
    if (const AsciiString id = GetAttribute(element, "Id"); !id.IsEmpty())
        description.id = id;
    if (const AsciiString style = GetAttribute(element, "style"); !style.IsEmpty())
        description.styleName = style;
    if (const AsciiString prefab = GetAttribute(element, "prefab"); !prefab.IsEmpty())
    {
        // The attribute is short for a property. It is stored before the child elements are read,
        // so a property element named prefab that is accepted later replaces it.
        auto value = std::make_unique<UIPropertySkuValue<AsciiString>>(PropertyId("prefab"));
        value->SetValue(Skus::GetInstance().GetPrimary(), prefab);
        description.properties.Set(std::move(value));
    }
    return true;
}

// The child joins the tree before it is read, so whatever it got before an error is kept.
// children.back() relies on AddChild putting the new child last, and the flag is set before Read
// so that deeper levels inherit it.
bool ComponentXmlReader::ReadChild(const TiXmlElement& element, Description& description)
{
    description.AddChild(std::make_unique<Description>());
    Description& child = *description.children.back();
    child.isPartOfDefinition = description.isPartOfDefinition;
    return Read(element, child);
}

bool ComponentXmlReader::ReadOwnProperty(const TiXmlElement& element, Description& description)
{
    return ReadProperty(element, description, description.properties);
}

bool ComponentXmlReader::ReadProperty(const TiXmlElement& element, Description& description,
                                      LoadedPropertyMap& properties)
{
    const AsciiString name = GetAttribute(element, "name");
    if (name.IsEmpty())
        return Fail(element, "this property has no \"name\"");
    // The id is a field of the description, not a property value, so it needs no definition. As
    // the attributes come first, it replaces an id from the element itself.
    if (Tavrel::EqualsNoCase(name, "id"))
    {
        description.id = GetAttribute(element, "value");
        return true;
    }

    const ComponentDefinition* type = description.GetDefinition();
    const PropertyDefinitionGeneric* definition = type ? type->FindPropertyDefinition(name) : nullptr;
    if (!definition)
    {
        Pass(element, Format("{0} has no property \"{1}\"", description.typeName.Get(), name));
        return true;
    }
    // The type chosen here has to be that of the definition, because ReadValues casts the
    // definition to PropertyDefinition of the same T.
    return WithPropertyType(definition->type,
                            [&]<typename T>() { return ReadValues<T>(element, *definition, properties); });
}

// The value attribute counts for the primary SKU, and a child element adds a value for the SKU it
// names. A property with the value 10 and a child with another known SKU and the value 12 ends up
// with 10 for the primary SKU and 12 for the other.
template <typename T>
bool ComponentXmlReader::ReadValues(const TiXmlElement& element, const PropertyDefinitionGeneric& definition,
                                    LoadedPropertyMap& to)
{
    const Skus& skus = Skus::GetInstance();
    auto values = std::make_unique<UIPropertySkuValue<T>>(definition.name);
    if (const char* value = element.Attribute("value"))
        values->SetValue(skus.GetPrimary(), PropertyValueFromString<T>(value));

    // An incomplete child ends the loop, but the values before it are still stored below; only
    // then does the false reach the caller.
    bool isGood = true;
    for (const TiXmlElement& child : Children(element))
    {
        const AsciiString sku = GetAttribute(child, "sku");
        const char* value = child.Attribute("value");
        if (sku.IsEmpty() || !value)
        {
            isGood = Fail(child, "a value for a SKU needs \"sku\" and \"value\"");
            break;
        }
        // A value that starts with ~ isn't stored. The test comes before the lookup, so an unknown
        // SKU isn't reported here.
        if (*value == '~')
            continue;
        if (const SkuDefinition* known = skus.Find(sku))
            values->SetValue(known, Restrict(PropertyValueFromString<T>(value),
                                             static_cast<const PropertyDefinition<T>&>(definition)));
        else
            Pass(child, Format("the project has no SKU \"{0}\"", sku));
    }
    // A property without a single value isn't stored, so it can't replace an earlier one of the
    // same name.
    if (!values->IsEmpty())
        to.Set(std::move(values));
    return isGood;
}

bool ComponentXmlReader::ReadStates(const TiXmlElement& element, Description& description)
{
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, "state") && !ReadState(child, description))
            return false;
    return true;
}

bool ComponentXmlReader::ReadState(const TiXmlElement& element, Description& description)
{
    const AsciiString name = GetAttribute(element, "name");
    if (name.IsEmpty())
        return Fail(element, "this state has no \"name\"");
    // A repeated state is an error that ends the reading, whereas a repeated event replaces the
    // earlier one.
    if (description.FindState(name))
        return Fail(element, Format("there is a state \"{0}\" already", name));

    auto state = std::make_shared<ComponentStateLoadedData>();
    state->name = name;
    // The fractions are cut off towards zero: (10.7, -3.2) becomes (10, -3).
    const Vector2 location = PropertyValueFromString<Vector2>(GetAttribute(element, "location"));
    state->location = {int(location.x), int(location.y)};
    // The state is listed before its properties are read, so it stays with those before an error.
    // The local pointer can still change it, while the list holds it as const.
    description.states.push_back(state);
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, "property") && !ReadProperty(child, description, state->properties))
            return false;
    return true;
}

bool ComponentXmlReader::ReadEvent(const TiXmlElement& element, Description& description)
{
    const AsciiString name = GetAttribute(element, "name");
    if (name.IsEmpty())
        return Fail(element, "this event has no \"name\"");
    description.SetEvent({EventCommandId(name), ReadCommands(element)});
    return true;
}

// Missing names and values are kept as empty entries, so that the commands and parameters after
// them keep their positions.
std::vector<VelloUI::EventCommand> ComponentXmlReader::ReadCommands(const TiXmlElement& element)
{
    std::vector<VelloUI::EventCommand> commands;
    for (const TiXmlElement* child = element.FirstChildElement("command"); child;
         child = child->NextSiblingElement("command"))
    {
        VelloUI::EventCommand& command = commands.emplace_back();
        command.name = GetAttribute(*child, "name");
        for (const TiXmlElement* parameter = child->FirstChildElement("parameter"); parameter;
             parameter = parameter->NextSiblingElement("parameter"))
            command.parameters.emplace_back(GetAttribute(*parameter, "value"));
    }
    return commands;
}

// The size is taken as a whole or not at all. A width of 1920 without a height gives -1 for the
// height, so neither field changes and reading goes on.
bool ComponentXmlReader::ReadWorkspace(const TiXmlElement& element, Description& description)
{
    const TiXmlElement* width = FindChild(element, "width");
    const TiXmlElement* height = FindChild(element, "height");
    const int wide = width ? StringToInt(GetText(*width)) : -1;
    const int high = height ? StringToInt(GetText(*height)) : -1;
    if (wide > 0 && high > 0)
    {
        description.workspaceWidth = wide;
        description.workspaceHeight = high;
    }
    else
        Pass(element, "a workspace needs a width and a height above 0");
    return true;
}

// If a property is bound twice, the later path counts.
bool ComponentXmlReader::ReadDataBindings(const TiXmlElement& element, Description& description)
{
    for (const TiXmlElement& child : Children(element))
    {
        const AsciiString name = GetAttribute(child, "name");
        const AsciiString path = GetAttribute(child, "path");
        if (!IsNamed(child, "Property") || name.IsEmpty() || path.IsEmpty())
            Pass(child, "a binding is a <Property> with \"name\" and \"path\"");
        else
            description.dataBindings[name] = VelloUI::DataSourcePath(path);
    }
    return true;
}
}
