#include "game/screens/menu/MainBarScreen.h"

#include "game/defs/DefCollection.h"
#include "game/defs/DefSkin.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/shop/ShopRequest.h"
#include "game/services/GameCenterServices.h"
#include "game/services/StorePurchases.h"

#include <algorithm>
#include <bit>

namespace Tavrel
{
namespace
{
const RegisterScreen<MainBarScreen> registration(BarMain);

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

struct PartName
{
    BarPart part;
    const char* name; // of its triggers, or the element of a currency
};
constexpr PartName Parts[] = {
    {BarProfile, "user_profile"},
    {BarProgress, "user_progress"},
    {BarProgressInput, "user_progress_input"},
    {BarSettings, "settings"},
    {BarGameCenter, "game_center"},
    {BarTitle, "title"},
    {BarBack, "back"},
    {BarInfo, "info"},
    {BarEnergy, "user_currency_energy"},
    {BarCoins, "user_currency_coins"},
    {BarGems, "user_currency_gems"},
    {BarTubes, "user_currency_tubes"},
    {BarBlueprints, "user_currency_blueprints"},
    {BarXp, "user_currency_xp"},
    {BarStickies, "user_currency_sticky"},
    {BarKudos, "user_currency_kudos"},
    {BarMaterials, "user_materials"},
};

// Currencies that are plain numbers
struct CurrencyRow
{
    const char* element;
    int (*read)(const PlayerProfile& profile);
};
constexpr CurrencyRow Currencies[] = {
    {"user_currency_coins", [](const PlayerProfile& profile) { return profile.wallet.Get(Currency::Coins); }},
    {"user_currency_gems", [](const PlayerProfile& profile) { return profile.wallet.Get(Currency::HC); }},
    {"user_currency_tubes", [](const PlayerProfile& profile) { return profile.research.GetTokens(); }},
    {"user_currency_blueprints", [](const PlayerProfile& profile) { return profile.materials.GetBlueprints(); }},
    {"user_currency_sticky", [](const PlayerProfile& profile) { return profile.materials.GetStickies(); }},
};

// Where the shop begins for the plus button of a currency
struct ShopWay
{
    const char* currency;
    ShopCategory section;
};
constexpr ShopWay ShopWays[] = {
    {"user_currency_coins", ShopCategory::Gold},
    {"user_currency_gems", ShopCategory::Gems},
    {"user_currency_tubes", ShopCategory::Gacha},
    {"user_currency_energy", ShopCategory::Energy},
};

constexpr const char* MaterialAtlas = "art/textures/velloui/atlas_hero.atlas";
}

// How it looks

void MainBarScreen::SetOverPopups(bool isOver) { FireTrigger(isOver ? "set_mode_popup" : "set_mode_canvas"); }

void MainBarScreen::ShowParts(uint32_t parts, uint32_t changed)
{
    if (!GetProfile()->sections.IsUnlocked(GameSection::Powerups))
        parts &= ~uint32_t(BarTubes);
    if (!Screens().HasScreen(PopupLeaderboards))
        parts &= ~uint32_t(BarGameCenter); // it would lead nowhere
    if (GetRenderer().GetDeviceClass() == IRenderer::Tablet)
    {
        const int currencies = std::popcount(parts & (BarPlus - BarEnergy));
        if (currencies > (parts & BarPlus ? 3 : 4))
            parts &= ~uint32_t(BarTitle); // there is no room for it
        FireTrigger((parts & BarPlus) && currencies == 3 ? "title_narrow" : "title_wide");
    }
    shownParts = (shownParts & ~changed) | (parts & changed);
    const bool canBuy = (parts & BarPlus) && GetProfile()->sections.IsUnlocked(GameSection::Shop);
    for (const PartName& part : Parts)
    {
        if (!(changed & part.part))
            continue;
        const bool isOn = parts & part.part;
        if (part.part < BarEnergy)
        {
            FireTrigger(AsciiString(part.name) + (isOn ? "_enable" : "_disable"));
            continue;
        }
        FireTrigger(JoinElementPath(part.name, isOn ? "user_currency_enable" : "user_currency_disable"));
        const bool isSold = part.part != BarGems || StorePurchases::IsOpen(); // these cost real money
        if (part.part < BarXp)
            FireTrigger(JoinElementPath(part.name, canBuy && isSold ? "plus_enable" : "plus_disable"));
    }
    if (changed & BarBack)
        isBackShown = parts & BarBack;
    if (changed & BarEnergy)
        isEnergyShown = parts & BarEnergy;
    if (changed & BarGameCenter)
    {
        FireTrigger("game_center_enable_dpad");
        isGameCenterShown = parts & BarGameCenter;
    }
}

void MainBarScreen::SetTitle(const AsciiString& key)
{
    if (!key.IsEmpty())
        SetText("screen_title", key);
}

// What it shows

void MainBarScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    for (std::optional<int>& shown : shownCurrencies)
        shown.reset();
    shownKudos.reset();
    shownEnergy.reset();
    shownXp.reset();
    shownEnergySeconds.reset();
    shownPrestige.reset();
    shownNews.reset();
    shownAccessPoint.reset();
    shownLevelUp.reset();
    FireTrigger("settings_notification_disable");
    for (const ShopWay& way : ShopWays)
        SetUserData(JoinElementPath(way.currency, "button_plus"), way.currency);
    RefreshProfile();
    RefreshCurrencies();
    RefreshMaterials();
    RefreshEnergyTimer();
    RefreshPrestige();
    RefreshGameCenterSize();
    Screens().ConfigureMainBar(); // the canvas was there before it
}

