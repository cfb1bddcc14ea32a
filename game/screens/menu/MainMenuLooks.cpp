/*
 * Brings the main menu in line with the player's profile. UnlockSections writes to the profile
 * which sections are open; the Refresh methods then read it and set locks, marks, offers, badges
 * and skins. Two-way states go through Switch, which remembers them in shownSwitches and fires a
 * trigger only on a change, so the methods can be called often. The tables at the top tie layout
 * elements to their conditions, and a new door or mark usually needs just a row there.
 */
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefMission.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/WornJetpack.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/base/LabRequirement.h"
#include "game/screens/menu/LevelSections.h"
#include "game/screens/menu/MainMenuScreen.h"
#include "game/screens/shop/ShopItemScreen.h"

#include <algorithm>

// How the menu shows the player's progress: doors with locks and marks, the hero, his jetpack and badges
namespace Tavrel
{
namespace
{
// A locked section has no news. An open one is marked until the player has discovered it, and
// afterwards only while there is something to take.
bool IsNews(GameSection section, bool isSomethingToTake)
{
    const PlayerProfile& profile = *GetProfile();
    return profile.sections.IsUnlocked(section) && (isSomethingToTake || !profile.sections.IsDiscovered(section));
}

bool AreMissionsOpen()
{
    return GetProfile()->sections.IsUnlocked(GameSection::Missions) && GetDefs<DefMission>().GetCount() > 0;
}

// An offer that ends soon stays marked, others until they were seen.
bool HasOfferNews()
{
    const auto isNews = [](const ShopItemMeta& row)
    {
        // Null if the offer isn't live now, which means no mark. A row with hours above 0 ends by
        // itself and so keeps its mark even when discovered.
        const ShopItemState* offer = FindLiveOffer(row);
        return offer && (!offer->isDiscovered || row.hours > 0);
    };
    const auto& offers = GetMetaTables()->GetShopCategory(ShopCategory::Offer);
    return std::any_of(offers.begin(), offers.end(), isNews);
}

bool HasEventNews()
{
    const PlayerProfile& profile = *GetProfile();
    const DefEvent* event = profile.seasons.GetCurrent();
    if (event && event->type == DefEvent::Type::MiniEvent) // marked while there is something to do or take
    {
        // The day is also the number of missions to be claimed by now. On day 3 with two claimed,
        // 2 < 3 sets the mark; with three claimed it stays until reward 3 has been taken.
        const int missions = profile.seasons.GetDay(event);
        return profile.seasons.CountMissions(event, SeasonMissionProgress::State::Claimed) < missions ||
               !profile.seasons.IsRewardClaimed(event, missions); // the bonus, after the missions' rewards
    }
    // Other events are marked for a reward to collect or for missions that are completed but not
    // claimed.
    return event && (profile.seasons.HasUnclaimedReward(event) ||
                     profile.seasons.CountMissions(event, SeasonMissionProgress::State::Completed) > 0);
}

bool HasGameModeNews()
{
    const PlayerProfile& profile = *GetProfile();
    // Arcade and endless are also marked while undiscovered. Challenges need their section open
    // and their own flag, and the boss rush answers for itself.
    return IsNews(GameSection::Arcade, profile.arcade.HasNews()) ||
           IsNews(GameSection::Endless, profile.endless.isNotificationPending) ||
           (profile.sections.IsUnlocked(GameSection::Challenges) && profile.challenges.isNotificationPending) ||
           profile.bossRush.HasNews();
}

// Marks on doors with something to take behind them
struct Mark
{
    const char* element;
    // RefreshNotifications calls this twice for marks inside the drawer, so it must only read and
    // not use anything up.
    bool (*isOn)(const PlayerProfile& profile);
};
// The skins pass false because nothing can be taken there: their marks just say that the section
// is still undiscovered.
constexpr Mark Marks[] = {
    {"notification_powerup", [](const PlayerProfile& profile)
     { return IsNews(GameSection::Powerups, profile.powerups.CanUpgradeAny() || profile.research.CanAfford()); }},
    {"notification_garage",
     [](const PlayerProfile& profile) { return IsNews(GameSection::Garage, profile.wowMoments.CanUpgradeAny()); }},
    {"notification_jetpack", [](const PlayerProfile& profile) { return profile.jetpacks.HasAffordableAction(); }},
    {"notification_shop", [](const PlayerProfile&) { return IsNews(GameSection::Shop, HasOfferNews()); }},
    {"notification_mission", [](const PlayerProfile&)
     { return AreMissionsOpen() && IsNews(GameSection::Missions, MissionsService::AnyMissionCompleted()); }},
    {"notification_factory",
     [](const PlayerProfile& profile) { return IsNews(GameSection::Factory, profile.factory.HasNews()); }},
    {"notification_stickers", [](const PlayerProfile& profile)
     { return IsNews(GameSection::Stickers, profile.album.isNotificationPending || profile.album.GetDueReward()); }},
    {"notification_skins_hero", [](const PlayerProfile&) { return IsNews(GameSection::Skins, false); }},
    {"notification_skins_jetpack", [](const PlayerProfile&) { return IsNews(GameSection::Skins, false); }},
    {"notification_events", [](const PlayerProfile&) { return HasEventNews(); }},
    {"notification_game_modes", [](const PlayerProfile&) { return HasGameModeNews(); }},
};

// Sections that the player unlocks step by step
struct SectionDoor
{
    GameSection section;
    const char* unlocked;
    const char* locked;
};
// Only doors that depend on a single section belong here; RefreshLocks handles those with further
// conditions itself.
constexpr SectionDoor SectionDoors[] = {
    {GameSection::Powerups, "powerup_unlocked", "powerup_locked"},
    {GameSection::Garage, "garage_unlocked", "garage_locked"},
    {GameSection::Badges, "badges_unlocked", "badges_locked"},
    {GameSection::Stickers, "stickers_unlocked", "stickers_locked"},
};

// Percentages for the bars, by upgrade level
constexpr int JetpackStats[] = {9, 15, 20, 26, 31, 37, 43, 50, 57, 65, 73, 82, 91, 100};

// Levels outside the table get its first or last value: level 3 gives 26, level 20 gives 100, and
// a negative one gives 9.
float GetJetpackStat(int level) { return float(JetpackStats[std::clamp(level, 0, int(std::size(JetpackStats)) - 1)]); }
}

// Fires one of two triggers, but only if the state differs from the last call or is new. The key
// is the path of the element with the on trigger, so each pair is remembered separately. A trigger
// fired past this method isn't noticed, and the next Switch may then skip a change.
void MainMenuScreen::Switch(const Element& element, bool isOn, const char* onTrigger, const char* offTrigger)
{
    const auto [known, isNew] = shownSwitches.try_emplace(element[onTrigger].GetPath(), isOn);
    if (!isNew && known->second == isOn)
        return;
    known->second = isOn;
    element.FireTrigger(isOn ? onTrigger : offTrigger);
}

// Doors

// Sections that are always open, and those that the first levels unlock
void MainMenuScreen::UnlockSections()
{
    PlayerProfile& profile = *GetProfile();
    for (const GameSection section : {GameSection::Shop, GameSection::XpRoad, GameSection::Skins})
        profile.sections.SetUnlocked(section, true);
    // Sections are only ever opened here. A condition that no longer holds doesn't lock them
    // again.
    for (const LevelSection& opened : LevelSections)
        if (profile.experience.GetLevel() >= opened.level)
            profile.sections.SetUnlocked(opened.section, true);
    // Comes after the loop, so that an arcade opened there brings the badges along in the same
    // call.
    if (profile.sections.IsUnlocked(GameSection::Arcade))
        profile.sections.SetUnlocked(GameSection::Badges, true);
}

void MainMenuScreen::RefreshDoors()
{
    RefreshLocks();
    RefreshNotifications();
    RefreshDailyLogin();
    RefreshPrestige();
    RefreshOffers();
}

void MainMenuScreen::RefreshLocks()
{
    const PlayerProfile& profile = *GetProfile();
    for (const SectionDoor& door : SectionDoors)
        Switch(layout, profile.sections.IsUnlocked(door.section), door.unlocked, door.locked);
    Switch(layout, AreMissionsOpen(), "missions_unlocked", "missions_locked");
    // Either of the two modes is enough to open the common door.
    Switch(layout,
           profile.sections.IsUnlocked(GameSection::Arcade) || profile.sections.IsUnlocked(GameSection::Endless),
           "set_game_modes_enable", "set_game_modes_locked");
    if (!Factory::IsDisabled())
        Switch(layout, profile.sections.IsUnlocked(GameSection::Factory), "factory_unlocked", "factory_locked");
}

void MainMenuScreen::RefreshNotifications()
{
    const PlayerProfile& profile = *GetProfile();
    for (const Mark& mark : Marks)
        Switch(layout[mark.element], mark.isOn(profile), "notification_enable", "notification_disable");
    // The news is the same for the three slots, but only unlocked ones show it.
    const bool areBadgesNews = IsNews(GameSection::Badges, profile.badges.CanUpgradeAny());
    for (int slot = 0; slot < 3; ++slot)
        Switch(layout[Format("button_badge_{0}", slot + 1)], areBadgesNews && profile.badges.IsSlotUnlocked(slot),
               "notification_enable", "notification_disable");

    // These marks lie inside the drawer, so the button that opens it has to pass their news on. A
    // mark that moves into the drawer needs its name here, too.
    constexpr std::string_view InDrawer[] = {"notification_garage", "notification_factory", "notification_stickers",
                                             "notification_game_modes"};
    const bool isNewsInDrawer = std::any_of(std::begin(Marks), std::end(Marks),
                                            [&](const Mark& mark)
                                            {
                                                // The names in InDrawer are string views, so this
                                                // compares the text and not the pointers.
                                                return std::find(std::begin(InDrawer), std::end(InDrawer),
                                                                 mark.element) != std::end(InDrawer) &&
                                                       mark.isOn(profile);
                                            });
    // The daily gift opens together with the missions; it has no row in Marks and is added to the
    // drawer's news here.
    const bool isGiftWaiting = GameProperties::Get().hasDailyLogin &&
                               profile.sections.IsUnlocked(GameSection::Missions) &&
                               !profile.calendar.GetLogin().isRewardClaimed;
    Switch(layout["notification_more"], isNewsInDrawer || isGiftWaiting, "notification_enable", "notification_disable");
}

void MainMenuScreen::RefreshDailyLogin()
{
    const PlayerProfile& profile = *GetProfile();
    const bool isOpen = GameProperties::Get().hasDailyLogin && profile.sections.IsUnlocked(GameSection::Missions);
    Switch(layout, isOpen && !profile.calendar.GetLogin().isRewardClaimed, "daily_pending",
           isOpen ? "daily_claimed" : "daily_locked");
}

void MainMenuScreen::RefreshPrestige()
{
    const PlayerProfile& profile = *GetProfile();
    // Still true after the first prestige, when the next one isn't available yet.
    isPrestigeShown = profile.story.GetPrestige() > 0 || profile.story.IsPrestigeAvailable();
    Switch(layout, isPrestigeShown, "set_prestige_show", "set_prestige_hide");
    RefreshRanks();
}

// The drawer has room for eight buttons.
void MainMenuScreen::RefreshRanks()
{
    // On means hidden here: the ranks give way only if prestige and offers both need a place. As
    // either can change alone, RefreshPrestige and RefreshOffers both call this.
    Switch(layout, isPrestigeShown && !shownOffers.empty(), "drawer_ranks_hide", "drawer_ranks_show");
}

void MainMenuScreen::RefreshPlay()
{
    const int energy = GetProfile()->energy.Get();
    // Energy that was already shown needs no new look, so a change of the run's cost alone isn't
    // noticed here.
    if (energy == shownEnergy)
        return;
    shownEnergy = energy;
    Switch(layout, energy >= GetMetaTables()->energy.runCost, "set_play_enable", "set_play_locked");
}

void MainMenuScreen::RefreshNextRun()
{
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(GetProfile()->story.labIndex);
    if (!lab)
        return;
    AsciiString title = Format(GetGameText("LAB_ACT"), GetGameText(lab->name), lab->actNumber);
    AsciiString hint = DescribeRequirementBriefly(*lab);
    if (GetProfile()->story.labIndex >= GetDefs<DefLab>().GetStoryLabCount()) // says why to beat the last boss again
    {
        // The prize takes the line of the hint if nothing is required, otherwise that of the
        // title, so that a requirement is never hidden by it. In both cases the hint isn't empty,
        // and the trigger below is next_run_needs.
        const AsciiString prize = Format(GetGameText("LAB_PAYS_GEMS"), GetGameText(lab->bossName));
        (hint.IsEmpty() ? hint : title) = prize;
    }
    layout["next_run"].SetText(title);
    layout["next_run_needs"].SetText(hint);
    layout.FireTrigger(hint.IsEmpty() ? "next_run_ready" : "next_run_needs");
}

// The current offers, each with its own page
void MainMenuScreen::RefreshOffers()
{
    std::vector<AsciiString> offers;
    for (const ShopItemMeta& row : GetMetaTables()->GetShopCategory(ShopCategory::Offer))
        if (FindLiveOffer(row))
            offers.push_back(row.id);
    // Identifiers and their order are compared. An unchanged list leaves the pages alone instead
    // of building them anew on each refresh.
    if (offers == shownOffers)
        return;
    shownOffers = offers;
    layout["swipie_offers"].ClearPages();
    Switch(layout, !offers.empty(), "swipie_offers_enable", "swipie_offers_disable");
    // Needs the new shownOffers, which is why that is set before.
    RefreshRanks();
    for (const AsciiString& id : offers)
    {
        const Element page = layout["swipie_offers"].AddPage("offer");
        // Set before the item is looked up, so the button knows its offer even if there is no
        // definition and the page stays without a picture.
        page["button_offer"].SetUserData(id);
        const DefShopItem* item = GetDefs<DefShopItem>().FindById(id.View());
        if (!item)
            continue;
        const Picture& picture = item->thumbnail.texture.IsEmpty() ? item->icon : item->thumbnail;
        page["offer_pack"].SetPicture(picture);
    }
}

// The hero and his gear

void MainMenuScreen::RefreshCore()
{
    const PlayerProfile& profile = *GetProfile();
    const DefJetpack* jetpack = profile.jetpacks.GetSelected();
    // A selected jetpack alone isn't enough; the core stays hidden until at least one has been
    // purchased.
    layout.FireTrigger(jetpack && profile.jetpacks.GetNumPurchased() > 0 ? "set_core_show" : "set_core_hidden");
    if (!jetpack)
        return;
    layout["icon_core"].SetPicture(jetpack->icon);
    layout["core_glow"].SetColour(jetpack->colour);
    layout["core_glow_light"].SetColour(jetpack->colourBoost);
}

void MainMenuScreen::RefreshJetpackStats(int healthLevel, int attackLevel)
{
    const PlayerProfile& profile = *GetProfile();
    // A negative level stands for the one in the profile. Others are shown as they are, so a
    // caller can display a level that the player doesn't have.
    const std::pair<const char*, int> bars[] = {
        {"heal", healthLevel < 0 ? profile.jetpacks.GetHealthLevel() : healthLevel},
        {"atta", attackLevel < 0 ? profile.jetpacks.GetCannonLevel() : attackLevel},
    };
    // The table holds percentages and the animation takes a fraction: level 7 gives 50 and thus
    // half a bar.
    for (const auto& [element, level] : bars)
        layout[element]["bar_fill"].SetAnimationTime("bar_fill", GetJetpackStat(level) / 100);
    RefreshNextRun(); // the laboratory may ask for nothing more now
}

void MainMenuScreen::RefreshBadges()
{
    const PlayerProfile& profile = *GetProfile();
    for (int i = 0; i < 3; ++i)
    {
        const Element element = layout[Format("button_badge_{0}", i + 1)];
        const BadgeSlot& slot = profile.badges.GetSlot(i);
        // Both the section and the slot have to be open. The badge is looked at only then, so one
        // in a closed slot shows up as locked and without its icon.
        const bool isOpen = profile.sections.IsUnlocked(GameSection::Badges) && slot.isUnlocked;
        const DefBadge* badge = isOpen ? slot.badge.Get() : nullptr;
        element.FireTrigger(!isOpen ? "set_locked" : badge ? "set_equipped" : "set_add");
        // The empty picture removes the icon of a badge that was there before.
        element["icon_badge"].SetPicture(badge ? badge->icon : Picture());
    }
}

// Skins passed in are shown instead of the worn ones, which allows a preview without changing the
// wardrobe. For the jetpack, null means the worn skin.
void MainMenuScreen::RefreshSkins(const DefHeroSkin* heroSkin, const DefJetpackSkin* jetpackSkin)
{
    const PlayerProfile& profile = *GetProfile();
    const DefHeroSkin* hero = profile.wardrobe.ResolveHeroSkin(heroSkin);
    const DefJetpackSkin* jetpack = jetpackSkin ? jetpackSkin : profile.wardrobe.GetJetpackSkin();
    if (jetpack)
        layout["skin_jetpack"].SetPicture(jetpack->icon);
    if (const DefSprite* worn = GetWornJetpack(jetpack))
    {
        // The skin is looked up by name within the skeleton, so the skeleton has to be set first.
        layout["spine_jetpack"].SetSkeleton(worn->filename, worn->filenameSkel);
        layout["spine_jetpack"].SetSkeletonSkin(worn->skin);
    }
    if (hero)
        layout["skin_hero"].SetPicture(hero->icon);
    ShowHero(layout["spine_telmo"], hero, jetpack);
}

void MainMenuScreen::RefreshJetpackAnimation(JetpackMove move, const DefJetpackSkin* jetpackSkin)
{
    if (!jetpackSkin)
        jetpackSkin = GetProfile()->wardrobe.GetJetpackSkin();
    if (!jetpackSkin)
        return;
    // Indexed with the value of JetpackMove, so the order here has to match that enum, and a new
    // move needs an entry.
    const AsciiString* const animations[] = {&jetpackSkin->animMainIdle, &jetpackSkin->animUpgradeIdle,
                                             &jetpackSkin->animUpgradeStat, &jetpackSkin->animUpgradeCore};
    const AsciiString& animation = *animations[size_t(move)];
    // A skin without an animation of its own for this move falls back to "idle".
    layout["spine_jetpack"].SetSkeletonAnimation(animation.IsEmpty() ? AsciiString("idle") : animation);
}
}
