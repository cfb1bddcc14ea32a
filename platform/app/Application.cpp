/*
 * Runs the program on top of SDL. Start prepares the library, the window and the optional input
 * script, and Run then repeats the same steps: play the script, deliver events, draw or wait, and
 * keep the pace. Deliver translates SDL's events into calls of the delegate or changes of the life
 * cycle, which in turn decides whether a frame is drawn. Fingers and the left mouse button share
 * one list of held touches, so that all can be cancelled together when the player leaves. Runs
 * with fixed steps skip what depends on the desktop or the machine's memory.
 */
#include "platform/app/Application.h"

#include "platform/app/Folders.h"
#include "platform/app/FramePacer.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <pthread.h>
#include <sys/prctl.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <utility>

namespace App
{

namespace
{

constexpr int64_t MouseTouch = -1; // fingers count from 0

void SetHints(const Options& options)
{
    if (options.isOffscreen)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_APP_NAME, "Quillmere"); // for lists of programs that keep the screen on or play sound
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // otherwise each finger is reported twice
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    // A window in memory never has the focus, which controllers need by default.
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, options.HasFixedSteps() ? "1" : "0");
}

bool IsFullScreenKey(const SDL_Keysym& key)
{
    return key.scancode == SDL_SCANCODE_F11 || (key.scancode == SDL_SCANCODE_RETURN && (key.mod & KMOD_ALT));
}

// SDL doesn't report when another program grabs the keyboard.
void NoteGrab(const SDL_SysWMmsg& message, AbsenceWatch& absence)
{
#ifdef SDL_VIDEO_DRIVER_X11
    if (message.subsystem != SDL_SYSWM_X11)
        return;
    const XEvent& event = message.msg.x11.event;
    // X11 marks focus changes caused by a keyboard grab with these modes, while an ordinary change
    // of window has another mode and is ignored here. AbsenceWatch decides by the length of the
    // grab whether it means a locked screen.
    if (event.type == FocusOut && event.xfocus.mode == NotifyGrab)
        absence.SetKeyboardGrabbed(true);
    else if (event.type == FocusIn && event.xfocus.mode == NotifyUngrab)
        absence.SetKeyboardGrabbed(false);
#endif
}

// Without a desktop, SDL draws into memory, so the player wouldn't see the game.
bool HasDisplay()
{
    // Someone who sets the variable has picked the driver on purpose, so even "offscreen" is
    // accepted then.
    const bool isChosen = SDL_getenv("SDL_VIDEODRIVER") != nullptr;
    return isChosen || std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
}

// SDL turns these signals into events, which nobody reads while a message is open. The message is a process of its own,
// which has to end with the program.
void LetSignalsEndProgram()
{
    std::signal(SIGTERM, SIG_DFL);
    std::signal(SIGINT, SIG_DFL);
    // The last handler runs in each child process right after the fork. It asks the kernel to send
    // the child SIGTERM when its parent ends, and the request survives the start of another
    // program in that child.
    pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
}

}

std::unique_ptr<Application> Application::Start(const Options& options, std::string& problem)
{
    // Each early return below destroys this object, and its destructor shuts SDL down. So the
    // failure paths need no cleanup of their own.
    std::unique_ptr<Application> application(new Application(options));
    // SDL picks its video driver during SDL_Init, so the hints have to be set before it.
    SetHints(options);
    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0)
    {
        problem = std::string("The program can't open a window here: ") + SDL_GetError();
        return nullptr;
    }
    if (!options.isOffscreen && !HasDisplay())
    {
        problem = "There is no display to open a window on; --offscreen runs without one.";
        return nullptr;
    }
    application->window = Window::Open(options, problem);
    if (!application->window)
        return nullptr;
    const Folders folders = Folders::Find(options);
    application->window->SetIcon(folders.bundle / "icon.bmp");
    if (!options.HasFixedSteps())
    {
        application->links.Open(folders.documents);
        application->absence.Connect();
        // SDL leaves these events off by default, and NoteGrab would never be called without them.
        SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
        // With fixed steps the path stays empty, which tells ToggleFullScreen not to remember
        // anything.
        application->fullScreenMark = folders.documents / "fullscreen";
        if (std::filesystem::exists(application->fullScreenMark))
            application->window->ToggleFullScreen();
    }
    application->window->Show();
    if (!options.input.empty())
    {
        std::optional<InputScript> script = InputScript::Load(options.input, problem);
        if (!script)
            return nullptr;
        application->script = std::move(*script);
    }
    return application;
}

void Application::ShowMessage(const Options& options, const std::string& message)
{
    std::fprintf(stderr, "%s\n", message.c_str());
    if (options.HasFixedSteps()) // nobody is there to close it
        return;
    LetSignalsEndProgram();
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Quillmere", message.c_str(), nullptr);
}

Application::~Application()
{
    // Members are destroyed only after this body, which would be after SDL_Quit. Controllers and
    // window are therefore released by hand while SDL still runs.
    controllers = {};
    window.reset();
    SDL_Quit();
}

