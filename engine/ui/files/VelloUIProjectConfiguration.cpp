/*
 * Fills a configuration from an XML document. LoadFromFile parses the file and passes the root
 * element to LoadFromXml, which looks up each child in the Sections table and calls its reader.
 * The readers write straight into the configuration, so sections take effect in document order and
 * add to what is already there. The first result other than Loaded stops the loading, but settings
 * read before it stay. At the end, black entries of the main layer list get colours from the
 * palette.
 */
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/PropertyText.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
using Configuration = VelloUIProjectConfiguration;
using Result = Configuration::Result;
using namespace XmlFile;

// Colours for layers that have none. Each such layer takes the next one.
constexpr uint32_t LayerPalette[] = {0xFFDC2E2E, 0xFFDC9886, 0xFFDC9B2E, 0xFFDCB92E, 0xFFDCDB86, 0xFFBBDC2E, 0xFF86D0DC,
                                     0xFF77DC2E, 0xFFDC86D7, 0xFF2EDC46, 0xFFDC2EB2, 0xFF2ED3DC, 0xFF9F2EDC, 0xFF2E8DDC,
                                     0xFF2E53DC, 0xFF2EB5DC, 0xFF4E2EDC, 0xFF792EDC, 0xFF2EDC9E, 0xFFD42EDC, 0xFFDC2E87,
                                     0xFF53DC2E, 0xFFDC2E63, 0xFFDC86A0, 0xFF90DC2E, 0xFF9D86DC, 0xFF86A7DC, 0xFF86DCB7,
                                     0xFFD9DC2E, 0xFF8BDC86, 0xFFB3DC86, 0xFFDCB486, 0xFFDC782E, 0xFFDC2E2E};

bool IsTrue(const AsciiString& text) { return EqualsNoCase(text, "true"); }

// A flag that an empty element sets to true.
bool IsSet(const TiXmlElement& element) { return GetText(element).IsEmpty() || IsTrue(GetText(element)); }

// A missing child and an empty one give the same empty text; callers that must tell them apart
// have to look at the children themselves.
AsciiString GetChildText(const TiXmlElement& element, std::string_view name)
{
    const TiXmlElement* child = FindChild(element, name);
    return child ? GetText(*child) : AsciiString();
}

void SetIfGiven(AsciiString& value, const AsciiString& text)
{
    if (!text.IsEmpty())
        value = text;
}

// Each size is replaced only by a number above zero, so "0" or "-5" leaves the earlier value.
void ReadWorkspace(const TiXmlElement& element, int& width, int& height)
{
    if (const int given = StringToInt(GetChildText(element, "workspaceWidth")); given > 0)
        width = given;
    if (const int given = StringToInt(GetChildText(element, "workspaceHeight")); given > 0)
        height = given;
}

Result ReadProjectInfo(Configuration& configuration, const TiXmlElement& element)
{
    // An empty element is an error, while a missing one keeps the earlier value. This runs before
    // the assignments, so a rejected section changes nothing.
    for (const TiXmlElement& child : Children(element))
        if ((IsNamed(child, "name") || IsNamed(child, "rootPath")) && GetText(child).IsEmpty())
            return Result::Invalid;
    SetIfGiven(configuration.workspaceName, GetChildText(element, "name"));
    SetIfGiven(configuration.rootPath, GetChildText(element, "rootPath"));
    ReadWorkspace(element, configuration.workspaceWidth, configuration.workspaceHeight);
    return Result::Loaded;
}

// The name and both viewport sizes are required and checked before the list is touched. Fallback
// and workspace are optional and keep the defaults of SkuDefinition.
Result ReadSkuDefinition(Configuration& configuration, const TiXmlElement& element)
{
    const AsciiString width = GetChildText(element, "viewportWidth").Trim();
    const AsciiString height = GetChildText(element, "viewportHeight").Trim();
    SkuDefinition sku;
    sku.name = GetChildText(element, "name");
    if (sku.name.Trim().IsEmpty() || width.IsEmpty() || height.IsEmpty())
        return Result::Invalid;
    SetIfGiven(sku.fallback, GetChildText(element, "fallback"));
    sku.viewportWidth = StringToInt(width);
    sku.viewportHeight = StringToInt(height);
    ReadWorkspace(element, sku.workspaceWidth, sku.workspaceHeight);

    auto& skus = configuration.skuDefinitions;
    const auto known =
        std::find_if(skus.begin(), skus.end(), [&](const SkuDefinition& s) { return s.name.EqualsNoCase(sku.name); });
    // A known name, in any letter case, replaces the whole entry in its place: nothing of the
    // earlier definition is merged into the new one.
    if (known == skus.end())
        skus.push_back(sku);
    else
        *known = sku;
    return Result::Loaded;
}

