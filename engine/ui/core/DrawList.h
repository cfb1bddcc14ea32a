#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/Rectangle.h"
#include "engine/core/Vertex.h"
#include "engine/render/BlendState.h"
#include "engine/render/EffectPropertyValues.h"

#include <array>
#include <span>
#include <vector>

namespace Tavrel
{
class VertBatchLayer;

// A white rectangle that shows a part of a texture: four corners from the top left one, clockwise
std::array<Vertex, 4> MakeQuad(const Rectangle& place, const Rectangle& texture = {0, 0, 1, 1});

// What triangles are drawn with. All that agree in it, and don't lie over each other otherwise, become one draw.
struct DrawStyle
{
    SmartPtr<Texture2D> texture; // none for plain colours
    BlendMode blend = BlendMode::Alpha;
    SmartPtr<EffectPropertyValues> effect; // none for plain pictures

    bool operator==(const DrawStyle&) const = default;
};

// What one component draws, in screen coordinates and from back to front. The interface keeps it and draws it again
// each frame, until the component says that it has changed.
class DrawList
{
public:
    void AddFan(std::span<const Vertex> outline, const DrawStyle& style);         // a convex outline
    void AddTriangles(std::span<const Vertex> triangles, const DrawStyle& style); // three vertices each
    std::span<Vertex> AddQuads(size_t count, const DrawStyle& style); // four corners each, for the caller to fill
    void AddCallback(Delegate<void()> draw); // what draws itself, each frame, between what lies below and above it
    void Clear();
    void Draw() const; // at once, but for callbacks: what is drawn into a texture is seldom drawn again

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
        Delegate<void()> callback;

        void AddTo(VertBatchLayer& layer, std::span<const Vertex> vertices, int sortKey = 0) const;
    };
    bool IsEmpty() const { return pieces.empty(); }
    size_t GetVertexCount() const { return vertices.size(); }
    Rectangle GetBounds() const; // of all vertices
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
