#pragma once

#include "game/defs/MetaRows.h"
#include "game/profile/RewardQueue.h"
#include "game/screens/shop/ShopItemScreen.h"

#include <set>

namespace Tavrel
{
// The shop: the gift of the day, then one shelf for each kind of item, side by side, and tabs that lead to them. Items
// cost gems, real money or watching a video.
class ShopScreen final : public ShopItemScreen
{
public:
    using ShopItemScreen::ShopItemScreen;

    // The item that the player has chosen but not bought yet. A popup asks him before his gems are spent.
    const ShopItemMeta* GetPendingItem() const { return pendingItem; }
    void DropPendingItem() { pendingItem = nullptr; }
    void GrantPendingPurchase();

    static bool BuyForGems(const ShopItemMeta& item); // false if the player has too few

    // Gives the player everything he has paid for, even outside the shop or before a restart. True if there was
    // something; the reward screen then shows it.
    static bool DeliverPurchases();

private:
    struct Shelf
    {
        Element page; // page in the row of shelves
        Element tab;
        float width = -1; // total width of its cards; 0 if the shelf is closed
    };
    struct Card
    {
        const ShopItemMeta* item;
        size_t shelf;
        Element button; // contains all other elements of the card
        bool isPriceKnown = false;
    };

    void OnActiveChanged(bool isActive) override;
    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { BuildShelves(); }
    void OnEvent(const ScreenEvent& event) override;

    // See ShopShelves.cpp
    void BuildShelves();
    void FillShelf(); // the next one
    void AddGift();
    void RefreshGift();
    void MarkTab(const AsciiString& openPage);
    void AddCard(const ShopItemMeta& item, size_t shelf, const Element& page);
    void Refresh();                          // once a second
    void RefreshSoon() { shownSecond = -1; } // after a purchase: when the rewards cover the shelves
    void RefreshShelf(Shelf& shelf, float width);
    static void SetWidth(const Element& page, float cards);
    void RefreshCard(const Card& card);
    void ShowShelf(std::optional<ShopCategory> section); // without a section, the beginning
    void GoToShelf(const Shelf& shelf);

    void Choose(const AsciiString& id);
    void FollowPurchase();
    void FollowVideo();
    static void Grant(const ShopItemMeta& item, RewardSource source);

    std::vector<Shelf> shelves;
    size_t filledShelves = 0; // the others get their cards in the next frames
    AsciiString shownPage;    // of the shelf whose tab is marked; the first one if it is closed
    float tabTime = 0;        // seconds for which the pressed tab stays marked
    std::vector<Card> cards;
    Element gift;                                  // its card; without a path if there are no gifts yet
    std::optional<std::pair<int, bool>> shownGift; // the day, and whether its gift was taken
    const ShopItemMeta* pendingItem = nullptr;
    std::set<const ShopItemMeta*> watchedVideos; // since the shop was opened
    int64_t shownSecond = -1;
};
}
