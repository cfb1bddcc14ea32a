/*
 * Buys things in the shop with a scripted store and checks the wallet, the energy, the skins and
 * the popups afterwards. The first test walks through a table: for each row it sets the player's
 * means and presses the item, confirms if there is a question, checks, and clears up, and the rows
 * share one running game. The others follow single ways into the shop: by shelf, from a lack of
 * energy, and from a skin that is tried on. Amounts are set exactly beforehand, so the final
 * balance shows both the price and the number of times it was taken.
 */
#include "engine/ui/components/ComponentSwipie.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/services/StorePurchases.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
constexpr int ScreenIsOpen = 10; // frames later

using State = Services::Store::Payment::State;

// One row of the table: what is bought, under which conditions, and what must come of it. Choose,
// Confirm and Check are called in this order, with frames in between for the screens to react.
struct Purchase
{
    const char* item;
    ScreenId popup; // asks the player to confirm; empty: no question
    int spareGems;  // that the player has beyond the price; negative: too few
    State payment;
    bool isSold;
    int skins; // the player's jetpack skins afterwards

    // The item must exist in the shop's table, as the result is dereferenced unchecked.
    const ShopItemMeta& GetRow() const { return *GetMetaTables()->FindShopItem(item); }

    // For an item priced in gems this is the price plus the spare ones: -1 leaves the player one
    // gem short, 5 leaves five after buying. For other items the price isn't counted, and 0 means
    // no gems at all.
    int GetGemsBefore() const { return spareGems + (GetRow().currency == ShopCurrency::HC ? int(GetRow().price) : 0); }

    // Adds the item's own amount, if it is of this category, to the matching parts of its
    // contents, so plain packs and bundles go through the same sum. An unsold item gives 0.
    int GetAmount(ShopCategory category, OfferContent::Kind kind) const // that the player gets
    {
        int amount = GetRow().category == category ? int(GetRow().amount) : 0;
        for (const OfferContent& content : GetRow().contents)
            amount += content.kind == kind ? int(content.amount) : 0;
        return isSold ? amount : 0;
    }

    void Choose() const
    {
        PlayerProfile& profile = *GetProfile();
        // Spending INT_MAX empties the purse whatever the rows before have left, so Check can
        // compare whole balances instead of differences.
        profile.wallet.Spend(Currency::Coins, INT_MAX, SpendReason::Revive);
        profile.wallet.Spend(Currency::HC, INT_MAX, SpendReason::Revive);
        profile.wallet.Add(Currency::HC, GetGemsBefore(), EarnReason::EndRace);
        // Energy starts from zero for the same reason. The skins aren't reset, so their expected
        // number carries over from row to row.
        profile.energy.Spend(profile.energy.Get());
        // The outcome has to be set before the press, which may start the payment.
        GetDeviceStore().outcome = payment;
        GetDeviceStore().error = Services::Store::PaymentCancelled; // makes the store available
        SendEvent(CanvasShop, "pack_pressed", item);
    }

    void Confirm() const
    {
        // A row without a question has nothing to press; its purchase was already set going by
        // Choose.
        if (popup == NoScreen)
            return;
        EXPECT_TRUE(Screens().IsOpenOrPending(popup)) << item;
        SendEvent(popup, "buy_pressed", item);
    }

    void Check() const
    {
        const PlayerProfile& profile = *GetProfile();
        EXPECT_EQ(profile.wallet.Get(Currency::Coins), GetAmount(ShopCategory::Gold, OfferContent::Kind::Coins))
            << item;
        // A sale leaves the spare gems, a failed one leaves everything. The second gold_1 starts
        // one short of the price and must keep all it had.
        EXPECT_EQ(profile.wallet.Get(Currency::HC),
                  (isSold ? spareGems : GetGemsBefore()) + GetAmount(ShopCategory::Gems, OfferContent::Kind::HC))
            << item;
        EXPECT_EQ(profile.energy.Get(), GetAmount(ShopCategory::Energy, OfferContent::Kind::Energy)) << item;
        EXPECT_EQ(profile.wardrobe.CountJetpackSkins(), skins) << item;
        EXPECT_EQ(Screens().IsOpenOrPending(PopupReward), isSold) << item;
        // Only a failed payment is explained by a message. The fourth energy_1 isn't sold either,
        // but its payment state is Purchased, so no message is expected.
        EXPECT_EQ(Screens().IsOpenOrPending(PopupInfo), payment == State::Failed) << item;
        // The direct offer appears when a purchase was confirmed and the gems didn't suffice,
        // which in this table is the second row.
        EXPECT_EQ(Screens().IsOpenOrPending(PopupShopDirect), popup == PopupShopPurchase && !isSold) << item;
        EXPECT_FALSE(Screens().IsOpenOrPending(BarSpinningWheel)) << item;
    }
};

// The order matters. The four energy_1 rows use up the allowance one after another, and picnic
// expects 2 skins because flight_crate has already given one.
constexpr Purchase Purchases[] = {
    {"gold_1", PopupShopPurchase, 0, State::Purchased, true, 0},
    {"gold_1", PopupShopPurchase, -1, State::Purchased, false, 0},
    {"gems_1", NoScreen, 0, State::Purchased, true, 0},
    {"gems_1", NoScreen, 0, State::Failed, false, 0},
    {"energy_1", NoScreen, 0, State::Purchased, true, 0},
    {"energy_1", NoScreen, 0, State::Purchased, true, 0},
    {"energy_1", NoScreen, 0, State::Purchased, true, 0},
    {"energy_1", NoScreen, 0, State::Purchased, false, 0}, // only three videos
    {"flight_crate", PopupShopOffer, 0, State::Purchased, true, 1},
    {"picnic", PopupShopPurchase, 5, State::Purchased, true, 2}, // a special offer for gems
};
}

