#include "game/screens/gear/JetpackScreen.h"

#include "game/defs/DefJetpack.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/MainMenuScreen.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
const RegisterScreen<JetpackScreen> registration(PopupJetpack);

constexpr int LastLevel = JetpackProgress::LevelsPerJetpack - 1;

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

MainMenuScreen* GetMenu() { return static_cast<MainMenuScreen*>(Screens().GetScreen(CanvasMain)); }

// The player's level that brings a jetpack, as he knows it; 0 for those that he has from the start
int GetXpLevelFor(int jetpack)
{
    const AsciiString reward = Format("jetpack_{0}", jetpack + 1);
    const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithReward(RewardType::Jetpack, reward.View(), 0);
    return level ? level->level + 1 : 0;
}
}

JetpackScreen* JetpackScreen::GetOpen()
{
    const ScreenId id = Screens().IsOpenOrPending(CanvasJetpack) ? CanvasJetpack : PopupJetpack;
    return static_cast<JetpackScreen*>(Screens().GetScreen(id));
}

void JetpackScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    ShowEventBackground();
    pressed = 0;
    isFilling = isAnimationPending = isBusy = false;
    Refresh();
}

void JetpackScreen::OnExitRunning()
{
    StopFillSound();
    if (isBusy)
        SetInputAllowed(true);
}

void JetpackScreen::OnBack()
{
    if (!isBusy && !GameCommandRunner::GetInstance()->IsRunning())
        ScreenBase::OnBack();
}

