#pragma once

#include "engine/ui/components/ComponentTextureHandler.h"
#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Base of components that draw free shapes, filled with a picture or a colour. It has no triangles itself.
class ComponentTriangleList : public ComponentVisual
{
public:
    ComponentTriangleList() { SetBuildsOwnClip(); }

    Property<AsciiString> texture{this, "texture"};
    Property<AsciiString> textureAtlas{this, "textureAtlas"};
    Property<Vector2> texCoordRange{this, "texCoordRange", Vector2::One}; // the unit of the next two
    Property<Vector2> texCoordPos{this, "texCoordPos"};
    Property<Vector2> texCoordSize{this, "texCoordSize", Vector2::One};

    void MarkTrianglesDirty(); // they are built again before they are drawn

    virtual Vector2 GetTexCoordPos() const; // of the part of the picture that is used, from 0 to 1
    virtual Vector2 GetTexCoordSize() const;
    Rectangle GetTexCoordRect() const override; // the same in the texture, for the triangles' corners

    void Render(DrawList& list) override;
    void Update(float seconds) override;
    bool AcceptsStyleProperty(const AsciiString& name) const override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    // Three corners for each triangle, in the component's own coordinates
    virtual void BuildTriangles(std::vector<Vertex>& /*triangles*/) {}
    static void AddQuad(std::vector<Vertex>& triangles, const Vertex& a, const Vertex& b, const Vertex& c,
                        const Vertex& d);

private:
    void LoadTexture();
    Vector2 InTexCoordUnits(Vector2 value) const;

    ComponentTextureHandler handler;
    std::vector<Vertex> triangles;
    bool areTrianglesDirty = true;
};
}
