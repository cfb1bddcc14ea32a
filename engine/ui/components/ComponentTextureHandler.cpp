/*
 * Finds and holds the texture behind a picture's name, together with the area of that texture
 * which the picture fills. Setters compare the old and new values and only set a mark; the owner
 * asks NeedsReload and then calls Load, which drops the old picture and looks the name up afresh.
 * A texture handed in directly takes the place of the named one and blocks reloading until it is
 * released, replaced by null or a name changes. GetSize and MapTexCoords hide from the owner
 * whether the picture is a whole texture, a padded one or a frame.
 */
#include "engine/ui/components/ComponentTextureHandler.h"

#include "engine/core/Log.h"
#include "engine/core/MathHelpers.h"
#include "engine/core/Path.h"
#include "engine/ui/core/Component.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
// Defined here because the header only declares TextureAtlas, while destroying the pointer to it
// may need the full type.
ComponentTextureHandler::ComponentTextureHandler() = default;
ComponentTextureHandler::~ComponentTextureHandler() = default;

void ComponentTextureHandler::SetTextureName(const AsciiString& name)
{
    const AsciiString path = PathNormalize(name);
    const int mark = path.IndexOf('#');
    // "menu#button" sets atlas "menu" and frame "button". Without a "#" the atlas name stays, as
    // it may have been set separately.
    if (mark >= 0)
        ChangeName(atlasName, path.Substring(0, size_t(mark)));
    ChangeName(textureName, mark >= 0 ? path.Substring(size_t(mark) + 1) : path);
}

void ComponentTextureHandler::SetTextureAtlasName(const AsciiString& name)
{
    ChangeName(atlasName, PathNormalize(name));
}

void ComponentTextureHandler::ChangeName(AsciiString& setting, const AsciiString& value)
{
    // A different name ends the use of a given texture; setting the same name again keeps it. This
    // must be compared before Change overwrites the setting.
    isGiven &= setting == value;
    Change(setting, value);
}

// A loaded atlas means that the name belongs to a frame, even if it ends in ".svg".
bool ComponentTextureHandler::IsVectorImage() const { return !atlas && textureName.EndsWith(".svg"); }

// Keeps a texture that is a little too large, so that a shrinking component isn't rasterised in every frame.
void ComponentTextureHandler::SetDrawingSize(Vector2 pixels)
{
    if (!textureName.EndsWith(".svg"))
        return;
    constexpr float Largest = 4096;
    const Vector2 wanted = {Clamp(std::round(std::abs(pixels.x)), 0, Largest),
                            Clamp(std::round(std::abs(pixels.y)), 0, Largest)};
    // Made for 120 pixels, a drawing serves needs from 80 to 120, as 80 * 1.5 = 120. At 121 it
    // would be blurred and at 79 it is too large, so both cause a reload. Both axes must fit.
    const auto serves = [](float made, float needed) { return made >= needed && made <= needed * 1.5f; };
    if (serves(drawingSize.x, wanted.x) && serves(drawingSize.y, wanted.y))
        return;
    needsReload = true;
    // Changes only along with the mark, so that later sizes are compared with the size that was
    // last asked for, not with each small step.
    drawingSize = wanted;
}

void ComponentTextureHandler::SetTexture(SmartPtr<Texture2D> newTexture)
{
    // Must come first, as it clears both the texture and isGiven.
    Release();
    texture = std::move(newTexture);
    isGiven = bool(texture);
    // Has no effect while a texture is given, because NeedsReload then returns false. After a null
    // it brings back the named picture.
    MarkForReload();
}

bool ComponentTextureHandler::NeedsReload() const
{
    const int downScale = UserInterfaceManager::GetInstance().GetTextures().GetDownScale();
    // A picture loaded at down scale 2 is reloaded once the screen uses 1. The value 0 excludes
    // pictures that were never loaded by name.
    return !isGiven && (needsReload || (loadedDownScale != 0 && loadedDownScale != downScale));
}

void ComponentTextureHandler::Release()
{
    // Names and options are kept, and no reload is requested; callers that want one must set the
    // mark themselves.
    loadedDownScale = 0;
    isGiven = false;
    texture.Reset();
    atlas.Reset();
    frame = {0, 0, 1, 1};
    frameSize = {};
}

