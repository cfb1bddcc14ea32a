#pragma once

#include "engine/ui/components/UIDock.h"
#include "engine/ui/core/Component.h"

namespace Tavrel
{
struct DpadInput;

// Base of components that have a position and a size. It draws nothing itself; screens also use it to group others.
//
// In its own coordinates, the origin point is at (0, 0). Classes that draw override Render. Classes with another shape
// than the rectangle, or with a picture on it, override BuildQuadVertices.
class ComponentVisual : public Component
{
public:
    ComponentVisual();
    ~ComponentVisual() override;

    // Place and size
    Property<Vector3> position{this, "position"}; // position of the origin point, in the parent's coordinates
    Property<Vector3> origin{this, "origin"};     // distance from the top left corner
    Property<bool> originFromCenter{this, "originFromCenter", false}; // measures the origin from the centre
    Property<Vector3> scale{this, "scale", Vector3::One};
    Property<Colour> colour{this, "colour", ColourWhite};
    Property<float> width{this, "width", 100};
    Property<float> height{this, "height", 100};
    Property<bool> holdsInput{this, "holdsInput", false}; // takes the focus when touched
    Property<bool> blocksInputFromGame{this, "blocksinputfromgame", false};
    Property<bool> allowStretchX{this, "allowStretchX", true}; // false: isn't stretched with its parent
    Property<bool> allowStretchY{this, "allowStretchY", true};
    Property<Rotation> rotation{this, "rotation"}; // in degrees; only z counts
    Property<bool> clipsChildren{this, "clipsChildren", true};
    Property<bool> strictSorting{this, "strictSorting", true};           // false: can be reordered to save draws
    Property<bool> strictSortChildren{this, "strictSortChildren", true}; // false: the same for everything below it
    Property<bool> alphaBlendEnabled{this, "alphaBlendEnabled", true};

    // Layout
    Property<AsciiString> dock{this, "dock", "None"};
    Property<bool> displaceAtDock{this, "displaceAtDock", true}; // takes room from other docked components
    Property<float> layoutMarginsTop{this, "layoutMarginsTop", 0};
    Property<float> layoutMarginsLeft{this, "layoutMarginsLeft", 0};
    Property<float> layoutMarginsRight{this, "layoutMarginsRight", 0};
    Property<float> layoutMarginsBottom{this, "layoutMarginsBottom", 0};
    Property<bool> multiTouchEnabled{this, "multiTouchEnabled", false};
    Property<bool> retainsMultiTouchOwnership{this, "retainsMultiTouchOwnership", false};
    Property<bool> inheritColour{this, "inheritColour", true}; // false: inherits only the parent's alpha
    Property<AsciiString> anchor{this, "anchor"};
    Property<Vector4> anchorValues{this, "anchorValues"}; // distances to the parent's left, top, right, bottom
    Property<AsciiString> handle{this, "handle"};         // identifies it for move-to and game code
    Property<bool> touchHotLoadingSupported{this, "touchHotLoadingSupported", true}; // takes fingers that slide onto it
    Property<bool> percentagePositionEnabledX{this, "percentagePositionEnabledX", false};
    Property<bool> percentagePositionEnabledY{this, "percentagePositionEnabledY", false};
    Property<Vector2> percentagePosition{this, "percentagePosition", {-1, -1}};
    Property<bool> percentageSizeEnabledX{this, "percentageSizeEnabledX", false};
    Property<bool> percentageSizeEnabledY{this, "percentageSizeEnabledY", false};
    Property<Vector2> percentageSize{this, "percentageSize", {-1, -1}};
    Property<bool> percentageUseMargins{this, "percentageUseMargins", false};

    // Focus for controllers and arrow keys
    Property<bool> allowDpadFocus{this, "allowDpadFocus", false};
    Property<float> dpadFocusPriority{this, "dpadFocusPriority", 0};
    // Only gets the focus when a direction leads to it, so that nobody presses it by tapping on
    Property<bool> dpadFocusNeedsDirection{this, "dpadFocusNeedsDirection", false};
    // Can only be reached through another component's dpadTarget
    Property<bool> directNavigationOnly{this, "directNavigationOnly", false};
    Property<bool> dpadOnFocusScaleEnabled{this, "dpadOnFocusScaleEnabled", true};
    Property<AsciiString> dpadTargetLeft{this, "dpadTargetLeft"};
    Property<AsciiString> dpadTargetRight{this, "dpadTargetRight"};
    Property<AsciiString> dpadTargetUp{this, "dpadTargetUp"};
    Property<AsciiString> dpadTargetDown{this, "dpadTargetDown"};

    // Moving from one component's position to another's
    Property<AsciiString> moveToSrcHandle{this, "moveToSrcHandle"}; // "a.b.c", starting below the screen
    Property<AsciiString> moveToSrcScreen{this, "moveToSrcScreen"};
    Property<AsciiString> moveToDstHandle{this, "moveToDstHandle"};
    Property<AsciiString> moveToDstScreen{this, "moveToDstScreen"};
    Property<bool> moveToPlay{this, "moveToPlay", true};   // set it to start the movement; resets itself to false
    Property<bool> moveToReset{this, "moveToReset", true}; // change it to return to the start
    Property<float> moveToDuration{this, "moveToDuration", 1};
    Property<float> moveToTimeFraction{this, "moveToTimeFraction", 0};
    Property<AsciiString> moveToLerpMode{this, "moveToLerpMode"};

    ComponentEvent<const UITouchInfo&> firstMultiTouchDownEvent{this, "OnFirstMultiTouchDownEvent"};
    ComponentEvent<const UITouchInfo&> lastMultiTouchUpEvent{this, "OnLastMultiTouchUpEvent"};

