#include "engine/ui/core/UserInterfaceLayer.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/core/Component.h"
#include "engine/ui/core/UIFrameStatistics.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
Rectangle BoundsOf(std::span<const Vertex> vertices)
{
    const Vector2 first = vertices[0].position.XY();
    Rectangle bounds{first.x, first.y, first.x, first.y};
    for (const Vertex& vertex : vertices)
        bounds = bounds.Union({vertex.position.x, vertex.position.y, vertex.position.x, vertex.position.y});
    return bounds;
}

bool IsInside(const Rectangle& inner, const Rectangle& outer) { return inner.Union(outer) == outer; }
}

UserInterfaceLayer::UserInterfaceLayer(const AsciiString& name, int number, uint32_t phases)
    : name(name), number(number), phases(phases)
{
}

void UserInterfaceLayer::SetComponents(std::vector<Component*>&& newComponents)
{
    // Nobody tells the layer when one dies that it doesn't list.
    std::erase_if(changed, [](const Component* component) { return !component->isListed; });
    // Without any, the picture may still be that of components that have died.
    if (newComponents == components && !components.empty())
        return;
    components = std::move(newComponents);
    isMerged = false;
}

void UserInterfaceLayer::ForgetComponents()
{
    for (Component* component : components)
        component->isListed = false;
    components.clear();
    changed.clear();
    isMerged = false; // what was merged may call components that are gone
}

int UserInterfaceLayer::GetDrawCount() const
{
    int count = 0;
    for (size_t i = 0; i < usedBatches; ++i)
        for (int level = 0; level < batches[i]->GetLayerCount(); ++level)
            count += batches[i]->GetLayer(level)->GetItemCount();
    return count;
}

void UserInterfaceLayer::Draw(const Rectangle& screen)
{
    UIFrameStatistics& statistics = UIFrameStatistics::current;
    RenderChanged();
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

// Lets those that have changed draw themselves. What still looks alike to the batches only gets its new vertices.
void UserInterfaceLayer::RenderChanged()
{
    constexpr int MostResizes = 16; // beyond it merging all anew costs less
    resizesLeft = MostResizes;
    DrawList former;
    for (Component* component : changed)
    {
        if (!component->drawing)
            continue;
        ComponentDrawing& drawing = *component->drawing;
        std::swap(former, drawing.list);
        drawing.list.Clear();
        component->Render(drawing.list);
        ++UIFrameStatistics::current.renderedComponents;
        drawing.isOutdated = false;
        const bool wasStrict = std::exchange(drawing.isStrict, component->IsStrictlySorted());
        isMerged = isMerged && drawing.isStrict == wasStrict && TryReplace(*component, former);
    }
    changed.clear();
}

bool UserInterfaceLayer::TryReplace(Component& component, const DrawList& former)
{
    const ComponentDrawing& drawing = *component.drawing;
    const auto before = former.GetPieces();
    const auto after = drawing.list.GetPieces();
    const bool isAlike =
        std::equal(before.begin(), before.end(), after.begin(), after.end(),
                   [](const DrawList::Piece& a, const DrawList::Piece& b)
                   {
                       const bool isPlain =
                           !a.callback && !b.callback && !(b.style.texture && b.style.texture->IsRenderTarget());
                       return isPlain && a.vertexCount == b.vertexCount && a.isFan == b.isFan && a.style == b.style;
                   });
    if (!isAlike)
        return false;

    for (size_t i = 0; i < after.size(); ++i)
    {
        Piece& piece = pieces[drawing.firstPiece + i];
        const auto vertices = drawing.list.GetVertices(after[i]);
        const Rectangle bounds = BoundsOf(vertices);
        if (!IsInside(bounds, piece.bounds))
        {
            if (resizesLeft-- <= 0 || !levels.CanResize(drawing.firstPiece + i, bounds))
                return false;
            piece.bounds = bounds;
            levels.Resize(drawing.firstPiece + i, bounds);
        }
        piece.batch->ReplaceVertices(piece.firstVertex, vertices, after[i].style.effect.Get());
    }
    return true;
}

void UserInterfaceLayer::Merge(const Rectangle& screen)
{
    pieces.clear();
    styles.clear();
    usedBatches = 0;
    vertexCount = 0;
    levels.Begin(screen);
    for (Component* component : components)
    {
        if (!component->drawing)
            component->drawing = std::make_unique<ComponentDrawing>();
        ComponentDrawing& drawing = *component->drawing;
        if (std::exchange(drawing.isOutdated, false))
        {
            drawing.list.Clear();
            component->Render(drawing.list);
            ++UIFrameStatistics::current.renderedComponents;
            drawing.isStrict = component->IsStrictlySorted();
        }
        vertexCount += drawing.list.GetVertexCount();
    }
    for (Component* component : components)
    {
        component->drawing->firstPiece = pieces.size();
        for (const DrawList::Piece& piece : component->drawing->list.GetPieces())
            AddPiece(*component->drawing, piece);
    }
    isMerged = true;
}

void UserInterfaceLayer::AddPiece(const ComponentDrawing& drawing, const DrawList::Piece& piece)
{
    if (usedBatches == 0 || !batches[usedBatches - 1]->HasRoomFor(int(piece.vertexCount)))
        StartBatch();
    VertBatch& batch = *batches[usedBatches - 1];

    // What draws itself may draw anywhere, so it parts what lies below from what lies above.
    const Rectangle& everywhere = levels.GetArea();
    const auto vertices = drawing.list.GetVertices(piece);
    const Rectangle bounds = piece.callback ? everywhere : BoundsOf(vertices);
    const int style = piece.callback ? -int(pieces.size()) - 1 : FindStyle(piece.style);
    const int level = levels.Place(bounds, style, drawing.isStrict || piece.callback);
    if (level >= batch.GetLayerCount())
        batch.SetLayerCount(level + 1);
    VertBatchLayer& target = *batch.GetLayer(level);

    pieces.push_back({bounds, &batch, batch.GetUsedVertices()});
    const BatchTexture texture(piece.style.texture);
    const BatchTexture* binding = piece.style.texture ? &texture : nullptr;
    if (piece.callback)
        target.AddCallback(piece.callback);
    else if (piece.isFan)
        target.AddTriangleFan(vertices, binding, piece.style.effect.Get(), nullptr, piece.style.blend);
    else
        target.AddTriangles(vertices, binding, piece.style.effect.Get(), nullptr, piece.style.blend);
}

int UserInterfaceLayer::FindStyle(const DrawStyle& style)
{
    const auto found = std::find(styles.rbegin(), styles.rend(), style);
    if (found != styles.rend())
        return int(styles.rend() - found) - 1;
    styles.push_back(style);
    return int(styles.size()) - 1;
}

VertBatch& UserInterfaceLayer::StartBatch()
{
    constexpr size_t SmallestBatch = 256;
    const size_t wanted =
        std::min(std::max(vertexCount + vertexCount / 2, SmallestBatch), size_t(VertBatch::MostVertices));
    if (usedBatches == batches.size())
        batches.push_back(std::make_unique<VertBatch>(int(wanted)));
    else if (!batches[usedBatches]->HasCapacityFor(int(std::min(vertexCount, size_t(VertBatch::MostVertices)))))
        batches[usedBatches] = std::make_unique<VertBatch>(int(wanted));
    VertBatch& batch = *batches[usedBatches++];
    batch.Clear();
    batch.SetLayerCount(0);
    return batch;
}
}
