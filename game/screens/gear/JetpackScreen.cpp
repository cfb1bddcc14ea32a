/*
 * Shows the purchasable jetpacks as pages of a list, with a panel for the two stats of the current
 * one, sells upgrades of those stats and plays the animation after a jetpack is bought. Refresh
 * fills list and panel from the profile, and OnUpdateRunning repeats it when the coins change.
 * After a purchase, BeginPurchaseAnimation sets the state, OnUpdateRunning starts the animation
 * once the purchase popup is gone, and the layout's anim_event messages then drive ShowNewJetpack,
 * FillSlot and the return to normal. Meanwhile isFilling keeps the old jetpack in the panel, and
 * isBusy holds back input and refreshes.
 */
#include "game/screens/gear/JetpackScreen.h"

#include "engine/ui/core/UserInterfaceManager.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/LabRequirement.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/gear/UpgradePopup.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/MainMenuScreen.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
const RegisterScreen<JetpackScreen> registration(PopupJetpack);

// Levels count from 0, so with 10 levels per jetpack the last one is 9, shown to the player as
// 10/10.
constexpr int LastLevel = JetpackProgress::LevelsPerJetpack - 1;
}

int GetShownHealth(const DefJetpack& jetpack, int level)
{
    return int(std::lround(GetDefs<DefJetpack>().GetHealth(jetpack, level)));
}

int GetShownAttack(const DefJetpack& jetpack, int level)
{
    // Multiplied before rounding, so that small steps survive: 1.2 and 1.3 become 12 and 13, where
    // rounding first would make both 1.
    return int(std::lround(GetDefs<DefJetpack>().GetAttack(jetpack, level) * 10));
}

JetpackScreen* JetpackScreen::GetOpen()
{
    // The canvas wins if both are open. The cast is unchecked, so whatever is registered under
    // either id has to be a JetpackScreen.
    const ScreenId id = Screens().IsOpenOrPending(CanvasJetpack) ? CanvasJetpack : PopupJetpack;
    return static_cast<JetpackScreen*>(Screens().GetScreen(id));
}

void JetpackScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    // The flags are cleared directly, without SetInputAllowed, because OnExitRunning has already
    // given back the input lock of an interrupted animation.
    pressed = 0;
    isFilling = isAnimationPending = isBusy = false;
    // The list and the vector are emptied together, since FillList takes an empty vector as the
    // sign that it has to add the pages again.
    layout["swipie_jetpack"].ClearPages();
    pages.clear();
    Refresh();
    if (size_t(selected) < pages.size())
        SetFocusTarget(pages[size_t(selected)]["button_jetpack"], 2); // once the list has it
}

void JetpackScreen::OnExitRunning()
{
    // Leaving in the middle of an animation means that its last event may not arrive, so the sound
    // and the input lock have to end here. Otherwise the main bar would stay blocked on other
    // screens.
    StopFillSound();
    if (isBusy)
        SetInputAllowed(true);
}

void JetpackScreen::OnBack()
{
    if (!isBusy && !UserInterfaceManager::GetInstance().GetInputRestriction()) // a script may point at a button
        ScreenBase::OnBack();
}

void JetpackScreen::OnUpdateRunning(float, float)
{
    // Coins can change outside this screen, so they are compared on each update. During an
    // animation the refresh waits, as it would set the pages and the panel to their final state
    // too early; isBusy is cleared at the end and the difference is noticed then.
    if (GetProfile()->wallet.Get(Currency::Coins) != coinsShown && !isBusy)
        Refresh();
    if (isAnimationPending && !Screens().IsOpenOrPending(PopupJetpackPurchase))
    {
        // Cleared before the trigger, so that the animation starts once and not on every update.
        isAnimationPending = false;
        layout.FireTrigger("play_upgrade_step_1");
    }
}

// What it shows

void JetpackScreen::Refresh()
{
    coinsShown = GetProfile()->wallet.Get(Currency::Coins);
    ShowInfo();
    FillList();
}

