/*
 * Walks the XML of a component and reports what doesn't fit the component types, the project's
 * configuration or the content. CheckComponent recurses through nested components and hands their
 * other elements to CheckEvent or CheckPart, which end in checks of single attributes, values and
 * commands. Pictures and texts are looked up per SKU instead, since their properties may come from
 * several places. Tables at the top say which attributes and names are allowed. Lookups in files
 * are remembered in the object, and Report drops repeated messages, so one object should serve a
 * whole source file.
 */
#include "tools/compiler/ScreenCheck.h"

#include "engine/core/Csv.h"
#include "engine/core/Format.h"
#include "engine/core/LerpModes.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/DataSource.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/components/ComponentTexture.h"
#include "engine/ui/components/UIDock.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/input/InputCodes.h"
#include "engine/ui/text/TextAlignment.h"
#include "game/defs/JsonFiles.h"
#include "tools/compiler/JsonPlaces.h"
#include "tools/compiler/PictureFiles.h"

#include <algorithm>
#include <sstream>

namespace Tavrel::ContentCompiler
{
using namespace XmlFile;

namespace
{
constexpr int MostPages = 1000; // each is a copy of the page's components

// An attribute without a type here counts as a string. The word is accepted in addition to values
// of the type: "loop" is an integer, but "forever" passes too.
struct KnownAttribute
{
    std::string_view name;
    UIPropertyType type = UIPropertyType::String;
    std::string_view word = ""; // also allowed
};

// Describes one kind of element. An empty list of attributes means that none are allowed, as for
// "states".
struct KnownElement
{
    std::string_view name;
    std::vector<KnownAttribute> attributes;
    std::string_view child = ""; // the only element allowed inside; empty: checked elsewhere
    bool ignoresCase = false;
};

// CheckElement searches this table and lets elements pass that aren't in it. An attribute that the
// game learns to read has to be added here, or its use will be reported.
const KnownElement KnownElements[] = {
    {"component", {{"type"}, {"Id"}, {"style"}, {"prefab"}}},
    {"screen", {{"type"}, {"Id"}, {"style"}, {"version"}}},
    {"property", {{"name"}, {"value"}}},
    {"value", {{"sku"}, {"value"}}},
    {"states", {}, "state"},
    {"state", {{"name"}, {"location", UIPropertyType::Vector2}}, "property"},
    {"animation",
     {{"name"}, {"loop", UIPropertyType::Int, "forever"}, {"nextAnimation"}, {"hasGhostFrame", UIPropertyType::Bool}}},
    {"skuAnims", {{"name"}}, "sku"},
    {"sku",
     {{"name"},
      {"reference"},
      {"loop", UIPropertyType::Int, "forever"},
      {"nextAnimation"},
      {"hasGhostFrame", UIPropertyType::Bool}}},
    {"keyframe", {{"timeMillis", UIPropertyType::Uint}, {"time", UIPropertyType::Float}}},
    {"keyframeValue", {{"property"}, {"value"}, {"interpolation"}}},
    {"ghostKeyframe", {{"property"}, {"interpolation"}}},
    {"keyframeEvent",
     {{"timeMillis", UIPropertyType::Uint}, {"time", UIPropertyType::Float}, {"type"}, {"param"}},
     "command"},
    {"event", {{"name"}}, "command"},
    {"command", {{"name"}}, "parameter"},
    {"parameter", {{"value"}}},
    {"propertyDefinition",
     {{"name"},
      {"type"},
      {"default"},
      {"category"},
      {"friendlyName"},
      {"description"},
      {"dropDownSource"},
      {"dropDownItemsOnly"},
      {"editorParam"},
      {"sortPriority"},
      {"min", UIPropertyType::Float},
      {"max", UIPropertyType::Float},
      {"increment", UIPropertyType::Float},
      {"backgroundColour", UIPropertyType::Colour},
      {"isEditable", UIPropertyType::Bool},
      {"affectsLayout", UIPropertyType::Bool},
      {"affectsParentLayout", UIPropertyType::Bool},
      {"affectsTransform", UIPropertyType::Bool}},
     "",
     true},
};

using Project = VelloUIProjectConfiguration;

// This function and those below share one signature, with parameters that some don't need, so that
// NameProperty can point to each of them.
bool IsCurve(Job&, const Project&, const AsciiString& name) { return LerpModes::FromName(name) != LerpModes::Invalid; }

bool IsAlignment(Job&, const Project&, const AsciiString& name) { return TextAlignment::IsKnown(name); }

// "None" is tested separately and ignores case, in addition to the edges that AnchorFlags can
// parse.
bool IsEdge(Job&, const Project&, const AsciiString& name)
{
    return AnchorFlags::Parse(name.View()) || name.EqualsNoCase(std::string_view("None"));
}

bool IsKey(Job&, const Project&, const AsciiString& name) { return InputCode::Find(name.View()) != 0; }

bool IsLayer(Job&, const Project& project, const AsciiString& name)
{
    return name == LayerInfo::UseParent ||
           std::any_of(project.layers.begin(), project.layers.end(),
                       [&](const LayerInfo& layer) { return layer.name.EqualsNoCase(name); });
}

// A font is named by an alias of the project or directly by the path of a file. Aliases are tried
// first and ignore case.
bool IsFont(Job& job, const Project& project, const AsciiString& name)
{
    return std::any_of(project.fontAliases.begin(), project.fontAliases.end(),
                       [&](const auto& alias) { return alias.first.EqualsNoCase(name); }) ||
           job.Exists(name.CString());
}

// String properties whose values must be known names: those that the function knows, or else these words
struct NameProperty
{
    std::string_view property;
    std::string_view kind;
    bool (*exists)(Job& job, const Project& project, const AsciiString& name) = nullptr;
    std::vector<std::string_view> words = {};
    char separator = '\0'; // between several names

