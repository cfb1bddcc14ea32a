#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MenuRequest.h"
#include "game/screens/gear/SkinsScreen.h"
#include "game/screens/shop/ShopRequest.h"
#include "game/screens/shop/ShopScreen.h"

namespace Tavrel
{
namespace
{
// Asks before gems are spent: on what was chosen in the shop, or on the skin that is tried on.
class ShopPurchasePopup final : public ScreenBase
{
public:
    ShopPurchasePopup() : ScreenBase(PopupShopPurchase) {}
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

    static bool IsForSkin() { return MenuRequest::GetInstance().isPurchaseOfSkin; }
    static Ware GetWare();
    void OfferGems();
    void BuySkin();
};

const RegisterScreen<ShopPurchasePopup> registration(PopupShopPurchase);

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

// Null until they were opened
ShopScreen* GetShop() { return static_cast<ShopScreen*>(Screens().GetScreen(CanvasShop)); }
SkinsScreen* GetWardrobe() { return static_cast<SkinsScreen*>(Screens().GetScreen(PopupSkins)); }

const DefSkin* GetSkin()
{
    const SkinsScreen* wardrobe = GetWardrobe();
    const DefSkin* hero = wardrobe ? wardrobe->GetSelectedHeroSkin() : nullptr;
    return hero || !wardrobe ? hero : wardrobe->GetSelectedJetpackSkin();
}

ShopPurchasePopup::Ware ShopPurchasePopup::GetWare()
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
    const bool isAffordable = GetProfile()->wallet.Get(Currency::HC) >= ware.price;
    FireTrigger(IsForSkin() ? "set_skin" : "set_resource");
    SetTexture("offer_pack", ware.picture.texture, ware.picture.atlas);
    SetText("text_pack_value", ware.amount >= 1 ? Format("+{0}", ware.amount) : AsciiString());
    SetText("buy_cost_value", Format("{0}", ware.price));
    FireTrigger(isAffordable ? "buy_enable" : "buy_disable");
    FireTrigger(isAffordable ? "message_disable" : "message_enable");
}

// The purchase was finished, or the shop has given it up.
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
    ShopRequest::GetInstance().missing = ShopCategory::Gems;
    ShopRequest::GetInstance().price = price;
    Screens().Open(PopupShopDirect);
}

// It is put on at once.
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
