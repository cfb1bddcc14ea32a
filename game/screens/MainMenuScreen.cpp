/*
 * Runs the main menu. Entering forgets what was shown, unlocks what the player's level brings and
 * then draws everything, in this order because the drawing depends on the unlocks. Each frame
 * compares energy, money and the current event with the values shown last and refreshes what
 * differs. While no popup is open, it also opens the next notice that is due and lets new
 * experience run into the bar on top. Presses are looked up in the tables of doors and locks,
 * apart from a few that need a decision.
 */
#include "game/screens/MainMenuScreen.h"

#include "engine/core/Log.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/GameSoundManager.h"
#include "game/screens/GameScreenManager.h"
#include "game/screens/MainBarScreen.h"
#include "game/screens/ShopRequest.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<MainMenuScreen> registration(CanvasMain);

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

// A door to another screen. One that isn't open yet tells why.
struct Door
{
    const char* event;
    ScreenId screen;
    // Whether the door works while PopupJetpack is open. The others don't react then.
    bool opensBesideJetpack = false;
};
constexpr Door Doors[] = {
    {"skins_hero_pressed", PopupSkins, true},
    {"skins_jetpack_pressed", PopupSkins, true},
    {"jetpack_pressed", PopupJetpack, true},
    {"badge_pressed", PopupBadges, true},
    {"powerup_pressed", CanvasPowerup},
    {"garage_pressed", CanvasGarage},
    {"mission_pressed", CanvasMission},
    {"factory_pressed", CanvasFactory},
    {"stickers_pressed", CanvasStickers},
    {"map_pressed", CanvasMap},
    {"game_modes_pressed", CanvasGameModes},
    {"shop_pressed", CanvasShop, true},
    {"prestige_pressed", PopupPrestigeUnlock, true},
    {"daily_pressed", PopupDailyLogin, true},
};

struct Lock
{
    const char* event;
    const char* text;
    int number; // in the text
};
constexpr Lock Locks[] = {
    {"powerup_pressed_locked", "REQUIREMENT_UNLOCK_SECTOR", 1},
    {"garage_pressed_locked", "REQUIREMENT_UNLOCK_SECTOR", 2},
    {"mission_pressed_locked", "REQUIREMENT_UNLOCK_SECTOR", 1},
    {"daily_pressed_locked", "REQUIREMENT_UNLOCK_SECTOR", 1},
    {"game_modes_pressed_locked", "REQUIREMENT_UNLOCK_SECTOR", 1},
    {"leaderboard_pressed", "COMING_SOON", 0},
    {"news_pressed", "COMING_SOON", 0},
};

// What the menu tells by itself, the most urgent first
struct Notice
{
    ScreenId screen;
    bool (*isDue)(const PlayerProfile& profile);
};
constexpr int DailyLoginLevel = 4; // from which on it opens by itself
// OpenNextPopup takes the first row that is due, so moving a row changes its priority.
constexpr Notice Notices[] = {
    {PopupReward, [](const PlayerProfile&) { return RewardQueue::GetInstance()->GetFirst() != nullptr; }},
    {PopupDailyLogin,
     [](const PlayerProfile& profile)
     {
         return GameProperties::Get().hasDailyLogin && profile.IsSectionUnlocked(GameSection::Missions) &&
                !profile.GetDailyLogin().isRewardClaimed && profile.GetXpLevel() >= DailyLoginLevel;
     }},
    {PopupShopOffer,
     [](const PlayerProfile& profile)
     {
         // There may be no offer at all, so the pointer is tested before its flags.
         const ShopItemState* offer = profile.GetShopItemOfType(ShopItemState::Type::Offer);
         return offer && offer->isPopupPending && !offer->isFinished;
     }},
    {PopupBossRushUnlock, [](const PlayerProfile& profile) { return profile.IsBossRushPopupPending(); }},
    {PopupPrestigeUnlock, [](const PlayerProfile& profile) { return profile.IsPrestigeAvailable(); }},
};

// The level at which a section opens, for a player who asks
int GetSectionLevel(GameSection section)
{
    // A row at level 4 gives 5. The result is 0 when no level brings the section.
    const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithReward(RewardType::Section, NameOf(section), 0);
    return level ? level->level + 1 : 0; // levels count from 1 for players
}

