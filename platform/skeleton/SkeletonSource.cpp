/*
 * Gives regions and meshes their geometry, from their placements and the size of their parts in
 * the atlas. FitTo lays a grid over each part and moves it into the coordinates of the slot's
 * bone; if bones are to bend it, BendMesh then replaces the vertices by influences. Attachments
 * and placements share their indices. AttachTo comes last because it needs the finished
 * coordinates.
 */
#include "platform/skeleton/SkeletonSource.h"

#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonSourceReader.h"

#include <algorithm>
#include <cmath>

namespace Skeletal
{

std::optional<SkeletonSource> SkeletonSource::Read(std::string_view text, std::string& error)
{
    return SkeletonSourceReader(text).Read(error);
}

bool SkeletonSource::FitTo(const Atlas& atlas, std::string& error)
{
    for (size_t i = 0; i < data.attachments.size(); ++i)
    {
        Attachment& attachment = data.attachments[i];
        if (attachment.kind == Attachment::Kind::Clipping)
            continue;
        const Placement& placement = placements[i];
        const int index = atlas.Find(attachment.part);
        if (index < 0)
        {
            error = "the drawing has no part \"" + attachment.part + '"';
            return false;
        }
        const Atlas::Part& part = atlas.parts[size_t(index)];
        const float angle = placement.place.rotation * 0.017453292f;
        const float cosine = std::cos(angle), sine = std::sin(angle);
        // Without a grid there is one cell, with 4 vertices and 2 triangles.
        const int columns = std::max(placement.columns, 1), rows = std::max(placement.rows, 1);
        attachment.vertices.clear();
        attachment.coordinates.clear();
        attachment.triangles.clear();
        for (int row = 0; row <= rows; ++row)
        {
            for (int column = 0; column <= columns; ++column)
            {
                const Point coordinate{float(column) / float(columns), float(row) / float(rows)};
                // The size is in pixels, left in units: 80 pixels at 2 per unit with left -20
                // reach from -20 to 20.
                const float x = (part.left + coordinate.x * part.width / part.pixelsPerUnit) * placement.place.scaleX;
                const float y = (part.top + coordinate.y * part.height / part.pixelsPerUnit) * placement.place.scaleY;
                attachment.coordinates.push_back(coordinate);
                // Turned while y still points down, then flipped, so that clockwise angles come
                // out right.
                attachment.vertices.push_back({(x * cosine - y * sine + placement.place.x) * scale,
                                               -(x * sine + y * cosine + placement.place.y) * scale});
            }
        }
        for (int row = 0; row < rows; ++row)
        {
            for (int column = 0; column < columns; ++column)
            {
                // With 2 columns a row has 3 vertices, so the second cell gives the triangles 1 2
                // 5 and 5 4 1.
                const int corner = row * (columns + 1) + column, below = corner + columns + 1;
                for (int vertex : {corner, corner + 1, below + 1, below + 1, below, corner})
                    attachment.triangles.push_back(uint16_t(vertex));
            }
        }
        if (!placement.bones.empty())
            BendMesh(attachment, placement);
    }
    return data.AttachTo(atlas, error);
}

// Each vertex follows the nearest bone, and near a joint also the next one a little, so that the mesh bends like a
// hose.
void SkeletonSource::BendMesh(Attachment& mesh, const Placement& placement) const
{
    // A new skeleton stands in the setup pose, so the influences are measured there.
    const Skeleton skeleton(data);
    std::vector<Point> points(mesh.vertices.size());
    // Old influences have to go first, or ComputeVertices would use them and not the new vertices.
    mesh.influenceCounts.clear();
    mesh.influences.clear();
    skeleton.ComputeVertices(placement.slot, mesh, points.data());

    const std::vector<int>& bones = placement.bones;
    for (const Point& point : points)
    {
        float along = 0, nearest = INFINITY; // position on the chain; each bone is 1 long
        for (size_t i = 0; i < bones.size(); ++i)
        {
            const Point from = skeleton.GetPosition(bones[i]);
            // The last bone has no successor, so it repeats the step that led to it. A lone bone
            // has no length.
            const Point before = skeleton.GetPosition(bones[i > 0 ? i - 1 : 0]);
            const Point to = i + 1 < bones.size() ? skeleton.GetPosition(bones[i + 1])
                                                  : Point{from.x * 2 - before.x, from.y * 2 - before.y};
            const float dx = to.x - from.x, dy = to.y - from.y;
            // The squared length, kept above 0 because the next line divides by it.
            const float length = std::max(dx * dx + dy * dy, 1e-6f);
            const float t = std::clamp(((point.x - from.x) * dx + (point.y - from.y) * dy) / length, 0.0f, 1.0f);
            const float distance = std::hypot(from.x + dx * t - point.x, from.y + dy * t - point.y);
            if (distance < nearest)
            {
                nearest = distance;
                along = float(i) + t;
            }
        }
        // A bone rules alone at its middle and shares equally at a joint. Of 3 bones, along 1.5
        // gives bone 1 alone, 1.75 gives bone 2 a share of about 0.16, and 2 gives each half.
        const float middle = std::clamp(along - 0.5f, 0.0f, float(bones.size() - 1));
        const size_t first = std::min(size_t(middle), bones.size() - 1);
        const float t = middle - float(first);
        const float share = t * t * (3 - 2 * t);
        uint8_t count = 0;
        for (auto [index, weight] : {std::pair{first, 1 - share}, {first + 1, share}})
        {
            // At the end of the chain first + 1 is no valid index, but its share is 0, so it is
            // skipped before use.
            if (weight <= 0)
                continue;
            mesh.influences.push_back({bones[index], skeleton.ToBone(bones[index], point), weight});
            ++count;
        }
        mesh.influenceCounts.push_back(count);
    }
    // The influences hold the positions now, and GetVertexCount goes by the counts.
    mesh.vertices.clear();
}

}
