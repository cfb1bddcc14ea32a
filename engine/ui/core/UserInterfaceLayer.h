#pragma once

#include "engine/render/VertBatch.h"
#include "engine/ui/core/ComponentDrawing.h"
#include "engine/ui/core/DrawLevels.h"
#include "engine/ui/core/RenderTargetRegion.h"

#include <map>

namespace Tavrel
{
class Component;

// One of the numbered layers of the interface, drawn from lowest to highest. Its components are combined into a few
// draw calls, which are reused while nothing changes. If a single component changes, only its part is replaced.
class UserInterfaceLayer
{
public:
    // When the layers are drawn and updated: while the game runs, or for notices above everything.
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

    bool isRenderTarget = false; // visible only through its texture
    RenderTargetRegion target;
    bool isDepthTested = false;
    Colour colour = ColourBlack;

    // Sets its components, from back to front
    void SetComponents(std::vector<Component*>&& newComponents);
    const std::vector<Component*>& GetComponents() const { return components; }
    bool IsEmpty() const { return components.empty() && pieces.empty(); }
    void OnDrawingChanged(Component& component) { changed.push_back(&component); }
    void ForgetComponents(); // called when one of them is destroyed; the picture stays until the next SetComponents

    bool HasChanged() const { return !isMerged || !changed.empty(); } // since it was last drawn
    void Draw(const Rectangle& screen);

    int GetDrawCount() const; // draw calls in the last frame

private:
    // A piece of a component's draw list, at its place in the drawing order
    struct Piece
    {
        Rectangle room; // the piece can move within this area without being sorted again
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
    std::vector<Piece> pieces; // pieces of all components, in the drawing order
    std::vector<DrawStyle> styles;
    std::vector<std::unique_ptr<VertBatch>> batches;
    size_t usedBatches = 0;
    size_t vertexCount = 0;
    DrawLevels levels;
    int resizesLeft = 0;     // how many pieces may still be resized in this frame
    int framesUntilRest = 0; // above 0: components are moving, so they get extra room
    bool isMerged = false;
};
}
