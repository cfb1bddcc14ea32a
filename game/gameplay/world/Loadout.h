#pragma once

#include "game/defs/DefBadge.h"
#include "game/profile/parts/ControlTunings.h"
#include "game/profile/parts/SavedBags.h"

#include <map>

namespace Tavrel
{
class DefEvent;
class DefHeroSkin;
class DefJetpack;
class DefJetpackSkin;
class DefWowMoment;
class DefWowSkin;
class PlayerProfile;
struct RunRequest;

// What the player brings into a run. It stays the same until the end, even if the profile changes.
struct Loadout
{
    static Loadout Of(const PlayerProfile& profile); // chooses the skins if the player wants random ones
    void LimitTo(const RunRequest& request);         // removes what doesn't count there

    bool Has(const DefRecord* thing) const { return levels.contains(thing); }
    int GetLevel(const DefRecord* thing) const;     // -1 if it's missing
    float GetValue(const DefBadge& badge) const;    // 0 unless the hero wears it
    float GetBadgeValue(DefBadge::Type type) const; // of all badges of this type together
    int GetJetpackIndex() const;
    int GetUpgrades() const { return healthLevel + cannonLevel; }
    const DefWowSkin* GetSkin(const DefWowMoment& ride) const;

    // Equipment
    const DefJetpack* jetpack = nullptr;
    int healthLevel = 0;
    int cannonLevel = 0;
    std::map<const DefRecord*, int> levels; // of power-ups, rides, and the badges that the hero wears

    // Looks and controls
    const DefHeroSkin* heroSkin = nullptr;
    const DefJetpackSkin* jetpackSkin = nullptr;
    std::map<const DefWowMoment*, const DefWowSkin*> rideSkins;
    ControlTunings controls;

    // Progress
    int storyLab = 0;              // index of the laboratory that the player has reached
    bool hasFinishedStory = false; // at least once
    bool hasFinishedTutorial = false;
    bool dropsGems = true;

    // What can still be found today
    const DefEvent* event = nullptr;
    int eventTokens = 0;
    int stickers = 0;

    // What the last run left over for this one
    SavedBags bags;
    int coinsUntilGem = 0; // with the gemology badge; 0: not decided yet
};
}
