#include "game/defs/DefLab.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/StoryProgress.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
bool IsLocked(const char* button)
{
    auto* found = GameCore::Cast<ComponentButton>(ScreenFlow::GetInstance().FindElement(CanvasGameModes, button));
    return found && found->locked;
}

bool HasNotification(const char* mode)
{
    const Component* found = ScreenFlow::GetInstance().FindElement(CanvasGameModes, mode);
    return found && found->visible;
}
}

TEST(GameModes, OpenAsThePlayerGetsThere)
{
    Play({{0, [] { GameScreenManager::GetInstance().Open(CanvasGameModes); }},
          {30,
           []
           {
               for (const char* button : {"button_arcade", "button_endless", "button_boss_rush", "button_challenge"})
                   EXPECT_TRUE(IsLocked(button)) << button;
               EXPECT_FALSE(HasNotification("notification_endless"));
               GameScreenManager::GetInstance().GoTo(CanvasMain);
           }},
          {60,
           []
           {
               PlayerProfile& profile = *GetProfile();
               profile.sections.SetUnlocked(GameSection::Endless, true);
               profile.story.labIndex = GetDefs<DefLab>().GetStoryLabCount();
               GameScreenManager::GetInstance().Open(CanvasGameModes);
           }},
          {90, []
           {
               for (const char* button : {"button_arcade", "button_challenge"})
                   EXPECT_TRUE(IsLocked(button)) << button;
               for (const char* button : {"button_endless", "button_boss_rush"})
                   EXPECT_FALSE(IsLocked(button)) << button;
               EXPECT_TRUE(HasNotification("notification_endless"));
           }}});
}
