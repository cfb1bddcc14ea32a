#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// Opens and closes screens whose layout has no animation for it: their contents slide up into place, and leave faster
// than they came. The background doesn't move.
class ScreenMotion
{
public:
    static constexpr float SecondsIn = 0.25f;
    static constexpr float SecondsOut = 0.15f;

    enum class Subject
    {
        Canvas, // its wall takes the place of another one's
        Popup,  // its wall or shade fades with the rest
        Bar     // goes upwards, out of the picture
    };
    void ComeIn(Component& layout, Subject subject, float delay = 0); // can't be seen, and stands still, until then
    void GoOut(Component& layout, Subject subject);

    bool Update(float seconds); // true in the frame in which it ends
    bool IsLeaving() const { return layout.Get() && isOut && !isOver; }
    bool IsOver() const { return isOver; } // it has left, and isn't hidden yet

private:
    void Start(Component& moved, Subject newSubject, bool isWayOut, float newDelay);
    void Show();

    GameCore::GameCoreEntityWeakPtr<Component> layout;
    Subject subject = Subject::Canvas;
    bool isOut = false;
    bool isOver = false; // it has gone, and waits to be hidden
    float delay = 0;
    float time = 0;
};
}
