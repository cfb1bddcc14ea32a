#pragma once

#include "engine/core/Vector.h"
#include "engine/ui/core/Component.h"

namespace Tavrel
{
// What a layout tells the screen behind it.
struct ScreenEvent
{
    enum class Kind
    {
        Trigger,      // a trigger with a name for the game has fired
        Touch,        // on an element whose touches were subscribed
        TextChanged,  // of a text input
        PageChanged,  // of a swipie
        TextRejected, // too short, or with characters that names can't have
        TextAccepted,
        SliderMoved
    };
    enum class Phase
    {
        Down,
        Up,
        Moved
    };

    Kind kind = Kind::Trigger;
    Component* layout = nullptr;     // whose event it is; the screen's own
    AsciiString name{};              // the trigger's, or the handle of the element
    AsciiString userData{};          // of the component that fired the trigger, or of the text input
    AsciiString inheritedUserData{}; // the same or, when it has none, the nearest ancestor's
    AsciiString text{};              // of the text input
    AsciiString page{};              // the handle of the swipie's page, and of the one before
    AsciiString formerPage{};
    Phase phase = Phase::Down;
    uint32_t touchId = 0;
    Vector2 position{};        // of the touch, in parts of the interface's size
    float value = 0;           // of the slider
    bool isLongEnough = false; // what was typed; what names can't have is still counted

    static constexpr size_t ShortestName = 3;
    bool Is(const char* trigger) const { return kind == Kind::Trigger && name == trigger; }
};
}
