#include "game/screens/factory/FactoryScreen.h"

#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/factory/FactoryTerms.h"
#include "game/services/AnalyticsRecorder.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<FactoryScreen> registration(CanvasFactory);

constexpr int TroublePay = 150; // coins for the one who stops a thief

GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }
}

void FactoryScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    PlayerProfile& profile = *GetProfile();
    profile.sections.SetDiscovered(GameSection::Factory, true);
    profile.factory.FixClocks();
    profile.factory.quests.Ensure();
    const bool hadTrouble = !profile.factory.events.GetCurrent().IsEmpty();
    profile.factory.events.TryStart();
    if (!hadTrouble && !profile.factory.events.GetCurrent().IsEmpty())
        GetAnalytics().SendFactoryEvent("factory_event_triggered", profile.factory.events.GetCurrent());
    profile.factory.events.isDiscovered = true;
    OpenNewBuildings();
    FillPlaces();
    Refresh();
}

void FactoryScreen::OnUpdateRunning(float, float)
{
    const PlayerProfile& profile = *GetProfile();
    if (profile.Now() != shownTime || profile.wallet.Get(Currency::Coins) != shownCoins)
        Refresh();
}

// The factory comes with its first building; others come with the player's levels, and stand at once.
void FactoryScreen::OpenNewBuildings()
{
    PlayerProfile& profile = *GetProfile();
    const auto& buildings = GetDefs<DefFactoryBuilding>();
    if (buildings.GetCount() == 0)
        return;
    if (!profile.factory.IsUnlocked(&buildings[0]))
        profile.factory.SetUnlocked(&buildings[0], true);
    for (const DefFactoryBuilding& building : buildings)
        if (profile.factory.IsUnlocked(&building) && profile.factory.GetLevel(&building) < 0)
        {
            profile.factory.SetLevel(&building, 0);
            profile.RequestSave();
        }
}

// Buildings

void FactoryScreen::FillPlaces()
{
    ClearPages("swipie_buildings");
    places.clear();
    for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
    {
        if (!GetMetaTables()->FindFactoryBuilding(&building))
            continue;
        places.push_back({&building, AddPage("swipie_buildings")});
        SetUserData(places.back().page, building.GetId());
    }
}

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
    const auto in = [&place](const char* name) { return JoinElementPath(place.page, name); };
    if (!GetProfile()->factory.IsUnlocked(place.building))
        return ShowLockedPlace(place);
    const BuildingTerms terms(place.building);
    SetTexture(in("building_icon"), place.building->icon.texture, place.building->icon.atlas);
    SetColour(in("building_icon"), ColourWhite);
    SetTextByKey(in("building_name"), place.building->name);
    SetText(in("building_level"), Format("{0}", terms.level + 1));
    FireTrigger(in("set_building_open"));
    FireTrigger(in(terms.CanBuy() ? "upgrade_enable" : "upgrade_disable"));
    ShowStock(place);
}

// Under a sheet, of which only the last one is in the drawing: the others are seen as shadows.
void FactoryScreen::ShowLockedPlace(const Place& place)
{
    constexpr Colour Shadow = Colour::FromBytes(90, 79, 168);
    const auto in = [&place](const char* name) { return JoinElementPath(place.page, name); };
    const bool hasSheet = place.building->GetId() == "copycat";
    SetTexture(in("building_icon"),
               hasSheet ? AsciiString("building_copycat_covered.tex") : place.building->icon.texture,
               place.building->icon.atlas);
    SetColour(in("building_icon"), hasSheet ? ColourWhite : Shadow);
    SetTextByKey(in("lock_value"), "LEVEL", GetXpLevelFor(*place.building));
    FireTrigger(in("set_building_locked"));
}

void FactoryScreen::ShowStock(const Place& place)
{
    const auto in = [&place](const char* name) { return JoinElementPath(place.page, name); };
    const PlayerProfile& profile = *GetProfile();
    const BuildingTerms terms(place.building);
    const int stock = profile.factory.GetStock(place.building);
    const int capacity = terms.now ? terms.now->capacity : 0;
    const bool isFull = stock >= capacity;
    const RewardLook look = DescribeReward({terms.meta->rewardType, {}, stock});
    SetTexture(in("reward_icon"), look.icon.texture, look.icon.atlas);
    SetText(in("reward_value"), Format("{0}", stock));
    SetText(in("stock_value"), isFull ? GetGameText("FACTORY_FULL") : Format("{0}/{1}", stock, capacity));
    SetText(in("value_time"),
            isFull ? AsciiString() : FormatDuration(profile.factory.SecondsUntilFull(place.building)));
    SetAnimationTime(in("bar_fill"), "bar_fill", capacity > 0 ? float(stock) / float(capacity) : 0);
    FireTrigger(in(stock == 0 ? "set_empty" : isFull ? "set_full" : "set_brewing"));
}

// Somebody holds what the first building needs.
void FactoryScreen::ShowTrouble()
{
    if (!places.empty())
        FireTrigger(JoinElementPath(places.front().page, GetProfile()->factory.events.GetCurrent().IsEmpty()
                                                             ? "trouble_disable"
                                                             : "trouble_enable"));
}

