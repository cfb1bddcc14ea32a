#pragma once

#include "engine/ui/input/InputDevice.h"

#include <array>

namespace Tavrel
{
// A touch in one of the screen's places; positions run from 0 to 1.
struct ScreenTouch
{
    uint32_t source = 0; // the platform's identity for it
    uint32_t id = 0;     // none twice while the program runs; 0: the place is free
    Vector2 previousPosition;
    Vector2 position;
    bool isDown = false;
    bool wasDown = false;
    int reports = 0; // since it began
};

uint32_t MakeTouchId();

// Up to sixteen fingers, or the mouse. Each is reported as a button, two axes and a touch.
class TouchScreenDevice : public InputDevice
{
public:
    static constexpr size_t Places = 16;

    // At any time. A touch that begins and ends before the next poll is still reported as one frame long.
    void SetTouch(uint32_t source, bool isDown, float x, float y);

    void Poll(float seconds) override;
    void Reset() override { pending = {}; }
    bool IsButtonDown(int code) const override;
    bool WasButtonDown(int code) const override;

    const ScreenTouch* FindTouch(uint32_t id) const; // as of the last poll
    const ScreenTouch* GetNewestDownTouch() const;
    int GetActiveTouchCount() const;

private:
    using Touches = std::array<ScreenTouch, Places>;

    const ScreenTouch* FindByCode(int code) const;
    void Report(size_t place);

    Touches pending;
    Touches current;
};
}
