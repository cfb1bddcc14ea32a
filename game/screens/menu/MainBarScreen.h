#pragma once

#include "game/screens/base/ScreenBase.h"
#include "game/screens/menu/PurseFlight.h"
#include "game/screens/menu/TipsPopup.h"

#include <optional>

namespace Tavrel
{
// The parts of the bar on top. For each one, its layout has a trigger to show it and one to hide it.
enum BarPart : uint32_t
{
    BarProfile = 1u << 0,
    BarProgress = 1u << 1,
    BarProgressInput = 1u << 2,
    BarSettings = 1u << 3,
    BarGameCenter = 1u << 4,
    BarTitle = 1u << 5,
    BarBack = 1u << 6,
    BarInfo = 1u << 7,
    BarEnergy = 1u << 8, // currencies start here
    BarCoins = 1u << 9,
    BarGems = 1u << 10,
    BarTubes = 1u << 11,
    BarBlueprints = 1u << 12,
    BarXp = 1u << 13, // from here on, they can't be bought
    BarStickies = 1u << 14,
    BarKudos = 1u << 15,
    BarMaterials = 1u << 16,
    BarPlus = 1u << 17, // buttons next to the currencies, which open the shop
    BarEverything = (1u << 18) - 1
};

// The bar on top of the menus: who the player is, what he owns, and the way back
class MainBarScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    // For the screen that is open
    void SetOverPopups(bool isOver);
    void ShowParts(uint32_t parts, uint32_t changed = BarEverything); // all others stay as they are
    void SetTitle(const AsciiString& key);                            // if empty, the last one stays
    void SetTips(const AsciiString& group); // for the help button; if empty, the last ones stay
    void SetNavigationAllowed(bool isAllowed) { isNavigationAllowed = isAllowed; }
    bool HandlesBack() const { return isBackShown && isNavigationAllowed; }

    // New experience runs into the bar. At each new level it stops until AcknowledgeLevels, so that the rewards can be
    // shown.
    void StartXpAnimation();
    bool IsXpAnimationDone() const { return !xpAnimation; }
    int GetGainedLevels() const { return gainedLevels; }
    void AcknowledgeLevels();

    void RefreshProfile();
    void OnBack() override;

private:
    struct XpAnimation
    {
        float start = 0;
        float current = 0;
        float end = 0;
        float delay = 0;
        float elapsed = 0;
    };

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;
    void OpenShop(const AsciiString& currency);

    void SinkBelowPopups();
    void FitTitle();
    void HideLeastNeededPurse();
    bool HasPlus(BarPart currency) const; // leads to the shop
    void ShowPlus(BarPart currency, const char* purse);
    void ForgetShownNumbers();
    void RefreshCurrencies(float seconds = 0);
    void RefreshPurse(size_t currency, Vector2 source, float seconds);
    void RefreshMaterials();
    void RefreshEnergyTimer();
    void RefreshNotifications();
    void RefreshPrestige();
    void RefreshGameCenterSize();

    void RefreshXpBar();
    void UpdateXpAnimation(float seconds);
    void FinishXpAnimation();
    void SetFillSound(bool isOn);

    template <typename T> // true if the layout has to be updated
    static bool HasChanged(std::optional<T>& shown, const T& value)
    {
        return shown != value && (shown = value, true);
    }

    std::optional<int> shownCurrencies[6];
    PurseFlight flights[6] = {
        {"user_currency_coins", "button_shop", 1},      {"user_currency_gems", "button_shop", 9},
        {"user_currency_tubes", "button_powerups", 17}, {"user_currency_blueprints", "button_more", 25},
        {"user_currency_sticky", "button_more", 33},    {"user_currency_energy", "button_play", 41}};
    uint32_t shownParts = 0;
    uint32_t crowdedOut = 0; // purses that others or a long title left no room for
    AsciiString tips = TipsRequest().group;
    std::optional<int> shownKudos;
    std::optional<int> shownXp;
    std::optional<int64_t> shownEnergySeconds;
    std::optional<int> shownPrestige;
    std::optional<bool> shownNews;
    std::optional<bool> shownAccessPoint;
    std::optional<bool> shownLevelUp;
    std::optional<XpAnimation> xpAnimation;
    int gainedLevels = 0; // reached by the animation, but not acknowledged yet
    int fillSound = 0;
    bool isGameCenterShown = false;
    bool isBackShown = false;
    bool isEnergyShown = false;
    bool isNavigationAllowed = true;
    bool isAboutToSink = false;   // below popups, once the last one has gone
    bool areRewardsShown = false; // what they contain flies to its purse afterwards
};
}
