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
    AsciiString name;
    int number = -1;
    bool isDefault = false;
    bool hasRenderTarget = false;
    bool hasDepthTest = false;
    Colour colour = ColourBlack; // black: the next one of a palette
};

// A style of text that markup names.
struct ColourMapping
{
    AsciiString name; // lower case
    std::optional<Colour> colour;
    AsciiString font;
    std::optional<int> size;
    int sizeDelta = 0; // from the size of the text around it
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

// Settings of the whole interface, from one XML file: folders, design size, SKUs, layers, fonts, texts.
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
    Result LoadFromXml(const TiXmlElement& root); // what the file doesn't tell stays as it is

    AsciiString workspaceName;
    AsciiString rootPath = "UI"; // of screens, styles and component definitions
    int workspaceWidth = 480;    // the size for which screens are designed
    int workspaceHeight = 320;

    AsciiString primarySku = "~base"; // the one that files mean when they name none
    std::vector<SkuDefinition> skuDefinitions;

    std::vector<LayerInfo> layers;
    std::vector<LayerInfo> socialOverlayLayers;
    int defaultLayer = -1;

    std::vector<AsciiString> fonts; // paths
    AsciiString defaultFont;
    std::map<AsciiString, AsciiString> fontAliases;   // to paths
    std::map<AsciiString, AsciiString> fontFallbacks; // from paths
    std::vector<ColourMapping> colourMappings;

    AsciiString stringTableRoot = "stringtables";
    std::vector<AsciiString> stringTables;
    AsciiString defaultStringTable;
    AsciiString defaultLanguageSuffix = "English";       // of the file for a language whose own is missing
    std::map<AsciiString, AsciiString> languageMappings; // device languages to suffixes of file names
    AsciiString defaultDeviceLanguage = "en";

    bool loadDefaultTextures = true;
    AsciiString defaultTexture = "textures/velloui/vudefault.tex";
    AsciiString defaultBoxTexture = "textures/velloui/vudefaultbox.tex";
    bool loadScreensInBackground = true;
    std::vector<PropertyOverride> propertyOverrides;

    // For tools that open the project; the program itself goes without them
    AsciiString debuggerConfigFile = "xml/ComponentDebuggerSettings.xml";
    int profilerLayerOverride = -1;
    bool useProfilerScreen = false;

    bool heatMapsEnabled = false;
    std::vector<HeatMapInfo> heatMaps;
    AsciiString saveFilePath; // of heat maps
};
}