bool ComponentTextureHandler::Load(const Component& owner)
{
    const SmartPtr<Texture2D> formerTexture = texture; // keeps it in memory, so that shared data isn't loaded again
    const SmartPtr<TextureAtlas> formerAtlas = atlas;
    // Cleared even if the load then fails, so that a missing picture isn't searched for in every
    // update.
    needsReload = false;
    Release();
    if (textureName.IsEmpty())
        return false;
    UITextures& textures = UserInterfaceManager::GetInstance().GetTextures();
    loadedDownScale = textures.GetDownScale();
    // The order decides: "@" names come first, then atlas frames, and only then drawings or files.
    // When LoadFrame fails, atlas is still null, which IsVectorImage depends on.
    if (textureName.StartsWith("@"))
        texture = textures.FindDrawnTexture(textureName.Substring(1));
    else if (!LoadFrame())
        texture = IsVectorImage()
                      ? textures.GetDrawingTexture(textureName, uint32_t(drawingSize.x), uint32_t(drawingSize.y), wraps)
                      : textures.Get(textureName, rescaleMode, noMipMaps, wraps);

    // A component's drawn picture may not exist yet, and a drawing of size zero has nothing to
    // rasterise; neither is reported as missing.
    const bool isExpected = !textureName.StartsWith("@") && !(IsVectorImage() && drawingSize == Vector2::Zero);
    if (!texture && isExpected)
        LogOnce("{0}: there is no picture \"{1}\"", owner.GetFullPath(),
                atlasName.IsEmpty() ? textureName : atlasName + "#" + textureName);
    if (texture && !atlas)
    {
        // A padded picture fills only part of its texture.
        const IntRectangle content = texture->GetDescriptor().ContentRectangle();
        const Vector2 whole = {float(texture->GetWidth()), float(texture->GetHeight())};
        // A picture of 100 x 60 pixels at the top left of a 128 x 64 texture gets the area 0 to
        // 0.78125 across and 0 to 0.9375 down.
        frame = {float(content.left) / whole.x, float(content.top) / whole.y, float(content.right) / whole.x,
                 float(content.bottom) / whole.y};
    }
    return bool(texture);
}

bool ComponentTextureHandler::LoadFrame()
{
    if (atlasName.IsEmpty())
        return false;
    const SmartPtr<TextureAtlas> named = UserInterfaceManager::GetInstance().GetTextures().GetAtlas(atlasName);
    const AtlasNode* node = named ? named->FindByName(textureName) : nullptr;
    // Nothing has been changed up to here, so Load can go on to look for a file of that name.
    if (!node)
        return false;
    atlas = named;
    const TextureRegion region = node->GetRegion();
    texture = region.texture;
    frame = region.coordinates;
    frameSize = {float(region.width), float(region.height)};
    return true;
}

Vector2 ComponentTextureHandler::GetSize() const
{
    if (frameSize != Vector2::Zero || !texture)
        return frameSize;
    // The loaded picture may be reduced for low-resolution screens, and padded.
    const TextureDescriptor& loaded = texture->GetDescriptor();
    const IntRectangle content = loaded.ContentRectangle();
    // A picture of 200 x 100 that was loaded at half size still reports 200 x 100, so tiling
    // doesn't depend on the screen's resolution.
    return {std::max(float(loaded.nominalWidth), float(content.Width())),
            std::max(float(loaded.nominalHeight), float(content.Height()))};
}

Rectangle ComponentTextureHandler::MapTexCoords(Vector2 position, Vector2 size) const
{
    // For a frame that starts at 0.5 and is 0.25 wide, position 0.5 and size 0.5 become 0.625 and
    // 0.125.
    const Vector2 start = frame.Position() + position * frame.Size();
    const Vector2 extent = size * frame.Size();
    return Rectangle::FromSize(start.x, start.y, extent.x, extent.y);
}

AsciiString ComponentTextureHandler::DumpToString() const
{
    return Format("ComponentTextureHandler\n{\n  textureName = \"{0}\",\n  textureAtlasName = \"{1}\",\n  isLoaded = "
                  "{2},\n  isSvg = {3},\n}",
                  textureName, atlasName, int(bool(texture)), int(IsVectorImage()));
}
}
