/*
 * Builds a grid of rides with their looks, keeps it in step with the profile, and handles opening
 * a ride's upgrade and changing its look. Fill creates the buttons once per visit and remembers
 * them in rides and looks; the refresh methods then only rewrite those elements. OnUpdateRunning
 * compares coins and blueprints with the amounts last shown and refreshes everything when either
 * differs. Presses carry a record's id, which OnEvent resolves to a ride or a look.
 */
#include "game/screens/gear/GarageScreen.h"

#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/UpgradePopup.h"
#include "game/screens/menu/LevelSections.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Ties the class to its screen id when the program's static objects are constructed; nothing else
// refers to this object.
const RegisterScreen<GarageScreen> registration(CanvasGarage);

constexpr int RowsInColumn = 2;
constexpr int Colours = 3; // the cards alternate between this many colours

// Levels unlock a ride's looks: the fourth level the second look, the eighth level the third. Counted from 0
int GetLevelOfLook(const DefWowSkin& skin)
{
    constexpr int LevelsBetweenLooks = 4;
    // The number of released looks of the same ride that are defined before this one. Reordering
    // the definitions or releasing an earlier look therefore shifts the levels of those after it.
    int place = 0;
    for (const DefWowSkin& other : GetDefs<DefWowSkin>())
    {
        if (&other == &skin)
            break;
        place += other.wowMoment == skin.wowMoment.Get() && other.isReleased;
    }
    // Place 0 gives level 0, place 1 gives 1 * 4 - 1 = 3 and place 2 gives 7, which the player
    // sees as levels 1, 4 and 8.
    return place == 0 ? 0 : place * LevelsBetweenLooks - 1;
}

bool IsLookOpen(const DefWowSkin& skin)
{
    const PlayerProfile& profile = *GetProfile();
    // A look that the wardrobe already has stays open whatever the ride's level.
    return profile.wardrobe.IsUnlocked(&skin) ||
           profile.wowMoments.GetLevel(skin.wowMoment.Get()) >= GetLevelOfLook(skin);
}
}

void GarageScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    GetProfile()->sections.SetDiscovered(GameSection::Garage, true);
    ShowEventBackground();
    Fill();
    // An empty optional equals no amount, so the call below is sure to refresh the rides and looks
    // that Fill has just created.
    shownCoins.reset();
    OnUpdateRunning(0, 0);
}

void GarageScreen::OnUpdateRunning(float, float)
{
    const PlayerProfile& profile = *GetProfile();
    // Runs on every update, so it leaves early unless an amount has changed.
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
    layout["swipie_wow_column"].ClearPages();
    // Both lists hold elements of the pages that were just cleared, so they must be emptied too.
    // Their sizes also set the rows and colours of the new cards.
    rides.clear();
    looks.clear();
    Element column;
    for (const DefWowMoment& moment : GetDefs<DefWowMoment>())
    {
        if (!GetMetaTables()->FindWowMoment(&moment))
            continue;
        // Counts only rides that were added, so skipped records leave no gaps. Rides 0 and 1 share
        // the first column, ride 2 opens the second.
        const int row = int(rides.size()) % RowsInColumn;
        if (row == 0)
            column = layout["swipie_wow_column"].AddPage();
        AddRide(moment, column, row);
    }
}

// Buttons are named after their records, so that scripts can point to them.
void GarageScreen::AddRide(const DefWowMoment& moment, const Element& column, int row)
{
    const Element list = column["swipie_wow_row"];
    // Done for the first row only; for the second it would remove the ride above.
    if (row == 0)
        list.ClearPages(); // the layout's own page
    const Element page = list.AddPage();
    const Element button = page["button_wow"].Rename(Format("button_{0}", moment.GetId()));
    button.SetUserData(moment.GetId());
    rides.push_back({&moment, column, row, button});
    // The ride is already in the list, hence the - 1: the first three rides get colours 1, 2 and
    // 3, and the fourth gets 1 again.
    button.FireTrigger(Format("set_colour_{0}", 1 + (int(rides.size()) - 1) % Colours));
    // Cleared even when the game has no looks, so that the layout's own page doesn't show.
    page["swipie_skins"].ClearPages();
    if (GameProperties::Get().hasWowSkins)
        AddLooks(moment, page);
}

void GarageScreen::AddLooks(const DefWowMoment& moment, const Element& page)
{
    const Element list = page["swipie_skins"];
    for (const DefWowSkin& skin : GetDefs<DefWowSkin>())
    {
        if (skin.wowMoment != &moment || !skin.isReleased)
            continue;
        const Element button = list.AddPage()["button_skin"].Rename(Format("button_skin_{0}", skin.GetId()));
        button.SetUserData(skin.GetId());
        looks.push_back({&skin, button});
    }
}

