#pragma once

#include "engine/ui/animation/UIScreen.h"

namespace Tavrel
{
int GetHighestLayer(); // the highest layer in use

// Adds the console to the screen "uidebugger" and keeps that screen on top.
class UIDebuggerController : public VelloUI::UIScreen
{
public:
    static constexpr const char* ScreenName = "uidebugger";

    UIDebuggerController() : UIScreen(ScreenName) {}

    void Update(float seconds) override;
    void OnScreenAttached() override;
};
}
