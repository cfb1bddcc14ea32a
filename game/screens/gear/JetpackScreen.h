#pragma once

#include "game/screens/base/ScreenBase.h"

#include <functional>
#include <optional>
#include <vector>

namespace Tavrel
{
class DefJetpack;
struct JetpackMeta;
struct Upgrade;

// What players see. Attack is shown ten times as high as it is, so that each upgrade can be seen.
int GetShownHealth(const DefJetpack& jetpack, int level);
int GetShownAttack(const DefJetpack& jetpack, int level);

struct JetpackPurchaseRequest
{
    std::optional<int> jetpack{}; // its place among all; by default, the next one to buy
};

// The jetpacks, in the order in which they can be bought, and the two stats of the current one, which coins improve.
//
// A new jetpack starts with the lowest stats. Before it takes over, the stats of the old one fill up to the last level.
class JetpackScreen : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    static JetpackScreen* GetOpen(); // either the popup, or the jetpacks on the gear canvas

    // The purchase popup calls this when it closes, with the old jetpack and its levels.
    void BeginPurchaseAnimation(int formerJetpack, int healthLevel, int attackLevel);

    void OnBack() override;

protected:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Refresh(); }
    void OnEvent(const ScreenEvent& event) override;

private:
    using StatValues = std::function<int(int level)>;
    struct Levels // from 0
    {
        int health = 0;
        int attack = 0;
    };

    void Refresh();
    void ShowInfo();
    void ShowStat(const char* name, int level, const Upgrade& upgrade, const StatValues& values);
    void FillList();
    void FillPage(const Element& page, int index, const DefJetpack& jetpack, const JetpackMeta& meta);

    void BuyUpgrade(const AsciiString& stat);
    void ShowNewJetpack();
    void FillSlot();
    void ShowStatsInMenu(int healthLevel = -1, int attackLevel = -1);
    void SetInputAllowed(bool isAllowed);
    void StopFillSound();

    std::vector<Element> pages;
    int pressed = 0;
    int selected = 0;
    int coinsShown = 0;

    // Animation after a purchase
    int former = 0;
    Levels filling; // levels of the old jetpack, shown instead of the player's
    bool isFilling = false;
    bool isAnimationPending = false; // waits for the purchase popup to close
    bool isBusy = false;             // playing an animation that mustn't be interrupted
    int fillSound = 0;
};
}
