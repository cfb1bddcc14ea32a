#pragma once

#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// How far the player has come in the story, and how often he has begun it again: his prestige.
class StoryProgress
{
public:
    void ListFields(ProfileFields<StoryProgress>& fields);

    bool HasPassedLab(int index) const { return index < labIndex || prestige > 0; }

    int GetPrestige() const; // 0 in a game without it
    void SetPrestige(int value) { prestige = value; }
    bool IsPrestigeAvailable() const;
    void BeginPrestige(); // see PlayerProfile::PrestigeReset

    int labIndex = 0; // the laboratory that the player has reached; one more than there are at the end
    bool isLabDialoguePending = true;
    bool isEndgamePopupShown = false;
    bool dropsHC = true; // runs may drop gems

private:
    int prestige = 0;
};
}
