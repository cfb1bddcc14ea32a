/*
 * Draws a picture over a component's rectangle, stretched or tiled. Changed names and loading
 * options go to the handler, whose setters only mark the picture for reloading; the load itself
 * waits for LoadTextureIfReady, which updates call, as do loading and the first layout in certain
 * cases. FitPicture has to run before a load, because it hands over the wrapping and the raster
 * size. For drawing, the visible part is computed as a fraction of the whole picture, and the
 * handler then maps it to the texture's own coordinates.
 */
#include "engine/ui/components/ComponentTexture.h"

#include "engine/core/Format.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTexture, ComponentVisual> registration("ComponentTexture");

struct NamedBlendMode
{
    std::string_view name;
    BlendMode mode;
};
// Names are compared without regard to case. A name that isn't listed leaves the component's blend
// mode as it was.
constexpr NamedBlendMode BlendModes[] = {{"alpha", BlendMode::Alpha},
                                         {"none", BlendMode::Opaque},
                                         {"add", BlendMode::Additive},
                                         {"premultiplied", BlendMode::Premultiplied},
                                         {"usetextureblend", BlendMode::OfTexture}};
}

void ComponentTexture::OnLoaded()
{
    ComponentVisual::OnLoaded();
    // The atlas goes first, so that an atlas given inside the texture's name wins: with
    // textureAtlas "a" and texture "b#c", the handler ends up with atlas "b" and frame "c".
    handler.SetTextureAtlasName(textureAtlas);
    handler.SetTextureName(texture);
    handler.SetNoMipMaps(forceNoMipMaps);
    handler.SetRescaleMode(nonPow2RescaleMode->EqualsNoCase(std::string_view("Pad")) ? RescaleMode::Pad
                                                                                     : RescaleMode::Scale);
    ApplyBlendMode();
    ApplyColourBoost();
    if (loadTextureOnLoad)
        LoadTextureIfReady();
}

void ComponentTexture::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    const auto isAnyOf = [&property](const auto&... candidates) { return ((&property == &candidates) || ...); };

    // Handled even before loading. Whatever was written, the property afterwards reads "Pad" or
    // "Scale"; an unknown word counts as "Scale".
    if (&property == &nonPow2RescaleMode)
    {
        const bool isPadded = nonPow2RescaleMode->EqualsNoCase(std::string_view("Pad"));
        handler.SetRescaleMode(isPadded ? RescaleMode::Pad : RescaleMode::Scale);
        nonPow2RescaleMode = AsciiString(isPadded ? "Pad" : "Scale");
    }
    // Before loading there is nothing to refresh, as OnLoaded passes on the names, options, blend
    // mode and boost together.
    if (!IsLoaded())
        return;
    if (&property == &enabled && clearTextureOnDisable && !IsEnabled())
    {
        // Release alone doesn't ask for a new load, so the mark is needed for the picture to come
        // back through LoadTextureIfReady.
        handler.Release();
        handler.MarkForReload();
    }
    else if (&property == &texture)
        handler.SetTextureName(texture);
    else if (&property == &textureAtlas)
        handler.SetTextureAtlasName(textureAtlas);
    else if (&property == &forceNoMipMaps)
        handler.SetNoMipMaps(forceNoMipMaps);
    else if (&property == &uvWrapping)
        FitPicture();
    else if (&property == &blendMode)
        ApplyBlendMode();
    else if (&property == &colourBoost)
        ApplyColourBoost();
    else if (isAnyOf(texCoordPos, texCoordSize, texCoordRange, autoTilingEnabled, autoTilingKeepAspect, colourTopLeft,
                     colourTopRight, colourBottomRight, colourBottomLeft))
        MarkClipDirty();
}

std::optional<BlendMode> ComponentTexture::ParseBlendMode(const AsciiString& name)
{
    for (const NamedBlendMode& known : BlendModes)
        if (name.EqualsNoCase(known.name))
            return known.mode;
    return {};
}

