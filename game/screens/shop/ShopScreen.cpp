/*
 * Runs the shop while it is open: builds the shelves on entry, updates them as frames pass and
 * takes a chosen item through to its rewards. Choose starts one of three routes. For gems and
 * videos it keeps the item in pendingItem until the purchase popup or FollowVideo settles it; for
 * real money the store holds the state and FollowPurchase polls it. All routes end in Grant, which
 * hands out the contents and requests a save. BuyForGems and DeliverPurchases are static and need
 * no open shop.
 */
#include "game/screens/shop/ShopScreen.h"

#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/AdState.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/services/AnalyticsRecorder.h"
#include "game/services/StorePurchases.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<ShopScreen> registration(CanvasShop);

// Offers and gems have no placement of their own and are reported under the general one.
InterstitialPlacement GetPlacement(ShopCategory category)
{
    switch (category)
    {
    case ShopCategory::Gold: return InterstitialPlacement::ShopCoins;
    case ShopCategory::Gacha: return InterstitialPlacement::ShopTokens;
    case ShopCategory::Energy: return InterstitialPlacement::ShopEnergy;
    default: return InterstitialPlacement::Shop;
    }
}

// Amounts of the same kind add up: gold rewards of 100 and 50 give 150 coins. Kinds without a case
// here are left out.
VideoReward GetVideoReward(const std::vector<Reward>& rewards)
{
    VideoReward total;
    for (const Reward& reward : rewards)
        switch (reward.type)
        {
        case RewardType::Gold: total.coins += reward.amount; break;
        case RewardType::HC: total.hc += reward.amount; break;
        case RewardType::GachaToken: total.tokens += reward.amount; break;
        case RewardType::Energy: total.energy += reward.amount; break;
        default: break;
        }
    return total;
}
}

void ShopScreen::OnEnterRunning()
{
    ShopItemScreen::OnEnterRunning();
    pendingItem = nullptr;
    watchedVideos.clear();
    GetAnalytics().SendDiscovery("shop", AsciiString(NameOf(GetRequest<ShopRequest>().source)));
    // Has to come before ShowShelf, which searches the shelves for the section and passes over
    // those that are closed. Their widths are known only once this has run.
    BuildShelves();
    ShowShelf(GetRequest<ShopRequest>().section);
    GetProfile()->sections.SetDiscovered(GameSection::Shop, true);
}

// Tells the statistics which videos the player could have watched.
void ShopScreen::OnExitRunning()
{
    for (const Card& card : cards)
    {
        const ShopItemState* state = GetProfile()->shop.GetItem(card.item->id);
        // A video counts as missed only if it was still available and hasn't been watched since
        // the shop was opened.
        if (card.item->currency != ShopCurrency::Ad || watchedVideos.contains(card.item) || !state ||
            state->adsLeft <= 0)
            continue;
        VideoReward missed = GetVideoReward(GetContents(*card.item));
        missed.isAccepted = false;
        GetAnalytics().SendVideo(missed, GetPlacement(card.item->category));
    }
}

// If the player has left during a purchase, the menu delivers it. Otherwise the wheel would block all input forever.
void ShopScreen::OnActiveChanged(bool isActive)
{
    if (!isActive && Screens().IsOpenOrPending(BarSpinningWheel))
        Screens().Close(BarSpinningWheel);
}

void ShopScreen::OnUpdateRunning(float seconds, float)
{
    tabTime -= seconds;
    if (filledShelves < shelves.size())
        FillShelf();
    RefreshGift(); // at once after coming back from it
    // Normally true once a second. RefreshSoon sets shownSecond to -1 to force it, but it waits
    // while the reward popup is arriving.
    if (GetProfile()->Now() != shownSecond && !Screens().IsArriving(PopupReward))
        Refresh();
    for (Card& card : cards)
        if (card.item->currency == ShopCurrency::RealMoney && !card.isPriceKnown)
            card.isPriceKnown = ShowStorePrice(card.button, "text_real_money_value", *card.item);
    FollowPurchase();
    FollowVideo();
}

void ShopScreen::OnEvent(const ScreenEvent& event)
{
    if (event.kind == ScreenEvent::Kind::PageChanged && event.name == "swipie_shop")
    {
        // While tabTime runs, the page changes that GoToShelf sets off can't move the mark away
        // from the pressed tab.
        if (tabTime <= 0)
            MarkTab(event.page);
    }
    else if (event.Is("pack_pressed"))
        Choose(event.inheritedUserData);
    else if (event.Is("tab_pressed"))
    {
        const auto shelf = size_t(std::clamp(event.inheritedUserData.ToInt(), 0, int(shelves.size()) - 1));
        // True if all earlier shelves are closed. When the offers have a width of 0, the tab for
        // gems counts as the first and leads to page 0.
        const bool isFirst = std::none_of(shelves.begin(), shelves.begin() + ptrdiff_t(shelf),
                                          [](const Shelf& earlier) { return earlier.width > 0; });
        GoToShelf(shelves[shelf]);
        if (isFirst)
            layout["swipie_shop"].GoToPage(0, false); // the daily gift comes before it
    }
    else if (event.Is("pack_focus") && IsSteeredByController()) // it reaches shelves that can't scroll to the beginning
    {
        for (const Card& card : cards)
            if (card.item->id == event.inheritedUserData)
                MarkTab(shelves[card.shelf].page.GetPath());
    }
    else if (event.Is("gift_pressed"))
        Screens().Open(PopupDailyLogin);
}

