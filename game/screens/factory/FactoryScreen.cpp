/*
 * Draws the factory from the player's profile and turns presses into collected goods, claimed
 * quests and opened popups. Entering brings the profile up to date first, then builds one page for
 * each building in places, then fills the pages. From there Refresh redraws everything whenever
 * the profile's time or the coins change, and after each action that changes the profile here. The
 * building's id, stored on its page, links a press event back to its entry in places.
 */
#include "game/screens/factory/FactoryScreen.h"

#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/FactoryQuests.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/LevelSections.h"
#include "game/screens/progress/TrophiesPopup.h"
#include "game/services/AnalyticsRecorder.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<FactoryScreen> registration(CanvasFactory);

constexpr int TroublePay = 150; // coins for stopping a thief

const DefTrophy* GetNewestTrophy() // null if there is none
{
    const DefTrophy* newest = nullptr;
    // The whole list is walked, and a locked entry leaves the earlier find in place. The order of
    // the list therefore decides: with unlocked, locked, unlocked, locked, the third entry is
    // returned.
    for (const auto& entry : GetProfile()->identity.trophies)
        newest = entry.isUnlocked ? entry.record.Get() : newest;
    return newest;
}
}

void FactoryScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    PlayerProfile& profile = *GetProfile();
    profile.sections.SetDiscovered(GameSection::Factory, true);
    profile.factory.FixClocks();
    profile.factory.quests.Ensure();
    // Read before TryStart, so that the trigger is reported only when trouble begins with this
    // visit and not again for trouble that was already waiting.
    const bool hadTrouble = !profile.factory.events.GetCurrent().IsEmpty();
    profile.factory.events.TryStart();
    if (!hadTrouble && !profile.factory.events.GetCurrent().IsEmpty())
        GetAnalytics().SendFactoryEvent("factory_event_triggered", profile.factory.events.GetCurrent());
    profile.factory.events.isDiscovered = true;
    // Buildings must get their first level before Refresh reads levels and stock, and FillPlaces
    // must create the pages before Refresh fills them.
    OpenNewBuildings();
    FillPlaces();
    Refresh();
}

// Refresh stores both values, so the frames in between cost only this comparison. The starting
// values of -1 differ from any real time or balance.
void FactoryScreen::OnUpdateRunning(float, float)
{
    const PlayerProfile& profile = *GetProfile();
    if (profile.Now() != shownTime || profile.wallet.Get(Currency::Coins) != shownCoins)
        Refresh();
}

// The first building opens the factory. The others come with the player's levels and need no building time.
void FactoryScreen::OpenNewBuildings()
{
    PlayerProfile& profile = *GetProfile();
    const auto& buildings = GetDefs<DefFactoryBuilding>();
    if (buildings.GetCount() == 0)
        return;
    if (!profile.factory.IsUnlocked(&buildings[0]))
        profile.factory.SetUnlocked(&buildings[0], true);
    // An unlocked building with a negative level has not been set up yet. Setting level 0 ends
    // that state, so a later visit leaves its level and collect time alone and requests no save
    // for it.
    for (const DefFactoryBuilding& building : buildings)
        if (profile.factory.IsUnlocked(&building) && profile.factory.GetLevel(&building) < 0)
        {
            profile.factory.SetLevel(&building, 0);
            profile.factory.SetCollectTime(&building, 0); // full, as a welcome
            profile.RequestSave();
        }
}

// Buildings

void FactoryScreen::FillPlaces()
{
    layout["swipie_buildings"].ClearPages();
    places.clear();
    for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
    {
        // Buildings without metadata get no page. ShowStock and Collect rely on this, since they
        // use upgrade.meta without a check.
        if (!GetMetaTables()->FindFactoryBuilding(&building))
            continue;
        places.push_back({&building, layout["swipie_buildings"].AddPage()});
        // Events from elements on the page inherit this id, and OnEvent looks the building up by
        // it.
        places.back().page.SetUserData(building.GetId());
    }
}

// Stores the time and coins that the screen now shows, which stops OnUpdateRunning from refreshing
// again until one of them changes.
void FactoryScreen::Refresh()
{
    shownTime = GetProfile()->Now();
    shownCoins = GetProfile()->wallet.Get(Currency::Coins);
    for (const Place& place : places)
        RefreshPlace(place);
    ShowTrouble();
    RefreshQuests();
}

void FactoryScreen::RefreshPlace(const Place& place)
{
    if (!GetProfile()->factory.IsUnlocked(place.building))
        return ShowLockedPlace(place);
    const BuildingUpgrade upgrade = GetProfile()->factory.GetUpgrade(place.building);
    place.page["building_icon"].SetPicture(place.building->icon);
    // ShowLockedPlace may have tinted this same icon earlier, so the colour has to be reset once
    // the building is unlocked.
    place.page["building_icon"].SetColour(ColourWhite);
    place.page["building_name"].SetTextByKey(place.building->name);
    // Levels are stored from 0 and shown from 1: level 0 appears as 1.
    place.page["building_level"].SetText(Format("{0}", upgrade.level + 1));
    place.page.FireTrigger("set_building_open");
    place.page.FireTrigger(upgrade.CanBuy() ? "upgrade_enable" : "upgrade_disable");
    ShowStock(place);
}

