/*
 * Drives the bar on top of the menus by firing layout triggers. Screens choose its parts through
 * ShowParts, which settles what fits and keeps the result in shownParts and crowdedOut. While the
 * bar runs, each update compares the profile with the values shown last and touches the layout
 * where they differ; emptying those values forces a fresh text. Gifts that the player hasn't seen
 * yet are held back from the purses, then counted up by one PurseFlight for each currency. Presses
 * arrive in OnEvent and mostly end in the screen manager.
 */
#include "game/screens/menu/MainBarScreen.h"

#include "engine/ui/components/ComponentFlow.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/services/GameCenterServices.h"
#include "game/services/StorePurchases.h"

#include <algorithm>
#include <bit>

namespace Tavrel
{
namespace
{
const RegisterScreen<MainBarScreen> registration(BarMain);

struct PartName
{
    BarPart part;
    const char* name; // in the names of its triggers; for currencies, also of the element
};
// BarPlus has no row, as it only decides about the buttons inside the purses. ShowParts visits a
// purse if its bit is in changed, so whoever switches BarPlus has to name the currencies there as
// well.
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

// What the player can be given; it flies to its purse
struct CurrencyRow
{
    const char* element;
    RewardType type;
    int (*read)(const PlayerProfile& profile);
};
// The index of a row is also the index into shownCurrencies and flights, so a new or moved row
// needs the same change in both arrays of the class.
constexpr CurrencyRow Currencies[] = {
    {"user_currency_coins", RewardType::Gold,
     [](const PlayerProfile& profile) { return profile.wallet.Get(Currency::Coins); }},
    {"user_currency_gems", RewardType::HC,
     [](const PlayerProfile& profile) { return profile.wallet.Get(Currency::HC); }},
    {"user_currency_tubes", RewardType::GachaToken,
     [](const PlayerProfile& profile) { return profile.research.GetTokens(); }},
    {"user_currency_blueprints", RewardType::Blueprint,
     [](const PlayerProfile& profile) { return profile.materials.GetBlueprints(); }},
    {"user_currency_sticky", RewardType::Stickies,
     [](const PlayerProfile& profile) { return profile.materials.GetStickies(); }},
    {"user_currency_energy", RewardType::Energy, [](const PlayerProfile& profile) { return profile.energy.Get(); }},
};
// Energy has to stay the last row. RefreshPurse uses this index to show it with its maximum and to
// leave out the sound of paying.
constexpr size_t EnergyPurse = std::size(Currencies) - 1;

// Which section of the shop a currency's plus button opens
struct PlusButton
{
    const char* currency;
    ShopCategory section;
};
// The names serve twice: OnEnterRunning stores them in the buttons as user data, and OpenShop
// looks them up again to find the section.
constexpr PlusButton PlusButtons[] = {
    {"user_currency_coins", ShopCategory::Gold},
    {"user_currency_gems", ShopCategory::Gems},
    {"user_currency_tubes", ShopCategory::Gacha},
    {"user_currency_energy", ShopCategory::Energy},
};

constexpr const char* MaterialAtlas = "art/textures/velloui/atlas_hero.atlas";

// Where the player has just seen the reward, or else pressed something. After a run that would be anywhere.
Vector2 GetPlaceOfGift(bool wasOnRewardScreen)
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const Vector2 middle = interface.GetScreenSize() * 0.5f;
    if (wasOnRewardScreen || Screens().IsOpenOrPending(CanvasResults))
        return middle;
    if (const ComponentVisual* chosen = interface.GetDpadFocus().GetFocusedComponent())
        return chosen->GetScreenRect().Centre();
    // Zero counts as no press at all, and the gift then starts in the middle.
    const Vector2 pressed = interface.GetPointerPosition();
    return pressed == Vector2::Zero ? middle : pressed;
}
}

// How it looks

bool MainBarScreen::HasPlus(BarPart currency) const
{
    if (currency == BarGems)
        return StorePurchases::IsOpen(); // they cost real money
    // Beside the gems' plus there is only room for another one in the main menu of phones.
    if (currency == BarCoins && StorePurchases::IsOpen() && (shownParts & BarGems))
        return (shownParts & BarProfile) && !GetRenderer().IsTablet();
    return currency != BarBlueprints; // they can only be earned
}

