#pragma once

#include "engine/core/Vector.h"
#include "engine/ui/core/Component.h"

namespace Tavrel
{
// What the player, or an animation, does in a layout
struct ScreenEvent
{
    enum class Kind
    {
        Trigger,      // a component with a triggerOut was triggered
        Touch,        // an element with SubscribeTouches was touched
        TextChanged,  // in a text input
        PageChanged,  // in a swipie
        TextRejected, // too short, or with characters that aren't allowed in names
        TextAccepted,
        TextSubmitted, // with return
        SliderMoved
    };
    enum class Phase
    {
        Down,
        Up,
        Moved
    };

    Kind kind = Kind::Trigger;
    Component* layout = nullptr;
    AsciiString name{};              // the triggerOut, or the element's handle
    AsciiString userData{};          // user data of the element
    AsciiString inheritedUserData{}; // user data of the element or, if empty, of its nearest ancestor that has some
    AsciiString text{};              // the text input's text
    AsciiString page{};              // handles of the swipie's new and former page
    AsciiString formerPage{};
    Phase phase = Phase::Down;
    uint32_t touchId = 0;
    Vector2 position{};        // position of the touch, from 0 to 1 across the display
    float value = 0;           // value of the slider
    bool isLongEnough = false; // the text as it was typed, with characters that aren't allowed

    static constexpr size_t ShortestName = 3;
    bool Is(const char* trigger) const { return kind == Kind::Trigger && name == trigger; }
};
}
