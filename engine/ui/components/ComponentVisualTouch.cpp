/*
 * Tracks which fingers a component has claimed and turns their changes into events. A finger is
 * captured at the manager and entered in trackedTouches on the way down; OnMultiTouchUp removes it
 * and gives the capture back, so both records have to change together. UpdateTrackedTouches
 * compares the tracked fingers with the manager's present state and ends those that were lifted or
 * have left. It and ReleaseTouches need trackedTouches to exist.
 */
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
void ComponentVisual::OnTouchDown(Vector2 point, bool& handled)
{
    Component::OnTouchDown(point, handled);
    if (!holdsInput)
        return;
    RequestFocus();
    handled = true;
}

// A component follows the fingers that it has claimed until they are lifted or leave it, or until it can't receive
// input.

void ComponentVisual::OnMultiTouchDown(const UITouchInfo& touch, bool& handled)
{
    if (!UserInterfaceManager::GetInstance().CaptureTouch(touch.id, *this))
        return;
    if (!trackedTouches)
        trackedTouches = std::make_unique<std::map<uint32_t, UITouchInfo>>();
    // Has to be checked before the finger is entered, or the map would never be empty here.
    if (trackedTouches->empty())
        OnFirstMultiTouchDown(touch);

    const auto [tracked, isNew] = trackedTouches->try_emplace(touch.id, touch);
    // A second call for a finger that is already down refreshes its data without sending another
    // down event.
    const bool wasDown = !isNew && tracked->second.isDown;
    tracked->second = touch;
    tracked->second.owner = this;
    Wake();
    if (!wasDown)
        multiTouchDownEvent(*this, touch, handled);
}

void ComponentVisual::OnMultiTouchMoved(const UITouchInfo& touch, bool& handled)
{
    if (touch.owner && touch.owner != this)
        return;
    // Without a map there is no end iterator to compare with. The placeholder is never compared,
    // as the next condition tests the map first.
    const auto tracked = trackedTouches ? trackedTouches->find(touch.id) : decltype(trackedTouches->end())();
    if (!trackedTouches || tracked == trackedTouches->end())
    {
        if (!touchHotLoadingSupported)
            return;
        if (touch.isDown)
            OnMultiTouchDown(touch, handled);
    }
    else
    {
        const bool wasDown = tracked->second.isDown;
        tracked->second.position = touch.position;
        if (touch.isDown && !wasDown)
            OnMultiTouchDown(touch, handled);
        else if (!touch.isDown && wasDown)
            OnMultiTouchUp(touch, handled);
    }
    multiTouchMovedEvent(*this, touch, handled);
}

void ComponentVisual::OnMultiTouchUp(const UITouchInfo& touch, bool& handled)
{
    if (touch.owner && touch.owner != this)
        return;
    // The finger is removed before the events go out, but the capture is released after them, so
    // handlers run while the manager still counts it as taken. An untracked finger gets this far
    // only with touchHotLoadingSupported.
    const bool wasTracked = trackedTouches && trackedTouches->erase(touch.id) > 0;
    if (!wasTracked && !touchHotLoadingSupported)
        return;
    multiTouchUpEvent(*this, touch, handled);
    if (wasTracked && trackedTouches->empty())
        OnLastMultiTouchUp(touch);
    UserInterfaceManager::GetInstance().ReleaseTouch(touch.id, *this);
}

void ComponentVisual::UpdateTrackedTouches()
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // Works on a copy, because OnMultiTouchUp erases from the map during the loop.
    const std::map<uint32_t, UITouchInfo> tracked = *trackedTouches;
    for (const auto& [id, known] : tracked)
    {
        const UITouchInfo* current = manager.GetTouch(id);
        UITouchInfo touch = current ? *current : known;
        // A finger that the manager no longer knows counts as lifted, with its last known data.
        touch.isDown = touch.isDown && current;
        // A handler called for an earlier finger may have removed this one, so it must not be
        // entered again.
        if (const auto own = trackedTouches->find(id); own != trackedTouches->end())
            own->second = touch;

        bool handled = false;
        if (!touch.isDown)
            OnMultiTouchUp(touch, handled);
        else if (!IsPointInside(touch.position) && !HasFocus())
            retainsMultiTouchOwnership ? OnMultiTouchMoved(touch, handled) : OnMultiTouchUp(touch, handled);
    }
    if (!trackedTouches->empty())
        Wake();
}

void ComponentVisual::ReleaseTouches()
{
    const std::map<uint32_t, UITouchInfo> tracked = *trackedTouches;
    bool handled = false;
    for (const auto& [id, touch] : tracked)
        OnMultiTouchUp(touch, handled);
    // OnMultiTouchUp returns early for a touch whose recorded owner is another component, which
    // leaves it in the map. Such remaining entries are released here without an event.
    for (const auto& [id, touch] : *trackedTouches)
        UserInterfaceManager::GetInstance().ReleaseTouch(id, *this);
    trackedTouches->clear();
}
}
