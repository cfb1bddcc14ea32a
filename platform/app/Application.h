#pragma once

#include "platform/app/Controllers.h"
#include "platform/app/Delegate.h"
#include "platform/app/InputScript.h"
#include "platform/app/LifeCycle.h"
#include "platform/app/Options.h"
#include "platform/app/Window.h"

#include <memory>
#include <string>
#include <vector>

union SDL_Event;

namespace App
{

// The running program as the device sees it: its window, its events and its frames.
class Application
{
public:
    // Nothing when the device lacks what the program needs; then problem tells the player what.
    static std::unique_ptr<Application> Start(const Options& options, std::string& problem);
    ~Application();

    static void Tell(const Options& options, const std::string& message); // the player, before there is a window

    // Returns the program's exit status when the window was closed, the asked number of frames is drawn, or after Quit.
    int Run(Delegate& delegate);
    void Quit(int status = 0);

    const Options& GetOptions() const { return options; }
    bool IsFrameSeen() const { return isFrameSeen; } // by a player, or by whoever wants the last frame
    Window& GetWindow() { return *window; }
    const std::vector<Controller>& GetControllers() const { return controllers.All(); }

    // Hands a web or mail link to the program that the player uses for it; false for any other kind of link. A run
    // without hands opens nothing.
    bool OpenUrl(const std::string& url) const;

private:
    explicit Application(const Options& given) : options(given) {}

    void DeliverEvents(Delegate& delegate);
    void Deliver(SDL_Event& event, Delegate& delegate);
    void DeliverWindowEvent(int kind, Delegate& delegate);
    void DeliverTouch(TouchPhase phase, const Touch& touch, Delegate& delegate);
    void DeliverMouse(const SDL_Event& event, Delegate& delegate);
    void CancelTouches(Delegate& delegate);

    Options options;
    std::unique_ptr<Window> window;
    InputScript script;
    Controllers controllers;
    LifeCycle lifeCycle;
    std::vector<Touch> heldTouches;
    bool isFrameSeen = true;
    bool isQuitting = false;
    int exitStatus = 0;
};

}
