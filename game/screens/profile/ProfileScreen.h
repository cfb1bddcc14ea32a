#pragma once

#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// Who the player is, and everything he has done and collected
class ProfileScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void RefreshNameAndAvatar(); // call this after a change

private:
    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    void ShowExperience();
    void ShowCounts();
    void ShowCollections();

    int shownXp = 0;
};
}