void JetpackScreen::ShowInfo()
{
    // During the fill, the name and the levels come from the values that BeginPurchaseAnimation
    // stored, because the profile already holds the new jetpack. The upgrades passed to ShowStat
    // still come from the profile, but it reads neither price nor state from them while isFilling
    // is set.
    const PlayerProfile& profile = *GetProfile();
    const DefJetpack* jetpack = isFilling ? GetDefs<DefJetpack>().GetNearest(former) : profile.jetpacks.GetSelected();
    if (!jetpack || !GetMetaTables()->FindJetpack(jetpack))
        return;
    const auto [health, attack] =
        isFilling ? filling : Levels{profile.jetpacks.GetHealthLevel(), profile.jetpacks.GetCannonLevel()};
    // Right after the first purchase the count is 1, and 1 > 1 is false, so the panel stays locked
    // until the fill is over. Then 1 > 0 unlocks it.
    const int jetpacksBefore = isFilling ? 1 : 0; // ignore the new jetpack while the old one is still shown
    layout.FireTrigger(profile.jetpacks.GetNumPurchased() > jetpacksBefore ? "set_info_unlocked" : "set_info_locked");
    layout["jetpack_core_name"].SetText(jetpack->name);
    ShowStat("stat_health", health, profile.jetpacks.GetHealthUpgrade(),
             [jetpack](int level) { return GetShownHealth(*jetpack, level); });
    ShowStat("stat_attack", attack, profile.jetpacks.GetCannonUpgrade(),
             [jetpack](int level) { return GetShownAttack(*jetpack, level); });
}

// Fills one stat block. The level counts from 0, and the function passed as values turns a level
// into the number the player sees, so health and attack share this code.
void JetpackScreen::ShowStat(const char* name, int level, const Upgrade& upgrade, const StatValues& values)
{
    const Element stat = layout[name];
    // Example with 10 levels: at level 3 the bar is filled to 40% and the preview of the next
    // upgrade reaches 50%. At the last level the preview would be 11 slots, which is cut to 10, or
    // 100%. During the fill both bars have the same length, so no preview sticks out.
    const auto inPercent = [](int slots) {
        return Vector2{100 * float(std::min(slots, LastLevel + 1)) / float(LastLevel + 1), 0};
    };
    const AsciiString value = FormatThousands(values(level));
    // There is no next level to ask for at the last one, so only the current value is shown.
    stat["upgrade_gain"].SetText(level >= LastLevel ? value
                                                    : Format("{0} → {1}", value, FormatThousands(values(level + 1))));
    // Level 0 has no earlier upgrade; it is compared with itself and gives +0.
    stat["upgrade_bonus"].SetText(
        Format("+{0}", values(level) - values(std::max(level - 1, 0)))); // of the last upgrade
    stat["upgrade_value"].SetText(Format("{0}/{1}", level + 1, LastLevel + 1));
    stat["upgrade_bar_fill"].SetPercentageSize(inPercent(level + 1));
    stat["upgrade_bar_next"].SetPercentageSize(inPercent(level + (isFilling ? 1 : 2)));
    if (!isFilling)
        stat["upgrade_cost_value"].SetText(FormatThousands(upgrade.price));
    stat.FireTrigger(isFilling             ? "upgrade_filling"
                     : upgrade.IsHighest() ? "upgrade_max"
                     : upgrade.hasCoins    ? "upgrade_enable"
                                           : "upgrade_disable");
    // The button carries the name of its stat block, which comes back with the press event and
    // tells BuyUpgrade what to raise.
    stat["button_upgrade"].SetUserData(name);
}

void JetpackScreen::FillList()
{
    // Read before the loop, because the vector stops being empty as soon as the first page is
    // added.
    const bool isNew = pages.empty();
    int index = 0;
    for (const DefJetpack& jetpack : GetDefs<DefJetpack>())
    {
        // Jetpacks without a row in the tables get no page and don't use up an index. The index
        // therefore matches the position in pages, which former, pressed and selected rely on.
        const JetpackMeta* meta = GetMetaTables()->FindJetpack(&jetpack);
        if (!meta)
            continue;
        if (isNew) // scripts find it by this name
            pages.push_back(layout["swipie_jetpack"].AddPage().Rename(Format("button_{0}", jetpack.GetId())));
        FillPage(pages[size_t(index)], index, jetpack, *meta);
        if (&jetpack == GetProfile()->jetpacks.GetSelected())
            layout["swipie_jetpack"].GoToPage(index, !isNew);
        ++index;
    }
}

