#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// Parts of the game that are unlocked one after another
enum class GameSection
{
    Powerups,
    Garage,
    Shop,
    XpRoad,
    Missions,
    Badges,
    Arcade,
    Factory,
    Skins,
    Endless,
    Stickers,
    Challenges
};
template <>
inline constexpr auto NamesOf<GameSection> = MakeNames("powerups", "garage", "shop", "xp_road", "missions", "badges",
                                                       "arcade", "factory", "skins", "endless", "stickers",
                                                       "challenges");
constexpr size_t GameSectionCount = 12;

// Which sections are unlocked, and which the player has already visited.
class GameSections
{
public:
    explicit GameSections(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<GameSections>& fields);

    bool IsUnlocked(GameSection section) const;
    bool IsDiscovered(GameSection section) const;
    void SetUnlocked(GameSection section, bool isUnlocked);     // saves when it changes
    void SetDiscovered(GameSection section, bool isDiscovered); // saves when it changes

private:
    struct State
    {
        void ListFields(ProfileFields<State>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        bool isUnlocked = false;
        bool isDiscovered = false;
    };

    void Change(GameSection section, bool State::*flag, bool value);

    Neighbour<ProfileContext> profile;
    std::array<State, GameSectionCount> states; // by GameSection
};
}
