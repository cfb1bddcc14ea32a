/*
 * Holds how far the player is in the story and moves it on: to the next lab, or back to an early
 * one with a higher prestige. The lab and its best points form one value that is set and merged
 * together. A lab index equal to the number of story labs means that the story is finished, which
 * opens the prestige.
 */
#include "game/profile/parts/StoryProgress.h"

#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"

#include <tuple>
#include <utility>

namespace Tavrel
{
void StoryProgress::ListFields(ProfileFields<StoryProgress>& fields)
{
    fields.Add("story_lab_idx", &StoryProgress::labIndex, Merge::Together);
    fields.Add("story_lab_best_points", &StoryProgress::bestPoints, Merge::Together);
    fields.MergeTogether(
        [](StoryProgress& own, const StoryProgress& other, const MergeTerms& terms)
        {
            // Points only count in the laboratory where they were made.
            const std::pair place(own.labIndex, own.bestPoints), otherPlace(other.labIndex, other.bestPoints);
            // Pairs compare the lab first: lab 3 with 10 points beats lab 2 with 900. With
            // terms.prestige above 0 the other place is taken even if it is lower.
            if (terms.prestige > 0 || (terms.prestige == 0 && otherPlace > place))
                std::tie(own.labIndex, own.bestPoints) = otherPlace;
        });
    fields.Add("pending_lab_dialogue_previous_update", &StoryProgress::isLabDialoguePending, Merge::Larger);
    fields.Add("endgame_popup_shown", &StoryProgress::isEndgamePopupShown, Merge::OfLeader);
    fields.Add("spawn_loot_hc", &StoryProgress::dropsHC, Merge::OfLeader);
    fields.Add("prestige", &StoryProgress::prestige, Merge::Larger);
    // The count itself is allowed, as it marks the end of the story.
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
    // The old points belong to the lab just left.
    bestPoints = 0;
    isLabDialoguePending = true;
}

int StoryProgress::GetBestPoints(const DefLab& lab) const
{
    return GetDefs<DefLab>().IndexOfStoryLab(&lab) < labIndex ? lab.bossKudos : bestPoints;
}

void StoryProgress::BeginPrestige()
{
    ++prestige;
    labIndex = FirstLabOfPrestige;
    bestPoints = 0;
    dropsHC = true;
    isEndgamePopupShown = false;
    isLabDialoguePending = false;
}
}