Result ReadSkuLayout(Configuration& configuration, const TiXmlElement& element)
{
    for (const TiXmlElement& child : Children(element))
    {
        Result result = Result::Loaded;
        if (IsNamed(child, "skuDefinition"))
            result = ReadSkuDefinition(configuration, child);
        else if (IsNamed(child, "primarySku"))
        {
            // A missing element keeps the earlier primary SKU, but an empty one stops the loading
            // with a result of its own, for which LoadFromFile logs a different message.
            result = GetText(child).IsEmpty() ? Result::NoPrimarySku : Result::Loaded;
            SetIfGiven(configuration.primarySku, GetText(child));
        }
        if (result != Result::Loaded)
            return result;
    }
    return Result::Loaded;
}

// Elements that aren't given leave the defaults: number -1, flags off and black as the colour. A
// flag element without text turns its flag on, and an empty number is ignored.
LayerInfo ReadLayer(const TiXmlElement& element)
{
    LayerInfo layer;
    for (const TiXmlElement& child : Children(element))
    {
        if (IsNamed(child, "name"))
            layer.name = GetText(child);
        else if (IsNamed(child, "number") && !GetText(child).IsEmpty())
            layer.number = StringToInt(GetText(child));
        else if (IsNamed(child, "default"))
            layer.isDefault = IsSet(child);
        else if (IsNamed(child, "rendertarget"))
            layer.hasRenderTarget = IsSet(child);
        else if (IsNamed(child, "depthTest"))
            layer.hasDepthTest = IsSet(child);
        else if (IsNamed(child, "colour"))
            layer.colour = StringToColour(GetText(child));
    }
    return layer;
}

// Layers are matched by name without regard to case; a later one replaces the earlier entry
// completely but keeps its position. A layer without a name ends the reading, and those before it
// stay in the list.
Result ReadLayerList(std::vector<LayerInfo>& layers, const TiXmlElement& element)
{
    for (const TiXmlElement& child : Children(element))
    {
        if (!IsNamed(child, "layer"))
            continue;
        const LayerInfo layer = ReadLayer(child);
        if (layer.name.IsEmpty())
            return Result::Invalid;
        const auto known = std::find_if(layers.begin(), layers.end(),
                                        [&](const LayerInfo& other) { return other.name.EqualsNoCase(layer.name); });
        if (known == layers.end())
            layers.push_back(layer);
        else
            *known = layer;
    }
    return Result::Loaded;
}

Result ReadLayers(Configuration& configuration, const TiXmlElement& element)
{
    const Result result = ReadLayerList(configuration.layers, element);
    // Goes through the whole list, also after a failure, and the last default layer wins: with
    // defaults numbered 2 and then 5, the result is 5. A default layer without a number still has
    // -1 and is passed over.
    for (const LayerInfo& layer : configuration.layers)
        if (layer.isDefault && layer.number >= 0)
            configuration.defaultLayer = layer.number;
    return result;
}

Result ReadSocialOverlayLayers(Configuration& configuration, const TiXmlElement& element)
{
    return ReadLayerList(configuration.socialOverlayLayers, element);
}

Result ReadFonts(Configuration& configuration, const TiXmlElement& element)
{
    for (const TiXmlElement& font : Children(element))
    {
        const AsciiString path = GetAttributeNoCase(font, "path");
        // Other elements and fonts without a path are skipped, not treated as errors. The path
        // identifies a font: aliases lead to it and fallbacks start from it.
        if (!IsNamed(font, "font") || path.IsEmpty())
            continue;
        configuration.fonts.push_back(path);
        if (IsTrue(GetAttributeNoCase(font, "default")))
            configuration.defaultFont = path;
        if (const AsciiString alias = GetAttributeNoCase(font, "alias"); !alias.IsEmpty())
            configuration.fontAliases[alias] = path;
        if (const AsciiString fallback = GetAttributeNoCase(font, "fallback"); !fallback.IsEmpty())
            configuration.fontFallbacks[path] = fallback;
    }
    return Result::Loaded;
}

