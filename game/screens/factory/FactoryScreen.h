#pragma once

#include "game/screens/base/ScreenBase.h"

#include <vector>

namespace Tavrel
{
class DefFactoryBuilding;

struct FactoryUpgradeRequest // for the popup
{
    const DefFactoryBuilding* building = nullptr;
};

// The factory produces while the player is away. Pressing a building collects its goods; pressing its plate offers its
// next level. The current quest is shown below.
class FactoryScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void RefreshQuests(); // call this after accepting one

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
    int64_t shownTime = -1;
    int shownCoins = -1;
};
}