// An empty or unknown name keeps the current mode, which starts as Alpha.
void ComponentTexture::ApplyBlendMode() { blend = ParseBlendMode(blendMode).value_or(blend); }

void ComponentTexture::ApplyColourBoost()
{
    boost = UserInterfaceManager::GetInstance().CreateAddColourValues(colourBoost);
}

// Loading

void ComponentTexture::Update(float seconds)
{
    // Loads before the base class updates, so that a new picture is already there in the same
    // update.
    LoadTextureIfReady();
    ComponentVisual::Update(seconds);
}

void ComponentTexture::FinishDeferredLoading() { LoadTextureIfReady(); }

// Rasterising a drawing takes long, so it waits for its final size.
void ComponentTexture::LoadTextureIfReady()
{
    // Texture files and atlas frames don't depend on the size on the screen and load at once; only
    // a drawing waits for isPlaced.
    if (handler.NeedsReload() && (isPlaced || !handler.IsVectorImage()))
        LoadTexture();
}

void ComponentTexture::LoadTexture()
{
    // FitPicture can mark the handler for reloading again. That is harmless here, since Load
    // clears the mark and uses the new values.
    FitPicture();
    handler.Load(*this);
    MarkClipDirty();
}

// Sets the size at which a drawing is rasterised: that on the screen. The texture only wraps if more than one copy of
// the picture is shown; otherwise colours from the opposite edges would show.
void ComponentTexture::FitPicture()
{
    const Vector2 start = GetTexCoordPos();
    const Vector2 shown = GetTexCoordSize();
    const auto isWithin = [](float value) { return value >= 0 && value <= 1; };
    // Never goes back to false: a picture that scrolls in and out of the range 0 to 1 would
    // otherwise change its wrapping, and so reload, each time. Position 0.5 with size 0.75 ends at
    // 1.25 and counts as repeated; a mirrored picture with position 1 and size -1 ends at 0 and
    // doesn't.
    isRepeated |= autoTilingEnabled || !isWithin(start.x) || !isWithin(start.y) || !isWithin(start.x + shown.x) ||
                  !isWithin(start.y + shown.y);
    handler.SetWrap(uvWrapping && isRepeated);

    const Vector3 onScreen = GetWorldTransform().GetScale();
    // When only a part is shown, the whole picture must be rasterised larger. A component 100 wide
    // at scale 2 that shows half of the picture (0.5) needs 200 / 0.5 = 400 pixels. Tiled pictures
    // use the component's full size, and a shown size of 0 must not reach the division.
    if (autoTilingEnabled || shown.x == 0 || shown.y == 0)
        handler.SetDrawingSize({onScreen.x * width, onScreen.y * height});
    else
        handler.SetDrawingSize({onScreen.x * width / shown.x, onScreen.y * height / shown.y});
}

void ComponentTexture::OnOutlineChanged()
{
    if (!IsLoaded())
        return; // loading uses the current size anyway
    FitPicture();
    // The first outline after loading sets isPlaced, and a drawing that was waiting for it loads
    // right here. Later changes of size only mark the handler, if at all, and leave the load to
    // Update.
    if (!std::exchange(isPlaced, true) && handler.IsVectorImage())
        LoadTextureIfReady();
    if (handler.NeedsReload())
        Wake();
}

void ComponentTexture::OnFileChanged(const AsciiString& path)
{
    // The path may be that of the texture or of its atlas.
    if (!handler.ComesFrom(path))
        return;
    handler.MarkForReload();
    Wake();
}

void ComponentTexture::SetTexture(SmartPtr<Texture2D> newTexture)
{
    // After a null the handler needs a reload by name, which the next update carries out.
    handler.SetTexture(std::move(newTexture));
    MarkClipDirty();
    Wake();
}

