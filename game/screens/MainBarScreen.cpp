/*
 * Shows the profile's currencies, energy, experience and prestige in the bar on top and handles
 * its buttons. Each update compares the profile with the values shown last and touches the scene
 * only where they differ; entering forgets those values, so that everything is sent once. New
 * experience runs in gradually: StartXpAnimation sets the range, UpdateXpAnimation moves the
 * displayed amount along it and halts at a new level, and AcknowledgeLevels lets it go on.
 */
#include "game/screens/MainBarScreen.h"

#include "game/app/PlayerProfile.h"
#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/screens/GameScreenManager.h"
#include "game/screens/ShopRequest.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
const RegisterScreen<MainBarScreen> registration(BarMain);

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
    {BarTitle, "title"},
    {BarBack, "back"},
    {BarInfo, "info"},
    {BarEnergy, "user_currency_energy"},
    {BarCoins, "user_currency_coins"},
    {BarGems, "user_currency_gems"},
    {BarXp, "user_currency_xp"},
    {BarTubes, "user_currency_tubes"},
    {BarBlueprints, "user_currency_blueprints"},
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
// The value last shown for row i is kept in shownCurrencies[i], so a new row needs a place there
// too.
constexpr CurrencyRow Currencies[] = {
    {"user_currency_coins", [](const PlayerProfile& profile) { return profile.GetCurrency(Currency::Coins); }},
    {"user_currency_gems", [](const PlayerProfile& profile) { return profile.GetCurrency(Currency::HC); }},
    {"user_currency_tubes", [](const PlayerProfile& profile) { return profile.GetGachaTokens(); }},
    {"user_currency_blueprints", [](const PlayerProfile& profile) { return profile.GetBlueprints(); }},
    {"user_currency_sticky", [](const PlayerProfile& profile) { return profile.GetStickies(); }},
    {"user_currency_kudos", [](const PlayerProfile& profile) { return profile.GetKudos(); }},
};

constexpr const char* MaterialAtlas = "art/textures/velloui/atlas_hero.atlas";
constexpr float XpAnimationDelay = 0.3f;
constexpr float XpAnimationTime = 2;
constexpr float XpFillSoundTime = 1.5f;

// Shows at most two units: 45 gives "45s", 125 gives "2m 5s" and 3725 gives "1h 2m", where the
// seconds are dropped.
AsciiString FormatTime(int64_t seconds)
{
    if (seconds < 60)
        return Format("{0}s", seconds);
    if (seconds < 3600)
        return Format("{0}m {1}s", seconds / 60, seconds % 60);
    return Format("{0}h {1}m", seconds / 3600, seconds / 60 % 60);
}
}

void MainBarScreen::SetOverPopups(bool isOver) { FireTrigger(isOver ? "set_mode_popup" : "set_mode_canvas"); }

// The bits in parts say what is to be on, those in changed whose state is sent. A part outside
// changed keeps its look.
void MainBarScreen::ShowParts(uint32_t parts, uint32_t changed)
{
    if (!GetProfile()->IsSectionUnlocked(GameSection::Powerups))
        parts &= ~uint32_t(BarTubes);
    // The plus has no row in Parts. It is sent along with energy, coins and gems, and so reaches
    // one of them only when that currency's own bit is in changed.
    const bool canBuy = (parts & BarPlus) && GetProfile()->IsSectionUnlocked(GameSection::Shop);
    for (const PartName& part : Parts)
    {
        if (!(changed & part.part))
            continue;
        const bool isOn = parts & part.part;
        // The order of the BarPart values counts here: below BarEnergy the name is the start of a
        // trigger, as in "settings_enable"; from there on it is an element that has triggers of
        // its own.
        if (part.part < BarEnergy)
        {
            FireTrigger(AsciiString(part.name) + (isOn ? "_enable" : "_disable"));
            continue;
        }
        FireTrigger(JoinElementPath(part.name, isOn ? "user_currency_enable" : "user_currency_disable"));
        if (part.part <= BarGems)
            FireTrigger(JoinElementPath(part.name, canBuy ? "plus_enable" : "plus_disable"));
    }
    if (changed & BarBack)
        isBackShown = parts & BarBack;
}

