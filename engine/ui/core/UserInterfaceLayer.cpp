/*
 * Turns the draw lists of a layer's components into vertex batches and keeps these from frame to
 * frame. Draw first lets RenderChanged patch the changed components' vertices in place; if one no
 * longer fits, isMerged becomes false and Merge rebuilds the batches from the lists within the
 * same call. A component's firstPiece is an index into pieces, and DrawLevels is addressed by the
 * same numbers, so pieces must be placed and stored in one order.
 */
#include "engine/ui/core/UserInterfaceLayer.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/core/Component.h"
#include "engine/ui/core/UIFrameStatistics.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr int FramesOfRest = 30; // after this many, components count as still

bool IsInside(const Rectangle& inner, const Rectangle& outer) { return inner.Union(outer) == outer; }
}

UserInterfaceLayer::UserInterfaceLayer(const AsciiString& name, int number, uint32_t phases)
    : name(name), number(number), phases(phases)
{
}

void UserInterfaceLayer::SetComponents(std::vector<Component*>&& newComponents)
{
    // The layer isn't notified when a component is destroyed that isn't in its list.
    std::erase_if(changed, [](const Component* component) { return !component->isListed; });
    // If the list is empty, the picture may still show destroyed components.
    if (newComponents == components && !components.empty())
        return;
    components = std::move(newComponents);
    isMerged = false;
}

void UserInterfaceLayer::ForgetComponents()
{
    // Components that live on can report changes before the next SetComponents, which uses this
    // flag to drop those that aren't listed again.
    for (Component* component : components)
        component->isListed = false;
    components.clear();
    changed.clear();
    isMerged = false; // its callbacks may belong to destroyed components
}

int UserInterfaceLayer::GetDrawCount() const
{
    int count = 0;
    // Batches beyond usedBatches are spares from earlier merges and may hold old contents.
    for (size_t i = 0; i < usedBatches; ++i)
        for (int level = 0; level < batches[i]->GetLayerCount(); ++level)
            count += batches[i]->GetLayer(level)->GetItemCount();
    return count;
}

void UserInterfaceLayer::Draw(const Rectangle& screen)
{
    UIFrameStatistics& statistics = UIFrameStatistics::current;
    RenderChanged();
    // HasRoom sets the count to 30 when something doesn't fit. This call lowers it to 29 and
    // merges with extra room; after 29 more without movement it reaches 0, and one last merge
    // packs tightly.
    if (framesUntilRest > 0 && --framesUntilRest == 0)
        isMerged = false; // needs fewer draw calls without extra room for movement
    statistics.mergedLayers += !isMerged;
    if (!isMerged)
        Merge(screen);
    statistics.batches += int(usedBatches);
    for (size_t i = 0; i < usedBatches; ++i)
    {
        statistics.vertices += batches[i]->GetUsedVertices();
        for (int level = 0; level < batches[i]->GetLayerCount(); ++level)
            batches[i]->GetLayer(level)->Draw(false);
    }
}

// Redraws changed components and moves the others. If a component's pieces still fit into the batches, only its
// vertices are replaced.
void UserInterfaceLayer::RenderChanged()
{
    constexpr int MaxResizes = 16; // beyond that, rebuilding everything is faster
    resizesLeft = MaxResizes;
    std::vector<DrawList::Piece> former;
    for (Component* component : changed)
    {
        if (!component->drawing)
            continue;
        ComponentDrawing& drawing = *component->drawing;
        if (drawing.Follow(*component))
        {
            // Once isMerged is false, the batches are left alone, since Merge will refill them.
            // The loop goes on because the remaining lists must still be brought up to date.
            isMerged = isMerged && TryMove(drawing);
            continue;
        }
        const auto pieces = drawing.GetList().GetPieces();
        // Render changes the list, so its pieces are copied first for the comparison.
        former.assign(pieces.begin(), pieces.end());
        const bool wasStrict = drawing.isStrict;
        drawing.Render(*component);
        ++UIFrameStatistics::current.renderedComponents;
        isMerged = isMerged && drawing.isStrict == wasStrict && TryReplace(drawing, former);
    }
    changed.clear();
}

bool UserInterfaceLayer::TryMove(const ComponentDrawing& drawing)
{
    framesUntilRest = framesUntilRest > 0 ? FramesOfRest : 0;
    const auto moved = drawing.GetList().GetPieces();
    for (size_t i = 0; i < moved.size(); ++i)
    {
        // Stopping halfway does no harm: the pieces already moved are written again by the Merge
        // that follows.
        if (!HasRoom(drawing.firstPiece + i, drawing.GetBounds()))
            return false;
        const Piece& piece = pieces[drawing.firstPiece + i];
        piece.batch->MoveVertices(piece.firstVertex, drawing.GetList().GetVertices(moved[i]), drawing.GetDistance());
    }
    return true;
}

