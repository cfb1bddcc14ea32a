#pragma once

#include "engine/render/VertBatch.h"
#include "engine/ui/core/ComponentDrawing.h"
#include "engine/ui/core/DrawLevels.h"
#include "engine/ui/core/RenderTargetRegion.h"

#include <map>

namespace Tavrel
{
class Component;

// One of the numbered layers in which the interface is drawn, the lowest first. What it shows is merged into few draws,
// which are repeated as they are while nothing changes; a component that changes alone is exchanged in place.
class UserInterfaceLayer
{
public:
    // Which layers are drawn and updated: those of the running game, or those for notices over everything.
    enum Phase : uint32_t
    {
        GamePhase = 1,
        NoticePhase = 2
    };

    UserInterfaceLayer(const AsciiString& name, int number, uint32_t phases);

    const AsciiString& GetName() const { return name; }
    int GetNumber() const { return number; }
    bool IsInPhase(uint32_t mask) const { return (phases & mask) != 0; }
    void AddPhase(uint32_t phase) { phases |= phase; }

    bool isRenderTarget = false; // it is seen only where its texture is shown
    RenderTargetRegion target;
    bool isDepthTested = false;
    Colour colour = ColourBlack;

    // The components on it, from back to front
    void SetComponents(std::vector<Component*>&& newComponents);
    const std::vector<Component*>& GetComponents() const { return components; }
    bool IsEmpty() const { return components.empty() && pieces.empty(); }
    void OnDrawingChanged(Component& component) { changed.push_back(&component); }
    void ForgetComponents(); // one of them dies; the picture stays until the list is set again

    bool HasChanged() const { return !isMerged || !changed.empty(); } // since it was last drawn
    void Draw(const Rectangle& screen);

    int GetDrawCount() const; // of the last time

private:
    // A piece of a component's draw list, in the place where it is drawn
    struct Piece
    {
        Rectangle room; // within which it may be anywhere
        VertBatch* batch;
        int firstVertex;
    };

    void RenderChanged();
    bool TryMove(const ComponentDrawing& drawing);
    bool TryReplace(const ComponentDrawing& drawing, std::span<const DrawList::Piece> former);
    bool HasRoom(size_t piece, const Rectangle& bounds);
    void Merge(const Rectangle& screen);
    void AddPiece(const ComponentDrawing& drawing, const DrawList::Piece& piece);
    int FindStyle(const DrawStyle& style);
    VertBatch& StartBatch();

    AsciiString name;
    int number;
    uint32_t phases;

    std::vector<Component*> components;
    std::vector<Component*> changed;
    std::vector<Piece> pieces; // of all components, in their order
    std::vector<DrawStyle> styles;
    std::vector<std::unique_ptr<VertBatch>> batches;
    size_t usedBatches = 0;
    size_t vertexCount = 0;
    DrawLevels levels;
    int resizesLeft = 0;     // in this frame
    int framesUntilRest = 0; // above 0: components move, and get room for it
    bool isMerged = false;
};
}