void MainBarScreen::OnLanguageChanged()
{
    RefreshProfile();
    shownEnergySeconds.reset();
    shownXp.reset();
}

void MainBarScreen::OnUpdateRunning(float seconds, float)
{
    UpdateXpAnimation(seconds);
    RefreshCurrencies(seconds);
    if (GetProfile()->materials.TakeChanged())
        RefreshMaterials();
    RefreshEnergyTimer();
    RefreshNotifications();
    RefreshPrestige();
    RefreshGameCenterSize();
}

// Coins and gems that the player gets fly to their purse as soon as he can see it.
void MainBarScreen::RefreshPurse(size_t currency, int value, float seconds)
{
    PurseFlight& flight = flights[currency];
    std::optional<int>& shown = shownCurrencies[currency];
    const bool isInSight = shownParts & (currency == 0 ? BarCoins : BarGems);
    if (shown && value > *shown && isInSight && !flight.IsUnderWay())
    {
        const bool areRewardsShown = Screens().IsOpenOrPending(PopupReward) ||
                                     (Screens().IsOpenOrPending(CanvasMain) && RewardQueue::GetInstance()->GetFirst());
        if (!areRewardsShown)
            flight.Start(*shown, value);
        return;
    }
    flight.Update(seconds);
    if (flight.TakeArrival())
        FireTrigger(JoinElementPath(Currencies[currency].element, "purse_hop"));
    if (const int counted = std::min(flight.GetShownValue(value), value); HasChanged(shown, counted))
        SetText(JoinElementPath(Currencies[currency].element, "user_currency_value"), Format("{0}", counted));
}

void MainBarScreen::RefreshCurrencies(float seconds)
{
    PlayerProfile& profile = *GetProfile();
    for (size_t i = 0; i < std::size(flights); ++i)
        RefreshPurse(i, Currencies[i].read(profile), seconds);
    for (size_t i = std::size(flights); i < std::size(Currencies); ++i)
        if (const int value = Currencies[i].read(profile); HasChanged(shownCurrencies[i], value))
            SetText(JoinElementPath(Currencies[i].element, "user_currency_value"), Format("{0}", value));
    if (HasChanged(shownKudos, profile.jetpacks.GetKudos()))
        SetText("user_currency_kudos.user_currency_value", FormatShortNumber(profile.jetpacks.GetKudos()));

    profile.energy.Refill();
    if (const AsciiString energy = Format("{0}/{1}", profile.energy.Get(), profile.energy.GetMost());
        HasChanged(shownEnergy, energy))
        SetText("user_currency_energy.user_currency_value", energy);
    if (HasChanged(shownXp, profile.experience.Get(true)))
        RefreshXpBar();
}

void MainBarScreen::RefreshMaterials()
{
    for (int i = 0; i < 6; ++i)
    {
        const AsciiString element = Format("material_{0}", i + 1);
        SetText(JoinElementPath(element, "user_currency_value"), Format("{0}", GetProfile()->materials.Get(i)));
        SetTexture(JoinElementPath(element, "icon_material"), Format("icon_material_{0}.tex", i + 1), MaterialAtlas);
    }
}

