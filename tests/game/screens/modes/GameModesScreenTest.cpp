/*
 * Checks two screens against the player's progress. The first test opens the game modes with a new
 * profile and again with an advanced one, and looks at the locks and the notification. The second
 * one opens the boss rush three times and follows the picture on its third gift as the player
 * comes to own what it holds. Both leave the screen before they open it again, so that it is built
 * from the changed profile.
 */
#include "engine/ui/components/ComponentTexture.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Gives false as well when there is no such button, so a false result alone doesn't prove that the
// button is there.
bool IsLocked(const char* button)
{
    auto* found = GameCore::Cast<ComponentButton>(ScreenFlow::GetInstance().FindElement(CanvasGameModes, button));
    return found && found->locked;
}

// Looks at the element's own flag, without regard to its parents.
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
               // Opens the endless section and puts the player behind the last story lab. Of the
               // four modes, endless and boss rush must then be open, while arcade and challenges
               // stay locked.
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
               // The notification was hidden while the mode was locked and appears now that it is
               // open.
               EXPECT_TRUE(HasNotification("notification_endless"));
           }}});
}

TEST(BossRush, ShowsWhatItsGiftsStillBring)
{
    const auto open = [] { Screens().Open(CanvasBossRush); };
    // Going to the main screen is part of the check, because the next step opens the boss rush
    // again and expects the next picture.
    const auto expectAndLeave = [](const AsciiString& picture)
    {
        const auto* shown = GameCore::Cast<ComponentTexture>(
            ScreenFlow::GetInstance().FindElement(CanvasBossRush, "button_reward_3.reward_icon"));
        ASSERT_TRUE(shown);
        EXPECT_EQ(*shown->texture, picture);
        Screens().Open(CanvasMain);
    };
    // Index 2 is the third reward, the one button_reward_3 shows. It is read inside the steps,
    // while the game with its definitions is running.
    const auto getLooks = []() -> const LookReward& { return GetDefs<DefBossRushBoss>().rewards[2]; };
    Play({{0, open},
          {30,
           [&]
           {
               // The gift shows its jetpack skin first, its avatar once the skin is owned, and
               // coins when both are. Each step therefore checks the picture before it unlocks the
               // thing.
               const DefJetpackSkin* skin = getLooks().jetpackSkins.front().Get();
               expectAndLeave(skin->icon.texture);
               GetProfile()->wardrobe.SetUnlocked(skin, true);
           }},
          {60, open},
          {90,
           [&]
           {
               const DefAvatar* avatar = getLooks().avatars.front().Get();
               expectAndLeave(avatar->icon.texture);
               GetProfile()->identity.avatars.Set(avatar, true);
           }},
          {120, open},
          {150, [&] { expectAndLeave("icon_coin_big.tex"); }}});
}
