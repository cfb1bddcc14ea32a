/*
 * Opens the garage and compares the name under each ride's button with the name of the skin the
 * profile has for that ride.
 */
#include "engine/ui/components/ComponentText.h"
#include "game/defs/DefWowMoment.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(GarageScreen, ShowsEachRideWithItsName)
{
    Play({{0, [] { Screens().Open(CanvasGarage); }},
          {10, []
           {
               for (const DefWowMoment& ride : GetDefs<DefWowMoment>())
               {
                   const AsciiString name = Format("button_{0}.wow_name", ride.GetId());
                   const auto* text = GameCore::Cast<ComponentText>(
                       ScreenFlow::GetInstance().FindElement(CanvasGarage, name.CString()));
                   // A missing text leaves the whole step here, while a wrong name is reported and
                   // the loop goes on.
                   ASSERT_TRUE(text) << name;
                   EXPECT_EQ(text->GetText(), GetGameText(GetProfile()->wardrobe.GetWowSkin(&ride)->name)) << name;
               }
           }}});
}