    // Geometry
    TaggedMatrix GetLocalTransform() const override;
    const TaggedMatrix& GetWorldTransform() const override;
    const TaggedMatrix* GetInverseWorldTransform() const override;
    Rectangle GetScreenRect() const override;
    Rectangle GetLocalRect() const override;
    Rectangle GetContentRect() const override { return GetLocalRect(); }
    Rectangle GetLayoutMargins() const override;
    const ClipRegion& GetClipRegion() const override;
    const ClipRegion& GetOwnClipRegion() const { return ownClip; }
    Colour GetDerivedColour() const override { return derivedColour; }
    Rectangle GetRectInParent() const;
    Rectangle GetRestingRectInParent() const;         // where it would be if no animation moved it
    void SetRectInParent(const Rectangle& rectangle); // moves and resizes it without rotating it
    Vector3 GetAbsolutePosition() const;              // top left corner, in screen coordinates
    void SetAbsolutePosition(Vector3 screenPoint);
    void SetCornerPosition(Vector3 pointInParent); // top left corner, in the parent's coordinates
    void SetScreenPosition(Vector3 screenPoint);   // moves the origin point there
    void SetLayoutMargins(float left, float top, float right, float bottom);
    bool IsOnScreen() const { return isOnScreen; }
    Vector2 GetOriginOffset() const; // from the top left corner to the origin point

    // Layout
    void InvalidateLayout() override;
    void InvalidateParentLayout();
    UIDock GetDock() const { return dockType; }
    void ApplyPercentageLayout() override;
    void ApplyAnchors() override;
    virtual void PerformLayout(); // arranges its children; called when the layout is invalid

    // Input
    bool IsMultiTouchEnabled() const override { return multiTouchEnabled; }
    bool BlocksInputFromGame() const override { return blocksInputFromGame; }
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnMultiTouchDown(const UITouchInfo& touch, bool& handled) override;
    void OnMultiTouchMoved(const UITouchInfo& touch, bool& handled) override;
    void OnMultiTouchUp(const UITouchInfo& touch, bool& handled) override;
    virtual void OnDpadQuery(DpadInput&) {} // called while it has the focus; can consume a direction
    virtual void OnDpadFocusGained() { focusGainedEvent(*this); }
    virtual void OnDpadFocusLost() { focusLostEvent(*this); }

    void Update(float seconds) override;
    bool IsStrictSortChildren() const override;
    bool IsStrictlySorted() const override { return strictSorting && IsStrictSortChildren(); }
    bool AcceptsStyleProperty(const AsciiString& name) const override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    AsciiString DumpHead() const override;
    bool IsPlacement(const UIPropertyMapEntryGeneric& property) const override { return &property == &position; }
    void UpdateDerivedState() override;
    Rectangle GetTouchBounds() const override;

    // Builds the outline in the component's own coordinates: four corners clockwise from the top left. Their colours
    // and texture coordinates are used when the outline is drawn.
    virtual void BuildQuadVertices(std::vector<Vertex>& corners) const;
    virtual TaggedMatrix CombineWithParentTransform(const TaggedMatrix& parentWorld) const; // to screen coordinates
    // Called after the outline on the screen has changed; see GetOwnClipRegion.
    virtual void OnOutlineChanged() {}
    virtual void OnDerivedColourChanged() {}
    virtual void OnFirstMultiTouchDown(const UITouchInfo& touch) { firstMultiTouchDownEvent(*this, touch); }
    virtual void OnLastMultiTouchUp(const UITouchInfo& touch) { lastMultiTouchUpEvent(*this, touch); }

    // Draws the outline in the derived colour, as most classes do
    void RenderOutline(DrawList& list, const DrawStyle& style) const;
    // Draws any convex shape, given in the component's own coordinates and clipped like the component itself
    void RenderShape(DrawList& list, std::span<const Vertex> shape, const DrawStyle& style) const;
    void Tint(std::span<Vertex> vertices) const; // multiplies them by the derived colour

private:
    struct MoveTo;

    float GetAngle() const;
    void ApplyDefinedEffects(const UIPropertyMapEntryGeneric& property);
    void UpdateDerivedColour();
    void UpdateOutline();
    bool MoveOutline(const TaggedMatrix& formerTransform); // false if it has to be rebuilt

    // ComponentVisualLayout.cpp
    void PlacementChanged();
    void SetDock(UIDock newDock);
    void SetAnchor(uint32_t flags);
    void RecomputeAnchorValues();
    void OnMoveToChanged(const UIPropertyMapEntryGeneric& property);
    void UpdateMoveTo(float seconds);
    void ApplyMoveTo(float fraction);

    // ComponentVisualTouch.cpp
    void UpdateTrackedTouches();
    void ReleaseTouches();

    TaggedMatrix worldTransform;
    mutable std::unique_ptr<TaggedMatrix> inverseWorldTransform; // created when it is first needed
    ClipRegion ownClip;                                          // empty if it doesn't clip its children
    std::unique_ptr<std::map<uint32_t, UITouchInfo>> trackedTouches;
    std::unique_ptr<MoveTo> moveTo;
    Colour derivedColour = ColourWhite;
    UIDock dockType = UIDock::None;
    uint32_t anchorFlags = AnchorFlags::None;
    mutable bool isInverseDirty = true;
    mutable bool hasInverse = false;
    bool isOnScreen = false;
    bool isOutlineWhole = false; // nothing of it is clipped
    bool isLayoutValid = false;
};
}
