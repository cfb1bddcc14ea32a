#pragma once

namespace App
{

class Delegate;

// Window systems report focus and visibility in any order, and sometimes twice. This class converts their reports into
// clean steps of the program's life, each of which happens once.
class LifeCycle
{
public:
    void SetFocused(bool focused, Delegate& delegate);
    void SetVisible(bool visible, Delegate& delegate);
    void SetLocked(bool locked, Delegate& delegate); // the screen, which hides the window without telling it
    void Interrupt(Delegate& delegate);              // the program has stood still, and goes on

    bool IsVisible() const { return isVisible; }
    bool IsActive() const { return isActive; } // the player looks at it: it is visible and has the focus

private:
    void Update(Delegate& delegate);

    // Without a window manager, the focus is never reported, so the window counts as having it.
    bool isFocused = true;
    bool isVisible = true;
    bool isLocked = false;

    bool isActive = true;
    bool isInForeground = true;
};

}