    // The words count only if there is no function. An entry with neither would reject every name.
    bool IsKnown(Job& job, const Project& project, const AsciiString& name) const
    {
        return exists ? exists(job, project, name)
                      : std::ranges::any_of(words, [&](std::string_view word) { return name.EqualsNoCase(word); });
    }
};

// These two lists are copied into NameProperties when the program starts. They stand above it in
// the same file, so they are filled first; between separate files that order isn't guaranteed.
const std::vector<std::string_view> TimeUnits = {"Weeks", "Days", "Hours", "Minutes", "Seconds"};
const std::vector<std::string_view> ValueTypes = {"Standard", "Integer", "Decimal"};

// Each entry gives the property, the noun for the message and the way to test a name. An entry
// with a separator accepts several names in one value. CheckValue applies an entry only to
// properties of type String.
const NameProperty NameProperties[] = {
    {"dock", "dock", [](Job&, const Project&, const AsciiString& name) { return ParseDock(name) != UIDock::Invalid; }},
    {"anchor", "edge", IsEdge, {}, ','},
    {"alignment", "alignment", IsAlignment},
    {"unfocusAlign", "alignment", IsAlignment},
    {"blendMode", "blend mode",
     [](Job&, const Project&, const AsciiString& name) { return ComponentTexture::ParseBlendMode(name).has_value(); }},
    {"nonPow2RescaleMode", "way to rescale", nullptr, {"Scale", "Pad"}},
    {"smetafile", "file", [](Job& job, const Project&, const AsciiString& name) { return job.Exists(name.CString()); }},
    {"clippingHullShape", "shape", nullptr, {"Rectangle", "Ellipse"}},
    {"orientation", "orientation", nullptr, {"Horizontal", "Vertical"}},
    {"autoCullingMode", "way to cull", nullptr, {"SetEnabled", "SetUpdating", "SetVisible"}},
    {"pageDataSourceFilterOperator", "operator",
     [](Job&, const Project&, const AsciiString& name) { return VelloUI::DataSource::FindOperator(name) != nullptr; }},
    {"pageDataSourceSorter", "sorter",
     [](Job&, const Project&, const AsciiString& name) { return VelloUI::DataSource::FindSorter(name) != nullptr; }},
    {"KeyName", "key", IsKey, {}, ';'},
    {"timeFormat", "format", nullptr, {"Short", "Medium", "Long"}},
    {"maxDisplayItem", "unit", nullptr, TimeUnits},
    {"minDisplayItem", "unit", nullptr, TimeUnits},
    {"valueType", "type of value", nullptr, ValueTypes},
    {"param0valueType", "type of value", nullptr, ValueTypes},
    {"param1valueType", "type of value", nullptr, ValueTypes},
    {"param2valueType", "type of value", nullptr, ValueTypes},
    {"scaleToViewportMode", "way to scale", nullptr, {"None", "KeepAspect", "ScaleX", "ScaleY", "Scale"}},
    {"transitionIn", "transition", nullptr, {"None", "Zoom", "SweepLeft"}},
    {"transitionOut", "transition", nullptr, {"None", "Zoom", "SweepLeft"}},
    {"transitionInLerp", "interpolation", IsCurve},
    {"transitionOutLerp", "interpolation", IsCurve},
    {"moveToLerpMode", "interpolation", IsCurve},
    {"lerpMode", "interpolation", IsCurve},
    {"snapToPagesLerpMode", "interpolation", IsCurve},
    {"falloffAmplitude", "interpolation", IsCurve},
    {"falloffFrequency", "interpolation", IsCurve},
    {"layerName", "layer", IsLayer},
    {"renderTargetLayerName", "layer", IsLayer},
    {"fontName", "font", IsFont},
};
}

// Messages are compared by row and text. A picture missing for three SKUs gives the same pair
// three times and is reported once, while the same text in another row is reported again. The file
// isn't part of the pair, since all messages go to the job's source.
void ScreenCheck::Report(const TiXmlElement& where, const AsciiString& text)
{
    if (told.emplace(where.Row(), text.CString()).second)
        job.Error(job.GetSource(), where.Row(), text);
}

// The parent is null for the outermost component, and also if the enclosing one has no instance.
// In both cases the test of nesting is left out.
void ScreenCheck::CheckComponent(const TiXmlElement& element, const Component* parent)
{
    CheckElement(element, element.Value());
    if (const AsciiString style = GetAttribute(element, "style");
        !style.IsEmpty() && !job.Exists(ComponentValues::GetStyleFile(style)))
        Report(element, Format("there is no style \"{0}\"", style));
    if (const AsciiString prefab = GetAttribute(element, "prefab");
        !prefab.IsEmpty() && !job.Exists(Format("ui/prefabs/{0}.prefab", prefab).CString()))
        Report(element, Format("there is no prefab \"{0}\"", prefab));
    // The subject holds the type and an instance of the component, and either can be absent. The
    // instance answers questions about nesting and events, the type those about properties. It
    // must live until the loop below ends, because children get a plain pointer to the instance.
    const auto subject = ComponentValues::Subject::Of(element);
    const AsciiString typeName = subject.GetTypeName(element);
    // Reports a type name that the registry finds but that gives no instance. Nesting can be
    // tested only with an instance on both sides.
    if (!subject.instance && ComponentTypeRegistry::GetInstance().Find(typeName))
        Report(element, Format("{0} isn't a component", typeName));
    else if (subject.instance && parent && !subject.instance->CanBeChildOf(*parent))
        Report(element, Format("{0} can't be in a {1}", typeName, parent->GetTypeName()));
    CheckShown(subject);
    CheckMoments(subject);
    // An event without an instance to ask falls through to CheckPart. Its commands are still
    // checked there, but not whether the component has such an event.
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, "component") || IsNamed(child, "screen"))
            CheckComponent(child, subject.instance.Get());
        else if (IsNamed(child, "event") && subject.instance)
            CheckEvent(child, *subject.instance);
        else if (subject.type)
            CheckPart(child, *subject.type);
}

