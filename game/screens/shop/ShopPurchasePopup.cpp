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
        std::vector<Reward> contents; // of an item in the shop
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    bool IsForSkin() const { return GetRequest<ShopPurchaseRequest>().isForSkin; }
    Purchase GetPurchase() const;
    void ShowContents(const std::vector<Reward>& contents);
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

ShopPurchasePopup::Purchase ShopPurchasePopup::GetPurchase() const
{
    if (IsForSkin())
    {
        const DefSkin* skin = GetSkin();
        return skin ? Purchase{skin->icon, skin->priceHC, GetGameText(skin->name), {}} : Purchase{};
    }
    const ShopItemMeta* item = GetShop() ? GetShop()->GetPendingItem() : nullptr;
    if (!item)
        return {};
    const DefShopItem* look = GetDefs<DefShopItem>().FindById(item->id);
    return {look ? look->icon : Picture(), int(item->price), look ? GetGameText(look->title) : AsciiString(),
            GetContents(*item)};
}

void ShopPurchasePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const Purchase purchase = GetPurchase();
    const int gems = GetProfile()->wallet.Get(Currency::HC);
    const bool isAffordable = gems >= purchase.price;
    layout.FireTrigger(IsForSkin() ? "set_skin" : "set_resource");
    layout["offer_pack"].SetPicture(purchase.picture);
    layout["text_pack_title"].SetText(purchase.name);
    ShowContents(purchase.contents);
    layout["buy_cost_value"].SetText(FormatThousands(purchase.price));
    layout.FireTrigger(isAffordable ? "buy_enable" : "buy_disable");
    layout.FireTrigger(isAffordable ? "message_disable" : "message_enable");
    if (!isAffordable)
        layout["text_missing"].SetTextByKey("SHOP_MISSING_GEMS", gems, purchase.price - gems);
}

void ShopPurchasePopup::ShowContents(const std::vector<Reward>& contents)
{
    constexpr int SizeOfOne = 24;
    constexpr int SizeOfList = 15;
    AsciiString list;
    for (const Reward& thing : contents)
        list = list.IsEmpty() ? Describe(thing) : Format("{0}, {1}", list, Describe(thing));
    layout["text_pack_value"].SetFontSize(contents.size() > 1 ? SizeOfList : SizeOfOne);
    layout["text_pack_value"].SetText(list);
}

// Closes when the purchase is finished or cancelled.
void ShopPurchasePopup::OnUpdateRunning(float, float)
{
    if (!IsForSkin() && !(GetShop() && GetShop()->GetPendingItem()))
        Close();
}

void ShopPurchasePopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("buy_pressed") || InputManager::GetInstance().IsHammering())
        return;
    if (GetProfile()->wallet.Get(Currency::HC) < GetPurchase().price)
        OfferGems();
    else if (IsForSkin())
        BuySkin();
    else if (GetShop())
        GetShop()->GrantPendingPurchase();
}

void ShopPurchasePopup::OfferGems()
{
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
