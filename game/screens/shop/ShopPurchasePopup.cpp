/*
 * Shows what a shop item or a tried-on skin costs and carries out the purchase once the player
 * confirms. The popup keeps no purchase data of its own: GetPurchase reads it afresh from the
 * shop's pending item or from the skins screen, depending on the request. A press on the button
 * leads to the popup for more gems if the wallet is short, otherwise to BuySkin or back to
 * ShopScreen, which grants its pending item. The shop must therefore set that item before it opens
 * this popup, and clearing it ends the popup.
 */
#include "engine/ui/input/InputManager.h"
#include "game/defs/DefShopItem.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/gear/SkinsScreen.h"
#include "game/screens/shop/ShopItemScreen.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/screens/shop/ShopScreen.h"

namespace Tavrel
{
namespace
{
// Asks before gems are spent, either on an item in the shop or on the skin that is being tried on.
class ShopPurchasePopup final : public ShopItemScreen
{
public:
    using ShopItemScreen::ShopItemScreen;
    void OnBack() override;

private:
    struct Purchase
    {
        Picture picture;
        int price = 0; // in gems
        AsciiString name;
        int amount = 0;         // of coins, tokens or energy
        AsciiString contents{}; // of a special offer
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    bool IsForSkin() const { return GetRequest<ShopPurchaseRequest>().isForSkin; }
    Purchase GetPurchase() const;
    void OfferGems();
    void BuySkin();
};

const RegisterScreen<ShopPurchasePopup> registration(PopupShopPurchase);

// Null until they were first opened
ShopScreen* GetShop() { return Screens().Find<ShopScreen>(); }
SkinsScreen* GetWardrobe() { return Screens().Find<SkinsScreen>(); }

// A selected hero skin takes precedence over a jetpack skin, and BuySkin relies on the same order.
// Null if the skins screen doesn't exist or has neither selected.
const DefSkin* GetSkin()
{
    const SkinsScreen* wardrobe = GetWardrobe();
    const DefSkin* hero = wardrobe ? wardrobe->GetSelectedHeroSkin() : nullptr;
    return hero || !wardrobe ? hero : wardrobe->GetSelectedJetpackSkin();
}

ShopPurchasePopup::Purchase ShopPurchasePopup::GetPurchase() const
{
    if (IsForSkin())
    {
        const DefSkin* skin = GetSkin();
        return skin ? Purchase{skin->icon, skin->priceHC, GetGameText(skin->name)} : Purchase{};
    }
    const ShopItemMeta* item = GetShop() ? GetShop()->GetPendingItem() : nullptr;
    if (!item)
        return {};
    // Price and amount come from the item itself, picture and title from its definition. Without a
    // definition these two stay empty, but the price is still shown.
    const DefShopItem* look = GetDefs<DefShopItem>().FindById(item->id);
    Purchase purchase{look ? look->icon : Picture(), int(item->price), look ? GetGameText(look->title) : AsciiString()};
    if (item->category != ShopCategory::Offer)
        purchase.amount = int(item->amount);
    else
        for (const Reward& thing : GetContents(*item))
            purchase.contents =
                purchase.contents.IsEmpty() ? Describe(thing) : Format("{0}, {1}", purchase.contents, Describe(thing));
    return purchase;
}

void ShopPurchasePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const Purchase purchase = GetPurchase();
    const int gems = GetProfile()->wallet.Get(Currency::HC);
    // A balance equal to the price is enough. With 30 gems and a price of 50, the message gets the
    // 30 and the 20 that are missing.
    const bool isAffordable = gems >= purchase.price;
    layout.FireTrigger(IsForSkin() ? "set_skin" : "set_resource");
    layout["offer_pack"].SetPicture(purchase.picture);
    layout["text_pack_title"].SetText(purchase.name);
    layout["text_pack_value"].SetText(purchase.amount > 0 ? Format("+{0}", FormatThousands(purchase.amount))
                                                          : AsciiString());
    layout["text_pack_contents"].SetText(purchase.contents);
    layout["buy_cost_value"].SetText(FormatThousands(purchase.price));
    layout.FireTrigger(isAffordable ? "buy_enable" : "buy_disable");
    layout.FireTrigger(isAffordable ? "message_disable" : "message_enable");
    if (!isAffordable)
        layout["text_missing"].SetTextByKey("SHOP_MISSING_GEMS", gems, purchase.price - gems);
}

// Closes when the purchase is finished or cancelled.
void ShopPurchasePopup::OnUpdateRunning(float, float)
{
    // GrantPendingPurchase and DropPendingItem both clear the pending item, so this catches either
    // ending. A skin has no pending item; BuySkin closes the popup itself.
    if (!IsForSkin() && !(GetShop() && GetShop()->GetPendingItem()))
        Close();
}

void ShopPurchasePopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("buy_pressed") || InputManager::GetInstance().IsHammering())
        return;
    // The balance is compared again at the press, because BuySkin spends without a check of its
    // own.
    if (GetProfile()->wallet.Get(Currency::HC) < GetPurchase().price)
        OfferGems();
    else if (IsForSkin())
        BuySkin();
    else if (GetShop())
        GetShop()->GrantPendingPurchase();
}

void ShopPurchasePopup::OfferGems()
{
    // Has to be read first: OnBack drops the shop's pending item, and GetPurchase would then give
    // a price of 0.
    const int price = GetPurchase().price;
    OnBack();
    Screens().Open(PopupShopDirect, ShopDirectRequest{ShopCategory::Gems, price});
}

// The hero puts it on at once.
void ShopPurchasePopup::BuySkin()
{
    const DefSkin* skin = GetSkin();
    if (!skin)
        return;
    PlayerProfile& profile = *GetProfile();
    // Null means that GetSkin fell back to the jetpack skin. Spend reason, reward type and
    // wardrobe slot all depend on this one pointer, so they can't disagree. The skins screen
    // exists here, since GetSkin found a skin in it.
    const DefHeroSkin* hero = GetWardrobe()->GetSelectedHeroSkin();
    profile.wallet.Spend(Currency::HC, skin->priceHC, hero ? SpendReason::SkinHero : SpendReason::SkinJetpack);
    RewardQueue& rewards = *RewardQueue::GetInstance();
    rewards.AddReward(rewards.AddBundle(RewardSource::Shop),
                      {hero ? RewardType::SkinHero : RewardType::SkinJetpack, skin->GetId(), 1});
    if (hero)
        profile.wardrobe.SetHeroSkin(hero);
    else
        profile.wardrobe.SetJetpackSkin(GetWardrobe()->GetSelectedJetpackSkin());
    GetWardrobe()->RefreshSoon();
    Screens().Open(PopupReward);
    Close();
}

void ShopPurchasePopup::OnBack()
{
    ScreenBase::OnBack();
    if (GetShop())
        GetShop()->DropPendingItem();
}
}
}
