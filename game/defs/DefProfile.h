/*
 * Holds a player's starting progress as a record, and a list class that adds references to two of
 * these profiles. The DefListOf specialisation at the end ties the two together.
 */
#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// What a new player begins with.
class DefProfile : public DefRecord
{
public:
    template <typename T>
    struct StartLevel // level -1: not owned
    {
        void Bind(JsonSerializer& json);

        DefRef<T> record;
        // An entry without "upgrade" counts as level 0, which is owned, unlike -1.
        int level = 0;
        bool isUnlocked = true; // for buildings only
    };

    void Bind(JsonSerializer& json) override;
    int GetStoryLabIndex() const; // clamped to the labs that exist

    int numUnlockedJetpacks = 0;
    int numPurchasedJetpacks = 0;
    DefRef<DefJetpack> selectedJetpack;
    int healthLevel = 0;
    int cannonLevel = 0;
    std::vector<StartLevel<DefPowerup>> powerups;
    std::vector<StartLevel<DefWowMoment>> wowMoments;
    std::vector<StartLevel<DefBadge>> badges;
    std::vector<StartLevel<DefFactoryBuilding>> factoryBuildings;
    bool hasDiscoveredFactoryEvent = false;
    int coins = 0;
    int hc = 0;
    int xp = 0;
    int energy = 0;
    int storyLabIndex = 0;
    int kudos = 0;
    DefRef<DefSeqTrigger> checkpoint;
    bool isSaveAllowed = false;
    std::vector<DefRef<DefSeqTrigger>> achievedCheckpoints;
};

class DefProfilesList : public DefList<DefProfile>
{
public:
    DefRef<DefProfile> startProfile;
    DefRef<DefProfile> appClipProfile;

private:
    void BindSettings(JsonSerializer& json) override;
};
// Makes DefProfilesList the list type for DefProfile. It has to be seen before code uses
// DefListOf<DefProfile>, or that code would get the general template.
template <>
struct DefListOf<DefProfile>
{
    using Type = DefProfilesList;
};
}