TEST(Shop, GivesWhatIsPaidForAndNothingElse)
{
    constexpr int Start = FrameOfOpenMenu + ScreenIsOpen;
    constexpr int Length = 4 * ScreenIsOpen;
    GameRun().Play(Start + Length * int(std::size(Purchases)),
                   [&](int frame)
                   {
                       GetDeviceStore().WaitForDisk();
                       if (frame == FrameOfOpenMenu)
                           Screens().Open(CanvasShop);
                       // Each row has 40 frames. Frame Start + 90 gives row 2 and a remainder of
                       // 10, so the third purchase is confirmed. The max keeps frames before Start
                       // from becoming a huge index when cast to size_t.
                       const auto index = size_t(std::max(frame - Start, 0) / Length);
                       if (frame < Start || index >= std::size(Purchases))
                           return;
                       switch ((frame - Start) % Length)
                       {
                       case 0: Purchases[index].Choose(); break;
                       case ScreenIsOpen: Purchases[index].Confirm(); break;
                       // Twenty frames after the confirmation the result is checked, which leaves
                       // ten for the popups to close.
                       case 3 * ScreenIsOpen:
                           Purchases[index].Check();
                           // Rewards and popups left over from this row would answer the next
                           // row's checks of what is open, so both are cleared away.
                           RewardQueue::GetInstance()->Clear();
                           for (const ScreenId popup : {PopupReward, PopupInfo, PopupShopDirect})
                               Screens().Close(popup);
                           break;
                       default: break;
                       }
                   });
}

TEST(Shop, OpensAtTheShelfThatIsAskedForOrAtItsBeginning)
{
    const auto getPage = []() -> int
    {
        return static_cast<ComponentSwipie&>(*ScreenFlow::GetInstance().FindElement(CanvasShop, "swipie_shop"))
            .currentPage;
    };
    // The first page is read from the shop and not assumed to be 0.
    int beginning = 0;
    Play({{0, [] { Screens().Open(CanvasShop); }},
          {40,
           [&]
           {
               beginning = getPage();
               Screens().Open(CanvasMain);
           }},
          {80, [] { Screens().Open(CanvasShop, ShopRequest{.section = ShopCategory::Energy}); }},
          {120,
           [&]
           {
               // The energy shelf lies on a later page. The plain opening at frame 160 must then
               // return to the beginning, so the request may not linger.
               EXPECT_GT(getPage(), beginning);
               Screens().Open(CanvasMain);
           }},
          {160, [] { Screens().Open(CanvasShop); }},
          {200, [&] { EXPECT_EQ(getPage(), beginning); }}});
}

TEST(Shop, IsOfferedToWhoCantPlayForWantOfEnergy)
{
    GameRun().Play(FrameOfOpenMenu + 2 * ScreenIsOpen,
                   [](int frame)
                   {
                       if (frame == FrameOfOpenMenu)
                       {
                           // With no energy left, pressing play can't start a flight and must lead
                           // to the offer instead.
                           GetProfile()->energy.Spend(GetProfile()->energy.Get());
                           SendEvent(CanvasMain, "play_pressed");
                       }
                       if (frame == FrameOfOpenMenu + ScreenIsOpen)
                       {
                           EXPECT_TRUE(Screens().IsOpenOrPending(PopupShopDirect));
                           SendEvent(PopupShopDirect, "go_pressed");
                       }
                       if (frame == FrameOfOpenMenu + 2 * ScreenIsOpen - 1)
                       {
                           EXPECT_TRUE(Screens().IsOpenOrPending(CanvasShop));
                           // Going to the shop must also take away the popup that led there.
                           EXPECT_FALSE(Screens().HasOpen(ScreenKind::Popup));
                       }
                   });
}

TEST(Shop, SellsTheSkinThatIsTriedOn)
{
    constexpr const char* Skin = "boo";
    const DefHeroSkin* skin = nullptr;
    GameRun().Play(FrameOfOpenMenu + 6 * ScreenIsOpen,
                   [&](int frame)
                   {
                       PlayerProfile& profile = *GetProfile();
                       switch (frame - FrameOfOpenMenu)
                       {
                       case 0:
                           skin = GetDefs<DefHeroSkin>().FindById(Skin);
                           profile.wallet.Spend(Currency::HC, INT_MAX, SpendReason::Revive);
                           // The purse is emptied first and then holds the price and 7 more;
                           // exactly 7 at the end means that the price was taken once and in full.
                           profile.wallet.Add(Currency::HC, skin->priceHC + 7, EarnReason::EndRace);
                           Screens().Open(PopupSkins);
                           break;
                       case ScreenIsOpen: SendEvent(PopupSkins, "hero_pressed", Skin); break;
                       case 2 * ScreenIsOpen: SendEvent(PopupSkins, "buy_pressed"); break;
                       case 4 * ScreenIsOpen: SendEvent(PopupShopPurchase, "buy_pressed"); break;
                       case 6 * ScreenIsOpen - 1:
                           EXPECT_EQ(profile.wallet.Get(Currency::HC), 7);
                           EXPECT_TRUE(profile.wardrobe.IsUnlocked(skin));
                           // The bought skin is worn without a separate press on equip.
                           EXPECT_EQ(profile.wardrobe.GetHeroSkin(), skin);
                           EXPECT_TRUE(Screens().IsOpenOrPending(PopupReward));
                           break;
                       default: break;
                       }
                   });
}
