#pragma once

#include "engine/ui/animation/UIScreen.h"

namespace Tavrel
{
int GetHighestLayer(); // that is drawn now

// Puts the console into the screen "uidebugger", and keeps that over all others.
class UIDebuggerController : public VelloUI::UIScreen
{
public:
    static constexpr const char* ScreenName = "uidebugger";

    UIDebuggerController() : UIScreen(ScreenName) {}

    void Update(float seconds) override;
    void OnScreenAttached() override;
};
}
