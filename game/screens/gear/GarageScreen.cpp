#include "game/screens/gear/GarageScreen.h"

#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/PowerupUpgrade.h"
#include "game/screens/gear/RideUpgrade.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterScreen<GarageScreen> registration(CanvasGarage);

constexpr int RowsInColumn = 2;
constexpr int Colours = 3; // of the rides' cards, in turn

const char* GetStateTrigger(const RideUpgrade& upgrade)
{
    if (!upgrade.IsOwned())
        return "wow_set_locked";
    if (upgrade.IsHighest())
        return "wow_set_max";
    if (!upgrade.HasBlueprints())
        return "wow_set_upgrade_unavailable";
    return upgrade.hasCoins ? "wow_set_upgrade_available" : "wow_set_upgrade_filled";
}

// The player's level that brings the ride, as he knows it; 0 when none does
int GetXpLevelFor(const DefWowMoment& moment)
{
    const XpLevelMeta* level = GetMetaTables()->FindXpLevelWithReward(RewardType::Wow, moment.GetId().View(), 0);
    return level ? level->level + 1 : 0;
}
}

void GarageScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    GetProfile()->sections.SetDiscovered(GameSection::Garage, true);
    ShowEventBackground();
    Fill();
    shownCoins.reset();
    OnUpdateRunning(0, 0);
}

void GarageScreen::OnUpdateRunning(float, float)
{
    const PlayerProfile& profile = *GetProfile();
    if (shownCoins == profile.wallet.Get(Currency::Coins) && shownBlueprints == profile.materials.GetBlueprints())
        return;
    shownCoins = profile.wallet.Get(Currency::Coins);
    shownBlueprints = profile.materials.GetBlueprints();
    RefreshRides();
    RefreshLooks(nullptr);
}

// The list

void GarageScreen::Fill()
{
    ClearPages("swipie_wow_column");
    rides.clear();
    looks.clear();
    AsciiString column;
    for (const DefWowMoment& moment : GetDefs<DefWowMoment>())
    {
        if (!GetMetaTables()->FindWowMoment(&moment))
            continue;
        const int row = int(rides.size()) % RowsInColumn;
        if (row == 0)
            column = AddPage("swipie_wow_column");
        AddRide(moment, column, row);
    }
}

// Elements are named after their records, so that scripts can point to them.
void GarageScreen::AddRide(const DefWowMoment& moment, const AsciiString& column, int row)
{
    const AsciiString list = JoinElementPath(column, "swipie_wow_row");
    if (row == 0)
        ClearPages(list); // of the one in the layout
    const AsciiString page = JoinElementPath(list, AddPage(list));
    const AsciiString name = Format("button_{0}", moment.GetId());
    SetUserData(JoinElementPath(page, "button_wow"), moment.GetId());
    Rename(JoinElementPath(page, "button_wow"), name);
    rides.push_back({&moment, column, row, JoinElementPath(page, name)});
    FireTrigger(JoinElementPath(rides.back().element, Format("set_colour_{0}", 1 + (int(rides.size()) - 1) % Colours)));
    if (GameProperties::Get().hasWowSkins && GetProfile()->wowMoments.GetLevel(&moment) >= 0)
        AddLooks(moment, page);
}

void GarageScreen::AddLooks(const DefWowMoment& moment, const AsciiString& page)
{
    const AsciiString list = JoinElementPath(page, "swipie_skins");
    ClearPages(list);
    for (const DefWowSkin& skin : GetDefs<DefWowSkin>())
    {
        if (skin.wowMoment != &moment || !skin.isReleased)
            continue;
        const AsciiString look = JoinElementPath(list, AddPage(list));
        const AsciiString name = Format("button_skin_{0}", skin.GetId());
        SetUserData(JoinElementPath(look, "button_skin"), skin.GetId());
        Rename(JoinElementPath(look, "button_skin"), name);
        looks.push_back({&skin, JoinElementPath(look, name)});
    }
}

void GarageScreen::RefreshRides()
{
    for (const Ride& ride : rides)
        RefreshRide(ride);
}

