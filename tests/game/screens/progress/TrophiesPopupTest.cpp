#include "engine/ui/components/ComponentText.h"
#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/MenuRequest.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
std::string GetShownTrophy()
{
    const auto* name =
        GameCore::Cast<ComponentText>(ScreenFlow::GetInstance().FindElement(PopupTrophies, "trophy_name"));
    return name ? std::string(name->text->View()) : "no such element";
}
}

TEST(TrophiesPopup, ShowsTheOneAskedForOnceAndThenTheFirstThatIsWon)
{
    const auto open = [] { GameScreenManager::GetInstance().Open(PopupTrophies); };
    const MenuScript script = {
        {0,
         [&open]
         {
             GetProfile()->identity.trophies.Set(GetDefs<DefTrophy>().FindById("missions_10"), true);
             MenuRequest::GetInstance().trophy = "coins_5000";
             open();
         }},
        {10,
         []
         {
             EXPECT_EQ(GetShownTrophy(), "Golden Bottle");
             GameScreenManager::GetInstance().Close(PopupTrophies);
         }},
        {30, open},
        {40, [] { EXPECT_EQ(GetShownTrophy(), "Thumb"); }},
    };
    Play(script);
}