// Reads BarPlus and, through HasPlus, the neighbouring parts from shownParts, so that has to be up
// to date before the call. A purse without a button gets its trigger too, as it may have had one
// before.
void MainBarScreen::ShowPlus(BarPart currency, const char* purse)
{
    const bool canBuy = (shownParts & BarPlus) && GetProfile()->sections.IsUnlocked(GameSection::Shop);
    layout[purse].FireTrigger(canBuy && HasPlus(currency) ? "plus_enable" : "plus_disable");
}

// Rising takes effect at once, while sinking is only noted here and carried out by SinkBelowPopups
// in a later update. A rise in between clears the note, so the bar stays on top.
void MainBarScreen::SetOverPopups(bool isOver)
{
    isAboutToSink = !isOver;
    if (isOver)
        layout.FireTrigger("set_mode_popup");
}

// The shade of a popup that is leaving would darken it for a moment.
void MainBarScreen::SinkBelowPopups()
{
    if (!isAboutToSink || Screens().IsPopupLeaving())
        return;
    isAboutToSink = false;
    layout.FireTrigger("set_mode_canvas");
}

// Merges a request into what is visible, drops purses that don't fit, then fires the triggers for
// all differences and for whatever the caller named in changed. Bits outside changed are ignored
// in parts.
void MainBarScreen::ShowParts(uint32_t parts, uint32_t changed)
{
    if (!GetProfile()->sections.IsUnlocked(GameSection::Powerups))
        parts &= ~uint32_t(BarTubes);
    const bool isTablet = GetRenderer().IsTablet();
    // Purses crowded out earlier still count as wanted and get another chance. With coins and the
    // title shown and gems crowded out, ShowParts(0, BarTitle) gives coins and gems.
    parts = ((shownParts | crowdedOut) & ~changed) | (parts & changed);
    crowdedOut = 0;
    if (isTablet)
    {
        constexpr int MaxBesideTitle = 3;
        const auto countCurrencies = [&parts] { return std::popcount(parts & (BarPlus - BarEnergy)); };
        // Goes from the highest bit down, so the order of the enum decides what leaves first.
        // Energy, coins, gems, tubes and kudos beside a title are five: kudos go, then tubes, and
        // three remain. Nothing below tubes can be dropped here, since at most three are left by
        // then.
        for (uint32_t last = BarMaterials; (parts & BarTitle) && countCurrencies() > MaxBesideTitle; last >>= 1)
        {
            crowdedOut |= parts & last;
            parts &= ~last;
        }
    }
    else
        layout.FireTrigger(parts & (BarTitle | BarGameCenter) ? "next_level_below" : "next_level_beside");
    // Purses that were dropped or came back may not be in the caller's mask; the difference adds
    // them, so that their triggers fire, too.
    changed |= shownParts ^ parts;
    shownParts = parts;
    for (const PartName& part : Parts)
    {
        if (!(changed & part.part))
            continue;
        const bool isOn = parts & part.part;
        if (part.part < BarEnergy)
        {
            layout.FireTrigger(AsciiString(part.name) + (isOn ? "_enable" : "_disable"));
            continue;
        }
        layout[part.name].FireTrigger(isOn ? "user_currency_enable" : "user_currency_disable");
        if (part.part < BarXp)
            ShowPlus(part.part, part.name);
    }
    FitTitle();
    if (parts & changed & BarProfile)
        RefreshProfile(); // another skin may have brought another name
    if (changed & BarBack)
        isBackShown = parts & BarBack;
    if (changed & BarEnergy)
        isEnergyShown = parts & BarEnergy;
    if (changed & BarGameCenter)
    {
        layout.FireTrigger("game_center_enable_dpad");
        isGameCenterShown = parts & BarGameCenter;
    }
}

