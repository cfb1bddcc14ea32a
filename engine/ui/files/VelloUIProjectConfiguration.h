#pragma once

#include "engine/core/Colour.h"
#include "engine/entity/IDString.h"
#include "engine/entity/SkuDefinition.h"

#include <map>
#include <optional>

class TiXmlElement;

namespace Tavrel
{
struct LayerInfo
{
    static constexpr const char* UseParent = "< use parent >"; // for components: on the same layer as the parent

    AsciiString name;
    int number = -1;
    bool isDefault = false;
    bool hasRenderTarget = false;
    bool hasDepthTest = false;
    Colour colour = ColourBlack; // black: the next colour of a palette
};

// A text style that can be used in markup.
struct ColourMapping
{
    AsciiString name; // lower-case
    std::optional<Colour> colour;
    AsciiString font;
    std::optional<int> size;
    int sizeDelta = 0; // added to the size of the surrounding text
};

struct PropertyOverride
{
    ComponentTypeId componentType;
    PropertyId property;
    AsciiString value;
};

struct HeatMapInfo
{
    AsciiString name;
    uint32_t width = 0;
    uint32_t height = 0;
    bool isDefault = false;
};

// Settings for the whole interface, from one XML file: folders, design size, SKUs, layers, fonts, texts.
struct VelloUIProjectConfiguration
{
    enum class Result
    {
        Loaded = 0,
        NoFile = 1,
        NoPrimarySku = 2,
        Invalid = -1
    };

    static Result LoadFromFile(const AsciiString& path, VelloUIProjectConfiguration& configuration);
    Result LoadFromXml(const TiXmlElement& root); // settings that aren't in the file keep their values

    AsciiString workspaceName;
    AsciiString rootPath = "UI"; // folder of screens, styles and component definitions
    int workspaceWidth = 480;    // the size that screens are designed for
    int workspaceHeight = 320;

    AsciiString primarySku = "~base"; // used by files that don't name a SKU
    std::vector<SkuDefinition> skuDefinitions;

    std::vector<LayerInfo> layers;
    std::vector<LayerInfo> socialOverlayLayers;
    int defaultLayer = -1;

    std::vector<AsciiString> fonts; // paths
    AsciiString defaultFont;
    std::map<AsciiString, AsciiString> fontAliases;   // alias to path
    std::map<AsciiString, AsciiString> fontFallbacks; // path to path
    std::vector<ColourMapping> colourMappings;

    AsciiString stringTableRoot = "stringtables";
    std::vector<AsciiString> stringTables;
    AsciiString defaultStringTable;
    AsciiString defaultLanguageSuffix = "English";       // used if the file for a language is missing
    std::map<AsciiString, AsciiString> languageMappings; // device language to file suffix
    AsciiString defaultDeviceLanguage = "en";

    bool loadScreensInBackground = true;
    std::vector<PropertyOverride> propertyOverrides;

    // Only for tools that open the project
    AsciiString debuggerConfigFile = "xml/ComponentDebuggerSettings.xml";
    int profilerLayerOverride = -1;
    bool useProfilerScreen = false;

    bool heatMapsEnabled = false;
    std::vector<HeatMapInfo> heatMaps;
    AsciiString saveFilePath; // file for heat maps
};
}
