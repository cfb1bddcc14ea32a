/*
 * Checks how the trophies popup lays out its shelves and which trophy it shows first. A request
 * for a certain trophy takes precedence over the first one won.
 */
#include "game/screens/progress/TrophiesPopup.h"

#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentText.h"
#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Returns a telling text when the element is missing, so a failed comparison names the cause.
std::string GetShownTrophy()
{
    const auto* name =
        GameCore::Cast<ComponentText>(ScreenFlow::GetInstance().FindElement(PopupTrophies, "trophy_name"));
    return name ? name->GetText() : "no such element";
}
}

TEST(TrophiesPopup, FillsItsTwoShelves)
{
    Play({{0, [] { Screens().Open(PopupTrophies); }},
          {10, []
           {
               const Component* shelves = ScreenFlow::GetInstance().FindElement(PopupTrophies, "swipie_trophies_row");
               const auto* columns = GameCore::Cast<ComponentSwipie>(shelves);
               ASSERT_TRUE(columns);
               // Each page is a column with one trophy per shelf, so the count is halved and
               // rounded up: 7 trophies give (7 + 1) / 2 = 4 pages, and 8 give 4 as well.
               EXPECT_EQ(columns->numPages, (int(GetDefs<DefTrophy>().GetCount()) + 1) / 2);
           }}});
}

TEST(TrophiesPopup, ShowsTheFirstThatIsWonOrTheOneThatIsAskedFor)
{
    Play({{0,
           []
           {
               // Set before the popup opens, which picks the trophy to show.
               GetProfile()->identity.trophies.Set(GetDefs<DefTrophy>().FindById("missions_10"), true);
               GameScreenManager::GetInstance().Open(PopupTrophies);
           }},
          {10,
           []
           {
               EXPECT_EQ(GetShownTrophy(), "Thumb");
               GameScreenManager::GetInstance().Close(PopupTrophies);
           }},
          {40,
           []
           {
               const DefTrophy* crown = GetDefs<DefTrophy>().FindById("beat_bottling_hall");
               // The script never marks this trophy as won, so seeing it shows that the request
               // decides and not the trophy won above.
               GameScreenManager::GetInstance().Open(PopupTrophies, TrophiesRequest{crown});
           }},
          {50, [] { EXPECT_EQ(GetShownTrophy(), "Crown"); }}});
}
