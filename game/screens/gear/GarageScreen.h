/*
 * Declares the canvas that lists the rides, and the records that tie each ride or look to its
 * button. The definitions are held as plain pointers and are not owned here.
 */
#pragma once

#include "game/screens/base/ScreenBase.h"

#include <optional>
#include <vector>

namespace Tavrel
{
class DefWowMoment;
class DefWowSkin;

// The rides that appear in runs, with their levels and looks. Pressing one opens its upgrade.
class GarageScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    struct Ride
    {
        const DefWowMoment* moment;
        // Kept with the ride, so that focusing it can turn to this page and then to the row in it.
        Element column; // a page that contains the rows as pages
        int row;
        Element element;
    };
    struct Look
    {
        const DefWowSkin* skin;
        Element element;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    // Looks show only icons, so the rides alone need new texts.
    void OnLanguageChanged() override { RefreshRides(); }
    void OnEvent(const ScreenEvent& event) override;

    void Fill();
    void AddRide(const DefWowMoment& moment, const Element& column, int row);
    void AddLooks(const DefWowMoment& moment, const Element& page);
    void RefreshRides();
    void RefreshRide(const Ride& ride);
    void RefreshLooks(const DefWowMoment* moment);
    void Select(const Ride& ride);
    void ExplainLock(const DefWowMoment* moment) const;
    void Wear(const DefWowSkin& skin);

    std::vector<Ride> rides;
    std::vector<Look> looks;
    // Empty until the first refresh of a visit, which makes that refresh certain.
    std::optional<int> shownCoins;
    std::optional<int> shownBlueprints;
};
}
