#pragma once

#include "engine/ui/components/ComponentGenericPageArray.h"

namespace Tavrel
{
// A strip of pages that scrolls by itself and can be dragged and flicked. A looped one starts again once it has
// scrolled out of view.
class ComponentCredits : public ComponentGenericPageArray
{
public:
    ComponentCredits() { receivesObscuredTouches = true; }

    Property<bool> autoScrollEnabled{this, "autoScrollEnabled", false};
    Property<float> autoScrollSpeed{this, "autoScrollSpeed", 10}; // units per second; the sign gives the direction
    Property<bool> contentIsLooped{this, "contentIsLooped", true};

    void ResetScrollPosition(); // to the position for an opening screen
    bool IsDragging() const override { return isDragging; }

    void OnLoaded() override;
    void Update(float seconds) override;
    void PerformLayout() override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchDownObscured(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;

protected:
    const ComponentTypeDescriptor& GetPageType() const override;

private:
    enum class State
    {
        Idle,
        Dragged,
        Drifting,
        AutoScrolling
    };

    void StartTracking();
    void FollowFinger();
    void StopTracking();
    float GetStep(float seconds);
    float GetWayBack(float scroll);
    void Scroll(float seconds);
    float GetLoopShift();

    State state = State::Idle;
    float speed = 0; // distance moved in the last update
    float fingerStart = 0;
    float fingerNow = 0;
    float scrollAtStart = 0;
    uint32_t finger = 0;     // id of the touch that drags it
    bool isDragging = false; // the finger has moved too far for a tap
    bool isAtStart = false;
    bool wasReset = false;
};
}
