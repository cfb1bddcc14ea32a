/*
 * Collects finger reports from the system in pending, and turns them into touches with ids of
 * their own that stay the same for a whole frame. Poll copies pending to current, prepares pending
 * for the next frame, and then dispatches axes, pointer phases and buttons from the copy. The
 * query methods read current too, so they agree with what was dispatched. The pointers they return
 * show other data after the next Poll.
 */
#include "engine/ui/input/TouchScreenDevice.h"

#include "engine/ui/input/InputCodes.h"

#include <algorithm>
#include <atomic>

namespace Tavrel
{
namespace
{
constexpr int EndsNextTime = -1; // in place of the reports: the touch is over, and not reported yet
}

// Zero means no touch, so it is skipped when the counter wraps around. Until then a higher id is a
// newer touch, which GetNewestDownTouch relies on.
uint32_t MakeTouchId()
{
    static std::atomic<uint32_t> last = 0;
    uint32_t id = ++last;
    return id ? id : ++last;
}

void TouchScreenDevice::SetTouch(uint32_t source, bool isDown, float x, float y)
{
    const auto find = [&](auto isWanted) { return std::find_if(pending.begin(), pending.end(), isWanted); };
    auto place = find([=](const ScreenTouch& touch) { return touch.id && touch.source == source; });
    if (place != pending.end())
    {
        place->position = {x, y};
        if (isDown)
            ++place->reports;
        else if (place->reports == 0)
            place->reports = EndsNextTime;
        else
            place->isDown = false;
        return;
    }
    // With all places in use the finger is ignored; if it is still reported as down once a place
    // is free, it starts as a new touch then. The end of an unknown finger does nothing.
    place = find([](const ScreenTouch& touch) { return touch.id == 0; });
    if (isDown && place != pending.end())
        *place = {
            .source = source, .id = MakeTouchId(), .previousPosition = {x, y}, .position = {x, y}, .isDown = true};
}

void TouchScreenDevice::Poll(float)
{
    // The copy must come first, because the loop already changes pending to what the next poll
    // should see.
    current = pending;
    for (ScreenTouch& touch : pending)
    {
        // A place is freed only after a poll has reported the release. Otherwise a new finger
        // could take the place and the release would be lost.
        if (!touch.isDown && !touch.wasDown)
        {
            touch = {};
            continue;
        }
        touch.previousPosition = touch.position;
        touch.wasDown = touch.isDown;
        // The copy above still has this touch as down, so a quick tap is reported as pressed in
        // this poll and as released in the next.
        if (touch.reports == EndsNextTime)
        {
            touch.reports = 0;
            touch.isDown = false;
        }
    }
    for (size_t place = 0; place < Places; ++place)
        if (current[place].id)
            Report(place);
}

void TouchScreenDevice::Report(size_t place)
{
    const ScreenTouch touch = current[place];
    const auto tellTouch = [&](int phase)
    { Dispatch({.code = InputCode::Pointer, .phase = phase, .touchId = touch.id, .position = touch.position}); };
    // Axes go out before the pointer phases. A new touch sends Pressed and Down in the same poll,
    // and a lifted one sends Released once.
    if (touch.isDown)
    {
        const Vector2 change = touch.position - touch.previousPosition;
        Dispatch({.code = InputCode::TouchAxisX1 + int(place),
                  .phase = InputPhase::Move,
                  .value = touch.position.x,
                  .change = change.x,
                  .position = {}});
        Dispatch({.code = InputCode::TouchAxisY1 + int(place),
                  .phase = InputPhase::Move,
                  .value = touch.position.y,
                  .change = change.y,
                  .position = {}});
        if (!touch.wasDown)
            tellTouch(InputPhase::Pressed);
        tellTouch(InputPhase::Down);
    }
    else if (touch.wasDown)
        tellTouch(InputPhase::Released);
    DispatchButton(InputCode::Touch1 + int(place), touch.isDown, touch.wasDown);
}

const ScreenTouch* TouchScreenDevice::FindByCode(int code) const
{
    // Codes outside the range of the touch buttons, the touch axes among them, give null and so
    // count as not down.
    const int place = code - InputCode::Touch1;
    return place >= 0 && place < int(Places) ? &current[size_t(place)] : nullptr;
}

bool TouchScreenDevice::IsButtonDown(int code) const
{
    const ScreenTouch* touch = FindByCode(code);
    return touch && touch->isDown;
}

bool TouchScreenDevice::WasButtonDown(int code) const
{
    const ScreenTouch* touch = FindByCode(code);
    return touch && touch->wasDown;
}

const ScreenTouch* TouchScreenDevice::FindTouch(uint32_t id) const
{
    // Free places have id 0, so asking for 0 must find nothing.
    for (const ScreenTouch& touch : current)
        if (touch.id == id && id)
            return &touch;
    return nullptr;
}

const ScreenTouch* TouchScreenDevice::GetNewestDownTouch() const
{
    const ScreenTouch* newest = nullptr;
    for (const ScreenTouch& touch : current)
        if (touch.isDown && (!newest || touch.id > newest->id))
            newest = &touch;
    return newest;
}

int TouchScreenDevice::GetActiveTouchCount() const
{
    // Also counts a finger that has just lifted, as long as its id is still in current.
    return int(std::count_if(current.begin(), current.end(), [](const ScreenTouch& touch) { return touch.id != 0; }));
}
}
