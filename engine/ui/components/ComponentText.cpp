#include "engine/ui/components/ComponentText.h"

#include "engine/core/Log.h"
#include "engine/ui/core/RenderTargetRegion.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/text/FontSystem.h"
#include "engine/ui/text/NumberText.h"

#include <algorithm>
#include <cctype>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr const char* UseParentScreen = "< use parent screen >";
constexpr const char* UseDefault = "< use default >";
constexpr const char* NotFound = "STRING NOT FOUND";
constexpr const char* InOtherTable = "!! WRONG TABLE !!";

const RegisterComponentType<ComponentText, ComponentVisual> registration("ComponentText");

ScriptResult RefreshFontCache(Component*)
{
    FontSystem::GetInstance().RefreshFontCache();
    return ScriptResult::Continue;
}
const ScriptFunction refresh("RefreshFontCache", RefreshFontCache,
                             "@Function: RefreshFontCache()"
                             "@Description:  Clears out all glyphs in the Font Cache.\n\n");

// The text's appearance, which styles can set
constexpr std::string_view StyleProperties[] = {"radius",
                                                "fontName",
                                                "fontSize",
                                                "maxLines",
                                                "insideColour",
                                                "outsideColour",
                                                "verticalSpacing",
                                                "horizontalSpacing",
                                                "dropShadowStyle",
                                                "strokeSize",
                                                "strokeColour",
                                                "softShadowSize",
                                                "softShadowColour",
                                                "softShadowOffset",
                                                "innerGlowSize",
                                                "innerGlowColour",
                                                "bevelEnabled",
                                                "bevelSize",
                                                "bevelDepth",
                                                "bevelAzimuth",
                                                "bevelZenith",
                                                "bevelColourA",
                                                "bevelColourB",
                                                "alignment",
                                                "useGradient",
                                                "clip",
                                                "confineToHeight",
                                                "confineToWidth",
                                                "MaxArcDegrees",
                                                "useMetallicGradient",
                                                "metallicColourA",
                                                "metallicColourB",
                                                "metallicColourC",
                                                "metallicColourD",
                                                "marginsTop",
                                                "marginsBottom",
                                                "marginsLeft",
                                                "marginsRight",
                                                "alignToFontMeshBounds",
                                                "colourisation",
                                                "autoSizeWidthToText",
                                                "autoSizeHeightToText",
                                                "maxAutoSizeWidth",
                                                "useRenderTarget",
                                                "secondStrokeSize",
                                                "secondStrokeColour",
                                                "secondStrokeOffset"};

bool IsStyleProperty(std::string_view name)
{
    return std::any_of(std::begin(StyleProperties), std::end(StyleProperties),
                       [name](std::string_view own) { return EqualsNoCase(name, own); });
}
}

ComponentText::ComponentText() = default;

ComponentText::~ComponentText() = default;

// Its text

AsciiString ComponentText::GetStringTableName() const
{
    return localiseText ? ResolveStringTable(*this, stringTable) : AsciiString();
}

AsciiString ComponentText::ResolveStringTable(const Component& component, AsciiString name)
{
    if (name.IsEmpty() || name.EqualsNoCase(std::string_view(UseParentScreen)))
    {
        const ComponentScreen* screen = component.FindParentScreen();
        if (!screen)
            return name;
        name = screen->stringTable;
    }
    if (name.EqualsNoCase(std::string_view(UseParentScreen)) || name.EqualsNoCase(std::string_view(UseDefault)))
        return UserInterfaceManager::GetInstance().GetProjectInfo().defaultStringTable;
    return name;
}

std::string ComponentText::GetLocalisedText(const AsciiString& keyOrText, bool isKey) const
{
    if (!isKey || keyOrText.IsEmpty())
        return std::string(keyOrText.View());
    const AsciiString tableName = ResolveStringTable(*this, stringTable);
    const StringTable* table =
        tableName.IsEmpty() ? nullptr : UserInterfaceManager::GetInstance().GetStringTable(tableName);
    if (const AsciiString* found = table ? table->Find(keyOrText) : nullptr)
        return std::string(found->View());
    LogOnce("{0}: there is no text \"{1}\" in the string table \"{2}\"", GetFullPath(), keyOrText, tableName);
    const StringTable* other = UserInterfaceManager::GetInstance().GetDefaultStringTable();
    return table && other && other != table && other->Find(keyOrText) ? InOtherTable : NotFound;
}

std::string ComponentText::BuildDisplayText() const
{
    std::string shown = GetLocalisedText(text, localiseText);
    if (!valueType->IsEmpty() && *valueType != "Standard")
        return FormatNumberText(shown, *valueType, decimalPlaces);
    const auto change = [&shown](int (*convert)(int))
    { std::transform(shown.begin(), shown.end(), shown.begin(), [&](uint8_t c) { return char(convert(c)); }); };
    if (*charType == "Uppercase")
        change(std::toupper);
    else if (*charType == "Lowercase")
        change(std::tolower);
    return shown;
}