void MainBarScreen::SetTitle(const AsciiString& key)
{
    // An empty key leaves the former title in place.
    if (!key.IsEmpty())
        SetText("screen_title", key);
}

void MainBarScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // Empty instead of 0, because 0 is a real amount that has to be written once as well.
    for (std::optional<int>& shown : shownCurrencies)
        shown.reset();
    shownEnergy.reset();
    shownXp.reset();
    shownEnergySeconds.reset();
    shownPrestige.reset();
    shownNews.reset();
    // The buttons hand this name back with "plus_pressed", and OpenShop chooses the section by it.
    for (const char* currency : {"user_currency_coins", "user_currency_gems", "user_currency_energy"})
        SetUserData(JoinElementPath(currency, "button_plus"), currency);
    RefreshProfile();
    RefreshCurrencies();
    RefreshEnergyTimer();
    RefreshPrestige();
    GameScreenManager::GetInstance().ConfigureMainBar(); // the canvas was there before it
}

// The name can be that of the hero, which is a translated text.
void MainBarScreen::OnLanguageChanged() { RefreshProfile(); }

void MainBarScreen::OnUpdateRunning(float seconds, float)
{
    // Goes first, so that RefreshCurrencies redraws the bar in the same frame in which the
    // displayed experience moved.
    UpdateXpAnimation(seconds);
    RefreshCurrencies();
    RefreshEnergyTimer();
    RefreshNotifications();
    RefreshPrestige();
}

void MainBarScreen::RefreshCurrencies()
{
    PlayerProfile& profile = *GetProfile();
    for (size_t i = 0; i < std::size(Currencies); ++i)
        if (const int value = Currencies[i].read(profile); HasChanged(shownCurrencies[i], value))
            SetText(JoinElementPath(Currencies[i].element, "user_currency_value"), Format("{0}", value));

    // Has to come before the energy is read, here and in RefreshEnergyTimer, so that units gained
    // by waiting are counted.
    profile.RefillEnergy();
    if (const AsciiString energy = Format("{0}/{1}", profile.GetEnergy(), profile.GetMaxEnergy());
        HasChanged(shownEnergy, energy))
        SetText("user_currency_energy.user_currency_value", energy);
    if (HasChanged(shownXp, profile.GetXp(true)))
        RefreshXpBar();

    // No shown values are kept for materials: the profile tells that some changed, and then all
    // six are written.
    if (!profile.TakeMaterialsChanged())
        return;
    for (int i = 0; i < 6; ++i)
    {
        // Materials count from 0 and elements from 1, so material 0 goes to "material_1".
        const AsciiString element = Format("material_{0}", i + 1);
        SetText(JoinElementPath(element, "user_currency_value"), Format("{0}", profile.GetBadgeMaterial(i)));
        SetTexture(JoinElementPath(element, "icon_material"), Format("icon_material_{0}.tex", i + 1), MaterialAtlas);
    }
}

void MainBarScreen::RefreshEnergyTimer()
{
    const PlayerProfile& profile = *GetProfile();
    // -1 stands for full energy. As a value of its own it makes the timer disappear once, when the
    // last unit arrives.
    const int64_t seconds = profile.IsEnergyFull() ? -1 : profile.SecondsUntilNextEnergy();
    if (!HasChanged(shownEnergySeconds, seconds))
        return;
    FireTrigger(seconds < 0 ? "energy_time_disable" : "energy_time_enable");
    if (seconds >= 0)
        SetText("play_energy_time", FormatTime(seconds));
}

