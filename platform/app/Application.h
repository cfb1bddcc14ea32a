#pragma once

#include "platform/app/AbsenceWatch.h"
#include "platform/app/Controllers.h"
#include "platform/app/Delegate.h"
#include "platform/app/InputScript.h"
#include "platform/app/LifeCycle.h"
#include "platform/app/LinkPort.h"
#include "platform/app/MemoryWatch.h"
#include "platform/app/Options.h"
#include "platform/app/Window.h"

#include <memory>
#include <string>
#include <vector>

union SDL_Event;

namespace App
{

// The running program: its window, its events and its frames.
class Application
{
public:
    // Null if the device lacks something; `problem` then contains a message for the player.
    static std::unique_ptr<Application> Start(const Options& options, std::string& problem);
    ~Application();

    // Says why the program has to end. Works without a window.
    static void ShowMessage(const Options& options, const std::string& message);

    // Runs until the window is closed, all requested frames are drawn, or Quit is called. Returns the exit status.
    int Run(Delegate& delegate);
    void Quit(int status = 0);

    const Options& GetOptions() const { return options; }
    bool IsFrameSeen() const { return isFrameSeen; } // by a player, or because it is the last frame, which may be saved
    Window& GetWindow() { return *window; }
    const std::vector<Controller>& GetControllers() const { return controllers.All(); }

    // Keeps the display from going dark and being locked, as long as the player looks at the program.
    void KeepScreenOn(bool isWanted) { keepsScreenOn = isWanted; }

    // Opens a web or mail link in the player's own program; false for other links. Scripted runs open nothing.
    bool OpenUrl(const std::string& url) const;

private:
    explicit Application(const Options& given) : options(given) {}

    double GetPace() const; // the wanted number of frames per second
    void DeliverEvents(Delegate& delegate);
    void DeliverAbsence(Delegate& delegate);
    void DeliverSecondStart(Delegate& delegate);
    void Deliver(SDL_Event& event, Delegate& delegate);
    void DeliverWindowEvent(int kind, Delegate& delegate);
    void DeliverTouch(TouchPhase phase, const Touch& touch, Delegate& delegate);
    void DeliverMouse(const SDL_Event& event, Delegate& delegate);
    void CancelTouches(Delegate& delegate);
    void ToggleFullScreen();

    Options options;
    std::unique_ptr<Window> window;
    InputScript script;
    Controllers controllers;
    LifeCycle lifeCycle;
    MemoryWatch memory;
    LinkPort links;
    AbsenceWatch absence;
    std::filesystem::path fullScreenMark; // exists while the player prefers full screen
    std::vector<Touch> heldTouches;
    bool keepsScreenOn = false;
    bool isFrameSeen = true;
    bool isQuitting = false;
    int exitStatus = 0;
};

}
