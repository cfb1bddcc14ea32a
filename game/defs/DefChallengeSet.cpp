/*
 * Binds a challenge set to JSON; challenges and dialogues are parallel arrays of the same fixed
 * size, ChallengesPerSet.
 */
#include "game/defs/DefChallengeSet.h"

namespace Tavrel
{
void DefChallengeSet::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("name", name);
    json.Field("story_lab_idx", storyLabIndex);
    json.List("challenges", challenges, "value");
    json.List("dialogues", dialogues, "value");
    json.Field("set_dialogue", setDialogue);
    json.Field("reward", reward);
}
}
