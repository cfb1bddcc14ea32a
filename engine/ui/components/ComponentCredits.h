#pragma once

#include "engine/ui/components/ComponentGenericPageArray.h"

namespace Tavrel
{
// A strip of pages that scrolls by itself, and that a finger drags and flicks. A looped one comes round again once all
// of it has left the view.
class ComponentCredits : public ComponentGenericPageArray
{
public:
    ComponentCredits() { receivesObscuredTouches = true; }

    Property<bool> autoScrollEnabled{this, "autoScrollEnabled", false};
    Property<float> autoScrollSpeed{this, "autoScrollSpeed", 10}; // in a second; the sign gives the direction
    Property<bool> contentIsLooped{this, "contentIsLooped", true};

    void ResetScrollPosition(); // to where a screen wants it when it opens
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
    float speed = 0; // what it moved in the last update
    float fingerStart = 0;
    float fingerNow = 0;
    float scrollAtStart = 0;
    uint32_t finger = 0;     // the touch that it follows
    bool isDragging = false; // it has moved far enough to be no tap
    bool isAtStart = false;
    bool wasReset = false;
};
}
