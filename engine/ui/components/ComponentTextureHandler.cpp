#include "engine/ui/components/ComponentTextureHandler.h"

#include "engine/core/Format.h"
#include "engine/core/Path.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
void ComponentTextureHandler::SetTextureName(const AsciiString& name)
{
    const AsciiString path = PathNormalize(name);
    const int mark = path.IndexOf('#');
    if (mark >= 0)
        Change(atlasName, path.Substring(0, size_t(mark)));
    Change(textureName, mark >= 0 ? path.Substring(size_t(mark) + 1) : path);
}

void ComponentTextureHandler::SetTextureAtlasName(const AsciiString& name) { Change(atlasName, PathNormalize(name)); }

bool ComponentTextureHandler::IsVectorImage() const { return atlasName.IsEmpty() && textureName.EndsWith(".svg"); }

void ComponentTextureHandler::SetDrawingSize(Vector2 pixels)
{
    const Vector2 whole = {std::round(std::abs(pixels.x)), std::round(std::abs(pixels.y))};
    if (IsVectorImage())
        Change(drawingSize, whole);
}

void ComponentTextureHandler::SetTexture(SmartPtr<Texture2D> newTexture)
{
    Release();
    texture = std::move(newTexture);
    needsReload = false;
}

void ComponentTextureHandler::Release()
{
    texture.Reset();
    frame = {0, 0, 1, 1};
    frameSize = {};
}

bool ComponentTextureHandler::Load()
{
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    needsReload = false;
    Release();
    if (textureName.IsEmpty())
        return false;
    if (textureName.StartsWith("@"))
        texture = manager.FindDrawnTexture(textureName.Substring(1));
    else
        texture = manager.GetTexture(textureName, rescaleMode, noMipMaps, wraps);

    if (texture && frameSize == Vector2::Zero)
    {
        // A padded picture fills only a part of its texture.
        const IntRectangle content = texture->GetDescriptor().ContentRectangle();
        const Vector2 whole = {float(texture->GetWidth()), float(texture->GetHeight())};
        frame = {float(content.left) / whole.x, float(content.top) / whole.y, float(content.right) / whole.x,
                 float(content.bottom) / whole.y};
    }
    return bool(texture);
}

Vector2 ComponentTextureHandler::GetSize() const
{
    if (frameSize != Vector2::Zero || !texture)
        return frameSize;
    return {float(texture->GetWidth()), float(texture->GetHeight())};
}

Rectangle ComponentTextureHandler::MapTexCoords(Vector2 position, Vector2 size) const
{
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