void MainBarScreen::RefreshNotifications()
{
    // The mark belongs to the main menu and goes off when another canvas takes its place.
    const bool isNews = !GetProfile()->IsSectionDiscovered(GameSection::XpRoad) &&
                        GameScreenManager::GetInstance().IsOpenOrPending(CanvasMain);
    if (HasChanged(shownNews, isNews))
        FireTrigger(isNews ? "notification_user_progress.notification_enable"
                           : "notification_user_progress.notification_disable");
}

void MainBarScreen::RefreshPrestige()
{
    const int prestige = GetProfile()->GetPrestige();
    if (!HasChanged(shownPrestige, prestige))
        return;
    FireTrigger(prestige > 0 ? "set_show_prestige" : "set_hide_prestige");
    // Prestige 1 to 5 take icons 0 to 4, and higher ones stay at the last. The number is written
    // from 5 on, so 7 shows icon 4 and "7". The clamp also keeps the index valid at prestige 0,
    // where the icon isn't used.
    const Picture& icon = GameProperties::Get().prestigeIcons[size_t(std::clamp(prestige - 1, 0, 4))];
    if (prestige > 0)
        SetTexture("ic_prestige", icon.texture, icon.atlas);
    SetText("value_prestige", prestige > 4 ? Format("{0}", prestige) : AsciiString());
}

void MainBarScreen::RefreshProfile()
{
    const ProfileFacts& facts = GetProfile()->facts;
    const DefHeroSkin* hero = GetProfile()->ResolveHeroSkin();
    const bool isNameless = facts.isUserNameFirstEdit && hero; // the player goes by his hero's name
    SetText("user_profile_name", isNameless ? GetGameText(hero->name) : facts.userName);
}

// While a new level waits to be shown, the bar stays full at the one before it.
void MainBarScreen::RefreshXpBar()
{
    const PlayerProfile& profile = *GetProfile();
    // The displayed level already includes the gained ones: at level 7 with 1 gained, the bar
    // shows 6.
    const int level = std::max(profile.GetXpLevel(true) - gainedLevels, 1);
    SetText("bar_xp_value", Format("{0}", level));
    SetText("user_currency_xp.user_currency_value", Format("{0}", level));
    // Progress is a percentage, while the fill animation runs from 0 to 1.
    SetAnimationTime("bar_fill", "bar_fill", gainedLevels ? 1.0f : profile.GetXpLevelProgress(true) / 100);
}

// Experience

void MainBarScreen::StartXpAnimation()
{
    const float pending = GetProfile()->GetDisplayPending(Currency::XP);
    if (!(pending > 0))
        return;
    // The wallet already holds the whole amount, so the run starts below it: 500 with 120 still
    // unshown runs from 380 to 500.
    const auto end = float(GetProfile()->GetXp());
    xpAnimation = XpAnimation{.start = end - pending, .current = end - pending, .end = end};
    FireTrigger("play_bar_xp_zoom_in");
    FireTrigger("play_xp_glow");
}

// Neither the delay nor the run advances while a gained level waits or the reward popup is open,
// so the animation later goes on from where it halted.
void MainBarScreen::UpdateXpAnimation(float seconds)
{
    if (!xpAnimation || gainedLevels > 0 || GameScreenManager::GetInstance().IsOpenOrPending(PopupReward))
        return;
    XpAnimation& run = *xpAnimation;
    run.delay += seconds;
    if (run.delay < XpAnimationDelay)
        return;
    run.elapsed += seconds;

    PlayerProfile& profile = *GetProfile();
    // Has to be read before the drain below: the difference afterwards is the number of levels
    // this frame brought.
    const int levelBefore = profile.GetXpLevel(true);
    const float part = std::min(run.elapsed / XpAnimationTime, 1.0f);
    // Quick at first and slow towards the end. Halfway through the time, part is 0.5 and the
    // factor 1 - 0.0625 = 0.9375, so a run from 380 to 500 has reached 492.5.
    const float reached = run.start + (run.end - run.start) * (1 - std::pow(part - 1, 4.0f));
    // Takes off only the step since the last frame. A negative step would add to the unshown
    // amount, hence the lower limit of 0.
    profile.DrainDisplayPending(Currency::XP, std::max(reached - run.current, 0.0f));
    run.current = std::max(reached, run.current);
    gainedLevels = profile.GetXpLevel(true) - levelBefore;
    FireTrigger(gainedLevels > 0 ? "play_xp_reward" : "stop_xp_reward");
    SetFillSound(gainedLevels == 0 && run.elapsed < XpFillSoundTime);

    // When the time is up just as a level is gained, the run stays alive. The first update after
    // AcknowledgeLevels then finishes it.
    if (run.elapsed < XpAnimationTime || gainedLevels > 0)
        return;
    // Removes what rounding may have left over; otherwise the next StartXpAnimation would run
    // again for a tiny rest.
    profile.SetDisplayPending(Currency::XP, 0);
    xpAnimation.reset();
    RefreshXpBar();
    FireTrigger("play_bar_xp_zoom_out");
    FireTrigger("stop_xp_glow");
}

