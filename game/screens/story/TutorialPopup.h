#pragma once

#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// How to fly, on two pages. Each ends by itself or can be skipped. After that the settings open again.
class TutorialPopup final : public ScreenBase
{
public:
    static bool IsDone(); // the player has seen it to the end since the program started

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