// The kind selects the entry in the table and can differ from the element's own name:
// CheckProperty passes "value" for children that may have any name. Messages use the real name, so
// they match what stands in the XML.
void ScreenCheck::CheckElement(const TiXmlElement& element, std::string_view kind)
{
    const auto known = std::find_if(std::begin(KnownElements), std::end(KnownElements),
                                    [&](const KnownElement& entry) { return EqualsNoCase(entry.name, kind); });
    if (known == std::end(KnownElements))
        return;
    for (const TiXmlAttribute* given = element.FirstAttribute(); given; given = given->Next())
    {
        const std::string_view text = given->Value();
        const auto attribute = std::find_if(known->attributes.begin(), known->attributes.end(),
                                            [&](const KnownAttribute& entry) {
                                                // Names of attributes must match exactly, except in
                                                // a propertyDefinition, where case doesn't matter.
                                                // With "component", "id" is reported because the
                                                // table has "Id".
                                                return known->ignoresCase ? EqualsNoCase(entry.name, given->Name())
                                                                          : entry.name == given->Name();
                                            });
        if (attribute == known->attributes.end())
            Report(element, Format("<{0}> has no \"{1}\"", element.Value(), given->Name()));
        else if (text != attribute->word && !IsPropertyValue(attribute->type, text))
            Report(element, Format("\"{0}\" isn't a valid {1} for \"{2}\"", text,
                                   UIPropertyType_ToExposedName(attribute->type), attribute->name));
    }
    // Only direct children are compared, and only if the table names the one allowed child. Deeper
    // levels get their turn when the callers reach them.
    for (const TiXmlElement& child : Children(element))
        if (!known->child.empty() && child.Value() != known->child)
            Report(child, Format("<{0}> has no <{1}>", element.Value(), child.Value()));
}

