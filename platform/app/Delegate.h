#pragma once

#include "platform/app/Key.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

namespace App
{

// A finger on the screen, or the mouse while its left button is held. Positions in the window are from 0 to 1.
struct Touch
{
    int64_t id = 0;
    float x = 0;
    float y = 0;
};

enum class TouchPhase
{
    Began,
    Moved,
    Ended,
    Cancelled
};

// Gets the events of the device, on the main thread and between two frames.
class Delegate
{
public:
    virtual ~Delegate() = default;

    // Called once for each change. When the window is minimised, the program first stops being active and then enters
    // the background. When it is restored, it's the other way round.
    virtual void BecameActive() {}
    virtual void ResignedActive() {}
    virtual void EnteredBackground() {}
    virtual void EnteringForeground() {}
    virtual void Terminating() {}
    virtual void MemoryRunsLow() {} // whatever can be made again should go

    virtual void LinkOpened(const std::string& /*link*/) {} // while the program runs

    virtual void Resized() {}
    virtual void DrawFrame() {}                                 // at the display's pace while the window can be seen
    virtual void Waiting() {}                                   // 60 times per second while it can't be seen
    virtual void PictureWanted(const std::filesystem::path&) {} // wants the next frame as a PNG file

    virtual void Touched(TouchPhase, const Touch&) {}
    virtual void MouseMoved(float /*x*/, float /*y*/) {} // even without a button; from 0 to 1
    virtual void WheelTurned(float /*x*/, float /*y*/, int /*right*/, int /*down*/) {} // by so many notches
    virtual void KeyChanged(Key, bool /*isDown*/, bool /*isRepeat*/) {}

    // Only while text is entered. An input method shows a composition until the text is chosen. Its selection is in
    // characters; an empty text ends it.
    virtual void TextEntered(std::string_view) {}
    virtual void TextComposed(std::string_view, int /*selectionStart*/, int /*selectionLength*/) {}
};

}