int Application::Run(Delegate& delegate)
{
    FramePacer pacer;
    // Frames count from 1, and a limit of 0 means no limit.
    for (int frame = 1; !isQuitting && (options.frames == 0 || frame <= options.frames); ++frame)
    {
        script.Play(frame, *window);
        DeliverEvents(delegate);
        if (isQuitting)
            break;
        // In an offscreen run of 100 frames this is false for frames 1 to 99 and true for frame
        // 100. Without a limit no frame is known to be the last, so each one counts as seen.
        isFrameSeen = !options.isOffscreen || options.frames == 0 || frame == options.frames;
        if (lifeCycle.IsVisible())
            delegate.DrawFrame();
        else
            delegate.Waiting();
        // Offscreen runs without workers don't wait at all and go as fast as they can.
        if (!options.isOffscreen || options.HasWorkers())
            pacer.Wait(GetPace());
    }
    links.Close();
    delegate.Terminating();
    return exitStatus;
}

double Application::GetPace() const
{
    constexpr double Usual = 60;
    constexpr double Unwatched = 15;
    // The display sets the pace by itself. Only where it doesn't, the program has to wait.
    constexpr double Margin = 1.05;
    if (options.HasFixedSteps() || !lifeCycle.IsVisible())
        return Usual;
    // A display with 60 Hz gives 63, just above its own pace, so this wait doesn't hold back a
    // display that already sets the rhythm. A visible window that isn't active gets 15.
    return lifeCycle.IsActive() ? window->RefreshRate() * Margin : Unwatched;
}

void Application::Quit(int status)
{
    isQuitting = true;
    // The highest status wins: after Quit(1), a later Quit(0) doesn't turn the failure into a
    // success.
    exitStatus = std::max(exitStatus, status);
}

void Application::DeliverEvents(Delegate& delegate)
{
    SDL_Event event;
    while (SDL_PollEvent(&event))
        Deliver(event, delegate);
    controllers.Refresh();
    if (!options.HasFixedSteps() && memory.TakeWarning()) // scripted runs are the same on every machine
        delegate.MemoryRunsLow();
    if (!options.HasFixedSteps())
        DeliverAbsence(delegate);
    DeliverSecondStart(delegate);
    window->KeepScreenOn(keepsScreenOn && lifeCycle.IsActive());
}

void Application::DeliverAbsence(Delegate& delegate)
{
    const bool isLocked = absence.IsScreenLocked();
    if (isLocked)
        CancelTouches(delegate);
    lifeCycle.SetLocked(isLocked, delegate);
    // Asked in each call, locked or not, because it measures the time since it was last asked.
    // Skipping it for a while would make the next answer cover the whole gap.
    if (absence.HasStoodStill())
        lifeCycle.Interrupt(delegate);
}

void Application::DeliverSecondStart(Delegate& delegate)
{
    // No value means that nothing has arrived. An empty link still brings the window to the front,
    // but there is nothing to open.
    const std::optional<std::string> link = links.Take();
    if (!link)
        return;
    window->BringBack();
    if (!link->empty())
        delegate.LinkOpened(*link);
}

void Application::Deliver(SDL_Event& event, Delegate& delegate)
{
    switch (event.type)
    {
    case SDL_QUIT: isQuitting = true; break;
    case SDL_APP_LOWMEMORY: delegate.MemoryRunsLow(); break;
    case SDL_USEREVENT:
        // The string belongs to the event and is freed right after the call, so the delegate has
        // to copy what it wants to keep.
        delegate.PictureWanted(static_cast<const char*>(event.user.data1));
        SDL_free(event.user.data1);
        break;
    case SDL_SYSWMEVENT: NoteGrab(*event.syswm.msg, absence); break;
    case SDL_WINDOWEVENT: DeliverWindowEvent(event.window.event, delegate); break;

    case SDL_FINGERDOWN:
        DeliverTouch(TouchPhase::Began, {event.tfinger.fingerId, event.tfinger.x, event.tfinger.y}, delegate);
        break;
    case SDL_FINGERMOTION:
        DeliverTouch(TouchPhase::Moved, {event.tfinger.fingerId, event.tfinger.x, event.tfinger.y}, delegate);
        break;
    case SDL_FINGERUP:
        DeliverTouch(TouchPhase::Ended, {event.tfinger.fingerId, event.tfinger.x, event.tfinger.y}, delegate);
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEMOTION: DeliverMouse(event, delegate); break;
    case SDL_MOUSEWHEEL:
        // SDL counts turns away from the player as positive, and the delegate gets the opposite
        // sign: y = 1 arrives as -1. Events without any turn are dropped.
        if (const auto [x, y] = window->ToParts(event.wheel.mouseX, event.wheel.mouseY); event.wheel.x || event.wheel.y)
            delegate.WheelTurned(x, y, event.wheel.x, -event.wheel.y);
        break;

    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // The end of a press is always passed on: return may have been held before alt was.
        if (event.type == SDL_KEYDOWN && IsFullScreenKey(event.key.keysym))
        {
            // A held key sends repeats, which would switch back and forth. They are swallowed too,
            // so the delegate sees no press of this shortcut.
            if (event.key.repeat == 0)
                ToggleFullScreen();
            break;
        }
        delegate.KeyChanged(Key(event.key.keysym.scancode), event.type == SDL_KEYDOWN, event.key.repeat != 0);
        break;
    case SDL_TEXTINPUT:
        if (window->IsEnteringText())
            delegate.TextEntered(event.text.text);
        break;
    case SDL_TEXTEDITING:
        if (window->IsEnteringText())
            delegate.TextComposed(event.edit.text, event.edit.start, event.edit.length);
        break;
    case SDL_TEXTEDITING_EXT:
        if (window->IsEnteringText())
            delegate.TextComposed(event.editExt.text, event.editExt.start, event.editExt.length);
        // The receiver owns the text of this kind of event, so it is freed even if nobody is
        // entering text.
        SDL_free(event.editExt.text);
        break;

    case SDL_CONTROLLERDEVICEADDED:
        // Scripted runs only use the controller of their script.
        if (options.input.empty() || SDL_JoystickIsVirtual(event.cdevice.which))
            controllers.Add(event.cdevice.which);
        break;
    case SDL_CONTROLLERDEVICEREMOVED: controllers.Remove(event.cdevice.which); break;
    }
}