// Checks everything in a component except its child components: properties, states, animations.
void ScreenCheck::CheckPart(const TiXmlElement& element, const ComponentDefinition& type)
{
    // The children of this element are named by the properties they bind, so the general walk
    // below doesn't apply to them.
    if (IsNamed(element, "DataSourceBindings"))
        return CheckBindings(element, type);
    CheckElement(element, element.Value());
    if (IsNamed(element, "property"))
        return CheckProperty(element, type);
    if (IsNamed(element, "command"))
        return CheckCommand(element);
    // The call has at most one parameter, "param", so the negated test serves as the count: true
    // becomes 1 and false 0. The type "sound" stands for the command PlaySound.
    if (const AsciiString function = GetAttribute(element, "type"); !function.IsEmpty()) // of a keyframeEvent
        CheckCall(element, function == "sound" ? AsciiString("PlaySound") : function,
                  !GetAttribute(element, "param").IsEmpty());
    // The value of a keyframe follows the rules of the property it animates. Without a definition
    // there is no type to compare it with.
    if (IsNamed(element, "keyframeValue"))
        if (const auto* property = type.FindPropertyDefinition(GetAttribute(element, "property")))
            CheckValue(element, *property);
    // The same type is passed down, because states and animations set properties of the component
    // that contains them.
    for (const TiXmlElement& child : Children(element))
        CheckPart(child, type);
}

void ScreenCheck::CheckProperty(const TiXmlElement& element, const ComponentDefinition& type)
{
    const PropertyDefinitionGeneric* property = type.FindPropertyDefinition(GetAttribute(element, "name"));
    if (!property)
        return;
    // A property has a value of its own, children for single SKUs, or both. One with neither also
    // goes to CheckValue, which reports the missing value; one with only children must not.
    if (element.Attribute("value") || !element.FirstChildElement())
        CheckValue(element, *property);
    for (const TiXmlElement& child : Children(element)) // of any name, each for one SKU
    {
        CheckElement(child, "value");
        CheckValue(child, *property);
    }
}

void ScreenCheck::CheckBindings(const TiXmlElement& element, const ComponentDefinition& type)
{
    // A binding without a name is passed over; the others must name a property of this type.
    for (const TiXmlElement& binding : Children(element))
        if (const AsciiString name = GetAttribute(binding, "name");
            !name.IsEmpty() && !type.FindPropertyDefinition(name))
            Report(binding, Format("{0} has no property \"{1}\"", type.GetType().Get(), name));
}

// Checks the definition of a component type, where values stand in the attribute "default" instead
// of "value".
void ScreenCheck::CheckDefaults(const TiXmlElement& definition, const ComponentDefinition& type)
{
    for (const TiXmlElement& child : Children(definition))
    {
        if (!IsNamed(child, "propertyDefinition"))
            continue;
        CheckElement(child, "propertyDefinition");
        const PropertyDefinitionGeneric* property = type.FindPropertyDefinition(GetAttributeNoCase(child, "name"));
        // A property may go without a default, so its absence is tested here; CheckValue would
        // report it.
        if (property && child.Attribute("default"))
            CheckValue(child, *property, "default");
    }
    // There is no instance in this subject. Pictures and texts set by the type's defaults are
    // checked here, where the message can point to the definition.
    CheckShown({definition, nullptr, &type});
}