// On tablets, purses make room for long titles, so that all titles have the same size.
void MainBarScreen::HideLeastNeededPurse()
{
    // They give way in this order; other purses stay, however long the title is.
    constexpr std::pair<BarPart, const char*> Purses[] = {
        {BarKudos, "user_currency_kudos"}, {BarGems, "user_currency_gems"}, {BarTubes, "user_currency_tubes"}};
    for (const auto& [purse, name] : Purses)
        if (shownParts & purse)
        {
            shownParts &= ~uint32_t(purse);
            crowdedOut |= purse;
            layout[name].FireTrigger("user_currency_disable");
            ShowPlus(BarCoins, "user_currency_coins"); // there may be room for it now
            // Measures again with one purse fewer. Each round clears a bit in shownParts, so this
            // ends when the title fits or none of the three is left.
            return FitTitle();
        }
}

// Leaves the title the room up to the level or the purses, as soon as those have their new places.
void MainBarScreen::FitTitle()
{
    const bool isTablet = GetRenderer().IsTablet();
    const float longest = (shownParts & BarProgress) && !isTablet ? 94 : 200;
    layout["row"].Change(
        [this, isTablet, longest](Component& row)
        {
            // The call runs later, when the row may be gone, so the row is held weakly and checked
            // again.
            const auto fit = [this, isTablet, longest, found = GameCore::GameCoreEntityWeakPtr<Component>(&row)]
            {
                constexpr float Gap = 6;
                auto* purses = GameCore::Cast<ComponentFlow>(found.Get());
                auto* title =
                    purses ? GameCore::Cast<ComponentText>(purses->GetUIParent()->FindChild("screen_title")) : nullptr;
                const auto* first = purses ? GameCore::Cast<ComponentVisual>(purses->FindChild("middle")) : nullptr;
                if (!title || !first)
                    return;
                purses->PerformLayout();
                // A row at 150 whose first purse is at 40 ends the title at 150 + 40 - 6 = 184. A
                // title that begins at 20 then has room for 164, or 94 where that is the longest
                // allowed.
                const float end = purses->GetRectInParent().left + first->GetRectInParent().left - Gap;
                const float room = std::min(longest, end - title->GetRectInParent().left);
                // The words are measured at the full width first, or the narrower width of an
                // earlier round could hide how long they are.
                title->width = longest;
                title->RefreshText();
                const TextBox* words = title->GetTextBox();
                const bool isTooLong = words && float(words->GetBounds().right) > room;
                title->width = room;
                if (isTablet && isTooLong && (shownParts & BarTitle))
                    HideLeastNeededPurse();
            };
            UserInterfaceManager::GetInstance().QueueCall(fit);
        });
}

void MainBarScreen::SetTips(const AsciiString& group)
{
    if (!group.IsEmpty())
        tips = group;
}

void MainBarScreen::SetTitle(const AsciiString& key)
{
    if (!key.IsEmpty())
        layout["screen_title"].SetText(key);
}

// What it shows

void MainBarScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ForgetShownNumbers();
    shownPrestige.reset();
    shownNews.reset();
    shownAccessPoint.reset();
    shownLevelUp.reset();
    layout.FireTrigger("settings_notification_disable");
    for (const PlusButton& plus : PlusButtons)
        layout[plus.currency]["button_plus"].SetUserData(plus.currency);
    RefreshCurrencies();
    RefreshMaterials();
    RefreshEnergyTimer();
    RefreshPrestige();
    RefreshGameCenterSize();
    Screens().ConfigureMainBar(); // the canvas was open first
}

// Names, numbers and the energy tooltip can read differently in another language. Materials have
// no remembered value and are written here; the numbers forgotten follow with the next update.
void MainBarScreen::OnLanguageChanged()
{
    RefreshProfile();
    ForgetShownNumbers();
    RefreshMaterials();
}

// An empty optional is unequal to any value, so the next HasChanged returns true and the text is
// written even if the number is the same. RefreshPurse also starts no flight without an old number
// to count from.
void MainBarScreen::ForgetShownNumbers()
{
    for (std::optional<int>& shown : shownCurrencies)
        shown.reset();
    shownKudos.reset();
    shownXp.reset();
    shownEnergySeconds.reset();
}

// Flights advance in RefreshPurse, which isn't called while the bar doesn't run, so they have to
// be ended here.
void MainBarScreen::OnExitRunning()
{
    SetFillSound(false);
    for (PurseFlight& flight : flights)
        flight.End();
}

