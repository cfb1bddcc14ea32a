/*
 * Writes four colours into the corners that the base class builds. Because the colours are part of
 * these vertices, a changed colour marks the clip as dirty.
 */
#include "engine/ui/components/ComponentQuad.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentQuad, ComponentVisual> registration("ComponentQuad");
}

void ComponentQuad::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    for (const Property<Colour>* corner : {&colourTopLeft, &colourTopRight, &colourBottomRight, &colourBottomLeft})
        if (&property == corner)
            MarkClipDirty();
}

void ComponentQuad::BuildQuadVertices(std::vector<Vertex>& corners) const
{
    ComponentVisual::BuildQuadVertices(corners);
    // Must have the same order as the base class's corners.
    const Colour colours[] = {colourTopLeft, colourTopRight, colourBottomRight, colourBottomLeft};
    for (size_t i = 0; i < corners.size(); ++i)
        corners[i].colour = colours[i].ToFloats();
}
}