void ShopScreen::Choose(const AsciiString& id)
{
    const ShopItemMeta* item = GetMetaTables()->FindShopItem(id);
    if (!item || Screens().IsOpenOrPending(PopupReward)) // a double click takes one free sample, not two
        return;
    switch (item->currency)
    {
    case ShopCurrency::HC:
        pendingItem = item;
        Screens().Open(PopupShopPurchase);
        break;
    case ShopCurrency::RealMoney:
        if (item->category == ShopCategory::Offer)
        {
            Screens().Open(PopupShopOffer, ShopOfferRequest{item->id});
            break;
        }
        Screens().Open(BarSpinningWheel);
        StorePurchases::GetInstance().StartPurchase(item->productId);
        break;
    case ShopCurrency::Ad:
        // An item without a stored state is treated like one whose videos are used up.
        if (const ShopItemState* state = GetProfile()->shop.GetItem(id); !state || state->adsLeft <= 0)
            return Screens().ShowMessage(GetGameText("ADS_ALL_CONSUMED"));
        pendingItem = item;
        GetAdState()->OfferVideo();
        break;
    }
}

// Without a shop screen the reported source falls back to MainMenu. A paid product is finished
// only after it was granted, and one that matches no item is left unfinished.
bool ShopScreen::DeliverPurchases()
{
    const auto* shop = Screens().Find<ShopScreen>();
    const auto source = shop ? shop->GetRequest<ShopRequest>().source : ShopRequest::Source::MainMenu;
    StorePurchases& store = StorePurchases::GetInstance();
    bool isAnyDelivered = false;
    for (const AsciiString& product : store.GetPaidProducts())
        if (const ShopItemMeta* item = GetMetaTables()->FindStoreItem(product))
        {
            Grant(*item, RewardSource::StorePurchase);
            GetAnalytics().SendPurchase(product, NameOf(source));
            store.FinishPurchase(product);
            isAnyDelivered = true;
        }
    return isAnyDelivered;
}

void ShopScreen::FollowPurchase()
{
    StorePurchases& store = StorePurchases::GetInstance();
    const StorePurchases::Status status = store.GetPurchaseStatus();
    if (status == StorePurchases::Status::UnderWay || Screens().IsOpenOrPending(PopupShopOffer))
        return;
    if (DeliverPurchases())
        RefreshSoon();
    // The wheel also guards the error message below: once it is closed, a status that still says
    // Failed can't bring the message up again on later frames.
    if (!Screens().IsOpenOrPending(BarSpinningWheel))
        return;
    Screens().Close(BarSpinningWheel);
    if (status != StorePurchases::Status::Failed)
        return;
    InfoPopup::Ask({.title = GetGameText("GENERIC_ERROR_TITLE"),
                    .message = GetGameText("PURCHASE_ERROR_MESSAGE"),
                    .button1 = {GetGameText("OK_BTN")},
                    .canBeClosed = true});
}

void ShopScreen::FollowVideo()
{
    AdState& ads = *GetAdState();
    if (!pendingItem || pendingItem->currency != ShopCurrency::Ad || ads.offer == AdState::Offer::UnderWay)
        return;
    // Item and outcome are both taken and reset before the outcome is checked, so one video can't
    // be rewarded twice. The item itself belongs to the tables and stays usable after the pointer
    // is cleared.
    const ShopItemMeta& item = *std::exchange(pendingItem, nullptr);
    if (std::exchange(ads.offer, AdState::Offer::None) != AdState::Offer::Watched)
        return;
    GetProfile()->shop.UseAd(item.id);
    MissionsService::GetInstance()->ReportEvent(MissionType::WatchAds);
    Grant(item, RewardSource::Video);
    GetAnalytics().SendVideo(GetVideoReward(GetContents(item)), GetPlacement(item.category));
    watchedVideos.insert(&item);
    RefreshSoon();
}

void ShopScreen::GrantPendingPurchase()
{
    // Cleared even if the gems turn out not to suffice, which also lets the purchase popup close.
    if (const ShopItemMeta* item = std::exchange(pendingItem, nullptr))
        BuyForGems(*item);
    RefreshSoon();
}

bool ShopScreen::BuyForGems(const ShopItemMeta& item)
{
    Wallet& wallet = GetProfile()->wallet;
    // With 49 gems for an item of 50, nothing is spent and nothing granted.
    if (wallet.Get(Currency::HC) < int(item.price))
        return false;
    wallet.Spend(Currency::HC, int(item.price), SpendReason::ShopPurchase);
    Grant(item, RewardSource::Shop);
    return true;
}

void ShopScreen::Grant(const ShopItemMeta& item, RewardSource source)
{
    GiveRewards(GetContents(item), source);
    // For offers UseAd counts the purchase, whatever the offer was paid with.
    if (item.category == ShopCategory::Offer)
        GetProfile()->shop.UseAd(item.id);
    // Comes after the rewards and the count, so that the requested save covers both.
    GetProfile()->RequestSave();
}
}
