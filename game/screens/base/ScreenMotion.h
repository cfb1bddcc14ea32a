#pragma once

#include "engine/ui/core/Component.h"

#include <optional>

namespace Tavrel
{
class ComponentVisual;

// The usual way for screens to come and go, unless their layout has its own: cards pop up one after the other, and
// leave together and faster; the room stands still. Buttons work from the start.
class ScreenMotion
{
public:
    static constexpr float SecondsIn = 0.25f;
    static constexpr float SecondsOut = 0.15f;
    static constexpr float SecondsUntilEmpty = 0.75f * SecondsOut; // after that, a leaving screen has no contents

    enum class Subject
    {
        Canvas, // its room replaces another one
        Popup,  // its room fades with the rest
        Paper,  // a popup that its layout moves; it only has to wait
        Run,    // the next canvas fades in over it
        Bar     // leaves upwards
    };
    void ComeIn(Component& layout, Subject subject, float delay = 0, ScreenMotion* formerCanvas = nullptr);
    void GoOut(Component& layout, Subject subject);
    // A canvas whose contents can't be seen yet shows them all at once, behind the popup over it.
    void WaitForCover(float popupDelay, bool isSeenThrough);
    void StayUntilCovered(const Component& popup); // by its room, so that what is behind both doesn't show
    void StayDark();                               // leaves its shade until the next canvas has come after a run

    bool Update(float seconds); // true once, when the screen has come or gone
    bool IsAboutToComeIn() const { return layout.Get() && !isOut && time <= 0; }
    bool IsLeaving() const { return layout.Get() && isOut && !isOver; }
    float GetSecondsUntilNext() const;     // until something else may appear in its place
    bool IsOver() const { return isOver; } // it has left, but isn't hidden yet

private:
    void Start(Component& moved, Subject newSubject, bool isWayOut, float newDelay);
    void SetAnimationSpeed(float speed);
    void Show();
    template <typename Action>
    void ForEachPart(const Action& action) const;
    float FindFirstTurn() const;
    void ShowPart(ComponentVisual& part, bool isOfRoom) const;
    void ShowPieces(ComponentVisual& part, float sinceFirst, float shown) const;
    float GetProgress() const;
    float GetRoomAlpha() const;
    float GetContentsAlpha() const;
    float Ramp(float from, float to) const; // 0 to 1 in this part of the way

    GameCore::GameCoreEntityWeakPtr<Component> layout;
    Subject subject = Subject::Canvas;
    bool isOut = false;
    bool isOver = false;          // has come or gone; the last cards may still move
    bool isCovered = false;       // by a popup that comes together with it
    bool isRoomFading = false;    // of two canvases, the upper one's fades
    float roomShown = 1;          // how much of its room was there when it left, since others may open while it comes
    std::optional<float> arrival; // how far its pieces had come when it left, if some were still on their way
    float delay = 0;
    float contentsDelay = 0;
    float firstTurn = 0; // when the first piece would arrive
    float time = 0;
    int frames = 0;
};
}