void JetpackScreen::FillPage(const Element& page, int index, const DefJetpack& jetpack, const JetpackMeta& meta)
{
    const PlayerProfile& profile = *GetProfile();
    page["button_jetpack"].SetUserData(Format("{0}", index));
    page["jetpack_name"].SetText(GetGameText(jetpack.name));
    page["jetpack_icon"].SetPicture(jetpack.iconMain);
    page["jetpack_core_glow"].SetColour(jetpack.colour);
    page["bar_xp_value"].SetText(Format(GetGameText("LEVEL"), GetXpLevelFor(index)));
    page["jetpack_price_value"].SetText(FormatThousands(meta.price));
    page["jetpack_kudos_value"].SetText(FormatShortNumber(meta.kudosNeeded));

    // The conditions are tried in order, since a selected jetpack also counts as purchased. With 2
    // purchased, 4 unlocked and the one at index 1 in use: 0 is previous, 1 is selected, 2 and 3
    // are unlocked, and 4 is locked.
    const int purchased = profile.jetpacks.GetNumPurchased();
    const bool isInUse = &jetpack == profile.jetpacks.GetSelected();
    const bool isForSale = index < profile.jetpacks.GetNumUnlocked();
    if (isInUse && purchased > 0)
        selected = index;
    page.FireTrigger(isInUse && purchased > 0 ? "set_selected"
                     : index < purchased      ? "set_previous"
                     : isForSale              ? "set_unlock"
                                              : "set_locked");

    // These triggers come after the general state because they refine it. Kudos are checked first,
    // so a jetpack that lacks both kudos and gems is marked for the kudos alone.
    const bool isOffered = isForSale && index >= purchased && !isInUse;
    const bool hasKudos = profile.jetpacks.GetKudos() >= meta.kudosNeeded;
    const bool hasGems = profile.wallet.Get(Currency::HC) >= meta.price;
    if (isOffered && !hasKudos)
        page.FireTrigger("kudos_missing"); // looks locked but can be pressed, since the popup explains it
    else if (isOffered && !hasGems)
        page.FireTrigger("gems_missing");

    // Jetpacks are bought in order, so only the one right after those purchased gets a
    // notification, even if later ones are unlocked and affordable.
    const bool canBuy = isOffered && index == purchased && hasKudos && hasGems;
    page.FireTrigger(canBuy ? "notification_enable" : "notification_disable");
    page.FireTrigger(index == 0 ? "set_first" : "set_not_first");
}

// Without arguments both levels go to the menu as -1. FillSlot alone passes real levels, those of
// the old jetpack during the fill.
void JetpackScreen::ShowStatsInMenu(int healthLevel, int attackLevel)
{
    if (auto* menu = Screens().Find<MainMenuScreen>())
        menu->RefreshJetpackStats(healthLevel, attackLevel);
}

// What the player does

void JetpackScreen::OnEvent(const ScreenEvent& event)
{
    // Animation events that need nothing but a method call are looked up here; a match ends the
    // handling.
    constexpr std::pair<const char*, void (JetpackScreen::*)()> Steps[] = {
        {"anim_event_core_unlock", &JetpackScreen::ShowNewJetpack},
        {"anim_event_slot_fill", &JetpackScreen::FillSlot},
    };
    for (const auto& [name, step] : Steps)
        if (event.Is(name))
            return (this->*step)();

    if (event.Is("upgrade_pressed") || event.Is("upgrade_pressed_locked"))
        BuyUpgrade(event.inheritedUserData);
    else if (event.Is("jetpack_pressed"))
    {
        // Kept beyond this event, since BeginPurchaseAnimation and ShowNewJetpack use it to find
        // the page of the jetpack that was bought.
        pressed = event.inheritedUserData.ToInt();
        Screens().Open(PopupJetpackPurchase, JetpackPurchaseRequest{pressed});
    }
    else if (event.Is("jetpack_locked"))
    {
        const int index = event.inheritedUserData.ToInt();
        const AsciiString installed = GetGameText("JETPACK_INSTALLED");
        // The text depends on the side of the current jetpack. With index 1 selected, 2 names the
        // XP level it needs, 0 is reported as retired and 1 as installed.
        Screens().ShowMessage(index > selected   ? Format(GetGameText("JETPACK_LOCKED"), GetXpLevelFor(index))
                              : index < selected ? GetGameText("JETPACK_RETIRED", installed)
                                                 : installed);
    }
    else if (event.Is("anim_event_bar_fill"))
    {
        layout.FireTrigger("play_slot_fill");
        fillSound = GameSoundManager::GetInstance()->PlaySound("uiJetpackUpgradeCoreLP");
    }
    else if (event.Is("anim_event_update_stats"))
    {
        // Has to come before ShowInfo, which then reads the new jetpack and its levels from the
        // profile again.
        isFilling = false;
        ShowInfo();
        ShowStatsInMenu();
    }
    else if (event.Is("anim_event_upgrade_finished"))
    {
        SetInputAllowed(true);
        Refresh(); // the player may be able to afford the next jetpack
    }
}

