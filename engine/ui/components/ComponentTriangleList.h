#pragma once

#include "engine/ui/components/ComponentTextureHandler.h"
#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Base of components that draw triangles, plain or textured.
class ComponentTriangleList : public ComponentVisual
{
public:
    Property<AsciiString> texture{this, "texture"};
    Property<AsciiString> textureAtlas{this, "textureAtlas"};
    // The size of the whole picture, in the units of texCoordPos and texCoordSize
    Property<Vector2> texCoordRange{this, "texCoordRange", Vector2::One};
    Property<Vector2> texCoordPos{this, "texCoordPos"};
    Property<Vector2> texCoordSize{this, "texCoordSize", Vector2::One};

    Rectangle GetTexCoordRect() const override;
    void Render(DrawList& list) override;
    void Update(float seconds) override;
    bool AcceptsStyleProperty(const AsciiString& name) const override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnFileChanged(const AsciiString& path) override;

protected:
    void OnOutlineChanged() override;
    // Three vertices each, in the component's own coordinates
    virtual void BuildTriangles(std::vector<Vertex>& /*triangles*/) {}
    static void AddQuad(std::vector<Vertex>& triangles, const Vertex& a, const Vertex& b, const Vertex& c,
                        const Vertex& d);
    void MarkTrianglesDirty();

    virtual Vector2 GetTexCoordPos() const { return InTexCoordUnits(texCoordPos); }
    virtual Vector2 GetTexCoordSize() const { return InTexCoordUnits(texCoordSize); }

private:
    Vector2 InTexCoordUnits(Vector2 value) const;
    void LoadTexture();

    ComponentTextureHandler handler;
    std::vector<Vertex> triangles;
    bool areTrianglesDirty = true;
};
}
