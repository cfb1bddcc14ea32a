#include "game/defs/DefShopItem.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/SkinsScreen.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/screens/shop/ShopScreen.h"

namespace Tavrel
{
namespace
{
// Asks before gems are spent, either on an item in the shop or on the skin that is being tried on.
class ShopPurchasePopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    void OnBack() override;

private:
    struct Ware
    {
        Picture picture;
        int price = 0; // in gems
        int amount = 0;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    bool IsForSkin() const { return GetRequest<ShopPurchaseRequest>().isForSkin; }
    Ware GetWare() const;
    void OfferGems();
    void BuySkin();
};

const RegisterScreen<ShopPurchasePopup> registration(PopupShopPurchase);

// Null until they were first opened
ShopScreen* GetShop() { return Screens().Find<ShopScreen>(); }
SkinsScreen* GetWardrobe() { return Screens().Find<SkinsScreen>(); }

const DefSkin* GetSkin()
{
    const SkinsScreen* wardrobe = GetWardrobe();
    const DefSkin* hero = wardrobe ? wardrobe->GetSelectedHeroSkin() : nullptr;
    return hero || !wardrobe ? hero : wardrobe->GetSelectedJetpackSkin();
}

ShopPurchasePopup::Ware ShopPurchasePopup::GetWare() const
{
    if (IsForSkin())
    {
        const DefSkin* skin = GetSkin();
        return skin ? Ware{skin->icon, skin->priceHC, 0} : Ware{};
    }
    const ShopItemMeta* item = GetShop() ? GetShop()->GetPendingItem() : nullptr;
    if (!item)
        return {};
    const DefShopItem* look = GetDefs<DefShopItem>().FindById(item->id);
    return {look ? look->icon : Picture(), int(item->price), int(item->amount)};
}

void ShopPurchasePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const Ware ware = GetWare();
    const int gems = GetProfile()->wallet.Get(Currency::HC);
    const bool isAffordable = gems >= ware.price;
    layout.FireTrigger(IsForSkin() ? "set_skin" : "set_resource");
    layout["offer_pack"].SetPicture(ware.picture);
    layout["text_pack_value"].SetText(ware.amount >= 1 ? Format("+{0}", ware.amount) : AsciiString());
    layout["buy_cost_value"].SetText(Format("{0}", ware.price));
    layout.FireTrigger(isAffordable ? "buy_enable" : "buy_disable");
    layout.FireTrigger(isAffordable ? "message_disable" : "message_enable");
    if (!isAffordable)
        layout["text_missing"].SetTextByKey("SHOP_MISSING_AMOUNT", ware.price, gems, ware.price - gems);
}

// Closes when the purchase is finished or cancelled.
void ShopPurchasePopup::OnUpdateRunning(float, float)
{
    if (!IsForSkin() && !(GetShop() && GetShop()->GetPendingItem()))
        Close();
}

void ShopPurchasePopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("buy_pressed"))
        return;
    if (GetProfile()->wallet.Get(Currency::HC) < GetWare().price)
        OfferGems();
    else if (IsForSkin())
        BuySkin();
    else if (GetShop())
        GetShop()->GrantPendingPurchase();
}

void ShopPurchasePopup::OfferGems()
{
    const int price = GetWare().price;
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
