/*
 * Cuts triangles to a polygon that may be concave. Start puts the polygon's corners in
 * counter-clockwise order and splits it into convex pieces, because cutting along one edge after
 * the other works just for those. Clip then cuts each triangle by each piece and collects the
 * remains as new triangles. Call End after each slot, so that clipping stops after the last one
 * concerned.
 */
#include "platform/skeleton/Clipper.h"

#include <algorithm>
#include <array>

namespace Skeletal
{

namespace
{

// Twice the area, positive when the corners turn counter-clockwise.
float Turn(Point a, Point b, Point c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

bool IsConvex(const std::vector<Point>& polygon)
{
    // Expects counter-clockwise corners, where a negative turn is a dent. Corners on a straight
    // line pass.
    for (size_t i = 0, count = polygon.size(); i < count; ++i)
        if (Turn(polygon[i], polygon[(i + 1) % count], polygon[(i + 2) % count]) < 0)
            return false;
    return true;
}

// Whether the triangle at this corner contains no other corner
bool IsEar(const std::vector<Point>& polygon, size_t corner)
{
    const size_t count = polygon.size(), before = (corner + count - 1) % count, after = (corner + 1) % count;
    const Point a = polygon[before], b = polygon[corner], c = polygon[after];
    if (Turn(a, b, c) < 0)
        return false;
    for (size_t i = 0; i < count; ++i)
    {
        const Point p = polygon[i];
        // A corner on the triangle's edge counts as inside, too.
        if (i != before && i != corner && i != after && Turn(a, b, p) >= 0 && Turn(b, c, p) >= 0 && Turn(c, a, p) >= 0)
            return false;
    }
    return true;
}

}

void Clipper::Start(const Skeleton& skeleton, int slot, const Attachment& polygon)
{
    // While one polygon is active, another is ignored.
    if (IsClipping() || polygon.vertices.size() < 3)
        return;
    lastSlot = polygon.lastClipped;
    pieceCorners.clear();
    pieceSizes.clear();

    rest.resize(polygon.GetVertexCount());
    skeleton.ComputeVertices(slot, polygon, rest.data());
    float area = 0;
    // Adds up a fan of triangles from the first corner. Parts outside a concave polygon count
    // negative and cancel out. A square with sides of 2 gives 4 + 4 = 8, twice its area.
    for (size_t i = 2; i < rest.size(); ++i)
        area += Turn(rest[0], rest[i - 1], rest[i]);
    // IsConvex, IsEar and CutTriangle take the left of an edge as the inner side.
    if (area < 0) // drawn clockwise, or mirrored
        std::reverse(rest.begin(), rest.end());

    // Cuts off one corner per turn: five corners become a triangle and a rest of four, which is
    // split again if it isn't convex.
    while (rest.size() > 3 && !IsConvex(rest))
    {
        size_t corner = 0;
        // If no earlier corner is an ear, this stops at the last one, which is cut off untested,
        // so the outer loop still ends.
        while (corner + 1 < rest.size() && !IsEar(rest, corner))
            ++corner;
        const size_t count = rest.size();
        AddPiece(std::array{rest[(corner + count - 1) % count], rest[corner], rest[(corner + 1) % count]});
        rest.erase(rest.begin() + std::ptrdiff_t(corner));
    }
    AddPiece(rest);
}

void Clipper::AddPiece(std::span<const Point> corners)
{
    pieceCorners.insert(pieceCorners.end(), corners.begin(), corners.end());
    pieceSizes.push_back(corners.size());
}

void Clipper::End(int slot)
{
    if (slot == lastSlot)
        End();
}

void Clipper::Clip(std::span<const Point> vertices, std::span<const Point> textureCoordinates,
                   std::span<const uint16_t> indices)
{
    points.clear();
    coordinates.clear();
    triangles.clear();
    size_t firstCorner = 0;
    // A triangle that reaches into two pieces leaves a separate shape in each.
    for (const size_t size : pieceSizes)
    {
        const std::span<const Point> piece = std::span(pieceCorners).subspan(firstCorner, size);
        firstCorner += size;
        for (size_t i = 0; i + 2 < indices.size(); i += 3)
        {
            shape.clear();
            for (size_t corner = i; corner < i + 3; ++corner)
                shape.push_back({vertices[indices[corner]], textureCoordinates[indices[corner]]});
            CutTriangle(piece);
            // Nothing of the triangle lies in this piece.
            if (shape.size() < 3)
                continue;
            const size_t first = points.size();
            for (const Vertex& vertex : shape)
            {
                points.push_back(vertex.point);
                coordinates.push_back(vertex.coordinate);
            }
            // The shape is convex, so a fan from its first corner fills it. Five corners from
            // index 10 give 10 11 12, 10 12 13 and 10 13 14.
            for (size_t corner = 2; corner < shape.size(); ++corner)
                for (size_t index : {first, first + corner - 1, first + corner})
                    triangles.push_back(uint16_t(index));
        }
    }
}

// Reduces `shape` to the part on the inner side of every edge.
void Clipper::CutTriangle(std::span<const Point> piece)
{
    for (size_t edge = 0; edge < piece.size() && !shape.empty(); ++edge)
    {
        const Point a = piece[edge], b = piece[(edge + 1) % piece.size()];
        cut.clear();
        for (size_t i = 0; i < shape.size(); ++i)
        {
            const Vertex &from = shape[i], &to = shape[(i + 1) % shape.size()];
            const float before = Turn(a, b, from.point), after = Turn(a, b, to.point);
            // Corners on the edge itself are kept.
            if (before >= 0)
                cut.push_back(from);
            if ((before >= 0) != (after >= 0))
            {
                // One value is negative and the other isn't, so the divisor can't be 0. With 3
                // before and -1 after, the edge is crossed at t = 0.75. The texture coordinate
                // uses the same t, so the picture stays in place.
                const float t = before / (before - after);
                const auto between = [t](Point p, Point q) {
                    return Point{p.x + (q.x - p.x) * t, p.y + (q.y - p.y) * t};
                };
                cut.push_back({between(from.point, to.point), between(from.coordinate, to.coordinate)});
            }
        }
        // The result is the input for the next edge.
        std::swap(shape, cut);
    }
}

}