// A locked section has no news, even if there is something to take. An open one has news until it
// is discovered, and after that whenever something can be taken.
bool IsNews(GameSection section, bool isSomethingToTake)
{
    const PlayerProfile& profile = *GetProfile();
    return profile.IsSectionUnlocked(section) && (isSomethingToTake || !profile.IsSectionDiscovered(section));
}

bool HasCompletedMission()
{
    const auto& slots = GetProfile()->missions.slots;
    // A slot without a mission doesn't count, whatever its state says.
    return std::any_of(slots.begin(), slots.end(),
                       [](const MissionSlot& slot)
                       { return slot.mission && slot.state == MissionSlot::State::Completed; });
}

// Two units at a time: 90000 gives "1d 1h", 3725 gives "1h 2m" and 59 gives "0m 59s". Time that
// has run out is shown as "0m 0s" instead of negative numbers.
AsciiString FormatDuration(int64_t seconds)
{
    constexpr int64_t Hour = 3600;
    constexpr int64_t Day = 24 * Hour;
    seconds = std::max<int64_t>(seconds, 0);
    if (seconds >= Day)
        return Format("{0}d {1}h", seconds / Day, seconds % Day / Hour);
    return seconds >= Hour ? Format("{0}h {1}m", seconds / Hour, seconds % Hour / 60)
                           : Format("{0}m {1}s", seconds / 60, seconds % 60);
}
}

// Entering

void MainMenuScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // With these cleared, the refreshes below send everything again. -1 is no real amount of
    // energy or money, so the first comparison finds a difference. Clearing shownNotices lets each
    // notice appear again on this visit.
    shownSwitches.clear();
    shownEnergy = shownMoney = -1;
    shownEvent = nullptr;
    shownEventTime = -1;
    shownNotices.clear();

    PlayerProfile& profile = *GetProfile();
    // These steps change what the player has, so they come before the refreshes that read locks,
    // skins and marks.
    UnlockSections();
    GiveDefaultThings();
    RewardQueue::GetInstance()->RegrantLevelUnlocks();
    profile.RefreshShopItems();

    // The bars can still be open from the screen before, and then they stay as they are.
    for (const ScreenId bar : {BarMain, BarMessage})
        if (!Screens().IsOpenOrPending(bar))
            Screens().Open(bar);
    GameSoundManager::GetInstance()->PlayMusic("musMainMenu");

    SetText("play_energy_value", Format("{0}", GetMetaTables()->energy.runCost));
    RefreshSkins();
    RefreshBadges();
    RefreshLocks();
    RefreshPlay();
    RefreshNotifications();
    RefreshNextRun();
    RefreshEvent();
}

void MainMenuScreen::OnLanguageChanged()
{
    RefreshNextRun();
    // Makes RefreshEvent write its texts again in the new language. Forgetting the event does this
    // for a running one; the time of -1 does it for the boss when there is none.
    shownEvent = nullptr;
    shownEventTime = -1;
    RefreshEvent();
}

// What everybody has, and what comes with the first levels
void MainMenuScreen::UnlockSections()
{
    PlayerProfile& profile = *GetProfile();
    const int level = profile.GetXpLevel();
    const auto unlock = [&profile](GameSection section, bool isOpen)
    {
        // Only opens and doesn't lock: a section that was unlocked in another way stays open at a
        // low level.
        if (isOpen)
            profile.SetSectionUnlocked(section, true);
    };
    unlock(GameSection::Shop, true);
    unlock(GameSection::XpRoad, true);
    unlock(GameSection::Skins, true);
    unlock(GameSection::Missions, level > 1);
    unlock(GameSection::Powerups, level > 1);
    unlock(GameSection::Garage, level > 2);
    // Badges come with the arcade, which is why a press on the locked badge tells the level of the
    // arcade.
    unlock(GameSection::Badges, profile.IsSectionUnlocked(GameSection::Arcade));
}

void MainMenuScreen::GiveDefaultThings()
{
    PlayerProfile& profile = *GetProfile();
    // Runs on each entry and fills in only what is missing, so a default skin that joins the
    // tables later also reaches players who already have a profile.
    for (const DefHeroSkin& skin : GetDefs<DefHeroSkin>())
        if (skin.isUnlockedByDefault && !profile.IsHeroSkinUnlocked(&skin))
            profile.SetHeroSkinUnlocked(&skin, true);
    for (const DefJetpackSkin& skin : GetDefs<DefJetpackSkin>())
        if (skin.isUnlockedByDefault && !profile.IsJetpackSkinUnlocked(&skin))
            profile.SetJetpackSkinUnlocked(&skin, true);
    profile.SetAvatarUnlocked(GetDefs<DefAvatar>().defaultAvatar.Get(), true);
}