void JetpackScreen::OnUpdateRunning(float, float)
{
    if (GetProfile()->wallet.Get(Currency::Coins) != coinsShown && !isBusy)
        Refresh();
    if (isAnimationPending && !Screens().IsOpenOrPending(PopupJetpackPurchase))
    {
        isAnimationPending = false;
        FireTrigger("play_upgrade_step_1");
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
    const PlayerProfile& profile = *GetProfile();
    const DefJetpack* jetpack = isFilling ? GetDefs<DefJetpack>().GetNearest(former) : profile.jetpacks.GetSelected();
    const JetpackMeta* meta = GetMetaTables()->FindJetpack(jetpack);
    if (!jetpack || !meta)
        return;
    const auto [health, attack] =
        isFilling ? filling : Levels{profile.jetpacks.GetHealthLevel(), profile.jetpacks.GetCannonLevel()};
    const int jetpacksBefore = isFilling ? 1 : 0; // the one just bought doesn't count while the former is shown
    FireTrigger(profile.jetpacks.GetNumPurchased() > jetpacksBefore ? "set_info_unlocked" : "set_info_locked");
    SetText("jetpack_core_name", GetGameText(jetpack->name));
    const JetpackMeta::Level *healthRow = meta->GetLevel(health), *attackRow = meta->GetLevel(attack);
    ShowStat("stat_health", health, healthRow ? healthRow->healthCost : 0);
    ShowStat("stat_attack", attack, attackRow ? attackRow->attackCost : 0);
}

void JetpackScreen::ShowStat(const char* stat, int level, int cost)
{
    const auto in = [stat](const char* element) { return JoinElementPath(stat, element); };
    const auto inPercent = [](int slots) {
        return Vector2{100 * float(std::min(slots, LastLevel + 1)) / float(LastLevel + 1), 0};
    };
    SetText(in("upgrade_value"), Format("{0}/{1}", level + 1, LastLevel + 1));
    SetPercentageSize(in("upgrade_bar_fill"), inPercent(level + 1));
    SetPercentageSize(in("upgrade_bar_next"), inPercent(level + (isFilling ? 1 : 2)));
    SetText(in("upgrade_cost_value"), Format("{0}", cost));
    FireTrigger(in(isFilling                                           ? "upgrade_filling"
                   : level >= LastLevel                                ? "upgrade_max"
                   : cost <= GetProfile()->wallet.Get(Currency::Coins) ? "upgrade_enable"
                                                                       : "upgrade_disable"));
    SetUserData(in("button_upgrade"), stat);
}

void JetpackScreen::FillList()
{
    ClearPages("swipie_jetpack");
    pages.clear();
    for (const DefJetpack& jetpack : GetDefs<DefJetpack>())
    {
        const JetpackMeta* meta = GetMetaTables()->FindJetpack(&jetpack);
        if (!meta)
            continue;
        const AsciiString page = AddPage("swipie_jetpack");
        const int index = int(pages.size());
        FillPage(page, index, jetpack, *meta);
        pages.push_back(Format("button_{0}", jetpack.GetId())); // by which scripts find it
        Rename(page, pages.back());
        if (&jetpack == GetProfile()->jetpacks.GetSelected())
            GoToPage("swipie_jetpack", index, false);
    }
}

void JetpackScreen::FillPage(const AsciiString& page, int index, const DefJetpack& jetpack, const JetpackMeta& meta)
{
    const PlayerProfile& profile = *GetProfile();
    const auto in = [&page](const char* element) { return JoinElementPath(page, element); };
    SetUserData(in("button_jetpack"), Format("{0}", index));
    SetText(in("jetpack_name"), GetGameText(jetpack.name));
    SetTexture(in("jetpack_icon"), jetpack.iconMain.texture, jetpack.iconMain.atlas);
    SetColour(in("jetpack_core_glow"), jetpack.colour);
    SetText(in("bar_xp_value"), Format("{0}", GetXpLevelFor(index)));
    SetText(in("jetpack_price_value"), Format("{0}", meta.price));
    SetText(in("jetpack_kudos_value"), FormatShortNumber(meta.kudosNeeded));

    const int purchased = profile.jetpacks.GetNumPurchased();
    const bool isInUse = &jetpack == profile.jetpacks.GetSelected();
    const bool isForSale = index < profile.jetpacks.GetNumUnlocked();
    if (isInUse && purchased > 0)
        selected = index;
    FireTrigger(in(isInUse && purchased > 0 ? "set_selected"
                   : index < purchased      ? "set_previous"
                   : isForSale              ? "set_unlock"
                                            : "set_locked"));

    const bool hasKudos = profile.jetpacks.GetKudos() >= meta.kudosNeeded;
    if (isForSale && index >= purchased && !isInUse && !hasKudos)
        FireTrigger(in("kudos_missing")); // looks locked, but can be pressed: the popup tells more

    const bool canBuy =
        index == purchased && isForSale && !isInUse && hasKudos && profile.wallet.Get(Currency::HC) >= meta.price;
    FireTrigger(in(canBuy ? "notification_enable" : "notification_disable"));
    FireTrigger(in(index == 0 ? "set_first" : "set_not_first"));
}

void JetpackScreen::ShowStatsInMenu(int healthLevel, int attackLevel)
{
    if (MainMenuScreen* menu = GetMenu())
        menu->RefreshJetpackStats(healthLevel, attackLevel);
}

// What the player does

void JetpackScreen::OnEvent(const ScreenEvent& event)
{
    constexpr std::pair<const char*, void (JetpackScreen::*)()> Steps[] = {
        {"anim_event_core_unlock", &JetpackScreen::ShowNewJetpack},
        {"anim_event_slot_fill", &JetpackScreen::FillSlot},
    };
    for (const auto& [name, step] : Steps)
        if (event.Is(name))
            return (this->*step)();

    if (event.Is("upgrade_pressed"))
        Upgrade(event.inheritedUserData);
    else if (event.Is("upgrade_pressed_locked"))
        Screens().ShowMessage(GetGameText("POWERUP_MESSAGE_COINS"));
    else if (event.Is("jetpack_pressed"))
    {
        pressed = event.inheritedUserData.ToInt();
        Screens().OpenOrTell(PopupJetpackPurchase);
    }
    else if (event.Is("jetpack_locked"))
    {
        const int index = event.inheritedUserData.ToInt();
        Screens().ShowMessage(
            Format(GetGameText(index <= selected ? "JETPACK_INSTALLED" : "JETPACK_LOCKED"), GetXpLevelFor(index)));
    }
    else if (event.Is("anim_event_bar_fill"))
    {
        FireTrigger("play_slot_fill");
        fillSound = GameSoundManager::GetInstance()->PlaySound("uiJetpackUpgradeCoreLP");
    }
    else if (event.Is("anim_event_update_stats"))
    {
        isFilling = false;
        ShowInfo();
        ShowStatsInMenu();
    }
    else if (event.Is("anim_event_stat_upgrade_finished"))
        SetInputAllowed(true);
    else if (event.Is("anim_event_upgrade_finished"))
    {
        SetInputAllowed(true);
        Refresh(); // there may be gems for the next jetpack
    }
}

void JetpackScreen::Upgrade(const AsciiString& stat)
{
    PlayerProfile& profile = *GetProfile();
    const bool isHealth = stat == "stat_health";
    Levels levels{profile.jetpacks.GetHealthLevel(), profile.jetpacks.GetCannonLevel()};
    int& level = isHealth ? levels.health : levels.attack;
    const JetpackMeta* meta = GetMetaTables()->FindJetpack(profile.jetpacks.GetSelected());
    const JetpackMeta::Level* row = meta ? meta->GetLevel(level) : nullptr;
    if (isBusy || !row || level >= LastLevel)
        return;
    const int cost = isHealth ? row->healthCost : row->attackCost;
    if (cost > profile.wallet.Get(Currency::Coins))
        return;

    ++level;
    profile.wallet.Spend(Currency::Coins, cost, SpendReason::JetpackUpgrade);
    profile.jetpacks.SetUpgradeLevels(levels.health, levels.attack);
    profile.RequestSave();
    MissionsService::GetInstance()->ReportEvent(MissionType::UpgradeJetpack);
    coinsShown = profile.wallet.Get(Currency::Coins);
    ShowInfo();
    ShowStatsInMenu();
    SetInputAllowed(false);
    FireTrigger(JoinElementPath(stat, "play_upgrade"));
}

void JetpackScreen::SetInputAllowed(bool isAllowed)
{
    isBusy = !isAllowed;
    if (auto* bar = static_cast<MainBarScreen*>(Screens().GetScreen(BarMain)))
        bar->SetNavigationAllowed(isAllowed);
    FireTrigger(isAllowed ? "screen_enable_inputs" : "screen_disable_inputs");
}

// A new jetpack

void JetpackScreen::BeginPurchaseAnimation(int formerJetpack, int healthLevel, int attackLevel)
{
    former = formerJetpack;
    filling = {healthLevel, attackLevel};
    selected = pressed;
    isAnimationPending = isFilling = true;
    SetInputAllowed(false);
    ShowInfo();
}

void JetpackScreen::ShowNewJetpack()
{
    const auto fireOnPage = [this](int page, const char* trigger)
    {
        if (size_t(page) < pages.size())
            FireTrigger(JoinElementPath(pages[size_t(page)], trigger));
    };
    fireOnPage(former, "set_previous");
    fireOnPage(pressed, "notification_disable");
    fireOnPage(pressed, "play_selected");
    if (MainMenuScreen* menu = GetMenu())
    {
        menu->RefreshCore();
        menu->RefreshSkins(); // he wears it at once
    }
}

// The lower stat catches up with the higher one; then both rise until they are full.
void JetpackScreen::FillSlot()
{
    const int lowest = std::min(filling.health, filling.attack);
    if (lowest < LastLevel)
    {
        filling.health = std::max(filling.health, lowest + 1);
        filling.attack = std::max(filling.attack, lowest + 1);
        ShowInfo();
        return ShowStatsInMenu(filling.health, filling.attack);
    }
    FireTrigger("play_upgrade_step_2");
    FireTrigger("play_panel_info_upgrade");
    StopFillSound();
}

void JetpackScreen::StopFillSound()
{
    if (const int sound = std::exchange(fillSound, 0))
        GameSoundManager::GetInstance()->StopSound(sound);
}
}
