#pragma once

namespace Tavrel
{
// The player's input for the component that has the focus, in this frame.
struct DpadInput
{
    bool IsDirected() const { return up || down || left || right; }

    bool up = false;
    bool down = false;
    bool left = false;
    bool right = false;
    bool select = false; // true while the button is held
};

// Reads the input for the focus from keyboard and controllers. A direction gives one step, and repeats while it is
// held. Other buttons that are pressed in the meantime give a step, too.
class DpadReader
{
public:
    DpadInput Read(float seconds, bool areStepsIgnored);
    void IgnoreSelectFor(float seconds); // also while a press from that time is still held

private:
    using Direction = bool DpadInput::*; // null: none
    static Direction ReadDirection();
    bool ReadSelect(float seconds);

    Direction held = nullptr;
    float untilRepeat = 0;
    int repeats = 0;
    float untilSelect = 0;
    bool isSelectIgnored = false;
};
}
