#pragma once

#include "game/screens/base/ScreenBase.h"
#include "game/screens/menu/PurseFlight.h"
#include "game/screens/menu/TipsPopup.h"

#include <optional>

namespace Tavrel
{
// What the bar on top consists of. Each part has two triggers in its layout, for showing and hiding it.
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
    BarEnergy = 1u << 8, // from here on currencies
    BarCoins = 1u << 9,
    BarGems = 1u << 10,
    BarTubes = 1u << 11,
    BarBlueprints = 1u << 12,
    BarXp = 1u << 13, // from here on such as can't be bought
    BarStickies = 1u << 14,
    BarKudos = 1u << 15,
    BarMaterials = 1u << 16,
    BarPlus = 1u << 17, // the buttons that lead from a currency to the shop
    BarEverything = (1u << 18) - 1
};

// The bar that stays over the menus: who the player is, how far he has come, what he owns, and the way back.
class MainBarScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    // How it looks for another screen
    void SetOverPopups(bool isOver);
    void ShowParts(uint32_t parts, uint32_t changed = BarEverything); // the others stay as they are
    void SetTitle(const AsciiString& key);                            // an empty one changes nothing
    void SetTips(const AsciiString& group); // that the button for help shows; an empty one changes nothing
    void SetNavigationAllowed(bool isAllowed) { isNavigationAllowed = isAllowed; }
    bool HandlesBack() const { return isBackShown && isNavigationAllowed; }

    // Experience that the player has just got runs into the bar; it waits at each new level until somebody has shown
    // its rewards.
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
    void OnExitRunning() override { SetFillSound(false); }
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;
    void OpenShop(const AsciiString& currency);

    void RefreshCurrencies(float seconds = 0);
    void RefreshPurse(size_t currency, int value, float seconds);
    void RefreshMaterials();
    void RefreshEnergyTimer();
    void RefreshNotifications();
    void RefreshPrestige();
    void RefreshGameCenterSize();

    void RefreshXpBar();
    void UpdateXpAnimation(float seconds);
    void FinishXpAnimation();
    void SetFillSound(bool isOn);

    template <typename T> // true when the layout doesn't show the value yet
    static bool HasChanged(std::optional<T>& shown, const T& value)
    {
        return shown != value && (shown = value, true);
    }

    std::optional<int> shownCurrencies[5];
    PurseFlight flights[2] = {{"user_currency_coins", "icon_coin.tex", 1}, {"user_currency_gems", "icon_gem.tex", 9}};
    uint32_t shownParts = 0;
    AsciiString tips = TipsRequest().group;
    std::optional<int> shownKudos;
    std::optional<AsciiString> shownEnergy;
    std::optional<int> shownXp;
    std::optional<int64_t> shownEnergySeconds;
    std::optional<int> shownPrestige;
    std::optional<bool> shownNews;
    std::optional<bool> shownAccessPoint;
    std::optional<bool> shownLevelUp;
    std::optional<XpAnimation> xpAnimation;
    int gainedLevels = 0; // that the animation has reached and nobody has shown
    int fillSound = 0;
    bool isGameCenterShown = false;
    bool isBackShown = false;
    bool isEnergyShown = false;
    bool isNavigationAllowed = true;
};
}