bool UserInterfaceLayer::TryReplace(const ComponentDrawing& drawing, std::span<const DrawList::Piece> former)
{
    const auto after = drawing.GetList().GetPieces();
    // New vertices go exactly where the old ones were, so number, sizes, shapes and styles must
    // match: pieces of 4 and 6 vertices can't become 4 and 8 without running into their neighbour.
    // Callbacks always need a merge.
    const bool isAlike = std::equal(former.begin(), former.end(), after.begin(), after.end(),
                                    [](const DrawList::Piece& a, const DrawList::Piece& b) {
                                        return !a.callback && !b.callback && a.vertexCount == b.vertexCount &&
                                               a.shape == b.shape && a.style == b.style;
                                    });
    if (!isAlike)
        return false;
    for (size_t i = 0; i < after.size(); ++i)
    {
        if (!HasRoom(drawing.firstPiece + i, drawing.GetBounds()))
            return false;
        const Piece& piece = pieces[drawing.firstPiece + i];
        piece.batch->ReplaceVertices(piece.firstVertex, drawing.GetList().GetVertices(after[i]),
                                     after[i].style.effect.Get());
    }
    return true;
}

bool UserInterfaceLayer::HasRoom(size_t piece, const Rectangle& bounds)
{
    if (IsInside(bounds, pieces[piece].room))
        return true;
    // Each attempt uses up one resize, even if it is refused. A failure is taken as a sign of
    // movement, so the coming merge adds a margin.
    if (resizesLeft-- <= 0 || !levels.CanResize(piece, bounds))
    {
        framesUntilRest = FramesOfRest;
        return false;
    }
    pieces[piece].room = bounds;
    levels.Resize(piece, bounds);
    return true;
}

void UserInterfaceLayer::Merge(const Rectangle& screen)
{
    pieces.clear();
    styles.clear();
    usedBatches = 0;
    vertexCount = 0;
    size_t pieceCount = 0;
    // Everything is rendered before a piece is added, because StartBatch needs the vertex total to
    // choose a size.
    for (Component* component : components)
    {
        if (!component->drawing)
            component->drawing = std::make_unique<ComponentDrawing>();
        ComponentDrawing& drawing = *component->drawing;
        if (drawing.isOutdated)
        {
            drawing.Render(*component);
            ++UIFrameStatistics::current.renderedComponents;
        }
        vertexCount += drawing.GetList().GetVertexCount();
        pieceCount += drawing.GetList().GetPieces().size();
    }
    pieces.reserve(pieceCount);
    levels.Begin(screen, pieceCount);
    for (Component* component : components)
    {
        component->drawing->firstPiece = pieces.size();
        for (const DrawList::Piece& piece : component->drawing->GetList().GetPieces())
            AddPiece(*component->drawing, piece);
    }
    isMerged = true;
}

void UserInterfaceLayer::AddPiece(const ComponentDrawing& drawing, const DrawList::Piece& piece)
{
    if (usedBatches == 0 || !batches[usedBatches - 1]->HasRoomFor(int(piece.vertexCount)))
        StartBatch();
    VertBatch& batch = *batches[usedBatches - 1];

    // A callback can draw anywhere, so it separates everything below it from everything above.
    const Rectangle& everywhere = levels.GetArea();
    // While things move, bounds from 100 to 200 get room from 76 to 224, so a shift of up to 24
    // needs no new sorting.
    const float margin = framesUntilRest > 0 ? 24 : 0;
    const Rectangle own = drawing.GetBounds();
    const Rectangle room =
        piece.callback ? everywhere
                       : Rectangle{own.left - margin, own.top - margin, own.right + margin, own.bottom + margin};
    // A callback gets a negative number of its own, -1 as piece 0 or -6 as piece 5. Styles count
    // from 0, so it shares its number with nothing.
    const int style = piece.callback ? -int(pieces.size()) - 1 : FindStyle(piece.style);
    const int level = levels.Place(room, style, drawing.isStrict || piece.callback);
    if (level >= batch.GetLayerCount())
        batch.SetLayerCount(level + 1);
    VertBatchLayer& target = *batch.GetLayer(level);

    const int firstVertex = batch.GetUsedVertices();
    // Callbacks are recorded too, although they have no vertices to patch, to keep the indices in
    // step with levels.
    pieces.push_back({room, &batch, firstVertex});
    if (piece.callback)
        return target.AddCallback(*piece.callback);
    const auto vertices = drawing.GetList().GetVertices(piece);
    piece.AddTo(target, vertices);
    if (drawing.GetDistance() != Vector2::Zero)
        batch.MoveVertices(firstVertex, vertices, drawing.GetDistance());
}

int UserInterfaceLayer::FindStyle(const DrawStyle& style)
{
    // Searches from the latest style backwards. With three styles, a match on the last gives 3 - 1
    // = 2.
    const auto found = std::find(styles.rbegin(), styles.rend(), style);
    if (found != styles.rend())
        return int(styles.rend() - found) - 1;
    styles.push_back(style);
    return int(styles.size()) - 1;
}

VertBatch& UserInterfaceLayer::StartBatch()
{
    constexpr size_t SmallestBatch = 256;
    // Leaves half as much again for growth: 1000 vertices ask for 1500, while 100 ask for the
    // minimum of 256. An existing batch is kept as long as it holds the bare total, so small
    // changes allocate nothing.
    const size_t wanted =
        std::min(std::max(vertexCount + vertexCount / 2, SmallestBatch), size_t(VertBatch::MaxVertices));
    if (usedBatches == batches.size())
        batches.push_back(std::make_unique<VertBatch>(int(wanted)));
    else if (!batches[usedBatches]->HasCapacityFor(int(std::min(vertexCount, size_t(VertBatch::MaxVertices)))))
        batches[usedBatches] = std::make_unique<VertBatch>(int(wanted));
    VertBatch& batch = *batches[usedBatches++];
    batch.Clear();
    batch.SetLayerCount(0);
    return batch;
}
}