// What the menu shows

void MainMenuScreen::Switch(const char* element, bool isOn, const char* onTrigger, const char* offTrigger)
{
    // The trigger is part of the key, because several switches share the empty element and would
    // otherwise overwrite each other's state.
    const AsciiString name = JoinElementPath(element, onTrigger);
    // For a name that isn't known yet this stores isOn and sets isNew, so the first call fires its
    // trigger even when the state is off.
    const auto [known, isNew] = shownSwitches.try_emplace(name, isOn);
    if (!isNew && known->second == isOn)
        return;
    known->second = isOn;
    FireTrigger(JoinElementPath(element, isOn ? onTrigger : offTrigger));
}

void MainMenuScreen::RefreshLocks()
{
    const PlayerProfile& profile = *GetProfile();
    Switch("", profile.IsSectionUnlocked(GameSection::Powerups), "powerup_unlocked", "powerup_locked");
    Switch("", profile.IsSectionUnlocked(GameSection::Missions), "missions_unlocked", "missions_locked");
    Switch("", profile.IsSectionUnlocked(GameSection::Badges), "badges_unlocked", "badges_locked");
    Switch("", profile.IsSectionUnlocked(GameSection::Garage), "garage_unlocked", "garage_locked");
    Switch("", profile.IsSectionUnlocked(GameSection::Stickers), "stickers_unlocked", "stickers_locked");
    // One of the two modes is enough to open the button.
    Switch("", profile.IsSectionUnlocked(GameSection::Arcade) || profile.IsSectionUnlocked(GameSection::Endless),
           "set_game_modes_enable", "set_game_modes_locked");
}

void MainMenuScreen::RefreshNotifications()
{
    const PlayerProfile& profile = *GetProfile();
    const ShopItemState* ad = profile.GetShopItemOfType(ShopItemState::Type::Ad);
    // The jetpack and the boss rush don't go through IsNews: their marks depend on the profile's
    // answer alone. The game modes share one mark, which is on as soon as one of them has news.
    const std::pair<const char*, bool> marks[] = {
        {"notification_jetpack", profile.HasAffordableJetpackAction()},
        {"notification_skins_hero", IsNews(GameSection::Skins, false)},
        {"notification_badges", IsNews(GameSection::Badges, profile.CanUpgradeAnyBadge())},
        {"notification_powerup",
         IsNews(GameSection::Powerups, profile.CanUpgradeAnyPowerup() || profile.CanAffordGacha())},
        {"notification_mission", IsNews(GameSection::Missions, HasCompletedMission())},
        {"notification_garage", IsNews(GameSection::Garage, profile.CanUpgradeAnyWowMoment())},
        {"notification_stickers",
         IsNews(GameSection::Stickers, profile.facts.isStickersNotificationPending || profile.HasAffordableSticker())},
        {"notification_game_modes", IsNews(GameSection::Arcade, profile.HaveGameModeUisChanged()) ||
                                        IsNews(GameSection::Endless, profile.facts.isEndlessNotificationPending) ||
                                        profile.HasBossRushNews()},
        {"notification_shop", IsNews(GameSection::Shop, ad && !ad->isDiscovered)},
    };
    for (const auto& [element, isOn] : marks)
        Switch(element, isOn, "notification_enable", "notification_disable");
}

void MainMenuScreen::RefreshPlay()
{
    const int energy = GetProfile()->GetEnergy();
    // Called every frame, so the table and the trigger are left alone until the energy changes.
    if (energy == shownEnergy)
        return;
    shownEnergy = energy;
    Switch("", energy >= GetMetaTables()->energy.runCost, "set_play_enable", "set_play_locked");
}

void MainMenuScreen::RefreshNextRun()
{
    // Without a laboratory for this index the former text stays.
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(GetProfile()->facts.storyLabIndex);
    if (lab)
        SetTextByKey("next_run", "LAB_ACT", GetGameText(lab->name), lab->actNumber);
}

