#pragma once

#include "platform/gpu/Surface.h"

#include <filesystem>
#include <memory>
#include <string>
#include <utility>

struct SDL_Window;

namespace App
{

struct Options;

// The program's only window, with its OpenGL ES 3 context. For --offscreen both are in memory.
class Window final : public Gpu::Surface
{
public:
    // Null if the device can't open one; `problem` then contains a message for the player. It can't be seen before
    // Show.
    static std::unique_ptr<Window> Open(const Options& options, std::string& problem);
    ~Window() override;

    void Show();
    bool MakeCurrent() override;
    void Swap() override;
    Gpu::Size PixelSize() const override;

    float ContentScale() const;                          // pixels for each unit of the desktop
    std::pair<float, float> ToParts(int x, int y) const; // a place in the desktop's units, from 0 to 1
    void Resize(Gpu::Size pixels);
    void BringBack();                                   // moves the window to the front, even if it is minimised
    void SetIcon(const std::filesystem::path& picture); // a BMP file; without it the desktop shows its own icon
    void ToggleFullScreen();
    bool IsFullScreen() const;
    float RefreshRate() const; // of the display that shows it, in frames per second
    void SetVisible(bool visible) { isVisible = visible; }
    void KeepScreenOn(bool isKeptOn); // no screen saver, no lock

    // While text is entered, input methods show suggestions beside the field. Its position is in pixels.
    void BeginTextEntry(int left, int top, int width, int height);
    void EndTextEntry();
    bool IsEnteringText() const { return isEnteringText; }

private:
    Window(SDL_Window* shown, void* createdContext) : window(shown), context(createdContext) {}

    SDL_Window* window;
    void* context;
    bool isVisible = true;
    bool isEnteringText = false;
};

}
