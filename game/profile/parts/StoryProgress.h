#pragma once

#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
class DefLab;

// The player's place in the story, and the prestige: how often the story was started over.
class StoryProgress
{
public:
    static constexpr int FirstLabOfPrestige = 1; // the one before it is for beginners

    void ListFields(ProfileFields<StoryProgress>& fields);

    bool HasPassedLab(int index) const { return index < labIndex || prestige > 0; }

    int GetPrestige() const; // 0 when the game has no prestige
    void SetPrestige(int value) { prestige = value; }
    bool IsPrestigeAvailable() const;
    void BeginPrestige(); // see PlayerProfile::PrestigeReset

    void EnterNextLab();
    int GetBestPoints(const DefLab& lab) const; // all that it has, once its boss is beaten

    int labIndex = 0;                  // the lab reached; the number of labs at the end of the story
    int bestPoints = 0;                // of the runs in that lab
    bool isLabDialoguePending = false; // the map still has to show how the lab reached was opened
    bool isEndgamePopupShown = false;
    bool dropsHC = true; // runs may drop gems

private:
    int prestige = 0;
};
}
