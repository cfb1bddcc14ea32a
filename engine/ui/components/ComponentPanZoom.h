#pragma once

#include "engine/ui/components/ComponentGenericScrollingPane.h"

namespace Tavrel
{
// A pane whose content can be dragged in all directions. The content drifts on after the finger is lifted, and its
// edges are pulled back to those of the pane. Deltas are the fraction of a distance that each update covers.
class ComponentPanZoom : public ComponentGenericScrollingPane
{
public:
    ComponentPanZoom() { receivesObscuredTouches = true; }

    Property<float> draggedMovementDelta{this, "draggedMovementDelta", 0.95f};
    Property<float> outOfBoundsMovementDraggedDelta{this, "outOfBoundsMovementDraggedDelta", 0.8f};
    Property<float> outOfBoundsMovementDriftDelta{this, "outOfBoundsMovementDriftDelta", 0.4f};
    Property<float> driftDelta{this, "driftDelta", 0.65f}; // fraction of the speed that remains after each update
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
    Vector2 dragged; // the finger's distance from touchStart
    Vector2 scrollAtTouch;
    Vector2 speed; // distance moved in the last update
    bool wasFar = false;
};
}
