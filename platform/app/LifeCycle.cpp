/*
 * Derives two states, active and in the foreground, from reports about focus, visibility and the
 * screen lock. The setters store their report and call Update, which tells the delegate just what
 * has changed.
 */
#include "platform/app/LifeCycle.h"

#include "platform/app/Delegate.h"

#include <utility>

namespace App
{

void LifeCycle::SetFocused(bool focused, Delegate& delegate)
{
    isFocused = focused;
    Update(delegate);
}

void LifeCycle::SetVisible(bool visible, Delegate& delegate)
{
    isVisible = visible;
    Update(delegate);
}

void LifeCycle::SetLocked(bool locked, Delegate& delegate)
{
    isLocked = locked;
    Update(delegate);
}

void LifeCycle::Interrupt(Delegate& delegate)
{
    if (!isActive)
        return;
    delegate.ResignedActive();
    delegate.BecameActive();
}

void LifeCycle::Update(Delegate& delegate)
{
    // Both states are replaced before the first call, so a delegate that asks sees the new ones. A
    // repeated report changes neither and calls nothing.
    const bool wasActive = std::exchange(isActive, isFocused && isVisible && !isLocked);
    const bool wasInForeground = std::exchange(isInForeground, isVisible);

    if (wasActive && !isActive)
        delegate.ResignedActive();
    if (wasInForeground && !isInForeground)
        delegate.EnteredBackground();
    if (!wasInForeground && isInForeground)
        delegate.EnteringForeground();
    if (!wasActive && isActive)
        delegate.BecameActive();
}

}