// Null stands for what the player wears. A random hero skin is drawn as the skin it resolves to,
// since it has no fixed look to show.
void MainMenuScreen::RefreshSkins(const DefHeroSkin* heroSkin, const DefJetpackSkin* jetpackSkin)
{
    const PlayerProfile& profile = *GetProfile();
    heroSkin = profile.ResolveHeroSkin(heroSkin);
    if (!jetpackSkin)
        jetpackSkin = profile.GetJetpackSkin();
    // Without a sprite there is no skeleton to load, so the former figure stays.
    if (!heroSkin || !heroSkin->sprite)
        return;
    // One skeleton wears both skins, joined by a plus: "a" and "b" give "a+b". If the hero's skin
    // has no name, the jetpack's is used alone, without the plus.
    AsciiString worn = heroSkin->sprite->skin;
    if (jetpackSkin && jetpackSkin->showsBar && jetpackSkin->sprite)
        worn = worn.IsEmpty() ? jetpackSkin->sprite->skin : worn + "+" + jetpackSkin->sprite->skin.View();
    // The skeleton is set first, because the skin is looked up in it.
    SetSkeleton("spine_telmo", heroSkin->sprite->filename, heroSkin->sprite->filenameSkel);
    SetSkeletonSkin("spine_telmo", worn);
}

void MainMenuScreen::RefreshBadges() { RefreshNotifications(); }

// The event that goes on, or else the boss that waits at the end of the laboratory

void MainMenuScreen::RefreshEvent()
{
    const DefEvent* event = GetProfile()->GetCurrentEvent();
    // An event is drawn once, when it differs from the one shown. The boss is drawn when an event
    // has just ended, or when the time is still -1 after entering or a change of language.
    if (event && event != shownEvent)
        ShowCurrentEvent(*event);
    else if (!event && (shownEvent || shownEventTime < 0))
        ShowNextBoss();
    shownEvent = event;
    if (event)
        RefreshEventTime();
}

void MainMenuScreen::ShowCurrentEvent(const DefEvent& event)
{
    const PlayerProfile& profile = *GetProfile();
    int points = 0;
    // GetEventPoints also fills in points, so it has to run before they are used below. The clamp
    // keeps the level within 0 to 14 for the table lookups.
    const int level = std::clamp(profile.GetEventPoints(&event, points), 0, 14);
    const int start = GetMetaTables()->GetEventLevelStart(level);
    const int end = GetMetaTables()->GetEventLevelEnd(level);
    FireTrigger("event_enable");
    SetText("event_name", GetGameText(event.name));
    SetText("event_goal", GetGameText(event.description));
    SetSkeleton("event_spine", event.icons.mainMenuSpineAtlas, event.icons.mainMenuSpineSkeleton);
    SetSkeletonAnimation("event_spine", event.icons.mainMenuSpineAnim);
    // Counted from the start of the level: if it goes from 100 to 250, then 160 points show as
    // "60/150" and fill the bar to 0.4.
    SetText("event_points", Format("{0}/{1}", points - start, end - start));
    SetText("bar_xp_value", Format("{0}", level + 1));
    // A level whose start and end are equal would divide by zero without the lower limit of 1.
    SetAnimationTime("bar_fill", "bar_fill",
                     std::clamp(float(points - start) / float(std::max(end - start, 1)), 0.0f, 1.0f));
}

void MainMenuScreen::ShowNextBoss()
{
    // Set before the laboratory is looked up, so that RefreshEvent doesn't come back here every
    // frame when there is none.
    shownEventTime = 0;
    const PlayerProfile& profile = *GetProfile();
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(profile.facts.storyLabIndex);
    if (!lab)
        return;
    // At least 1, as it is the divisor of the bar. Kudos beyond the way count as all of it: 130 on
    // a way of 100 show as "100/100".
    const int way = std::max(lab->bossKudos, 1);
    const int flown = std::clamp(profile.GetKudos(), 0, way);
    FireTrigger("set_no_event");
    SetText("event_name", GetGameText(lab->bossName));
    // Empties the countdown that an event may have left behind.
    SetText("event_timer", {});
    SetTextByKey("event_goal", "BOSS_WAY");
    SetTexture("event_icon", lab->bossIcon.texture, lab->bossIcon.atlas);
    SetText("event_points", Format("{0}/{1}", flown, way));
    SetAnimationTime("bar_fill", "bar_fill", float(flown) / float(way));
}