void FactoryScreen::OnEvent(const ScreenEvent& event)
{
    const auto place =
        std::find_if(places.begin(), places.end(),
                     [&event](const Place& each) { return each.building->GetId() == event.inheritedUserData; });
    if (event.Is("building_pressed") && place != places.end())
        PressBuilding(*place);
    else if (event.Is("plate_pressed") && place != places.end())
        PressPlate(*place);
    else if (event.Is("quests_pressed"))
        Screens().OpenOrTell(PopupFactoryQuest);
    else if (event.Is("quest_claim_pressed"))
        ClaimQuest();
    else if (event.Is("trophy_pressed"))
        Screens().OpenOrTell(PopupTrophies);
}

void FactoryScreen::PressBuilding(const Place& place)
{
    if (&place == &places.front() && !GetProfile()->factory.events.GetCurrent().IsEmpty())
        StopTrouble();
    else if (!GetProfile()->factory.IsUnlocked(place.building))
        Screens().ShowMessage(Format(GetGameText("FACTORY_NEEDS_LEVEL"), GetXpLevelFor(*place.building)));
    else if (GetProfile()->factory.GetStock(place.building) > 0)
        Collect(place);
    else
        Screens().ShowMessage(GetGameText("FACTORY_EMPTY"));
}

void FactoryScreen::Collect(const Place& place)
{
    const BuildingTerms terms(place.building);
    const Reward reward{terms.meta->rewardType, {}, GetProfile()->factory.GetStock(place.building)};
    GetProfile()->factory.Collect(place.building);
    GetAnalytics().SendBuildingCollect(place.building->GetId(), terms.level, GetRunningQuestId(),
                                       terms.now && reward.amount >= terms.now->capacity);
    TakeReward(reward, RewardSource::FactoryBuilding);
    MissionsService::GetInstance()->ReportEvent(MissionType::ClaimFactoryReward);
    FireTrigger(JoinElementPath(place.page, "play_collect"));
    Refresh();
}

void FactoryScreen::StopTrouble()
{
    GetAnalytics().SendFactoryEvent("factory_event_completed", GetProfile()->factory.events.GetCurrent());
    GetProfile()->factory.events.Finish();
    TakeReward({RewardType::Gold, {}, TroublePay}, RewardSource::FactoryEvent);
    GameSoundManager::GetInstance()->PlaySound("uiRewardGetCoin");
    Refresh();
}

void FactoryScreen::PressPlate(const Place& place)
{
    if (!GetProfile()->factory.IsUnlocked(place.building))
        return PressBuilding(place);
    selected = place.building;
    Screens().OpenOrTell(PopupFactoryUpgrade);
}

// The errand

void FactoryScreen::RefreshQuests()
{
    const PlayerProfile& profile = *GetProfile();
    const FactoryQuestSlot* running = profile.factory.quests.GetRunning();
    const DefFactoryQuest* quest = running ? running->quest.Get() : nullptr;
    const FactoryQuestMeta* meta = GetMetaTables()->FindFactoryQuest(quest);
    FireTrigger(JoinElementPath("button_quests_dot", running ? "notification_disable" : "notification_enable"));
    FireTrigger(JoinElementPath("quest_dot", meta && profile.factory.quests.IsDone(*running) ? "notification_enable"
                                                                                             : "notification_disable"));
    if (!meta)
    {
        SetTextByKey("quest_name", "FACTORY_NOTHING");
        SetTexture("quest_icon", "head_telmo.tex", "art/textures/velloui/atlas_icons.atlas");
        return FireTrigger("set_quest_none");
    }
    const int64_t left = profile.factory.quests.SecondsUntilDone(*running);
    const float whole = meta->hours * 3600;
    const RewardLook look = DescribeReward({meta->rewardType, {}, meta->amount});
    SetTextByKey("quest_name", quest->name);
    SetTexture("quest_icon", quest->icon.texture, quest->icon.atlas);
    SetTexture("quest_reward_icon", look.icon.texture, look.icon.atlas);
    SetText("quest_reward_value", look.value);
    SetText("quest_time_value", FormatDuration(std::max<int64_t>(left, 0)));
    SetAnimationTime("quest_bar", "bar_fill", whole > 0 ? std::clamp(1 - float(left) / whole, 0.0f, 1.0f) : 1);
    FireTrigger(left > 0 ? "set_quest_running" : "set_quest_done");
}

void FactoryScreen::ClaimQuest()
{
    PlayerProfile& profile = *GetProfile();
    const FactoryQuestSlot* running = profile.factory.quests.GetRunning();
    if (!running || !profile.factory.quests.IsDone(*running))
        return;
    const FactoryQuestMeta* meta = GetMetaTables()->FindFactoryQuest(running->quest.Get());
    const Reward reward = meta ? Reward{meta->rewardType, {}, meta->amount} : Reward();
    ++profile.factory.quests.timesDone;
    profile.factory.quests.Roll(); // none of them runs
    MissionsService::GetInstance()->ReportEvent(MissionType::ClaimFactoryReward);
    GiveRewards({&reward, 1}, RewardSource::FactoryQuest);
    Refresh();
}
}
