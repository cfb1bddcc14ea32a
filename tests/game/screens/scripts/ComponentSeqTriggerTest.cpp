/*
 * Gives a trigger component different texts, sets its run flag and checks whether a sequence
 * starts. Only a prefix followed by the guid of a known sequence may start one.
 */
#include "game/screens/scripts/ComponentSeqTrigger.h"

#include "game/screens/scripts/GameCommandRunner.h"
#include "tests/engine/ui/InterfaceFixture.h"
#include "tests/support/TestGame.h"

using namespace Tavrel;

class SeqTrigger : public InterfaceFixture
{
protected:
    const std::unique_ptr<GameContent> content = LoadProjectContent();
    PlayersCloud cloud;
    PlayedGame game;
};

TEST_F(SeqTrigger, StartsTheSequenceWhoseGuidEndsItsText)
{
    auto& trigger =
        *ShowContents("<component type='ComponentSeqTrigger' Id='go'/>").FindComponent<ComponentSeqTrigger>("go");
    const AsciiString guid = GetDefs<DefSeqTrigger>().appStart->GetGuid().ToString();
    // The guid alone, an unknown guid and a text without one must start nothing. The flag must be
    // cleared in each case, so that a bad text isn't tried again and again.
    for (const auto& [text, isStarted] : {std::pair{"start:" + std::string(guid.View()), true},
                                          {std::string(guid.View()), false},
                                          {"start:00000000-0000-0000-0000-000000000001", false},
                                          {"start", false}})
    {
        GameCommandRunner runner;
        trigger.sequenceTrigger = AsciiString(text);
        trigger.run = true;
        EXPECT_EQ(runner.IsRunning(), isStarted) << text;
        EXPECT_FALSE(trigger.run);
    }
}
