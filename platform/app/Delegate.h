#pragma once

#include "platform/app/Key.h"

#include <cstdint>
#include <filesystem>
#include <string_view>

namespace App
{

// A finger on the screen, or the mouse while its left button is held. Positions run from 0 to 1 across the window.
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

// What the program hears from the device, always on the main thread and between two frames.
class Delegate
{
public:
    virtual ~Delegate() = default;

    // Each of these comes once for each change, and in the order of a program's life: a minimised window first resigns
    // being active and then enters the background, a restored one takes the same steps back.
    virtual void BecameActive() {}
    virtual void ResignedActive() {}
    virtual void EnteredBackground() {}
    virtual void EnteringForeground() {}
    virtual void Terminating() {}

    virtual void Resized() {}
    virtual void DrawFrame() {}                                 // 60 times a second while the window can be seen
    virtual void Waiting() {}                                   // as often while it can't
    virtual void PictureWanted(const std::filesystem::path&) {} // of the next frame, as PNG

    virtual void Touched(TouchPhase, const Touch&) {}
    virtual void KeyChanged(Key, bool /*isDown*/, bool /*isRepeat*/) {}

    // Only while text is entered. A composition is what an input method shows before it settles on a text; its
    // selection counts characters, and an empty text ends it.
    virtual void TextEntered(std::string_view) {}
    virtual void TextComposed(std::string_view, int /*selectionStart*/, int /*selectionLength*/) {}
};

}
