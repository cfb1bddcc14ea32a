#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/Rectangle.h"
#include "engine/core/Vertex.h"
#include "engine/render/BlendState.h"
#include "engine/render/EffectPropertyValues.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace Tavrel
{
class VertBatchLayer;

// A white rectangle with a part of a texture: four corners clockwise from the top left
std::array<Vertex, 4> MakeQuad(const Rectangle& place, const Rectangle& texture = {0, 0, 1, 1});

// What triangles are drawn with. Those of the same style are combined into one draw call, if nothing between them
// overlaps.
struct DrawStyle
{
    SmartPtr<Texture2D> texture; // null for plain colours
    BlendMode blend = BlendMode::Alpha;
    SmartPtr<EffectPropertyValues> effect; // null for the default effect

    bool operator==(const DrawStyle&) const = default;
};

// What a component draws, in screen coordinates from back to front. The interface keeps it and draws it in each frame
// until the component reports a change.
class DrawList
{
public:
    void AddFan(std::span<const Vertex> outline, const DrawStyle& style);         // a convex outline
    void AddTriangles(std::span<const Vertex> triangles, const DrawStyle& style); // three vertices each
    std::span<Vertex> AddQuads(size_t count, const DrawStyle& style); // four corners each, to be filled by the caller
    void AddCallback(Delegate<void()> draw); // calls the function in each frame, at this place in the order
    void Clear();
    void Draw() const; // draws everything except callbacks

    enum class Shape : uint8_t
    {
        Triangles,
        Quads,
        Fan
    };
    struct Piece
    {
        DrawStyle style;
        uint32_t firstVertex = 0;
        uint32_t vertexCount = 0;
        Shape shape = Shape::Triangles;
        std::shared_ptr<const Delegate<void()>> callback; // of a piece that draws itself

        void AddTo(VertBatchLayer& layer, std::span<const Vertex> vertices, int sortKey = 0) const;
    };
    bool IsEmpty() const { return pieces.empty(); }
    size_t GetVertexCount() const { return vertices.size(); }
    Rectangle GetBounds() const; // bounds of all vertices
    std::span<const Piece> GetPieces() const { return pieces; }
    std::span<const Vertex> GetVertices(const Piece& piece) const
    {
        return std::span(vertices).subspan(piece.firstVertex, piece.vertexCount);
    }

private:
    std::span<Vertex> Add(size_t count, const DrawStyle& style, Shape shape);

    std::vector<Vertex> vertices;
    std::vector<Piece> pieces;
};
}
