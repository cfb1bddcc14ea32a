#pragma once

#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// How to fly, on two pages. Each ends by itself, or when the player has seen enough; a moment after the second one the
// way leads back to the settings, over the canvas on which they were opened.
class TutorialPopup final : public ScreenBase
{
public:
    static bool IsDone(); // somebody has seen it to its end since the program started

    using ScreenBase::ScreenBase;
    void OnBack() override;

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;
    void Leave();

    bool isSecondPage = false;
    bool isFinished = false;
    float finishedTime = 0;
};
}