void GarageScreen::RefreshRides()
{
    for (const Ride& ride : rides)
        RefreshRide(ride);
}

void GarageScreen::RefreshRide(const Ride& ride)
{
    const Upgrade upgrade = GetProfile()->wowMoments.GetUpgrade(ride.moment);
    // The worn look lends the ride its name and icon. Without one, both stay as they are.
    if (const DefWowSkin* look = GetProfile()->wardrobe.GetWowSkin(ride.moment))
    {
        ride.element["wow_name"].SetText(look->name);
        ride.element["wow_icon"].SetPicture(look->icon);
    }
    // Levels count from 0 in the profile and from 1 on the screen.
    ride.element["wow_level"].SetTextByKey("LEVEL", upgrade.level + 1);
    ride.element["wow_xp_level_needed"].SetText(Format("{0}/{1}", upgrade.parts, upgrade.partsNeeded));
    ride.element["powerup_bar_fill"].SetPercentageSize({GetPercent(upgrade), 0});
    ride.element["find"].SetTextByKey("WOW_FIND", GetOpeningLevel(RewardType::Wow, ride.moment->GetId().View()));
    ride.element.FireTrigger(GetStateTrigger("wow", upgrade));
    // Only an owned ride can be new; Select removes the mark at the first press.
    const bool isNew = upgrade.IsOwned() && !GetProfile()->wowMoments.IsDiscovered(ride.moment);
    ride.element.FireTrigger(isNew ? "new_enabled" : "new_disabled");
}

void GarageScreen::RefreshLooks(const DefWowMoment* moment) // null for all rides
{
    const PlayerProfile& profile = *GetProfile();
    for (const Look& look : looks)
    {
        if (moment && look.skin->wowMoment != moment)
            continue;
        // The gallery icon is preferred, with the ordinary icon to fall back on.
        look.element["skin_icon"].SetPicture(look.skin->iconGallery.Or(look.skin->icon));
        const bool isWorn = profile.wardrobe.GetWowSkin(look.skin->wowMoment.Get()) == look.skin;
        // Locked is tested first, so a look that isn't open never appears as equipped.
        look.element.FireTrigger(!IsLookOpen(*look.skin) ? "skin_set_locked"
                                 : isWorn                ? "skin_set_equipped"
                                                         : "skin_set_unlocked");
    }
}

// What the player does

void GarageScreen::OnEvent(const ScreenEvent& event)
{
    const DefWowMoment* moment = GetDefs<DefWowMoment>().FindById(event.inheritedUserData.View());
    // Stays at the end when the id belongs to no ride on the screen, for example when it is a
    // look's id. The branches that use the ride check for that.
    const auto ride = std::find_if(rides.begin(), rides.end(),
                                   [moment](const Ride& each) { return moment && each.moment == moment; });
    if (event.Is("wow_pressed") && ride != rides.end())
        Select(*ride);
    else if (event.Is("wow_pressed_locked"))
        ExplainLock(moment);
    else if (event.Is("wow_focus") && ride != rides.end())
    {
        // Two steps: first to the ride's column, then to its row inside that column.
        layout["swipie_wow_column"].GoToPage(ride->column);
        ride->column["swipie_wow_row"].GoToPage(ride->row, false);
    }
    else if (const DefWowSkin* skin = GetDefs<DefWowSkin>().FindById(event.inheritedUserData.View());
             event.Is("skin_pressed") && skin)
        Wear(*skin);
}

void GarageScreen::Select(const Ride& ride)
{
    if (!GetProfile()->wowMoments.IsDiscovered(ride.moment))
    {
        // Marked before the refresh, which reads the profile to decide whether the mark is shown.
        GetProfile()->wowMoments.SetDiscovered(ride.moment, true);
        RefreshRide(ride);
    }
    Screens().Open(PopupGarageUpgrade, RideUpgradeRequest{ride.moment});
}

void GarageScreen::ExplainLock(const DefWowMoment* moment) const
{
    // An id without a record gives null and thus the "coming soon" text.
    Screens().ShowMessage(GetGameText(moment ? "WOW_LOCKED" : "COMING_SOON"));
}

void GarageScreen::Wear(const DefWowSkin& skin)
{
    const DefWowMoment* moment = skin.wowMoment.Get();
    if (!IsLookOpen(skin))
        return Screens().ShowMessage(
            Format(GetGameText("WOW_SKIN_LOCKED", GetGameText("WOW_LOCKED")), GetLevelOfLook(skin) + 1));
    GetProfile()->wardrobe.SetWowSkin(moment, &skin);
    GameSoundManager::GetInstance()->PlaySound("uiEquipSkin");
    // Only this ride's looks can change: the new one becomes equipped and the former one goes back
    // to unlocked.
    RefreshLooks(moment);
    // The ride's own name and icon come from the worn look.
    RefreshRides();
}
}