// Tests one attribute in up to three ways: by the type of the property, by the limit on pages and
// by the table of names. A value can fail more than one of them and then gets several messages.
void ScreenCheck::CheckValue(const TiXmlElement& element, const PropertyDefinitionGeneric& property,
                             const char* attribute)
{
    const char* text = element.Attribute(attribute);
    if (!text)
        return Report(element, Format("\"{0}\" has no \"value\" here", property.name.Get()));
    // What such a value stands for isn't known from this element alone, so neither its type nor
    // its name can be tested.
    if (*text == '~') // the value of another SKU, or the one at an animation's start
        return;
    if (!IsPropertyValue(property.type, text))
        Report(element, Format("\"{0}\" isn't a valid {1} for \"{2}\"", text,
                               UIPropertyType_ToExposedName(property.type), property.name.Get()));
    // The limit itself is allowed: 1000 pages pass and 1001 are reported.
    if (property.name.Get().EqualsNoCase(std::string_view("numPages")) && StringToInt(text) > MostPages)
        Report(element, Format("{0} pages are too many; {1} are allowed", text, MostPages));
    for (const NameProperty& known : NameProperties)
    {
        if (property.type != UIPropertyType::String || !property.name.Get().EqualsNoCase(known.property))
            continue;
        // Without a separator getline splits at '\0', which can't occur in this text, so the whole
        // value is one name. With ';' the value "a;;b" gives "a", an empty name that is skipped,
        // and "b".
        std::stringstream names(text);
        for (std::string name; std::getline(names, name, known.separator);)
            if (!name.empty() && !known.IsKnown(job, project, AsciiString(name)))
                Report(element, Format("there is no {0} \"{1}\"", known.kind, name));
    }
}

// Pictures and texts combine several properties, which can come from the component, its style or its type.
void ScreenCheck::CheckShown(const ComponentValues::Subject& subject)
{
    const auto check = [&](const SkuDefinition& sku)
    {
        CheckPicture(subject, sku);
        CheckTextKey(subject, sku);
    };
    // Values can differ between SKUs, so each SKU is checked. A project without any still gets one
    // pass with an empty SKU, or its pictures and texts would go unchecked.
    std::for_each(project.skuDefinitions.begin(), project.skuDefinitions.end(), check);
    if (project.skuDefinitions.empty())
        check({});
}

void ScreenCheck::CheckMoments(const ComponentValues::Subject& subject)
{
    constexpr std::string_view Shown[] = {"texture", "textureAtlas", "text", "localiseText"};

    // A state or keyframe that sets none of the four properties shows nothing that CheckShown
    // hasn't seen already. One that sets just the atlas still has to be checked, as it combines
    // with a texture set elsewhere.
    ComponentValues::ForEachMoment(subject,
                                   [&](const ComponentValues::Subject& then)
                                   {
                                       if (std::any_of(std::begin(Shown), std::end(Shown),
                                                       [&](std::string_view name)
                                                       { return ComponentValues::FindElement(*then.moment, name); }))
                                           CheckShown(then);
                                   });
}

void ScreenCheck::CheckPicture(const ComponentValues::Subject& subject, const SkuDefinition& sku)
{
    const auto texture = values.Find(subject, "texture", sku);
    const auto atlas = values.Find(subject, "textureAtlas", sku);
    // The place is the element to blame: the one that sets the texture, or else the one that sets
    // the atlas. If a component sets only the atlas and its style the texture, the pair is still
    // checked and reported at the atlas. With no place, both come from elsewhere.
    const TiXmlElement* place = texture.place ? texture.place : atlas.place;
    // The order matters: IsPicture may have to look into files and is asked only if there is a
    // place and a texture.
    if (!place || texture.text.empty() ||
        IsPicture(atlas.text, texture.text)) // those from a style are reported with the style
        return;
    if (atlas.text.empty())
        Report(*place, Format("there is no picture \"{0}\"", texture.text));
    else
        Report(*place, Format("there is no picture \"{0}\" in \"{1}\"", texture.text, atlas.text));
}

bool ScreenCheck::IsPicture(const std::string& atlas, const std::string& texture)
{
    // The key is the result of SplitPicture, not the two arguments, so spellings that split alike
    // share one entry. A new entry starts as false and gets its real value below; later calls
    // return that value without a search.
    const auto [known, isNew] = pictures.try_emplace(ComponentValues::SplitPicture(atlas, texture));
    const auto& [file, picture] = known->first;
    if (isNew)
        known->second = picture.starts_with('@') || HasPicture(job, file, picture); // "@": another component draws it
    return known->second;
}