// The tooltip says how fast energy comes back, and when there is some more.
void MainBarScreen::RefreshEnergyTimer()
{
    const PlayerProfile& profile = *GetProfile();
    const bool isCounting = isEnergyShown && !profile.energy.IsFull();
    const int64_t seconds = isCounting ? profile.energy.SecondsUntilNext() : -1;
    if (!HasChanged(shownEnergySeconds, seconds))
        return;
    const EnergyMeta& energy = GetMetaTables()->energy;
    FireTrigger(seconds < 0 ? "energy_time_disable" : "energy_time_enable");
    if (seconds < 0)
        return SetTextByKey("user_currency_energy.tooltip_message", "INFO_ENERGY", energy.refillMinutes,
                            energy.unitsPerRefill);
    const AsciiString time = FormatDuration(seconds);
    SetText("play_energy_time", time);
    SetTextByKey("user_currency_energy.tooltip_message", "ENERGY_TIMER", energy.refillMinutes, time);
}

void MainBarScreen::RefreshNotifications()
{
    const bool isNews =
        !GetProfile()->sections.IsDiscovered(GameSection::XpRoad) && Screens().IsOpenOrPending(CanvasMain);
    if (HasChanged(shownNews, isNews))
        FireTrigger(isNews ? "notification_user_progress.notification_enable"
                           : "notification_user_progress.notification_disable");
}

void MainBarScreen::RefreshPrestige()
{
    if (!HasChanged(shownPrestige, GetProfile()->story.GetPrestige()))
        return;
    ShowPrestige(*GetProfile());
    FireTrigger("set_animation_in");
}

void MainBarScreen::RefreshProfile()
{
    SetText("user_profile_name", GetPlayerName(*GetProfile()));
    if (const DefAvatar* avatar = GetProfile()->identity.GetAvatar())
        SetTexture("user_profile_avatar", avatar->icon.texture, avatar->icon.atlas);
}

// Beside the service's own button ours is a small one.
void MainBarScreen::RefreshGameCenterSize()
{
    const bool isActive = GameCenterServices::GetInstance().IsAccessPointActive();
    if (!HasChanged(shownAccessPoint, isActive))
        return;
    const bool isTablet = GetRenderer().GetDeviceClass() == IRenderer::Tablet;
    if (isGameCenterShown)
        FireTrigger("game_center_disable");
    FireTrigger(isActive   ? "game_center_set_size_default"
                : isTablet ? "game_center_set_size_large"
                           : "game_center_set_size_medium");
    if (isGameCenterShown)
        FireTrigger("game_center_enable");
}

// What the player does

void MainBarScreen::OnBack()
{
    if (!isNavigationAllowed || Screens().IsOpenOrPending(BarSpinningWheel))
        return;
    GameSoundManager::GetInstance()->PlaySound("uiBack");
    Screens().GoBack();
}

void MainBarScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("back_pressed"))
        OnBack();
    else if (event.Is("home_pressed"))
        Screens().GoTo(CanvasMain);
    else if (event.Is("user_profile_pressed"))
        Screens().OpenOrTell(PopupProfile);
    else if (event.Is("user_progress_pressed"))
        Screens().OpenOrTell(CanvasXpRoad);
    else if (event.Is("info_pressed") && isNavigationAllowed)
        Screens().OpenOrTell(PopupTips);
    else if (event.Is("plus_pressed"))
        OpenShop(event.inheritedUserData);
    else if (event.Is("game_center_pressed"))
        Screens().OpenOrTell(PopupLeaderboards);
    else if (event.Is("settings_pressed"))
    {
        FireTrigger("settings_notification_disable");
        Screens().Open(PopupSettings);
    }
}

// Nothing happens while the shop still has to answer the last request.
void MainBarScreen::OpenShop(const AsciiString& currency)
{
    ShopRequest& request = ShopRequest::GetInstance();
    if (Screens().IsOpenOrPending(CanvasShop) || request.section)
        return;
    const auto* way = std::find_if(std::begin(ShopWays), std::end(ShopWays),
                                   [&](const ShopWay& candidate) { return currency == candidate.currency; });
    if (Screens().HasScreen(CanvasShop) && way != std::end(ShopWays))
        request.section = way->section;
    request.source = ShopRequest::Source::PlusButton;
    Screens().GoTo(CanvasShop);
}
}
