#pragma once

#include "game/screens/base/ScreenBase.h"

#include <vector>

namespace Tavrel
{
class DefFactoryBuilding;

// The factory brews while the player is away. A press on a building empties it, one on its plate opens its next level.
// Below runs the errand that the player has chosen.
class FactoryScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    const DefFactoryBuilding* GetSelected() const { return selected; } // for the upgrade
    void RefreshQuests();                                              // after one was accepted

private:
    struct Place
    {
        const DefFactoryBuilding* building;
        Element page;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Refresh(); }
    void OnEvent(const ScreenEvent& event) override;

    void OpenNewBuildings();
    void FillPlaces();
    void Refresh();
    void RefreshPlace(const Place& place);
    void ShowLockedPlace(const Place& place);
    void ShowStock(const Place& place);
    void ShowTrouble();

    void PressBuilding(const Place& place);
    void Collect(const Place& place);
    void StopTrouble();
    void PressPlate(const Place& place);
    void ClaimQuest();

    std::vector<Place> places;
    const DefFactoryBuilding* selected = nullptr;
    int64_t shownTime = -1;
    int shownCoins = -1;
};
}