// Changes

void ComponentText::MarkTextDirty()
{
    needsRebake = true;
    if (target)
        target->MarkNeedsRedraw();
    MarkDrawingDirty();
    Wake();
}

void ComponentText::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (&property == &enabled && !IsEnabled())
        target.reset();
    const auto isAnyOf = [&property](const auto&... candidates) { return ((&property == &candidates) || ...); };
    if (isAnyOf(position, scale, rotation, colour)) // moving or fading doesn't change the letters
        return;
    if (&property == &colourBoost)
        boost = UserInterfaceManager::GetInstance().CreateAddColourValues(colourBoost);
    else if (isAnyOf(text, localiseText, stringTable, valueType, decimalPlaces, charType, loadTextAsync, width,
                     height) ||
             IsStyleProperty(property.GetName().Get()))
        MarkTextDirty();
    if (IsLoaded() && isAnyOf(localiseText, stringTable))
        MarkDataBindingsDirty();
}

bool ComponentText::AcceptsStyleProperty(const AsciiString& name) const
{
    return ComponentVisual::AcceptsStyleProperty(name) || IsStyleProperty(name);
}

bool ComponentText::GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const
{
    if (!key.EqualsNoCase(std::string_view("textAlignment")))
        return ComponentVisual::GetDropDownValues(key, values);
    for (const char* value : {"TopLeft", "TopCenter", "TopRight", "CenterLeft", "CenterCenter", "CenterRight",
                              "BottomLeft", "BottomCenter", "BottomRight", "TextBox"})
        values.emplace_back(value);
    return true;
}

// Drawing

void ComponentText::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    if (needsRebake)
        Bake(loadTextAsync);
}

void ComponentText::RefreshText()
{
    if (needsRebake)
        Bake(false);
}

Vector2 ComponentText::GetTextOffset() const
{
    if (IsOnArc())
        return Vector2{width, height} / 2 - GetOriginOffset();
    Vector2 corner{float(marginsLeft), float(marginsTop)};
    const IntRectangle bounds =
        box && (autoSizeWidthToText || autoSizeHeightToText) ? box->GetBounds() : IntRectangle();
    if (autoSizeWidthToText)
        corner.x -= float(bounds.left);
    if (autoSizeHeightToText)
        corner.y -= float(bounds.top);
    else if (!alignToFontMeshBounds && box)
    {
        const TextAlignment words = GetAlignment();
        const float room = std::max(height - float(marginsTop + marginsBottom), 1.0f) - float(box->GetTextHeight());
        if (words.vertical == VerticalAlignment::Bottom)
            corner.y += room;
        else if (words.vertical == VerticalAlignment::Centre ||
                 (words.vertical == VerticalAlignment::None && words.isInputField))
            corner.y += room / 2;
    }
    return corner - GetOriginOffset();
}

// A text that doesn't clip may extend beyond its parent, but not beyond whatever clips the parent.
const ClipRegion& ComponentText::GetTextClip() const
{
    if (clipsChildren)
        return GetOwnClipRegion();
    const ClipRegion& region = Component::GetClipRegion();
    const auto* parent = GameCore::Cast<ComponentVisual>(GetUIParent());
    return parent && &region == &parent->GetOwnClipRegion() ? parent->Component::GetClipRegion() : region;
}

void ComponentText::Render(DrawList& list)
{
    if (!loadTextAsync)
        RefreshText();
    const ClipRegion& region = GetTextClip();
    if (!box || box->GetLines().empty() || region.IsEmpty() || GetDerivedColour().Alpha() == 0 || width <= 0 ||
        height <= 0)
        return;
    if (useRenderTarget && !IsOnArc() && RenderThroughTarget(list))
        return;
    target.reset();
    const TextPlacement placement{GetWorldTransform(), GetTextOffset(), &region,
                                  GetDerivedColour(),  boost,           snapTextToPixel};
    box->Draw(list, placement);
}

// Draws the text via a texture of the component's size on the screen. Returns false if there is none.
bool ComponentText::RenderThroughTarget(DrawList& list)
{
    if (!target)
        target = std::make_unique<RenderTargetRegion>();
    const float pixels = FontSystem::GetInstance().GetScale();
    target->SetRect({0, 0, int(std::round(pixels * width)), int(std::round(pixels * height))});
    if (target->NeedsRedraw())
    {
        TextPlacement placement;
        placement.transform = TaggedMatrix(Matrix44::Scale({pixels, pixels, 1}));
        placement.offset = GetTextOffset() + GetOriginOffset();
        DrawList letters;
        box->Draw(letters, placement);
        if (!target->Render([&letters] { letters.Draw(); }))
            return false;
    }
    RenderOutline(list, {target->GetTexture(), BlendMode::Alpha, boost});
    return true;
}
}
