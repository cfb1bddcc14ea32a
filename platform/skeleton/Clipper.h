#pragma once

#include "platform/skeleton/Skeleton.h"

namespace Skeletal
{

// Clips the triangles of some slots to a polygon: from the slot with the polygon to the last one that the polygon
// names.
class Clipper
{
public:
    void Start(const Skeleton& skeleton, int slot, const Attachment& polygon);
    void End(int slot); // call it after drawing each slot; the last clipped one ends the clipping
    void End() { pieceSizes.clear(), lastSlot = -1; }
    bool IsClipping() const { return lastSlot >= 0; }

    // What remains is in `points`, `coordinates` and `triangles`.
    void Clip(std::span<const Point> vertices, std::span<const Point> textureCoordinates,
              std::span<const uint16_t> indices);

    std::vector<Point> points;
    std::vector<Point> coordinates;
    std::vector<uint16_t> triangles;

private:
    struct Vertex
    {
        Point point, coordinate;
    };

    void AddPiece(std::span<const Point> corners);
    void CutTriangle(std::span<const Point> piece);

    // The polygon in convex pieces, counter-clockwise, one after the other
    std::vector<Point> pieceCorners;
    std::vector<size_t> pieceSizes;
    std::vector<Point> rest; // the part that hasn't been cut into pieces yet
    std::vector<Vertex> shape, cut;
    int lastSlot = -1;
};

}
