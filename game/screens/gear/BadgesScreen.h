#pragma once

#include "game/profile/PlayerProfile.h"
#include "game/screens/base/ScreenBase.h"

#include <vector>

namespace Tavrel
{
struct BadgesRequest
{
    int slot = -1; // the one that was pressed to get here; if it's empty, the player chooses a badge for it at once
};

struct BadgeUpgradeRequest // for the popup
{
    const DefBadge* badge = nullptr;
};

// Three slots for the badges that the hero wears, and a card for every badge. Pressing a slot lets the player choose a
// badge for it; otherwise, pressing a card opens the badge's upgrade.
class BadgesScreen : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    static BadgesScreen* GetOpen(); // either the popup, or the badges on the gear canvas
    void OnBack() override;         // cancels the choice for a slot first

    void RefreshList() { FillList(); } // after an upgrade

protected:
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;
    bool IsSelecting() const { return selectedSlot >= 0; }

private:
    struct Card
    {
        const DefBadge* badge;
        Element element;
    };

    void SelectSlot(int slot); // -1: none
    void FillSlots();
    void FillSlot(int slot);
    void FillList();
    void FillCard(const Card& card);
    void RefreshCards();

    void PressSlot(int slot);
    void FillRequestedSlot();
    void PressBadge(const DefBadge* badge);
    void ShowSlotLevel(int slot) const;
    void ScrollTo(const DefBadge* badge);

    int selectedSlot = -1;
    std::vector<Card> cards; // row by row
    bool wereRewardsOpen = false;
};
}