void Application::DeliverWindowEvent(int kind, Delegate& delegate)
{
    switch (kind)
    {
    case SDL_WINDOWEVENT_FOCUS_GAINED: lifeCycle.SetFocused(true, delegate); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // The release may happen while another program has the focus and never be reported here,
        // which would leave the touch held.
        CancelTouches(delegate);
        lifeCycle.SetFocused(false, delegate);
        break;

    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        // Both have to know: the life cycle's answer decides in Run whether frames are drawn.
        window->SetVisible(false);
        lifeCycle.SetVisible(false, delegate);
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
        window->SetVisible(true);
        lifeCycle.SetVisible(true, delegate);
        break;

    case SDL_WINDOWEVENT_SIZE_CHANGED: delegate.Resized(); break;
    }
}

// Ignores movements and ends of touches that haven't begun.
void Application::DeliverTouch(TouchPhase phase, const Touch& touch, Delegate& delegate)
{
    const auto held =
        std::find_if(heldTouches.begin(), heldTouches.end(), [&](const Touch& other) { return other.id == touch.id; });
    // Also drops a second beginning of a touch that is already held. After CancelTouches, the rest
    // of a finger's movement is ignored until it is put down again.
    if ((phase == TouchPhase::Began) != (held == heldTouches.end()))
        return;
    if (phase == TouchPhase::Began)
        heldTouches.push_back(touch);
    else if (phase == TouchPhase::Moved)
        *held = touch;
    else
        heldTouches.erase(held);
    delegate.Touched(phase, touch);
}

void Application::DeliverMouse(const SDL_Event& event, Delegate& delegate)
{
    if (event.type == SDL_MOUSEMOTION)
    {
        const auto [x, y] = window->ToParts(event.motion.x, event.motion.y);
        delegate.MouseMoved(x, y);
        // Sent for each movement, but DeliverTouch drops it unless the left button is held.
        DeliverTouch(TouchPhase::Moved, {MouseTouch, x, y}, delegate);
    }
    else if (event.button.button == SDL_BUTTON_LEFT)
    {
        const auto [x, y] = window->ToParts(event.button.x, event.button.y);
        DeliverTouch(event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended, {MouseTouch, x, y},
                     delegate);
    }
}

void Application::CancelTouches(Delegate& delegate)
{
    // The list is emptied before the delegate hears of the first touch, so no touch is cancelled
    // twice.
    for (const Touch& touch : std::exchange(heldTouches, {}))
        delegate.Touched(TouchPhase::Cancelled, touch);
}

void Application::ToggleFullScreen()
{
    window->ToggleFullScreen();
    if (fullScreenMark.empty())
        return;
    // Only the existence of the file counts, as Start tests nothing else, so it is created empty.
    if (window->IsFullScreen())
        std::ofstream(fullScreenMark).flush();
    else
        std::remove(fullScreenMark.c_str());
}

bool Application::OpenUrl(const std::string& url) const
{
    const bool isAllowed = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
    // Refuses spaces and control characters. The unsigned type matters: where char is signed,
    // bytes from 0x80 up would be negative and count as below the space.
    const bool isPlain = std::none_of(url.begin(), url.end(), [](unsigned char c) { return c <= ' ' || c == 0x7f; });
    if (!isAllowed || !isPlain)
        return false;
    // A run with fixed steps reports success for an acceptable link without opening it.
    return options.HasFixedSteps() || SDL_OpenURL(url.c_str()) == 0;
}

}
