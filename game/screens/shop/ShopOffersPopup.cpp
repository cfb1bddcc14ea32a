#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/ShopState.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/gear/WareScreen.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/services/StorePurchases.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The contents of a special offer: the requested one, or the first that is available
class ShopOffersPopup final : public WareScreen
{
public:
    using WareScreen::WareScreen;

private:
    struct Page
    {
        const ShopItemMeta* offer;
        Element content;
        bool isPriceKnown = false;
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override { BuildPages(); }
    void OnEvent(const ScreenEvent& event) override;

    void BuildPages();
    void ShowContents(const Page& page);
    void Refresh();
    void Buy(const ShopItemMeta& offer);

    std::vector<Page> pages;
    AsciiString selected; // id of the current offer
    int64_t shownSecond = -1;
};

const RegisterScreen<ShopOffersPopup> registration(PopupShopOffer);

const std::vector<ShopItemMeta>& GetOffers() { return GetMetaTables()->GetShopCategory(ShopCategory::Offer); }

const ShopItemState* FindLive(const ShopItemMeta& offer)
{
    const ShopItemState* state = GetProfile()->shop.GetItem(offer.id);
    return state && !state->isFinished ? state : nullptr;
}

bool IsSkin(const Reward& reward)
{
    return reward.type == RewardType::SkinHero || reward.type == RewardType::SkinJetpack;
}

void ShopOffersPopup::OnEnterRunning()
{
    WareScreen::OnEnterRunning();
    GetProfile()->shop.Update();
    selected = GetRequest<ShopOfferRequest>().offer;
    const auto first = std::find_if(GetOffers().begin(), GetOffers().end(), FindLive);
    if (selected.IsEmpty() && first != GetOffers().end())
        selected = first->id;
    GetProfile()->shop.SetOfferShown(selected);
    BuildPages();
}

void ShopOffersPopup::BuildPages()
{
    pages.clear();
    layout["swipie_offers"].ClearPages();
    for (const ShopItemMeta& offer : GetOffers())
    {
        const Element page = layout["swipie_offers"].AddPage();
        page["button_buy"].SetUserData(offer.id);
        pages.push_back({&offer, page["content_offer"]});
        if (const DefShopItem* look = GetDefs<DefShopItem>().FindById(offer.id))
        {
            ShowOfferPicture(pages.back().content, *look, look->animationPopup);
            ShowTag(pages.back().content, *look);
        }
        ShowContents(pages.back());
        if (offer.id == selected)
            layout["swipie_offers"].GoToPage(int(pages.size()) - 1, false);
    }
    Refresh();
}

// Skins come first, since they are what makes the offer interesting.
void ShopOffersPopup::ShowContents(const Page& page)
{
    constexpr size_t MostBullets = 5;
    std::vector<Reward> contents = GetContents(*page.offer);
    std::stable_partition(contents.begin(), contents.end(), IsSkin);
    contents.resize(std::min(contents.size(), MostBullets));
    for (size_t i = 0; i < contents.size(); ++i)
    {
        const Element bullet = page.content[Format("bullet_{0}", i + 1)];
        const RewardLook look = DescribeReward(contents[i]);
        const AsciiString name = look.title.IsEmpty() ? AsciiString() : GetGameText(look.title);
        bullet["text_desc"].SetText(
            IsSkin(contents[i]) ? name : Format(GetGameText("SHOP_OFFER_PACK"), contents[i].amount, name));
        bullet["icon"].SetPicture(look.icon);
    }
    page.content.FireTrigger(Format("set_bullets_{0}", contents.size()));
    page.content.FireTrigger(page.offer->hours >= 1 ? "enable_timer" : "disable_timer");
}

void ShopOffersPopup::OnUpdateRunning(float, float)
{
    if (GetProfile()->Now() != shownSecond)
        Refresh();
    for (Page& page : pages)
        if (!page.isPriceKnown)
            page.isPriceKnown = ShowStorePrice(page.content, "buy_cost_value", *page.offer);
}

void ShopOffersPopup::Refresh()
{
    shownSecond = GetProfile()->Now();
    GetProfile()->shop.Update();
    for (const Page& page : pages)
    {
        const ShopItemState* state = FindLive(*page.offer);
        const bool isShown = state && page.offer->id == selected;
        page.content.FireTrigger(isShown ? "offer_enable" : "offer_disable");
        if (state)
            page.content["timer"].SetText(FormatDuration(GetProfile()->shop.SecondsUntilChange(*state)));
    }
    if (std::none_of(GetOffers().begin(), GetOffers().end(), FindLive))
        Close();
}

void ShopOffersPopup::OnEvent(const ScreenEvent& event)
{
    if (!event.Is("buy_pressed"))
        return;
    for (const ShopItemMeta& offer : GetOffers())
        if (offer.id == event.inheritedUserData && FindLive(offer))
            return Buy(offer);
}

// The shop then waits for the store's answer and delivers the goods.
void ShopOffersPopup::Buy(const ShopItemMeta& offer)
{
    if (!StorePurchases::IsOpen())
        return Screens().ShowMessage(GetGameText("STORE_CLOSED"));
    Screens().Open(BarSpinningWheel);
    StorePurchases::GetInstance().StartPurchase(offer.productId);
    Screens().GoTo(CanvasShop, ShopRequest{ShopRequest::Source::Offer, ShopCategory::Offer});
}
}
}