// Locked buildings hide under a sheet. Only the last one has a drawing of that; the others appear as shadows.
void FactoryScreen::ShowLockedPlace(const Place& place)
{
    constexpr Colour Shadow = Colour::FromBytes(90, 79, 168);
    const bool hasSheet = place.building->GetId() == "copycat";
    place.page["building_icon"].SetTexture(hasSheet ? AsciiString("building_copycat_covered.tex")
                                                    : place.building->icon.texture,
                                           place.building->icon.atlas);
    // The covered drawing keeps its own colours. The other buildings use their normal icon, tinted
    // so that only the outline can be made out.
    place.page["building_icon"].SetColour(hasSheet ? ColourWhite : Shadow);
    place.page["lock_value"].SetTextByKey("LEVEL",
                                          GetOpeningLevel(RewardType::Building, place.building->GetId().View()));
    place.page.FireTrigger("set_building_locked");
}

void FactoryScreen::ShowStock(const Place& place)
{
    const PlayerProfile& profile = *GetProfile();
    const BuildingUpgrade upgrade = profile.factory.GetUpgrade(place.building);
    const int stock = profile.factory.GetStock(place.building);
    const int capacity = upgrade.now ? upgrade.now->capacity : 0;
    // Tested with >=, so a stock above the capacity also counts as full. The text and the
    // remaining time both depend on this.
    const bool isFull = stock >= capacity;
    const RewardLook look = DescribeReward({upgrade.meta->rewardType, {}, stock});
    place.page["reward_icon"].SetPicture(look.icon);
    place.page["reward_value"].SetText(Format("{0}", stock));
    place.page["stock_value"].SetText(isFull ? GetGameText("FACTORY_FULL") : Format("{0}/{1}", stock, capacity));
    place.page["value_time"].SetText(isFull ? AsciiString()
                                            : FormatDuration(profile.factory.SecondsUntilFull(place.building)));
    // The animation time is the filled share: 3 of 12 gives 0.25. A capacity of 0 gives 0 instead
    // of a division by zero.
    place.page["bar_fill"].SetAnimationTime("bar_fill", capacity > 0 ? float(stock) / float(capacity) : 0);
    // Empty is tested before full, so a stock of 0 fires set_empty even when the capacity is 0
    // too.
    place.page.FireTrigger(stock == 0 ? "set_empty" : isFull ? "set_full" : "set_brewing");
}

// A thief has taken what the first building needs.
void FactoryScreen::ShowTrouble()
{
    // Trouble belongs to the first place alone, the same one that PressBuilding checks. The list
    // is empty if no building has metadata, and front() would then be undefined.
    if (!places.empty())
        places.front().page.FireTrigger(GetProfile()->factory.events.GetCurrent().IsEmpty() ? "trouble_disable"
                                                                                            : "trouble_enable");
}

void FactoryScreen::OnEvent(const ScreenEvent& event)
{
    // For events that don't come from a building, such as quests_pressed, this gives end(). The
    // building branches test for that before they dereference it.
    const auto place =
        std::find_if(places.begin(), places.end(),
                     [&event](const Place& each) { return each.building->GetId() == event.inheritedUserData; });
    if (event.Is("building_pressed") && place != places.end())
        PressBuilding(*place);
    else if (event.Is("plate_pressed") && place != places.end())
        PressPlate(*place);
    else if (event.Is("quests_pressed"))
        Screens().Open(PopupFactoryQuest);
    else if (event.Is("quest_claim_pressed"))
        ClaimQuest();
    else if (event.Is("trophy_pressed"))
        Screens().Open(PopupTrophies, TrophiesRequest{GetNewestTrophy()});
}

void FactoryScreen::PressBuilding(const Place& place)
{
    // The places are compared by address, so the caller must pass the element of places itself and
    // not a copy. Trouble comes before the other cases: until it is stopped, a press on the first
    // building collects nothing.
    if (&place == &places.front() && !GetProfile()->factory.events.GetCurrent().IsEmpty())
        StopTrouble();
    else if (!GetProfile()->factory.IsUnlocked(place.building))
        Screens().ShowMessage(Format(GetGameText("FACTORY_NEEDS_LEVEL"),
                                     GetOpeningLevel(RewardType::Building, place.building->GetId().View())));
    else if (GetProfile()->factory.GetStock(place.building) > 0)
        Collect(place);
    else
        Screens().ShowMessage(GetGameText("FACTORY_EMPTY"));
}

