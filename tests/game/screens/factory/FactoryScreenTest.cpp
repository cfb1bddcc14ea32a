/*
 * Accepts a factory quest and presses its claim button three times: while it runs, once it is
 * done, and again after it was paid. Only the second press may count. Checks come ten frames after
 * a press, which gives the screen time to react.
 */
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Factory.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

using namespace Tavrel;

TEST(FactoryScreen, PaysForAQuestOnceItIsDone)
{
    const auto claim = [] { Press(CanvasFactory, "button_quest_claim"); };
    const auto countDone = [] { return GetProfile()->factory.quests.timesDone; };
    Play({{0,
           []
           {
               OpenEverything(*GetProfile());
               GetProfile()->factory.quests.Ensure();
               GetProfile()->factory.quests.Accept(0);
               Screens().Open(CanvasFactory);
           }},
          {60, claim},
          {70,
           [=]
           {
               EXPECT_EQ(countDone(), 0) << "it takes hours";
               // Setting the hours to 0 after the quest was accepted ends it without a wait, since
               // its length is taken from the tables when it is claimed.
               for (FactoryQuestMeta& quest : GetMetaTables()->factoryQuests)
                   quest.hours = 0;
               claim();
           }},
          {80,
           [=]
           {
               EXPECT_EQ(countDone(), 1);
               const RewardBundle* paid = RewardQueue::GetInstance()->GetFirst();
               ASSERT_TRUE(paid);
               EXPECT_EQ(paid->source, RewardSource::FactoryQuest);
               claim();
           }},
          {90, [=] { EXPECT_EQ(countDone(), 1) << "nothing is running any more"; }}});
}
