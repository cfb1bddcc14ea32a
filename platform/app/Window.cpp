/*
 * Wraps an SDL window and its OpenGL ES context. Open sets the attributes, creates the hidden
 * window and then the context, and builds a Window only if it has both; the destructor releases
 * them in reverse order. SDL measures windows and text fields in units of the desktop, while
 * drawing uses pixels, so methods that take pixels divide by ContentScale first. On X11 some
 * settings go to the X server directly, through the handles that FindX11 gets.
 */
#include "platform/app/Window.h"

#include "platform/app/Options.h"

#include <SDL.h>
#include <SDL_syswm.h>
#ifdef SDL_VIDEO_DRIVER_X11
#include <X11/extensions/scrnsaver.h>
#endif

#include <algorithm>
#include <cmath>

namespace App
{

namespace
{

constexpr Gpu::Size PhoneSize{1334, 617};
constexpr Gpu::Size TabletSize{1200, 900};

// On a desktop that is too small, the window is smaller and has the same shape.
Gpu::Size FitIntoDesktop(Gpu::Size size)
{
    // The smaller ratio decides, and 1 is the limit, so the window is never enlarged. For a tablet
    // on 1280 by 720 free units the ratios are 1.07 and 0.8, which gives 960 by 720.
    SDL_Rect free;
    if (SDL_GetDisplayUsableBounds(0, &free) != 0 || free.w <= 0 || free.h <= 0)
        return size;
    const float scale = std::min({1.0f, float(free.w) / float(size.width), float(free.h) / float(size.height)});
    return {int(float(size.width) * scale), int(float(size.height) * scale)};
}

// SDL reads these attributes when it creates the window and the context, so they have to be set
// before both.
void RequestContext()
{
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    // Frames are drawn into a texture and copied to the window, which needs neither depth nor alpha.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 0);
}

#ifdef SDL_VIDEO_DRIVER_X11
bool FindX11(SDL_Window* window, SDL_SysWMinfo& info)
{
    // SDL needs to know the version of the structure before it fills it. The same program can also
    // run on another video driver, such as Wayland, where the X11 handles don't exist.
    SDL_VERSION(&info.version);
    return SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11;
}

// When the window grows, the X server fills the new part until the next frame comes. Without a colour it would show
// what is behind, which is often white.
void SetColourOfNewParts(SDL_Window* window)
{
    constexpr unsigned long Night = 0x2b2450;
    SDL_SysWMinfo info;
    if (!FindX11(window, info))
        return;
    XSetWindowAttributes attributes{};
    attributes.background_pixel = Night;
    attributes.bit_gravity = NorthWestGravity; // keeps the picture: the default would fill the whole window
    // The X server reads only the attributes that the mask names.
    XChangeWindowAttributes(info.info.x11.display, info.info.x11.window, CWBackPixel | CWBitGravity, &attributes);
}
#endif

}

std::unique_ptr<Window> Window::Open(const Options& options, std::string& problem)
{
    RequestContext();
    Gpu::Size size = options.isTablet ? TabletSize : PhoneSize;
    // Offscreen, the size must not depend on the desktop of the machine.
    if (!options.isOffscreen)
        size = FitIntoDesktop(size);

    SDL_Window* window =
        SDL_CreateWindow("Quillmere", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.width, size.height,
                         SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
    // Without a window there is no context either, so one check covers both failures.
    SDL_GLContext context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context)
    {
        // The message is put together before the window is destroyed, because that call can
        // replace SDL's error text.
        problem = std::string("This computer offers no OpenGL ES 3, which the game is drawn with: ") + SDL_GetError();
        SDL_DestroyWindow(window);
        return nullptr;
    }
    // This applies to the current context, which is the one just created. With 1, Swap waits for
    // the display; offscreen nothing should slow the frames down.
    SDL_GL_SetSwapInterval(options.isOffscreen ? 0 : 1);
    SDL_SetWindowMinimumSize(window, PhoneSize.width / 4, PhoneSize.height / 4);
#ifdef SDL_VIDEO_DRIVER_X11
    SetColourOfNewParts(window);
#endif
    SDL_StopTextInput(); // on desktops SDL starts it by itself
    return std::unique_ptr<Window>(new Window(window, context));
}

Window::~Window()
{
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}

void Window::SetIcon(const std::filesystem::path& picture)
{
    // SDL makes its own copy of the icon, so the surface can be freed at once. If the file can't
    // be loaded, the surface is null, which SDL_FreeSurface accepts.
    SDL_Surface* icon = SDL_LoadBMP(picture.c_str());
    if (icon)
        SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

bool Window::IsFullScreen() const { return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP; }

void Window::ToggleFullScreen() { SDL_SetWindowFullscreen(window, IsFullScreen() ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP); }

void Window::Show() { SDL_ShowWindow(window); }

float Window::RefreshRate() const
{
    constexpr int Usual = 60;
    SDL_DisplayMode mode{};
    // The index is negative if SDL can't tell the display; then the first one is asked. If that
    // fails or the rate is unknown, it stays 0 and the usual 60 is returned.
    SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window), 0), &mode);
    return float(mode.refresh_rate > 0 ? mode.refresh_rate : Usual);
}

bool Window::MakeCurrent() { return SDL_GL_MakeCurrent(window, context) == 0; }

void Window::Swap() { SDL_GL_SwapWindow(window); }

Gpu::Size Window::PixelSize() const
{
    Gpu::Size size;
    // While the window is set invisible, the size keeps its initial value and SDL isn't asked.
    if (isVisible)
        SDL_GL_GetDrawableSize(window, &size.width, &size.height);
    return size;
}

float Window::ContentScale() const
{
    int units = 0;
    int pixels = 0;
    SDL_GetWindowSize(window, &units, nullptr);
    SDL_GL_GetDrawableSize(window, &pixels, nullptr);
    return units > 0 && pixels > 0 ? float(pixels) / float(units) : 1.0f;
}

std::pair<float, float> Window::ToParts(int x, int y) const
{
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    // The lower limit of 1 prevents a division by zero.
    return {float(x) / float(std::max(width, 1)), float(y) / float(std::max(height, 1))};
}

void Window::Resize(Gpu::Size pixels)
{
    // SDL expects units: at a scale of 2, a width of 2000 pixels becomes 1000.
    const float scale = ContentScale();
    SDL_SetWindowSize(window, int(std::lround(float(pixels.width) / scale)),
                      int(std::lround(float(pixels.height) / scale)));
}

void Window::BringBack()
{
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void Window::KeepScreenOn(bool isKeptOn)
{
    if (isKeptOn)
        return SDL_DisableScreenSaver();
    // If the screen saver is already allowed, nothing has to be undone.
    if (SDL_IsScreenSaverEnabled())
        return;
    SDL_EnableScreenSaver();
#ifdef SDL_VIDEO_DRIVER_X11
    // On desktops without a service for this, SDL asks the X server instead, but never withdraws that.
    SDL_SysWMinfo info;
    if (FindX11(window, info))
        XScreenSaverSuspend(info.info.x11.display, 0);
#endif
}

void Window::BeginTextEntry(int left, int top, int width, int height)
{
    // The caller gives pixels, but SDL places the field in units of the desktop.
    const float scale = ContentScale();
    const SDL_Rect field{int(float(left) / scale), int(float(top) / scale), int(float(width) / scale),
                         int(float(height) / scale)};
    SDL_SetTextInputRect(&field);
    SDL_StartTextInput();
    isEnteringText = true;
}

void Window::EndTextEntry()
{
    SDL_StopTextInput();
    isEnteringText = false;
}

}