void GarageScreen::RefreshRide(const Ride& ride)
{
    const auto in = [&ride](const char* name) { return JoinElementPath(ride.element, name); };
    const RideUpgrade upgrade(ride.moment);
    if (const DefWowSkin* look = GetProfile()->wardrobe.GetWowSkin(ride.moment))
    {
        SetTextByKey(in("wow_name"), look->name);
        SetTexture(in("wow_icon"), look->icon.texture, look->icon.atlas);
    }
    SetTextByKey(in("wow_level"), "LEVEL", upgrade.level + 1);
    SetText(in("wow_xp_level_needed"), Format("{0}/{1}", upgrade.blueprints, upgrade.blueprintsNeeded));
    SetPercentageSize(in("powerup_bar_fill"), {float(GetPercent(upgrade.blueprints, upgrade.blueprintsNeeded)), 0});
    SetTextByKey(in("find"), "WOW_FIND", GetXpLevelFor(*ride.moment));
    FireTrigger(in(GetStateTrigger(upgrade)));
    const bool isNew = upgrade.IsOwned() && !GetProfile()->wowMoments.IsDiscovered(ride.moment);
    FireTrigger(in(isNew ? "new_enabled" : "new_disabled"));
}

void GarageScreen::RefreshLooks(const DefWowMoment* moment) // null: of all rides
{
    const PlayerProfile& profile = *GetProfile();
    for (const Look& look : looks)
    {
        if (moment && look.skin->wowMoment != moment)
            continue;
        SetTexture(JoinElementPath(look.element, "skin_icon"), look.skin->icon.texture, look.skin->icon.atlas);
        const bool isWorn = profile.wardrobe.GetWowSkin(look.skin->wowMoment.Get()) == look.skin;
        FireTrigger(JoinElementPath(look.element, !IsLookOpen(*look.skin) ? "skin_set_locked"
                                                  : isWorn                ? "skin_set_equipped"
                                                                          : "skin_set_unlocked"));
    }
}

// What the player does

void GarageScreen::OnEvent(const ScreenEvent& event)
{
    const DefWowMoment* moment = GetDefs<DefWowMoment>().FindById(event.inheritedUserData.View());
    const auto ride = std::find_if(rides.begin(), rides.end(),
                                   [moment](const Ride& each) { return moment && each.moment == moment; });
    if (event.Is("wow_pressed") && ride != rides.end())
        Select(*ride);
    else if (event.Is("wow_pressed_locked"))
        TellLock(moment);
    else if (event.Is("wow_focus") && ride != rides.end())
    {
        GoToPage("swipie_wow_column", ride->column);
        GoToPage(JoinElementPath(ride->column, "swipie_wow_row"), ride->row, false);
    }
    else if (const DefWowSkin* skin = GetDefs<DefWowSkin>().FindById(event.inheritedUserData.View());
             event.Is("skin_pressed") && skin)
        Wear(*skin);
}

void GarageScreen::Select(const Ride& ride)
{
    selected = ride.moment;
    if (!GetProfile()->wowMoments.IsDiscovered(ride.moment))
    {
        GetProfile()->wowMoments.SetDiscovered(ride.moment, true);
        RefreshRide(ride);
    }
    GameScreenManager::GetInstance().OpenOrTell(PopupGarageUpgrade);
}

void GarageScreen::TellLock(const DefWowMoment* moment) const
{
    GameScreenManager::GetInstance().ShowMessage(GetGameText(moment ? "WOW_LOCKED" : "COMING_SOON"));
}

void GarageScreen::Wear(const DefWowSkin& skin)
{
    const DefWowMoment* moment = skin.wowMoment.Get();
    if (!IsLookOpen(skin))
        return GameScreenManager::GetInstance().ShowMessage(
            Format(GetGameText("WOW_SKIN_LOCKED"), GetLevelOfLook(skin) + 1));
    GetProfile()->wardrobe.SetWowSkin(moment, &skin);
    GameSoundManager::GetInstance()->PlaySound("uiEquipSkin");
    RefreshLooks(moment);
    RefreshRides();
}
}
