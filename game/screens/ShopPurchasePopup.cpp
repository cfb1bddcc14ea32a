/*
 * Shows what the shop's pending item costs and hands the player's answer back to the shop. The
 * popup keeps no copy of the item: GetWare reads it anew at each use, so the shop stays the one
 * place that knows what is being bought. Buying asks the shop to grant the purchase, going back
 * asks it to drop the item.
 */
#include "game/app/PlayerProfile.h"
#include "game/defs/MetaTables.h"
#include "game/screens/GameScreenManager.h"
#include "game/screens/MenuRequest.h"
#include "game/screens/ShopScreen.h"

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

    static ShopScreen* GetShop();
    static Ware GetWare();
};

const RegisterScreen<ShopPurchasePopup> registration(PopupShopPurchase);

// Each caller tests the result for null.
ShopScreen* ShopPurchasePopup::GetShop()
{
    return static_cast<ShopScreen*>(GameScreenManager::GetInstance().GetScreen(CanvasShop));
}

ShopPurchasePopup::Ware ShopPurchasePopup::GetWare()
{
    const ShopItemMeta* item = GetShop() ? GetShop()->GetPendingItem() : nullptr;
    if (!item)
        return {};
    // An item without a row here still shows its price and amount, only without a picture.
    const DefShopItem* look = GetDefs<DefShopItem>().FindById(item->id);
    return {look ? look->icon : Picture(), int(item->price), int(item->amount)};
}

void ShopPurchasePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const Ware ware = GetWare();
    // Exactly the price is enough. With 50 gems and a price of 80, the button is disabled and the
    // message appears instead.
    const bool isAffordable = GetProfile()->GetCurrency(Currency::HC) >= ware.price;
    FireTrigger(MenuRequest::GetInstance().isPurchaseOfSkin ? "set_skin" : "set_resource");
    SetTexture("offer_pack", ware.picture.texture, ware.picture.atlas);
    SetText("text_pack_value", ware.amount >= 1 ? Format("+{0}", ware.amount) : AsciiString());
    SetText("buy_cost_value", Format("{0}", ware.price));
    FireTrigger(isAffordable ? "buy_enable" : "buy_disable");
    FireTrigger(isAffordable ? "message_disable" : "message_enable");
}

// The purchase was finished, or the shop has given it up.
void ShopPurchasePopup::OnUpdateRunning(float, float)
{
    if (!MenuRequest::GetInstance().isPurchaseOfSkin && !(GetShop() && GetShop()->GetPendingItem()))
        Close();
}

void ShopPurchasePopup::OnEvent(const ScreenEvent& event)
{
    // The button's state dates from when the popup was entered, so the gems are compared again at
    // the moment of the press.
    if (!event.Is("buy_pressed") || GetProfile()->GetCurrency(Currency::HC) < GetWare().price)
        return;
    if (GetShop())
        GetShop()->GrantPendingPurchase();
}

void ShopPurchasePopup::OnBack()
{
    ScreenBase::OnBack();
    if (GetShop())
        GetShop()->DropPendingItem();
}
}
}
