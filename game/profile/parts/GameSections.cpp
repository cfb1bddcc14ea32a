/*
 * Keeps an unlocked and a discovered flag per section, in an array indexed by the enum value. Both
 * setters go through Change, which asks the profile for a save. Section values outside the array
 * read as false and are ignored on writing.
 */
#include "game/profile/parts/GameSections.h"

#include "game/defs/DefGameMode.h"

#include <utility>

namespace Tavrel
{
void GameSections::State::ListFields(ProfileFields<State>& fields)
{
    fields.Add("unlocked", &State::isUnlocked, Merge::Larger);
    fields.Add("discovered", &State::isDiscovered, Merge::Larger);
}

void GameSections::ListFields(ProfileFields<GameSections>& fields)
{
    fields.Add("sections", &GameSections::states, Merge::ByField, PlacesByName<GameSection>("id"));
}

bool GameSections::IsUnlocked(GameSection section) const
{
    // Badges and Arcade also need the arcade switch of the game mode; with it off they read as
    // locked while their stored flag stays as it was.
    const bool needsArcade = section == GameSection::Badges || section == GameSection::Arcade;
    return size_t(section) < states.size() && states[size_t(section)].isUnlocked &&
           (!needsArcade || GetDefs<DefGameMode>().isArcadeEnabled);
}

bool GameSections::IsDiscovered(GameSection section) const
{
    return size_t(section) < states.size() && states[size_t(section)].isDiscovered;
}

void GameSections::SetUnlocked(GameSection section, bool isUnlocked)
{
    Change(section, &State::isUnlocked, isUnlocked);
}

void GameSections::SetDiscovered(GameSection section, bool isDiscovered)
{
    Change(section, &State::isDiscovered, isDiscovered);
}

void GameSections::Change(GameSection section, bool State::*flag, bool value)
{
    // exchange stores the value and returns the old one, so setting true over true saves nothing.
    if (size_t(section) < states.size() && std::exchange(states[size_t(section)].*flag, value) != value)
        profile->RequestSave();
}
}