Result ReadStringTables(Configuration& configuration, const TiXmlElement& element)
{
    for (const TiXmlElement& child : Children(element))
    {
        const AsciiString text = GetText(child);
        // Skipping empty elements here keeps the default root folder and suffix from being
        // overwritten with nothing.
        if (text.IsEmpty())
            continue;
        if (IsNamed(child, "defaultsuffix"))
            configuration.defaultLanguageSuffix = text;
        else if (IsNamed(child, "rootpath"))
            configuration.stringTableRoot = text;
        else if (IsNamed(child, "stringtable"))
        {
            configuration.stringTables.push_back(text);
            if (IsTrue(GetAttribute(child, "default")))
                configuration.defaultStringTable = text;
        }
    }
    return Result::Loaded;
}

Result ReadLanguageMappings(Configuration& configuration, const TiXmlElement& element)
{
    for (const TiXmlElement& mapping : Children(element))
    {
        const AsciiString language = GetChildText(mapping, "deviceLanguage");
        const AsciiString suffix = GetChildText(mapping, "languageSuffix");
        if (!IsNamed(mapping, "mapping") || language.IsEmpty() || suffix.IsEmpty())
            continue;
        // A later mapping for the same language replaces the suffix, and the last one marked as
        // default decides defaultDeviceLanguage.
        configuration.languageMappings[language] = suffix;
        if (IsTrue(GetChildText(mapping, "default")))
            configuration.defaultDeviceLanguage = language;
    }
    return Result::Loaded;
}

Result ReadColourMappings(Configuration& configuration, const TiXmlElement& element)
{
    for (const TiXmlElement& child : Children(element))
    {
        // Names are stored in lower case too, so the plain comparison below also finds those
        // written in another case.
        const AsciiString name = GetAttributeNoCase(child, "name").Trim().ToLower();
        if (!IsNamed(child, "mapping") || name.IsEmpty())
            continue;
        auto& mappings = configuration.colourMappings;
        auto mapping = std::find_if(mappings.begin(), mappings.end(),
                                    [&](const ColourMapping& known) { return known.name == name; });
        // Unlike SKUs and layers, a known name is extended: only attributes that are given replace
        // earlier ones. Inserting can move the vector's elements, so the iterator is taken from
        // insert.
        if (mapping == mappings.end())
            mapping = mappings.insert(mappings.end(), {name, {}, {}, {}, 0});

        AsciiString colour = GetAttributeNoCase(child, "value");
        if (colour.IsEmpty())
            colour = GetAttributeNoCase(child, "colour");
        if (!colour.IsEmpty())
            mapping->colour = StringToColour(colour);
        SetIfGiven(mapping->font, GetAttributeNoCase(child, "font"));
        // A sign makes the size relative: "-3" goes to sizeDelta, "14" to size. The two are
        // separate fields, so mappings of the same name can set both.
        const AsciiString size = GetAttributeNoCase(child, "size").Trim();
        if (size.GetLength() >= 2 && (size[0] == '+' || size[0] == '-')) // "+2" is relative to the surrounding text
            mapping->sizeDelta = StringToInt(size);
        else if (!size.IsEmpty())
            mapping->size = StringToInt(size);
    }
    return Result::Loaded;
}

Result ReadDebuggerConfigFile(Configuration& configuration, const TiXmlElement& element)
{
    // An empty element is taken as well, and clears the default path.
    configuration.debuggerConfigFile = GetText(element);
    return Result::Loaded;
}

Result ReadPropertyOverrides(Configuration& configuration, const TiXmlElement& element)
{
    for (const TiXmlElement& child : Children(element))
    {
        const AsciiString component = GetAttributeNoCase(child, "component");
        const AsciiString property = GetAttributeNoCase(child, "name");
        const AsciiString value = GetAttributeNoCase(child, "value");
        if (IsNamed(child, "propertyOverride") && !component.IsEmpty() && !property.IsEmpty() && !value.IsEmpty())
            configuration.propertyOverrides.push_back({ComponentTypeId(component), PropertyId(property), value});
    }
    return Result::Loaded;
}

