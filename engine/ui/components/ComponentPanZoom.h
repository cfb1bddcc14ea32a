#pragma once

#include "engine/ui/components/ComponentGenericScrollingPane.h"

namespace Tavrel
{
// A pane whose content a finger drags in all directions. It drifts on when the finger has left, and its edges are
// pulled back to those of the pane. Deltas are the parts of a distance that are covered in an update.
class ComponentPanZoom : public ComponentGenericScrollingPane
{
public:
    ComponentPanZoom() { receivesObscuredTouches = true; }

    Property<float> draggedMovementDelta{this, "draggedMovementDelta", 0.95f};
    Property<float> outOfBoundsMovementDraggedDelta{this, "outOfBoundsMovementDraggedDelta", 0.8f};
    Property<float> outOfBoundsMovementDriftDelta{this, "outOfBoundsMovementDriftDelta", 0.4f};
    Property<float> driftDelta{this, "driftDelta", 0.65f}; // what is left of the speed after an update
    Property<bool> allowPanHorizontal{this, "allowPanHorizontal", true};
    Property<bool> allowPanVertical{this, "allowPanVertical", true};

    void OnLoaded() override;
    void Update(float seconds) override;
    void PerformLayout() override {} // the content stays where it was dragged
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchDownObscured(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;

private:
    enum class State
    {
        Idle,
        Dragged,
        Drifting
    };

    void StartDragging(Vector2 point);
    void FollowFinger();
    void Scroll();

    State state = State::Idle;
    Vector2 touchStart;
    Vector2 dragged; // how far the finger is from there
    Vector2 scrollAtTouch;
    Vector2 speed; // what it moved in the last update
    bool wasFar = false;
};
}
