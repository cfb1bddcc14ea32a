/*
 * Keeps triangles in the component's own coordinates and draws them with a texture. Changes to the
 * texture coordinates and texture loads mark the list dirty, and the next Render rebuilds it
 * through BuildTriangles. Render then transforms, clips and tints a copy, so the stored list
 * survives moves and colour changes. Texture reloads happen in Update, which is why a new size or
 * file wakes the component.
 */
#include "engine/ui/components/ComponentTriangleList.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTriangleList, ComponentVisual> registration("ComponentTriangleList");
}

void ComponentTriangleList::AddQuad(std::vector<Vertex>& triangles, const Vertex& a, const Vertex& b, const Vertex& c,
                                    const Vertex& d)
{
    // The corners have to follow each other around the quad, because the diagonal from a to c
    // splits it into abc and acd.
    triangles.insert(triangles.end(), {a, b, c, a, c, d});
}

void ComponentTriangleList::MarkTrianglesDirty()
{
    areTrianglesDirty = true;
    MarkDrawingDirty();
}

// Loading

void ComponentTriangleList::OnLoaded()
{
    ComponentVisual::OnLoaded();
    // OnPropertyChanged ignores changes before loading, so the handler has to get both names here,
    // before LoadTexture.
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
    handler.Load(*this);
    // GetTexCoordRect maps through the handler, so vertices built for the former texture may no
    // longer fit.
    MarkTrianglesDirty();
}

void ComponentTriangleList::OnOutlineChanged()
{
    if (!IsLoaded())
        return;
    const Vector3 onScreen = GetWorldTransform().GetScale();
    handler.SetDrawingSize({onScreen.x * width, onScreen.y * height});
    if (handler.NeedsReload())
        Wake();
}

void ComponentTriangleList::OnFileChanged(const AsciiString& path)
{
    if (!handler.ComesFrom(path))
        return;
    handler.MarkForReload();
    Wake();
}

// Drawing

Vector2 ComponentTriangleList::InTexCoordUnits(Vector2 value) const
{
    const Vector2 range = texCoordRange;
    // A position of 64 in a range of 256 gives 0.25. A range of 0 gives 0 instead of a division by
    // zero.
    return {range.x == 0 ? 0 : value.x / range.x, range.y == 0 ? 0 : value.y / range.y};
}

Rectangle ComponentTriangleList::GetTexCoordRect() const
{
    return handler.MapTexCoords(GetTexCoordPos(), GetTexCoordSize());
}

void ComponentTriangleList::Render(DrawList& list)
{
    // The flag is cleared before building, so a MarkTrianglesDirty during the build counts for the
    // next Render.
    if (std::exchange(areTrianglesDirty, false))
    {
        triangles.clear();
        BuildTriangles(triangles);
    }
    static std::vector<Vertex> shown; // only used on the main thread
    static std::vector<Vertex> fan;
    shown.clear();
    const ClipRegion& clip = GetClipRegion();
    for (size_t first = 0; first + 2 < triangles.size(); first += 3)
    {
        fan.assign(triangles.begin() + ptrdiff_t(first), triangles.begin() + ptrdiff_t(first) + 3);
        GetWorldTransform().TransformVertices(fan);
        clip.ClipFan(fan);
        // Clipping can add corners: a triangle that ends up with five becomes three triangles, and
        // one with fewer than three corners disappears.
        for (size_t i = 2; i < fan.size(); ++i)
            shown.insert(shown.end(), {fan[0], fan[i - 1], fan[i]});
    }
    Tint(shown);
    if (!shown.empty())
        list.AddTriangles(shown, {handler.GetTexture(), BlendMode::Alpha, nullptr});
}

bool ComponentTriangleList::AcceptsStyleProperty(const AsciiString& name) const
{
    constexpr std::string_view Names[] = {"texture", "textureAtlas", "texCoordRange", "texCoordPos", "texCoordSize"};
    return ComponentVisual::AcceptsStyleProperty(name) ||
           std::any_of(std::begin(Names), std::end(Names),
                       [&](std::string_view accepted) { return name.EqualsNoCase(accepted); });
}
}
