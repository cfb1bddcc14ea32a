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
// The code behind a screen. It attaches itself to the screen of its name whenever that exists, and can give the
// screen's scripts extra functions.
class UIScreen
{
public:
    explicit UIScreen(const AsciiString& screenName); // an empty name never attaches
    UIScreen(const UIScreen&) = delete;
    UIScreen& operator=(const UIScreen&) = delete;
    virtual ~UIScreen();

    ComponentScreen* GetScreen() const { return screen; }
    bool IsScreenEnabled() const;

    void AddCallback(std::unique_ptr<UICallback> callback);

    virtual void Update(float /*seconds*/) {} // once per frame while the screen is updated
    virtual void OnScreenAttached() {}        // not called if the screen existed before this object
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