void JetpackScreen::BuyUpgrade(const AsciiString& stat)
{
    PlayerProfile& profile = *GetProfile();
    // Any name other than the two stats is refused, so below this check a stat that isn't health
    // is attack.
    const bool isHealth = stat == "stat_health";
    if (isBusy || (!isHealth && stat != "stat_attack"))
        return;
    const Upgrade upgrade = isHealth ? profile.jetpacks.GetHealthUpgrade() : profile.jetpacks.GetCannonUpgrade();
    if (upgrade.IsHighest())
        return;
    if (!upgrade.hasCoins)
        return ShowMissingCoins("POWERUP_MESSAGE_COINS", upgrade.price);

    profile.wallet.Spend(Currency::Coins, upgrade.price, SpendReason::JetpackUpgrade);
    // The requirement is checked before and after the levels change, so the message appears only
    // for the upgrade that makes the difference and isn't repeated by later ones. Without a story
    // lab wasTooWeak is false, which also keeps the second check from using a null pointer.
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(profile.story.labIndex);
    const bool wasTooWeak = lab && !DescribeRequirement(*lab).IsEmpty();
    // The bool counts as 0 or 1, so one of the two levels rises. From health 3 and cannon 5,
    // buying attack gives 3 and 6.
    profile.jetpacks.SetUpgradeLevels(profile.jetpacks.GetHealthLevel() + isHealth,
                                      profile.jetpacks.GetCannonLevel() + !isHealth);
    profile.prompts.upgradeReminderPlays = 0; // he hasn't forgotten his gear
    if (wasTooWeak && DescribeRequirement(*lab).IsEmpty())
        Screens().ShowMessage(Format(GetGameText("LAB_READY", {}), GetGameText(lab->bossName)));
    profile.RequestSave();
    MissionsService::GetInstance()->ReportEvent(MissionType::UpgradeJetpack);
    // The new balance is noted here so that the next update doesn't refill the whole list. The
    // pages depend on gems and kudos, not on coins, so the panel is enough.
    coinsShown = profile.wallet.Get(Currency::Coins);
    ShowInfo();
    ShowStatsInMenu();
    layout[stat].FireTrigger("play_upgrade");
}

// Locks or releases input in four places at once: this screen's own checks, the main bar, the
// layout and the flow. A call with false has to be followed by one with true, which comes from the
// end of the animation or from OnExitRunning.
void JetpackScreen::SetInputAllowed(bool isAllowed)
{
    isBusy = !isAllowed;
    if (auto* bar = Screens().Find<MainBarScreen>())
        bar->SetNavigationAllowed(isAllowed);
    layout.FireTrigger(isAllowed ? "screen_enable_inputs" : "screen_disable_inputs");
    if (isAllowed) // the bar's back button neither, which keys would choose
        flow.ReleaseInputLock();
    else
        flow.SetInputLock(BarEffects, "button_dummy", true);
}

// A new jetpack

void JetpackScreen::BeginPurchaseAnimation(int formerJetpack, int healthLevel, int attackLevel)
{
    // The levels have to be handed in, as the profile no longer has those of the old jetpack. All
    // of this is set before ShowInfo, so the panel doesn't show the new jetpack for a moment.
    former = formerJetpack;
    filling = {healthLevel, attackLevel};
    selected = pressed;
    isAnimationPending = isFilling = true;
    SetInputAllowed(false);
    ShowInfo();
}

void JetpackScreen::ShowNewJetpack()
{
    // Changes only the two pages concerned, while the full refresh waits for the end of the
    // animation. The cast turns a negative index into a huge one, so the single comparison covers
    // both ends.
    const auto fireOnPage = [this](int page, const char* trigger)
    {
        if (size_t(page) < pages.size())
            pages[size_t(page)].FireTrigger(trigger);
    };
    fireOnPage(former, "set_previous");
    fireOnPage(pressed, "notification_disable");
    fireOnPage(pressed, "play_selected");
    if (auto* menu = Screens().Find<MainMenuScreen>())
    {
        menu->RefreshCore();
        menu->RefreshSkins(); // the hero wears it at once
    }
}

// First the lower stat catches up with the higher one, then both rise to the last level.
void JetpackScreen::FillSlot()
{
    // Runs once for each slot event and raises the stats by at most one level. Health 3 and attack
    // 1 become 3 and 2, then 3 and 3, then 4 and 4, and so on up to LastLevel.
    const int lowest = std::min(filling.health, filling.attack);
    if (lowest < LastLevel)
    {
        filling.health = std::max(filling.health, lowest + 1);
        filling.attack = std::max(filling.attack, lowest + 1);
        ShowInfo();
        return ShowStatsInMenu(filling.health, filling.attack);
    }
    // Both stats are full, so the next part of the animation takes over and the filling sound
    // ends.
    layout.FireTrigger("play_upgrade_step_2");
    layout.FireTrigger("play_panel_info_upgrade");
    StopFillSound();
}

void JetpackScreen::StopFillSound()
{
    // The handle is set to 0 as it is taken, so a second call, such as from OnExitRunning after a
    // finished fill, does nothing.
    if (const int sound = std::exchange(fillSound, 0))
        GameSoundManager::GetInstance()->StopSound(sound);
}
}