void FactoryScreen::Collect(const Place& place)
{
    const BuildingUpgrade upgrade = GetProfile()->factory.GetUpgrade(place.building);
    // The stock has to be read before Collect takes it, because the reward, the report and the
    // test for a full building all use this amount.
    const Reward reward{upgrade.meta->rewardType, {}, GetProfile()->factory.GetStock(place.building)};
    GetProfile()->factory.Collect(place.building);
    GetAnalytics().SendBuildingCollect(place.building->GetId(), upgrade.level,
                                       GetProfile()->factory.quests.GetRunningId(),
                                       upgrade.now && reward.amount >= upgrade.now->capacity);
    TakeReward(reward, RewardSource::FactoryBuilding);
    MissionsService::GetInstance()->ReportEvent(MissionType::ClaimFactoryReward);
    place.page.FireTrigger("play_collect");
    Refresh();
}

void FactoryScreen::StopTrouble()
{
    // Sent before Finish, while GetCurrent still names the event that is being stopped.
    GetAnalytics().SendFactoryEvent("factory_event_completed", GetProfile()->factory.events.GetCurrent());
    GetProfile()->factory.events.Finish();
    TakeReward({RewardType::Gold, {}, TroublePay}, RewardSource::FactoryEvent);
    GameSoundManager::GetInstance()->PlaySound("uiRewardGetCoin");
    Refresh();
}

void FactoryScreen::PressPlate(const Place& place)
{
    // A locked building has no upgrade to offer. PressBuilding answers instead, normally with the
    // level that opens it.
    if (!GetProfile()->factory.IsUnlocked(place.building))
        return PressBuilding(place);
    Screens().Open(PopupFactoryUpgrade, FactoryUpgradeRequest{place.building});
}

// The quest

void FactoryScreen::RefreshQuests()
{
    const PlayerProfile& profile = *GetProfile();
    const FactoryQuestSlot* running = profile.factory.quests.GetRunning();
    const DefFactoryQuest* quest = running ? running->quest.Get() : nullptr;
    const FactoryQuestMeta* meta = GetMetaTables()->FindFactoryQuest(quest);
    // This dot invites the player to choose a quest, so it is on while none is running. The next
    // one, quest_dot, is on when the running quest can be claimed.
    layout["button_quests_dot"].FireTrigger(running ? "notification_disable" : "notification_enable");
    layout["quest_dot"].FireTrigger(meta && profile.factory.quests.IsDone(*running) ? "notification_enable"
                                                                                    : "notification_disable");
    // Covers both no running quest and a quest without metadata. The code below dereferences
    // running, quest and meta, so it must not be reached in either case.
    if (!meta)
    {
        layout["quest_name"].SetTextByKey("FACTORY_NOTHING");
        layout["quest_icon"].SetTexture("head_telmo.tex", "art/textures/velloui/atlas_icons.atlas");
        return layout.FireTrigger("set_quest_none");
    }
    const int64_t left = profile.factory.quests.SecondsUntilDone(*running);
    const float whole = meta->hours * 3600;
    const RewardLook look = DescribeReward({meta->rewardType, {}, meta->amount});
    layout["quest_name"].SetTextByKey(quest->name);
    layout["quest_icon"].SetPicture(quest->icon);
    layout["quest_reward_icon"].SetPicture(look.icon);
    layout["quest_reward_value"].SetText(look.value);
    layout["quest_time_value"].SetText(FormatDuration(std::max<int64_t>(left, 0)));
    // The bar shows the share of time that has passed: with 1800 seconds left of a 1-hour quest, 1
    // - 1800 / 3600 gives 0.5. The clamp keeps it within 0 and 1 if the clock puts left outside
    // the quest's length, and a quest without a length shows a full bar.
    layout["quest_bar"].SetAnimationTime("bar_fill", whole > 0 ? std::clamp(1 - float(left) / whole, 0.0f, 1.0f) : 1);
    layout.FireTrigger(left > 0 ? "set_quest_running" : "set_quest_done");
}

void FactoryScreen::ClaimQuest()
{
    PlayerProfile& profile = *GetProfile();
    const FactoryQuestSlot* running = profile.factory.quests.GetRunning();
    // Checked again here, because the press alone doesn't prove that the quest is done.
    if (!running || !profile.factory.quests.IsDone(*running))
        return;
    const FactoryQuestMeta* meta = GetMetaTables()->FindFactoryQuest(running->quest.Get());
    // Copied before Roll, which replaces the quests and leaves none running; running must not be
    // used after that. A finished quest without metadata gives a default Reward but is still
    // counted and cleared, so it can't block the factory.
    const Reward reward = meta ? Reward{meta->rewardType, {}, meta->amount} : Reward();
    ++profile.factory.quests.timesDone;
    profile.factory.quests.Roll(); // no quest is running
    MissionsService::GetInstance()->ReportEvent(MissionType::ClaimFactoryReward);
    GiveRewards({&reward, 1}, RewardSource::FactoryQuest);
    Refresh();
}
}
