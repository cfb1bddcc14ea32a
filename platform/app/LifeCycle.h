#pragma once

namespace App
{

class Delegate;

// Window systems tell about focus and visibility in any order, some of it twice. This makes of it the steps of a
// program's life, each once.
class LifeCycle
{
public:
    void SetFocused(bool focused, Delegate& delegate);
    void SetVisible(bool visible, Delegate& delegate);

    bool IsVisible() const { return isVisible; }

private:
    void Update(Delegate& delegate);

    // A window that never hears of the focus, as without a window manager, counts as having it.
    bool isFocused = true;
    bool isVisible = true;

    bool isActive = true;
    bool isInForeground = true;
};

}