void ScreenCheck::CheckTextKey(const ComponentValues::Subject& subject, const SkuDefinition& sku)
{
    // The text counts as a key only if "localiseText" is true for the same subject and SKU;
    // otherwise it is shown as it stands and needs no entry in a table. Either of the two
    // properties can come from a style or type, so the place is chosen as in CheckPicture.
    const auto key = values.Find(subject, "text", sku);
    const auto isKey = values.Find(subject, "localiseText", sku);
    const TiXmlElement* place = key.place ? key.place : isKey.place;
    if (place && !key.text.empty() && StringToBool(AsciiString(isKey.text)) && !IsTextKey(key.text))
        Report(*place, Format("there is no text \"{0}\"", key.text));
}

bool ScreenCheck::IsTextKey(const std::string& key)
{
    // The first lookup reads all tables of the project into one set, so a key is known if any
    // table has it. With the root "text" and the table "menu" the file is text/menu.csv. The key
    // is the first cell of a row.
    if (textKeys.empty())
        for (const AsciiString& table : project.stringTables)
            for (const CsvRow& row :
                 ParseCsv(job.ReadText(Format("{0}/{1}.csv", project.stringTableRoot, table).CString())))
                textKeys.insert(row.cells[0]);
    return textKeys.contains(key);
}

bool ScreenCheck::IsSound(const std::string& cue)
{
    constexpr const char* File = "json/soundcues.json";
    // The records may not exist in this content, so the file is tested before it is read. An empty
    // set after that means there is nothing to compare with, and each cue is accepted.
    if (sounds.empty() && job.Exists(File))
    {
        const std::string text = job.ReadText(File);
        // Repeated keys are tolerated here, as the step for records already rejects them in the
        // same file.
        const JsonPtr file(json_loadb(text.data(), text.size(), 0, nullptr));
        const JsonPlaces places(text, file.get());
        for (const JsonPlaces::Text& each : places.GetTexts())
            if (each.key == "id")
                sounds.insert(each.value);
    }
    return sounds.empty() || sounds.contains(cue); // the records' own step reports a file that can't be read
}

void ScreenCheck::CheckEvent(const TiXmlElement& element, const Component& component)
{
    CheckElement(element, "event");
    const AsciiString name = GetAttribute(element, "name");
    // An unknown event doesn't end the check: its commands are tested as well, so that all
    // mistakes show up at once.
    if (!component.FindEvent(name))
        Report(element, Format("{0} has no event \"{1}\"", component.GetTypeName(), name));
    for (const TiXmlElement& command : Children(element))
        CheckCommand(command);
}

// Counts the parameters and leaves the test of their number to CheckCall, which knows the command.
void ScreenCheck::CheckCommand(const TiXmlElement& element)
{
    CheckElement(element, "command");
    const AsciiString name = GetAttribute(element, "name");
    int count = 0;
    for (const TiXmlElement& parameter : Children(element))
    {
        CheckElement(parameter, "parameter");
        // Only GameSound takes cues of the records as parameters. For other commands the string
        // stays empty, which skips the lookup and so the reading of the cues.
        const AsciiString sound = name == "GameSound" ? GetAttribute(parameter, "value") : AsciiString();
        if (!sound.IsEmpty() && !IsSound(sound.CString()))
            Report(parameter, Format("there is no sound \"{0}\"", sound));
        ++count;
    }
    // A command without a name gets its own message, since CheckCall would only say that there is
    // no command "".
    if (name.IsEmpty())
        Report(element, "this command has no \"name\"");
    else
        CheckCall(element, name, count);
}

// Serves both commands in XML and the short form of a keyframeEvent, whose count is 0 or 1.
void ScreenCheck::CheckCall(const TiXmlElement& element, const AsciiString& name, int count)
{
    // These words steer the sequence of commands and aren't looked up as functions. They have to
    // be sorted out first, and the number of their parameters isn't tested.
    constexpr std::string_view Words[] = {"else", "endif", "exit"};
    if (std::find(std::begin(Words), std::end(Words), name.View()) != std::end(Words))
        return;
    const UICallback* function = UICallback::Find(EventCommandId(name));
    if (!function)
        Report(element, Format("there is no command \"{0}\"", name));
    else if (count < function->GetMinimumCount() || count > function->GetMaximumCount())
        Report(element, Format("\"{0}\" takes {1} to {2} parameters, and here are {3}", name,
                               function->GetMinimumCount(), function->GetMaximumCount(), count));
}
}
