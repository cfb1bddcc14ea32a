#pragma once

#include "game/screens/base/ScreenBase.h"

#include <vector>

namespace Tavrel
{
class DefJetpack;
struct JetpackMeta;

// The jetpacks in the order in which they are bought, and the two stats of the one in use, which coins improve.
//
// A new jetpack begins with its lowest stats. Before it takes its place, those of the former one fill up to the last.
class JetpackScreen : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    static JetpackScreen* GetOpen(); // the popup, or the canvas that has the badges, too

    int GetPressedJetpack() const { return pressed; } // which the purchase popup offers

    // For the purchase popup, which then closes: what was in use before, and its levels
    void BeginPurchaseAnimation(int formerJetpack, int healthLevel, int attackLevel);

    void OnBack() override;

protected:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { Refresh(); }
    void OnEvent(const ScreenEvent& event) override;

private:
    struct Levels // from 0
    {
        int health = 0;
        int attack = 0;
    };

    void Refresh();
    void ShowInfo();
    void ShowStat(const char* name, int level, int cost);
    void FillList();
    void FillPage(const Element& page, int index, const DefJetpack& jetpack, const JetpackMeta& meta);

    void Upgrade(const AsciiString& stat);
    void ShowNewJetpack();
    void FillSlot();
    void ShowStatsInMenu(int healthLevel = -1, int attackLevel = -1);
    void SetInputAllowed(bool isAllowed);
    void StopFillSound();

    std::vector<Element> pages;
    int pressed = 0;
    int selected = 0;
    int coinsShown = 0;

    // After a purchase
    int former = 0;
    Levels filling; // of the former jetpack; shown in place of the player's
    bool isFilling = false;
    bool isAnimationPending = false; // until the purchase popup has closed
    bool isBusy = false;             // with any animation that mustn't be interrupted
    int fillSound = 0;
};
}