Result ReadProfiler(Configuration& configuration, const TiXmlElement& element)
{
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, "layerOverride") && !GetText(child).IsEmpty())
            configuration.profilerLayerOverride = StringToInt(GetText(child));
        else if (IsNamed(child, "useProfilerScreen"))
            configuration.useProfilerScreen = IsSet(child);
    return Result::Loaded;
}

Result ReadHeatMaps(Configuration& configuration, const TiXmlElement& element)
{
    // The section's presence is enough, even if it lists no heat map.
    configuration.heatMapsEnabled = true;
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, "saveFilePath"))
            configuration.saveFilePath = GetText(child);
        else if (const AsciiString name = GetAttributeNoCase(child, "name");
                 IsNamed(child, "heatMap") && !name.Trim().IsEmpty())
            configuration.heatMaps.push_back({name, uint32_t(StringToInt(GetAttributeNoCase(child, "width"))),
                                              uint32_t(StringToInt(GetAttributeNoCase(child, "height"))),
                                              StringToBool(GetAttributeNoCase(child, "isDefault"))});
    return Result::Loaded;
}

// Links an element name to its reader. A new section needs a function with this signature and a
// row in Sections; elements that have no row are ignored.
struct Section
{
    const char* name;
    Result (*read)(Configuration&, const TiXmlElement&);
};

constexpr Section Sections[] = {
    {"projectinfo", ReadProjectInfo},
    {"skulayout", ReadSkuLayout},
    {"layers", ReadLayers},
    {"socialOverlayLayers", ReadSocialOverlayLayers},
    {"fonts", ReadFonts},
    {"stringtables", ReadStringTables},
    {"languagemappings", ReadLanguageMappings},
    {"colourmappings", ReadColourMappings},
    {"debuggerConfigFile", ReadDebuggerConfigFile},
    {"propertyOverrides", ReadPropertyOverrides},
    {"uiprofiler", ReadProfiler},
    {"heatmaps", ReadHeatMaps},
};

void ColourLayers(std::vector<LayerInfo>& layers)
{
    // Static, so the count goes on across calls: if one project took three colours, the next
    // starts with the fourth. After the last colour it begins again.
    static size_t next = 0;
    for (LayerInfo& layer : layers)
        if (layer.colour == ColourBlack)
            layer.colour = {LayerPalette[next++ % std::size(LayerPalette)]};
}
}

Result VelloUIProjectConfiguration::LoadFromFile(const AsciiString& path, VelloUIProjectConfiguration& configuration)
{
    if (!FileSystem::GetInstance().Exists(path))
    {
        Log("{0}: there is no such file", path);
        return Result::NoFile;
    }
    TiXmlDocument document;
    if (!XmlFile::Load(path, document))
        return Result::Invalid;
    const Result result = configuration.LoadFromXml(*document.RootElement());
    // Invalid comes from ReadProjectInfo, ReadSkuDefinition and ReadLayerList, and the second
    // message names just their causes. If another reader starts to return it, the message must
    // change too.
    if (result != Result::Loaded)
        Log("{0}: {1}", path,
            result == Result::NoPrimarySku ? "\"primarySku\" is empty"
                                           : "a name, a path or a size is missing in the project, a SKU or a layer");
    return result;
}

Result VelloUIProjectConfiguration::LoadFromXml(const TiXmlElement& root)
{
    Result result = Result::Loaded;
    for (const TiXmlElement& child : Children(root))
    {
        const auto section = std::find_if(std::begin(Sections), std::end(Sections),
                                          [&](const Section& known) { return IsNamed(child, known.name); });
        // The order of the conditions matters: the end of the table must not be dereferenced, and
        // for an unknown element the result stays Loaded.
        if (section != std::end(Sections) && (result = section->read(*this, child)) != Result::Loaded)
            break;
    }
    // Runs after a failure too, so the layers read until then have their colours.
    ColourLayers(layers);
    return result;
}
}
