/*
 * Follows one laboratory to the figures, pictures and sounds that a run in it needs, and looks for
 * a known example of each.
 */
#include "game/gameplay/world/RunContent.h"

#include "game/defs/DefLab.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameContent.h"
#include "tests/support/CompiledRecords.h"

#include <gmock/gmock.h>

using namespace Tavrel;

TEST(RunContent, IsAllThatALaboratoryLeadsTo)
{
    const CompiledRecords records;
    const GameContent game;
    RunContent content;
    content.Add(GetDefs<DefLab>().FindById("bottling_hall"));
    // Sprites come as definitions, so their file names are collected for a comparison by text, and
    // a failure then lists all that were found.
    std::vector<AsciiString> figures;
    for (const DefSprite* sprite : content.GetSprites())
        figures.push_back(sprite->filename);
    EXPECT_THAT(figures, testing::Contains("skeletons/glover")); // found through waves, entities and behaviours
    EXPECT_THAT(content.GetPictures(), testing::Contains("backgrounds/hall_1.etc"));
    EXPECT_THAT(content.GetSounds(), testing::Contains("enemy_pop_1"));
}
