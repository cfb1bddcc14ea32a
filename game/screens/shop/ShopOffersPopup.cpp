/*
 * Shows one special offer and sells it for gems or real money. OnEnterRunning picks the offer,
 * BuildPages makes a page for every offer in the tables, and Refresh enables just the selected one
 * if it is live. OnUpdateRunning refreshes when the profile's clock moves and fills in store
 * prices as they arrive. A press on the button comes back with the offer's id, and Buy takes one
 * of two ways depending on the currency.
 */
#include "engine/ui/input/InputManager.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/shop/ShopItemScreen.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/screens/shop/ShopScreen.h"
#include "game/services/StorePurchases.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The contents of a special offer: the requested one, or the first that is available
class ShopOffersPopup final : public ShopItemScreen
{
public:
    using ShopItemScreen::ShopItemScreen;

private:
    struct Page
    {
        // Points into the meta tables, not to a copy
        const ShopItemMeta* offer;
        Element content;
        // Ends the search for the store's price in OnUpdateRunning
        bool isPriceKnown = false;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    // The texts were formatted in the old language, so all pages are made again; selected is kept,
    // so the same offer stays in view.
    void OnLanguageChanged() override { BuildPages(); }
    void OnEvent(const ScreenEvent& event) override;

    void BuildPages();
    void ShowPrice(const Element& where, const ShopItemMeta& offer);
    void Refresh();
    void Buy(const ShopItemMeta& offer);

    std::vector<Page> pages;
    AsciiString selected; // id of the current offer
    int64_t shownSecond = -1;
};

const RegisterScreen<ShopOffersPopup> registration(PopupShopOffer);

const std::vector<ShopItemMeta>& GetOffers() { return GetMetaTables()->GetShopCategory(ShopCategory::Offer); }

void ShopOffersPopup::OnEnterRunning()
{
    ShopItemScreen::OnEnterRunning();
    // The states are updated before FindLiveOffer reads them.
    GetProfile()->shop.Update();
    selected = GetRequest<ShopOfferRequest>().offer;
    // FindLiveOffer serves as the predicate here: a null pointer counts as false.
    const auto first = std::find_if(GetOffers().begin(), GetOffers().end(), FindLiveOffer);
    // An id in the request takes precedence; the first live offer is only for requests without
    // one.
    if (selected.IsEmpty() && first != GetOffers().end())
        selected = first->id;
    GetProfile()->shop.SetOfferShown(selected);
    BuildPages();
}

void ShopOffersPopup::BuildPages()
{
    // Both lists are emptied together, because the index of a page here is also its index in the
    // element.
    pages.clear();
    layout["swipie_offers"].ClearPages();
    for (const ShopItemMeta& offer : GetOffers())
    {
        const Element page = layout["swipie_offers"].AddPage();
        // OnEvent finds the offer again by this id.
        page["button_buy"].SetUserData(offer.id);
        pages.push_back({&offer, page["content_offer"].Rename(offer.id)}); // so that scripts can point to it
        ShowPrice(pages.back().content, offer);
        if (const DefShopItem* look = GetDefs<DefShopItem>().FindById(offer.id))
        {
            ShowOfferPicture(pages.back().content, *look, look->animationPopup);
            ShowTag(pages.back().content, *look);
        }
        constexpr size_t MaxBullets = 5;
        ShowContents(pages.back().content, offer, MaxBullets);
        pages.back().content.FireTrigger(offer.hours >= 1 ? "enable_timer" : "disable_timer");
        // The page was added just now, so its index is one less than the count: the third offer is
        // page 2.
        if (offer.id == selected)
            layout["swipie_offers"].GoToPage(int(pages.size()) - 1, false);
    }
    // Now that all pages exist, this enables the selected one, disables the others and sets the
    // timers.
    Refresh();
}

void ShopOffersPopup::OnUpdateRunning(float, float)
{
    if (GetProfile()->Now() != shownSecond)
        Refresh();
    // Runs in every frame, but a page drops out as soon as its price is known. Offers for gems got
    // theirs when the page was built.
    for (Page& page : pages)
        if (page.offer->currency == ShopCurrency::RealMoney && !page.isPriceKnown)
            page.isPriceKnown = ShowStorePrice(page.content, "buy_cost_value", *page.offer);
}

// The store sends its prices later.
void ShopOffersPopup::ShowPrice(const Element& where, const ShopItemMeta& offer)
{
    // The dash stands in until ShowStorePrice replaces it.
    if (offer.currency != ShopCurrency::HC)
        return where["buy_cost_value"].SetText("-");
    where["buy_cost_value"].SetText(Format(GetGameText("SHOP_BUY_FOR_GEMS", "{0}"), FormatThousands(int(offer.price))));
    // Exactly enough isn't locked: 500 gems pay for an offer at 500. The trigger only changes the
    // look; a press still reaches Buy, which then points to the shop.
    if (GetProfile()->wallet.Get(Currency::HC) < int(offer.price))
        where.FireTrigger("price_locked");
}

void ShopOffersPopup::Refresh()
{
    shownSecond = GetProfile()->Now();
    GetProfile()->shop.Update();
    for (const Page& page : pages)
    {
        const ShopItemState* state = FindLiveOffer(*page.offer);
        const bool isShown = state && page.offer->id == selected;
        page.content.FireTrigger(isShown ? "offer_enable" : "offer_disable");
        // An offer that isn't live has no state to take the time from, so its timer is left alone.
        if (state)
            page.content["timer"].SetText(FormatDuration(GetProfile()->shop.SecondsUntilChange(*state)));
    }
    // Looks at all offers, not just the selected one: the popup closes itself once none is live.
    if (std::none_of(GetOffers().begin(), GetOffers().end(), FindLiveOffer))
        Close();
}

void ShopOffersPopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("buy_pressed") || InputManager::GetInstance().IsHammering())
        return;
    // The offer is checked once more at the moment of the press, as it may have ended since the
    // last refresh.
    for (const ShopItemMeta& offer : GetOffers())
        if (offer.id == event.inheritedUserData && FindLiveOffer(offer))
            return Buy(offer);
}

// For real money, the shop then waits for the store's answer and delivers the goods.
void ShopOffersPopup::Buy(const ShopItemMeta& offer)
{
    if (offer.currency == ShopCurrency::HC)
    {
        // This popup closes first, so that the one about missing gems opens in its place. That one
        // gets the full price and works out the shortage itself.
        Close();
        if (!ShopScreen::BuyForGems(offer))
            Screens().Open(PopupShopDirect, ShopDirectRequest{ShopCategory::Gems, int(offer.price)});
        return;
    }
    Screens().Open(BarSpinningWheel);
    StorePurchases::GetInstance().StartPurchase(offer.productId);
    Screens().GoTo(CanvasShop, ShopRequest{ShopRequest::Source::Offer, ShopCategory::Offer});
}
}
}
