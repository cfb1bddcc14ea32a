#include "game/defs/DefDialogue.h"
#include "game/screens/story/DialoguePopup.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

// Figures that aren't loaded yet would appear some frames after the panel with their words.
TEST(Dialogue, HasItsSpeakersReadyWhenItOpens)
{
    const DefDialogue* dialogue = nullptr;
    Play({{0,
           [&]
           {
               dialogue = GetDefs<DefDialogue>().GetNearest(0);
               DialoguePopup::Play(*dialogue);
           }},
          {20, [&]
           {
               ASSERT_TRUE(GameScreenManager::GetInstance().GetTopPopup());
               for (const DefDialogue::Line& said : dialogue->lines)
                   EXPECT_TRUE(BundleFigure::Get(ScreenBase::GetHeroFigure(said.speaker.Get()))->IsLoaded());
           }}});
}
