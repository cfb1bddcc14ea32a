#include "engine/ui/components/ComponentTriangleList.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTriangleList, ComponentVisual> registration("ComponentTriangleList");
}

void ComponentTriangleList::MarkTrianglesDirty()
{
    areTrianglesDirty = true;
    MarkDrawingDirty();
}

void ComponentTriangleList::AddQuad(std::vector<Vertex>& triangles, const Vertex& a, const Vertex& b, const Vertex& c,
                                    const Vertex& d)
{
    triangles.insert(triangles.end(), {a, b, c, a, c, d});
}

// Each triangle is cut at the component's own outline, unless it lets its children over it; what is left is convex.
void ComponentTriangleList::Render(DrawList& list)
{
    if (std::exchange(areTrianglesDirty, false))
    {
        triangles.clear();
        BuildTriangles(triangles);
    }
    const DrawStyle style{handler.GetTexture(), BlendMode::Alpha, {}};
    for (size_t first = 0; first + 3 <= triangles.size(); first += 3)
        RenderShape(list, std::span(triangles).subspan(first, 3), style, GetClipRegion());
}

// The picture

void ComponentTriangleList::OnLoaded()
{
    ComponentVisual::OnLoaded();
    handler.SetTextureAtlasName(textureAtlas);
    handler.SetTextureName(texture);
    LoadTexture();
}

void ComponentTriangleList::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &texture)
        handler.SetTextureName(texture);
    else if (&property == &textureAtlas)
        handler.SetTextureAtlasName(textureAtlas);
    else if (&property == &texCoordPos || &property == &texCoordSize || &property == &texCoordRange)
        MarkTrianglesDirty();
}

void ComponentTriangleList::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    if (handler.NeedsReload())
        LoadTexture();
}

void ComponentTriangleList::LoadTexture()
{
    const Vector3 onScreen = GetWorldTransform().GetScale();
    handler.SetDrawingSize({onScreen.x * width, onScreen.y * height});
    handler.Load();
    MarkTrianglesDirty();
}

Vector2 ComponentTriangleList::InTexCoordUnits(Vector2 value) const
{
    const Vector2 range = texCoordRange;
    return {range.x == 0 ? 0 : value.x / range.x, range.y == 0 ? 0 : value.y / range.y};
}

Vector2 ComponentTriangleList::GetTexCoordPos() const { return InTexCoordUnits(texCoordPos); }

Vector2 ComponentTriangleList::GetTexCoordSize() const { return InTexCoordUnits(texCoordSize); }

Rectangle ComponentTriangleList::GetTexCoordRect() const
{
    return handler.MapTexCoords(GetTexCoordPos(), GetTexCoordSize());
}

bool ComponentTriangleList::AcceptsStyleProperty(const AsciiString& name) const
{
    constexpr std::string_view Names[] = {"texture", "textureAtlas", "texCoordRange", "texCoordPos", "texCoordSize"};
    return ComponentVisual::AcceptsStyleProperty(name) ||
           std::any_of(std::begin(Names), std::end(Names),
                       [&](std::string_view accepted) { return name.EqualsNoCase(accepted); });
}
}
