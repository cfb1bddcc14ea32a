/*
 * Condenses the player's profile into the fixed set of things that one run works with, and answers
 * questions about it. Of reads the profile once and makes the random choices of skins there, so
 * they hold for the whole loadout. LimitTo then strikes out what doesn't count in the requested
 * kind of run, and has to come after Of, which builds a full loadout. Most getters rest on the map
 * of levels, where a missing key means that the player goes without the thing, while 0 is a real
 * level.
 */
#include "game/gameplay/world/Loadout.h"

#include "engine/core/Random.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/world/RunRequest.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"

namespace Tavrel
{
namespace
{
// The chosen skin; for the random one, any other that the player owns.
template <typename Skin>
const Skin* DrawRandom(const Skin* chosen, const Wardrobe& wardrobe)
{
    if (!chosen || !chosen->isRandom)
        return chosen;
    std::vector<const Skin*> owned;
    for (const Skin& each : GetDefs<Skin>())
        if (!each.isRandom && wardrobe.IsUnlocked(&each))
            owned.push_back(&each);
    // If nothing else is owned, the random entry itself comes back, so a caller can still receive
    // a skin with isRandom set.
    return owned.empty() ? chosen : owned[Random::GetGlobal().NextBelow(uint32_t(owned.size()))];
}

// A negative level means not owned and adds no key, so Has stays false for it. Level 0 does add
// one.
template <typename T>
void AddLevels(std::map<const DefRecord*, int>& levels, const auto& owned)
{
    for (const T& each : GetDefs<T>())
        if (const int level = owned.GetLevel(&each); level >= 0)
            levels[&each] = level;
}
}

Loadout Loadout::Of(const PlayerProfile& profile)
{
    Loadout result;
    result.jetpack = profile.jetpacks.GetSelected();
    result.healthLevel = profile.jetpacks.GetHealthLevel();
    result.cannonLevel = profile.jetpacks.GetCannonLevel();
    AddLevels<DefPowerup>(result.levels, profile.powerups);
    AddLevels<DefWowMoment>(result.levels, profile.wowMoments);
    // A badge must be both unlocked and equipped to get a key, which is why Has can stand for
    // wearing it.
    for (const DefBadge& badge : GetDefs<DefBadge>())
        if (profile.badges.IsUnlocked(&badge) && profile.badges.IsEquipped(&badge))
            result.levels[&badge] = profile.badges.GetLevel(&badge);

    result.jetpackSkin = DrawRandom(profile.wardrobe.GetJetpackSkin(), profile.wardrobe);
    result.heroSkin = DrawRandom(profile.wardrobe.GetHeroSkin(), profile.wardrobe);
    for (const DefWowMoment& ride : GetDefs<DefWowMoment>())
        result.rideSkins[&ride] = profile.wardrobe.GetWowSkin(&ride);
    result.controls = profile.controls;

    result.storyLab = profile.story.labIndex;
    result.hasFinishedStory = profile.story.GetPrestige() > 0;
    result.hasFinishedTutorial = profile.isOnboardingFinished;
    result.dropsGems = profile.story.dropsHC;

    // GetCurrent fills the supply as well, so it must run before the tokens are read.
    Seasons::Supply supply;
    result.event = profile.seasons.GetCurrent(&supply);
    result.eventTokens = supply.available;
    result.stickers = GetMetaTables()->stickiesPerDay - profile.materials.GetDailyStickies();
    result.bags = profile.bags;
    result.coinsUntilGem = profile.badges.GetCoinsUntilGem();
    return result;
}

void Loadout::LimitTo(const RunRequest& request)
{
    // The keys are of several record types, so a lookup among the badges tells which ones to drop.
    // Power-ups and rides stay.
    if (!request.IsInLab())
        std::erase_if(levels, [](const auto& each) { return GetDefs<DefBadge>().Find(each.first->GetGuid()); });
    if (!request.IsStoryRun())
        healthLevel = cannonLevel = 0;
}

int Loadout::GetLevel(const DefRecord* thing) const
{
    const auto found = levels.find(thing);
    return found == levels.end() ? -1 : found->second;
}

int Loadout::GetJetpackIndex() const
{
    const int index = GetDefs<DefJetpack>().IndexOf(jetpack);
    return index < 0 ? 1 : index;
}

const DefWowSkin* Loadout::GetSkin(const DefWowMoment& ride) const
{
    const auto found = rideSkins.find(&ride);
    return found == rideSkins.end() ? ride.defaultSkin.Get() : found->second;
}

float Loadout::GetValue(const DefBadge& badge) const
{
    // Without the check, a badge that isn't worn would be drawn with level -1. The generator takes
    // part in each call, so keep the result where one value has to last.
    return Has(&badge) ? badge.DrawValue(GetLevel(&badge), Random::GetGlobal()) : 0;
}

float Loadout::GetBadgeValue(DefBadge::Type type) const
{
    float sum = 0;
    for (const DefBadge& badge : GetDefs<DefBadge>())
        if (badge.type == type)
            sum += GetValue(badge);
    return sum;
}
}