SmartPtr<GameCore::GameCoreEntity> ComponentTexture::Clone() const
{
    SmartPtr<GameCoreEntity> copy = ComponentVisual::Clone();
    // A texture from SetTexture isn't held in a property, so it is handed to the copy separately;
    // one loaded by name is not. The cast relies on the base class making a copy of this same
    // type.
    if (const SmartPtr<Texture2D> given = handler.GetGivenTexture(); copy && given)
        static_cast<ComponentTexture&>(*copy).SetTexture(given);
    return copy;
}

// Drawing

Vector2 ComponentTexture::InTexCoordUnits(Vector2 value) const
{
    const Vector2 range = texCoordRange;
    // With a range of 512, a position of 128 becomes 0.25. A range of 0 gives 0 instead of a
    // division by zero.
    return {range.x == 0 ? 0 : value.x / range.x, range.y == 0 ? 0 : value.y / range.y};
}

Vector2 ComponentTexture::GetTexCoordPos() const { return InTexCoordUnits(texCoordPos); }

Vector2 ComponentTexture::GetTexCoordSize() const
{
    const Vector2 picture = handler.GetSize();
    // Tiling needs the picture's size. Until that is known, texCoordSize applies as it does
    // without tiling.
    if (!autoTilingEnabled || picture.x <= 0 || picture.y <= 0)
        return InTexCoordUnits(texCoordSize);
    // A component 300 wide with a picture 100 wide shows 3 copies, however much the component is
    // scaled.
    if (!autoTilingKeepAspect)
        return {width / picture.x, height / picture.y};
    const TaggedMatrix& world = GetWorldTransform();
    const float unit = UserInterfaceManager::GetInstance().GetUniformLayoutScale();
    // Measures the sides after the world transform, so that scaling a component adds copies
    // instead of stretching them. Only the layout scale is taken out again: width 200 at world
    // scale 3 and layout scale 2, with a picture 100 wide, gives 600 / 100 / 2 = 3 copies.
    return {world.TransformDirection({width, 0, 0}).Length() / picture.x / unit,
            world.TransformDirection({0, height, 0}).Length() / picture.y / unit};
}

Rectangle ComponentTexture::GetTexCoordRect() const
{
    return handler.MapTexCoords(GetTexCoordPos(), GetTexCoordSize());
}

void ComponentTexture::BuildQuadVertices(std::vector<Vertex>& corners) const
{
    ComponentVisual::BuildQuadVertices(corners);
    // The order must match that of the base class's corners, of which there may be at most four.
    const Colour colours[] = {colourTopLeft, colourTopRight, colourBottomRight, colourBottomLeft};
    for (size_t i = 0; i < corners.size(); ++i)
        corners[i].colour = colours[i].ToFloats();
}

void ComponentTexture::Render(DrawList& list)
{
    if (handler.GetTexture())
        RenderOutline(list, GetDrawStyle());
}

bool ComponentTexture::AcceptsStyleProperty(const AsciiString& name) const
{
    // Properties missing here, such as uvWrapping, forceNoMipMaps and the corner colours, are
    // accepted only if the base class accepts them.
    constexpr std::string_view Names[] = {"texture",           "textureAtlas",          "blendMode",
                                          "texCoordRange",     "texCoordPos",           "texCoordSize",
                                          "depthFunc",         "clearTextureOnDisable", "loadTextureOnLoad",
                                          "autoTilingEnabled", "autoTilingKeepAspect",  "colourBoost"};
    return ComponentVisual::AcceptsStyleProperty(name) ||
           std::any_of(std::begin(Names), std::end(Names),
                       [&](std::string_view accepted) { return name.EqualsNoCase(accepted); });
}

AsciiString ComponentTexture::DumpHead() const
{
    return Format("Texture Handler: {0},\n{1}  AbsoluteColour: {2},\n", handler.DumpToString(),
                  ComponentVisual::DumpHead(), PropertyValueToString(GetDerivedColour()));
}
}
