#include "game/screens/shop/ShopScreen.h"

#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/AdState.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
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
    WareScreen::OnEnterRunning();
    pendingItem = nullptr;
    watchedVideos.clear();
    GetAnalytics().SendDiscovery("shop", AsciiString(NameOf(GetRequest<ShopRequest>().source)));
    BuildShelves();
    ShowShelf(GetRequest<ShopRequest>().section);
    GetProfile()->sections.SetDiscovered(GameSection::Shop, true);
}

// Tells the statistics which videos the player could have watched.
void ShopScreen::OnExitRunning()
{
    for (const Card& card : cards)
    {
        const ShopItemState* state = GetProfile()->shop.GetItem(card.ware->id);
        if (card.ware->currency != ShopCurrency::Ad || watchedVideos.contains(card.ware) || !state ||
            state->adsLeft <= 0)
            continue;
        VideoReward missed = GetVideoReward(GetContents(*card.ware));
        missed.isAccepted = false;
        GetAnalytics().SendVideo(missed, GetPlacement(card.ware->category));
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
    RefreshGift(); // at once after coming back from it
    if (GetProfile()->Now() != shownSecond)
        Refresh();
    for (Card& card : cards)
        if (card.ware->currency == ShopCurrency::RealMoney && !card.isPriceKnown)
            card.isPriceKnown = ShowStorePrice(card.button, "text_real_money_value", *card.ware);
    FollowPurchase();
    FollowVideo();
}

void ShopScreen::OnEvent(const ScreenEvent& event)
{
    if (event.kind == ScreenEvent::Kind::PageChanged && event.name == "swipie_shop")
    {
        if (tabTime <= 0) // while scrolling to a tab, ignore the shelves on the way
            MarkTab(event.page);
    }
    else if (event.Is("pack_pressed"))
        Choose(event.inheritedUserData);
    else if (event.Is("tab_pressed"))
    {
        const auto shelf = size_t(std::clamp(event.inheritedUserData.ToInt(), 0, int(shelves.size()) - 1));
        const bool isFirst = std::none_of(shelves.begin(), shelves.begin() + ptrdiff_t(shelf),
                                          [](const Shelf& earlier) { return earlier.width > 0; });
        if (isFirst)
            layout["swipie_shop"].GoToPage(0); // the daily gift comes before it
        else
            layout["swipie_shop"].GoToPage(shelves[shelf].page);
        MarkTab(shelves[shelf].page.GetPath());
        tabTime = 0.6f; // long enough to scroll there
    }
    else if (event.Is("pack_focus")) // keys reach shelves that can't scroll to the beginning
    {
        for (const Card& card : cards)
            if (card.ware->id == event.inheritedUserData)
                MarkTab(shelves[card.shelf].page.GetPath());
    }
    else if (event.Is("gift_pressed"))
        Screens().Open(PopupDailyLogin);
}

void ShopScreen::Choose(const AsciiString& id)
{
    const ShopItemMeta* ware = GetMetaTables()->FindShopItem(id);
    if (!ware || Screens().IsOpenOrPending(PopupReward)) // a double click takes one free sample, not two
        return;
    switch (ware->currency)
    {
    case ShopCurrency::HC:
        pendingItem = ware;
        Screens().Open(PopupShopPurchase);
        break;
    case ShopCurrency::RealMoney:
        if (ware->category == ShopCategory::Offer)
        {
            Screens().Open(PopupShopOffer, ShopOfferRequest{ware->id});
            break;
        }
        if (!StorePurchases::IsOpen())
            return Screens().ShowMessage(GetGameText("STORE_CLOSED"));
        Screens().Open(BarSpinningWheel);
        StorePurchases::GetInstance().StartPurchase(ware->productId);
        break;
    case ShopCurrency::Ad:
        if (const ShopItemState* state = GetProfile()->shop.GetItem(id); !state || state->adsLeft <= 0)
            return Screens().ShowMessage(GetGameText("ADS_ALL_CONSUMED"));
        pendingItem = ware;
        GetAdState()->OfferVideo();
        break;
    }
}

bool ShopScreen::DeliverPurchases()
{
    const auto* shop = Screens().Find<ShopScreen>();
    const auto source = shop ? shop->GetRequest<ShopRequest>().source : ShopRequest::Source::MainMenu;
    StorePurchases& store = StorePurchases::GetInstance();
    bool isAnyDelivered = false;
    for (const AsciiString& product : store.GetPaidProducts())
        if (const ShopItemMeta* ware = GetMetaTables()->FindStoreItem(product))
        {
            Grant(*ware, RewardSource::StorePurchase);
            GetAnalytics().SendPurchase(product, NameOf(source));
            GetAdState()->areAdsEnabled = false;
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
        Refresh();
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
    const ShopItemMeta& ware = *std::exchange(pendingItem, nullptr);
    if (std::exchange(ads.offer, AdState::Offer::None) != AdState::Offer::Watched)
        return;
    GetProfile()->shop.UseAd(ware.id);
    MissionsService::GetInstance()->ReportEvent(MissionType::WatchAds);
    Grant(ware, RewardSource::Video);
    GetAnalytics().SendVideo(GetVideoReward(GetContents(ware)), GetPlacement(ware.category));
    watchedVideos.insert(&ware);
    Refresh();
}

void ShopScreen::GrantPendingPurchase()
{
    if (const ShopItemMeta* ware = std::exchange(pendingItem, nullptr))
        BuyForGems(*ware);
    Refresh();
}

bool ShopScreen::BuyForGems(const ShopItemMeta& ware)
{
    Wallet& wallet = GetProfile()->wallet;
    if (wallet.Get(Currency::HC) < int(ware.price))
        return false;
    wallet.Spend(Currency::HC, int(ware.price), SpendReason::ShopPurchase);
    Grant(ware, RewardSource::Shop);
    return true;
}

void ShopScreen::Grant(const ShopItemMeta& ware, RewardSource source)
{
    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& bundle = queue.AddBundle(source);
    for (const Reward& reward : GetContents(ware))
        queue.AddReward(bundle, reward);
    if (ware.category == ShopCategory::Offer)
        GetProfile()->shop.UseAd(ware.id);
    GetProfile()->RequestSave();
    if (!Screens().IsOpenOrPending(PopupReward))
        Screens().Open(PopupReward);
}
}
