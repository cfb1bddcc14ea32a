/*
 * Declares a rectangle whose four colours go into its vertices, so they take effect when the
 * corners are built and not in Render.
 */
#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A plain rectangle with a colour for each corner.
class ComponentQuad : public ComponentVisual
{
public:
    Property<Colour> colourTopLeft{this, "colourTopLeft", ColourWhite};
    Property<Colour> colourTopRight{this, "colourTopRight", ColourWhite};
    Property<Colour> colourBottomRight{this, "colourBottomRight", ColourWhite};
    Property<Colour> colourBottomLeft{this, "colourBottomLeft", ColourWhite};

    void Render(DrawList& list) override { RenderOutline(list, {}); }
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    // Keeps the corners of the base class and replaces just their colours.
    void BuildQuadVertices(std::vector<Vertex>& corners) const override;
};
}