void MainBarScreen::AcknowledgeLevels()
{
    gainedLevels = 0;
    RefreshXpBar();
}

void MainBarScreen::SetFillSound(bool isOn)
{
    // Called in every frame of the run, so it acts only on a change. A fillSound of 0 means that
    // none is playing.
    if (isOn == (fillSound != 0))
        return;
    GameSoundManager& sound = *GameSoundManager::GetInstance();
    if (fillSound)
        sound.StopSound(fillSound);
    fillSound = isOn ? sound.PlaySoundDef(GetDefs<DefLab>().resultsXpProgress.Get()) : 0;
}

// What the player does

void MainBarScreen::OnBack()
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (!isNavigationAllowed || screens.IsOpenOrPending(BarSpinningWheel))
        return;
    GameSoundManager::GetInstance()->PlaySound("uiBack");
    screens.GoBack();
}

void MainBarScreen::OnEvent(const ScreenEvent& event)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (event.Is("back_pressed"))
        OnBack();
    else if (event.Is("home_pressed"))
        screens.Open(CanvasMain);
    else if (event.Is("user_profile_pressed"))
        screens.OpenOrTell(PopupProfile);
    else if (event.Is("user_progress_pressed"))
        screens.OpenOrTell(CanvasXpRoad);
    else if (event.Is("settings_pressed"))
        screens.Open(PopupSettings);
    else if (event.Is("info_pressed") && isNavigationAllowed)
        screens.OpenOrTell(PopupTips);
    else if (event.Is("energy_pressed"))
        TellEnergy();
    else if (event.Is("plus_pressed"))
        OpenShop(event.inheritedUserData);
}

// How fast it comes back, and when there is some more
void MainBarScreen::TellEnergy()
{
    const EnergyMeta& energy = GetMetaTables()->energy;
    GameScreenManager::GetInstance().ShowMessage(
        GetProfile()->IsEnergyFull() ? Format(GetGameText("INFO_ENERGY"), energy.refillMinutes, energy.unitsPerRefill)
                                     : Format(GetGameText("ENERGY_TIMER"), energy.refillMinutes,
                                              FormatTime(GetProfile()->SecondsUntilNextEnergy())));
}

void MainBarScreen::OpenShop(const AsciiString& currency)
{
    // An open or opening shop keeps its request. Otherwise the request is filled in before the
    // screen opens, and a currency without a section here leaves the section as it was.
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (screens.IsOpenOrPending(CanvasShop))
        return;
    ShopRequest& request = ShopRequest::GetInstance();
    request.source = ShopRequest::Source::PlusButton;
    if (currency == "user_currency_coins")
        request.section = ShopCategory::Gold;
    else if (currency == "user_currency_gems")
        request.section = ShopCategory::Gems;
    else if (currency == "user_currency_energy")
        request.section = ShopCategory::Energy;
    screens.OpenOrTell(CanvasShop);
}
}
