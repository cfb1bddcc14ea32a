#include "game/defs/DefWave.h"

#include "game/defs/DefEntity.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <set>

using namespace Tavrel;

// While no enemy lives, the next one comes at once, and everything that would have come before it comes with it.
TEST(DefWave, KeepsNoHazardsWaitingForItsFirstEnemy)
{
    const auto content = LoadProjectContent();
    for (const DefWave& wave : GetDefs<DefWave>())
    {
        const auto isEnemy = [](const WaveCustomVisualElement& element) { return bool(element.entity->health); };
        float firstEnemy = -1;
        for (const WaveCustomVisualElement& element : wave.elementsCustomVisual)
            if (element.entity && isEnemy(element) && (firstEnemy < 0 || element.x < firstEnemy))
                firstEnemy = element.x;
        std::set<float> hazards;
        for (const WaveCustomVisualElement& element : wave.elementsCustomVisual)
            if (element.entity && !isEnemy(element) && element.x < firstEnemy)
                hazards.insert(element.x);
        EXPECT_LE(hazards.size(), 1u) << wave.GetId() << " brings them to the same place";
    }
}
