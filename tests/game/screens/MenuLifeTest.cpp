#include "engine/ui/components/ComponentText.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveTrouble.h"
#include "game/screens/base/InfoPopup.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
GameScreenManager& Screens() { return GameScreenManager::GetInstance(); }

std::string GetText(ScreenId screen, const char* element)
{
    const Component* value = ScreenFlow::GetInstance().FindElement(screen, element);
    return value ? std::string(static_cast<const ComponentText*>(value)->text->View()) : "";
}

std::string GetCoinsOnBar() { return GetText(BarMain, "user_currency_coins.user_currency_value"); }

int GetAlpha(ScreenId screen)
{
    const Component* layout = ScreenFlow::GetInstance().GetLayout(screen);
    const Component* frame = layout ? layout->FindChild("frame") : nullptr;
    return frame && layout->IsEnabled() ? static_cast<const ComponentVisual*>(frame)->colour->Alpha() : 0;
}
}

TEST(MenuLife, CoinsReachTheirPurseOneAfterAnother)
{
    Play({{0, [] { GetProfile()->AddCurrency(Currency::Coins, 800, EarnReason::EndRace); }},
          {10, [] { EXPECT_EQ(GetCoinsOnBar(), "0"); }},
          {36, [] { EXPECT_NE(GetCoinsOnBar(), "800"); }},
          {80, [] { EXPECT_EQ(GetCoinsOnBar(), "800"); }}});
}

TEST(MenuLife, NobodySeesHalfOfTwoScreens)
{
    MenuScript script{{0, [] { Screens().Open(CanvasShop); }},
                      {60, []
                       {
                           EXPECT_EQ(GetAlpha(CanvasShop), 255);
                           EXPECT_EQ(GetAlpha(CanvasMain), 0);
                       }}};
    for (int frame = 1; frame < 40; ++frame)
        script[frame] = [] { EXPECT_TRUE(GetAlpha(CanvasMain) == 0 || GetAlpha(CanvasShop) == 0); };
    Play(script);
}

TEST(MenuLife, BackKeyClosesTheBoxOnTopAlone)
{
    Play({{0, [] { Screens().Open(PopupSettings); }},
          {30,
           []
           {
               InfoPopup::Request& request = InfoPopup::NewRequest();
               request.canBeClosed = true;
               Screens().Open(PopupInfo);
           }},
          {60, [] { Screens().HandleBackKey(); }},
          {90, []
           {
               EXPECT_FALSE(Screens().IsOpenOrPending(PopupInfo));
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupSettings));
           }}});
}

TEST(MenuLife, BackButtonClosesWhatWasOpenedLast)
{
    Play({{0, [] { Screens().Open(PopupSettings); }},
          {30, [] { Screens().Open(PopupSettingsLanguage); }},
          {60, [] { Screens().GoBack(); }},
          {90, []
           {
               EXPECT_FALSE(Screens().IsOpenOrPending(PopupSettingsLanguage));
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupSettings));
           }}});
}

TEST(MenuLife, TellsOfADamagedGameOnce)
{
    Play({{0,
           []
           {
               ReportSaveTrouble(SaveTrouble::Kind::GoesOn, "slot.bad1");
               ReportSaveTrouble(SaveTrouble::Kind::GoesOn, "slot.bad1");
           }},
          {20,
           []
           {
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupInfo));
               Screens().Close(PopupInfo);
           }},
          {60, [] { EXPECT_FALSE(Screens().IsOpenOrPending(PopupInfo)); }}});
}