void MainBarScreen::OnUpdateRunning(float seconds, float)
{
    UpdateXpAnimation(seconds * GetUiSpeedFactor()); // taps on the results hurry it, too
    RefreshCurrencies(seconds);
    if (GetProfile()->materials.TakeChanged())
        RefreshMaterials();
    RefreshEnergyTimer();
    RefreshNotifications();
    RefreshPrestige();
    RefreshGameCenterSize();
    SinkBelowPopups();
}

// What the player is given flies to its purse as soon as he can see it.
void MainBarScreen::RefreshPurse(size_t currency, Vector2 source, float seconds)
{
    // An amount of 500 with 100 unseen counts as 400. Once the gift has been seen, the value
    // becomes 500 and a flight from 400 to 500 starts.
    const int unseen = RewardQueue::GetInstance()->GetUnseen(Currencies[currency].type);
    // Some of the gift may have been spent before it was seen, hence the limit at 0.
    const int value = std::max(Currencies[currency].read(*GetProfile()) - unseen, 0);
    PurseFlight& flight = flights[currency];
    std::optional<int>& shown = shownCurrencies[currency];
    if (shown && value > *shown && !flight.IsUnderWay())
    {
        // While a reward is on screen the old number stays, so the same condition holds in the
        // next update and the flight starts once the screen has gone.
        if (!areRewardsShown)
            flight.Start(*shown, value, source);
        return;
    }
    // What is given meanwhile has a flight of its own after this one.
    const bool isCounting = flight.IsUnderWay();
    flight.Update(seconds);
    if (shown && value < *shown && currency != EnergyPurse)
        GameSoundManager::GetInstance()->PlaySound("purse_pay");
    // During a flight the count may not exceed what is owned: if it stands at 450 and a purchase
    // leaves 420, the purse says 420.
    if (const int counted = isCounting ? std::min(flight.GetShownValue(), value) : value; HasChanged(shown, counted))
        layout[Currencies[currency].element]["user_currency_value"].SetText(
            currency == EnergyPurse ? Format("{0}/{1}", counted, GetProfile()->energy.GetMax())
                                    : FormatThousands(counted));
}

void MainBarScreen::RefreshCurrencies(float seconds)
{
    PlayerProfile& profile = *GetProfile();
    const int energy = profile.energy.Get();
    // Compared before and after, since only a refill in this very call may skip the flight.
    profile.energy.Refill();
    if (profile.energy.Get() != energy)
        shownCurrencies[EnergyPurse].reset(); // nobody gave it, so it doesn't fly
    // When a reward popup closes, areRewardsShown turns false and the flight begins in the same
    // update. The old value still tells GetPlaceOfGift to start in the middle.
    const bool wereRewardsShown = areRewardsShown;
    areRewardsShown = Screens().IsOpenOrPending(PopupReward) || Screens().IsOpenOrPending(PopupWheel) ||
                      (Screens().IsOpenOrPending(CanvasMain) && RewardQueue::GetInstance()->GetFirst());
    const Vector2 source = GetPlaceOfGift(wereRewardsShown);
    for (size_t i = 0; i < std::size(Currencies); ++i)
        RefreshPurse(i, source, seconds);
    if (HasChanged(shownKudos, profile.jetpacks.GetKudos()))
        layout["user_currency_kudos.user_currency_value"].SetText(FormatShortNumber(profile.jetpacks.GetKudos()));
    if (HasChanged(shownXp, profile.experience.Get(true)))
        RefreshXpBar();
}

void MainBarScreen::RefreshMaterials()
{
    // The profile counts materials from 0, the layout and the textures from 1.
    for (int i = 0; i < 6; ++i)
    {
        const Element element = layout[Format("material_{0}", i + 1)];
        element["user_currency_value"].SetText(FormatThousands(GetProfile()->materials.Get(i)));
        element["icon_material"].SetTexture(Format("icon_material_{0}.tex", i + 1), MaterialAtlas);
    }
}