void MainMenuScreen::RefreshEventTime()
{
    // Needs shownEvent, which RefreshEvent sets just before the call. The time is in seconds, so
    // most frames find it unchanged and leave the text alone.
    const int64_t left = shownEvent->endTime - GetProfile()->Now();
    if (left == shownEventTime)
        return;
    shownEventTime = left;
    SetText("event_timer", FormatDuration(left));
}

// Every frame

void MainMenuScreen::OnUpdateRunning(float, float)
{
    const PlayerProfile& profile = *GetProfile();
    RefreshPlay();
    // The sum serves as a cheap sign that something was earned or spent. Locks and marks ask the
    // profile many questions, so they are worked out again only then and not in every frame.
    const int money =
        profile.GetCurrency(Currency::Coins) + profile.GetCurrency(Currency::HC) + profile.GetCurrency(Currency::XP);
    if (money != shownMoney)
    {
        shownMoney = money;
        // Before the locks and marks, because new experience can have raised the level that opens
        // a section.
        UnlockSections();
        RefreshLocks();
        RefreshNotifications();
    }
    RefreshEvent();
    // Neither notices nor new experience start over an open popup. This is also how a reward gets
    // closed before its level is acknowledged.
    if (Screens().HasOpen(ScreenKind::Popup))
        return;
    OpenNextPopup();
    ShowNewExperience();
}

// What came with rewards runs into the bar when they are closed.
void MainMenuScreen::ShowNewExperience()
{
    // The cast relies on BarMain being registered with MainBarScreen. The bar may not exist yet.
    auto* bar = static_cast<MainBarScreen*>(Screens().GetScreen(BarMain));
    if (!bar)
        return;
    // No popup is open at this point, so a level the bar halted at can be acknowledged and the run
    // goes on. Otherwise a new run is tried in each idle frame, which does nothing while no
    // experience is pending.
    if (bar->GetGainedLevels() > 0)
        bar->AcknowledgeLevels();
    else if (bar->IsXpAnimationDone())
        bar->StartXpAnimation();
}

// At most one in a frame, and only when the one before is closed. Rewards come as long as there are some; anything else
// once in a visit.
void MainMenuScreen::OpenNextPopup()
{
    for (const Notice& notice : Notices)
        if (Screens().HasScreen(notice.screen) && !shownNotices.contains(notice.screen) && notice.isDue(*GetProfile()))
        {
            // Rewards aren't remembered, so the popup opens again until the queue is empty.
            if (notice.screen != PopupReward)
                shownNotices.insert(notice.screen);
            return Screens().Open(notice.screen);
        }
}

// What the player does

void MainMenuScreen::OnEvent(const ScreenEvent& event)
{
    if (event.kind != ScreenEvent::Kind::Trigger)
        return;
    if (event.Is("play_pressed"))
        return StartRun();

    // Leads to what the panel shows: without an event that is the boss of the laboratory, and so
    // the map.
    if (event.Is("events_pressed"))
        return GoTo(!shownEvent                                     ? CanvasMap
                    : shownEvent->type == DefEvent::Type::MiniEvent ? CanvasMiniEvents
                                                                    : CanvasEvents);

    // The screen itself may still be closed to the player. GoTo leaves that to OpenOrTell.
    for (const Door& door : Doors)
        if (event.Is(door.event) && (door.opensBesideJetpack || !Screens().IsOpenOrPending(PopupJetpack)))
            return GoTo(door.screen);
    for (const Lock& lock : Locks)
        if (event.Is(lock.event))
            return Screens().ShowMessage(Format(GetGameText(lock.text), lock.number));
    if (event.Is("badge_pressed_locked"))
        Screens().ShowMessage(Format(GetGameText("UNLOCKS_AT_XP_LVL"), GetSectionLevel(GameSection::Arcade)));
}

void MainMenuScreen::GoTo(ScreenId screen)
{
    // Noted before opening, so that the shop can tell this way in from the plus buttons of the
    // bar.
    if (screen == CanvasShop)
        ShopRequest::GetInstance().source = ShopRequest::Source::MainMenu;
    Screens().OpenOrTell(screen);
}

void MainMenuScreen::StartRun()
{
    GameSoundManager::GetInstance()->PlaySound("uiSelect");
    // Only checks that the energy is enough for the run; nothing is taken from it here.
    if (GetProfile()->GetEnergy() < GetMetaTables()->energy.runCost)
        return Screens().ShowMessage(GetGameText("NOT_ENOUGH_ENERGY"));
    Screens().OpenOrTell(HudGame);
}
}
