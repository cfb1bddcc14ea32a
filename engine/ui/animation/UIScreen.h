#pragma once

#include "engine/core/AsciiString.h"

#include <memory>
#include <vector>

namespace Tavrel
{
class ComponentScreen;
class UICallback;

namespace VelloUI
{
// The code behind a screen. It binds to the screen of its name whenever there is one, and gives the screen's scripts
// functions of their own.
class UIScreen
{
public:
    explicit UIScreen(const AsciiString& screenName); // an empty name never binds
    UIScreen(const UIScreen&) = delete;
    UIScreen& operator=(const UIScreen&) = delete;
    virtual ~UIScreen();

    ComponentScreen* GetScreen() const { return screen; }
    bool IsScreenEnabled() const;

    void AddCallback(std::unique_ptr<UICallback> callback);
    void ClearCallbacks();

    virtual void Update(float /*seconds*/) {} // each frame of the screen
    virtual void OnScreenAttached() {}        // not for a screen that was there when this was made
    virtual void OnScreenDetached() {}

    void OnScreenDestroyed(ComponentScreen& destroyed) { OnScreenRemoved(destroyed); }

private:
    void SetScreen(ComponentScreen* newScreen);
    void OnScreenAdded(ComponentScreen& added);
    void OnScreenRemoved(ComponentScreen& removed);

    AsciiString name;
    ComponentScreen* screen = nullptr;
    std::vector<std::unique_ptr<UICallback>> callbacks;
};
}
}
