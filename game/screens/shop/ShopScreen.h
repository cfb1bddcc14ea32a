#pragma once

#include "game/defs/MetaRows.h"
#include "game/profile/RewardQueue.h"
#include "game/screens/gear/WareScreen.h"

namespace Tavrel
{
// The shop: a shelf for each kind of ware, side by side, and tabs that lead to them. Wares cost gems, real money or the
// time for a video.
class ShopScreen final : public WareScreen
{
public:
    using WareScreen::WareScreen;

    // What the player has chosen and not got yet. A popup asks him before his gems are spent.
    const ShopItemMeta* GetPendingItem() const { return pendingItem; }
    void DropPendingItem() { pendingItem = nullptr; }
    void GrantPendingPurchase();

    // Gives the player what he has paid for, also when that was elsewhere or before the game was closed. True when
    // there was something; the reward screen shows it.
    static bool DeliverPurchases();

private:
    struct Shelf
    {
        Element page; // in the row of shelves
        Element tab;
        float width = -1; // of its cards; 0 when it is closed
    };
    struct Card
    {
        const ShopItemMeta* ware;
        Element button; // its elements are found within it
        bool isPriceKnown = false;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { BuildShelves(); }
    void OnEvent(const ScreenEvent& event) override;

    // ShopShelves.cpp
    void BuildShelves();
    void MarkTab(const AsciiString& openPage);
    void AddCard(const ShopItemMeta& ware, const Element& page);
    void Refresh(); // once a second
    void RefreshShelf(Shelf& shelf, float width);
    void RefreshCard(const Card& card);
    void ShowShelf(std::optional<ShopCategory> section); // none: it stays where it is

    void Choose(const AsciiString& id);
    void FollowPurchase();
    void FollowVideo();
    static void Grant(const ShopItemMeta& ware, RewardSource source);

    std::vector<Shelf> shelves;
    float tabTime = 0; // for which the tab that was pressed stays marked
    std::vector<Card> cards;
    const ShopItemMeta* pendingItem = nullptr;
    int64_t shownSecond = -1;
};
}
