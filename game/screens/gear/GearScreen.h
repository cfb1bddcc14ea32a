#pragma once

#include "game/screens/gear/BadgesScreen.h"
#include "game/screens/gear/JetpackScreen.h"

#include <array>
#include <optional>

namespace Tavrel
{
// The jetpacks and the badges on one canvas, behind two tabs. They work as in their own popups.
class GearScreen final : public JetpackScreen
{
public:
    using JetpackScreen::JetpackScreen;
    void OnBack() override; // only cancels the choice for a slot

    BadgesScreen& GetBadges() { return badges; }

private:
    // The popup's code, working on this canvas
    struct Badges final : BadgesScreen
    {
        using BadgesScreen::BadgesScreen;
        using BadgesScreen::IsSelecting;
        using BadgesScreen::OnEnterRunning;
        using BadgesScreen::OnEvent;
        using BadgesScreen::OnExitRunning;
        using BadgesScreen::OnLanguageChanged;
        using BadgesScreen::OnUpdateRunning;
    };
    enum class Panel
    {
        Stats,
        Badges
    };

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;
    uint32_t GetBarPartsInTheWay() const override;

    void ShowPanel(Panel shown);
    void ShowSkin();
    void ShowNews();
    void ExplainBadgesLock() const;

    Badges badges{GetId()};
    Panel panel = Panel::Stats;                   // kept between visits
    std::array<std::optional<bool>, 2> shownNews; // on the tabs
};
}