// The tooltip says how fast energy comes back, and when the next one is due.
void MainBarScreen::RefreshEnergyTimer()
{
    const PlayerProfile& profile = *GetProfile();
    const bool isCounting = isEnergyShown && !profile.energy.IsFull();
    // -1 stands for no countdown, whether the purse is hidden or the energy full.
    const int64_t seconds = isCounting ? profile.energy.SecondsUntilNext() : -1;
    if (!HasChanged(shownEnergySeconds, seconds))
        return;
    const EnergyMeta& energy = GetMetaTables()->energy;
    layout.FireTrigger(seconds < 0 ? "energy_time_disable" : "energy_time_enable");
    if (seconds < 0)
        return layout["user_currency_energy.tooltip_message"].SetTextByKey("INFO_ENERGY", energy.refillMinutes,
                                                                           energy.unitsPerRefill);
    const AsciiString time = FormatDuration(seconds);
    layout["play_energy_time"].SetText(time);
    layout["user_currency_energy.tooltip_message"].SetTextByKey("ENERGY_TIMER", energy.refillMinutes, time);
}

void MainBarScreen::RefreshNotifications()
{
    const ScreenBase* canvas = Screens().GetCanvas(); // on the results, it would come with the press of "OK"
    const bool isNews = !GetProfile()->sections.IsDiscovered(GameSection::XpRoad) && canvas &&
                        canvas->GetId() == CanvasMain && canvas->IsShown();
    if (HasChanged(shownNews, isNews))
        layout.FireTrigger(isNews ? "notification_user_progress.notification_enable"
                                  : "notification_user_progress.notification_disable");
}

void MainBarScreen::RefreshPrestige()
{
    if (!HasChanged(shownPrestige, GetProfile()->story.GetPrestige()))
        return;
    ShowPrestige(layout, *GetProfile());
    layout.FireTrigger("set_animation_in");
}

void MainBarScreen::RefreshProfile()
{
    layout["user_profile_name"].SetText(GetPlayerName(*GetProfile()));
    if (const DefAvatar* avatar = GetProfile()->identity.GetAvatar())
        layout["user_profile_avatar"].SetPicture(avatar->icon);
}

// Our own button is smaller than the service's.
void MainBarScreen::RefreshGameCenterSize()
{
    const bool isActive = GameCenterServices::GetInstance().IsAccessPointActive();
    if (!HasChanged(shownAccessPoint, isActive))
        return;
    const bool isTablet = GetRenderer().IsTablet();
    // A visible button is hidden, resized and shown again. A hidden one only gets its size, so
    // that this doesn't bring it back against ShowParts.
    if (isGameCenterShown)
        layout.FireTrigger("game_center_disable");
    layout.FireTrigger(isActive   ? "game_center_set_size_default"
                       : isTablet ? "game_center_set_size_large"
                                  : "game_center_set_size_medium");
    if (isGameCenterShown)
        layout.FireTrigger("game_center_enable");
}

// What the player does

void MainBarScreen::OnBack()
{
    if (!isNavigationAllowed || Screens().IsOpenOrPending(BarSpinningWheel) ||
        Screens().IsOpenOrPending(PopupReward)) // it has just come between the bar and the finger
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
        Screens().Open(PopupProfile);
    else if (event.Is("user_progress_pressed"))
        Screens().Open(CanvasXpRoad);
    else if (event.Is("info_pressed") && isNavigationAllowed)
        Screens().Open(PopupTips, TipsRequest{tips});
    else if (event.Is("plus_pressed"))
        OpenShop(event.inheritedUserData);
    else if (event.Is("game_center_pressed"))
        Screens().Open(PopupLeaderboards);
    else if (event.Is("settings_pressed"))
    {
        layout.FireTrigger("settings_notification_disable");
        Screens().Open(PopupSettings);
    }
}

void MainBarScreen::OpenShop(const AsciiString& currency)
{
    if (Screens().IsOpenOrPending(CanvasShop))
        return;
    ShopRequest request{.source = ShopRequest::Source::PlusButton};
    // A name without a row leaves the section at the request's default.
    for (const PlusButton& plus : PlusButtons)
        if (currency == plus.currency)
            request.section = plus.section;
    Screens().GoTo(CanvasShop, request);
}
}
