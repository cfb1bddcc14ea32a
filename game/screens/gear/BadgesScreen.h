#pragma once

#include "game/profile/PlayerProfile.h"
#include "game/screens/base/ScreenBase.h"

#include <vector>

namespace Tavrel
{
// The player's badges: three places where the hero wears them, and a card for each badge there is. Who presses a place
// chooses what comes there; otherwise a card opens the badge's upgrade.
class BadgesScreen : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    static BadgesScreen* GetOpen(); // the popup, or those of the canvas that has the jetpacks, too
    void OnBack() override;         // first from the choice for a place

    // For the upgrade
    const DefBadge* GetSelectedBadge() const { return selectedBadge; }
    void RefreshList() { FillList(); }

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
    void PressBadge(const DefBadge* badge);
    void TellSlotLevel(int slot) const;
    void ScrollTo(const DefBadge* badge);

    int selectedSlot = -1;
    const DefBadge* selectedBadge = nullptr;
    std::vector<Card> cards; // row by row
    bool wereRewardsOpen = false;
};
}
