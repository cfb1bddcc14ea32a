#include "game/profile/parts/StoryProgress.h"

#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"

namespace Tavrel
{
void StoryProgress::ListFields(ProfileFields<StoryProgress>& fields)
{
    fields.Add("story_lab_idx", &StoryProgress::labIndex, Merge::LargerOfPrestige);
    fields.Add("story_lab_best_points", &StoryProgress::bestPoints, Merge::OfLeader);
    fields.Add("pending_lab_dialogue_previous_update", &StoryProgress::isLabDialoguePending, Merge::Larger);
    fields.Add("endgame_popup_shown", &StoryProgress::isEndgamePopupShown, Merge::OfLeader);
    fields.Add("spawn_loot_hc", &StoryProgress::dropsHC, Merge::OfLeader);
    fields.Add("prestige", &StoryProgress::prestige, Merge::Larger);
    if (fields.IsReading())
        labIndex = std::clamp(labIndex, 0, GetDefs<DefLab>().GetStoryLabCount());
}

int StoryProgress::GetPrestige() const { return GameProperties::Get().hasPrestige ? prestige : 0; }

bool StoryProgress::IsPrestigeAvailable() const
{
    return GameProperties::Get().hasPrestige && labIndex >= GetDefs<DefLab>().GetStoryLabCount();
}

void StoryProgress::EnterNextLab()
{
    ++labIndex;
    bestPoints = 0;
    isLabDialoguePending = true;
}

void StoryProgress::BeginPrestige()
{
    ++prestige;
    labIndex = 1;
    bestPoints = 0;
    dropsHC = true;
    isEndgamePopupShown = false;
}
}
