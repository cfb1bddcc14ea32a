#pragma once

#include "game/defs/MetaRows.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/FactoryEvents.h"
#include "game/profile/parts/FactoryQuests.h"
#include "game/profile/parts/ProgressList.h"

namespace Tavrel
{
struct BuildingProgress : Progress<DefFactoryBuilding>
{
    void ListFields(ProfileFields<BuildingProgress>& fields);
    void Bind(JsonSerializer& json) { BindFields(*this, json); }

    bool isUnlocked = true;
    bool isDiscovered = false;
    int64_t lastCollect = 0; // seconds since 1970
};

// A building's current level, and what the next one costs
struct BuildingUpgrade
{
    bool CanBuy() const { return next && hasLevel && hasMoney; }

    const FactoryBuildingMeta* meta = nullptr;
    int level = -1; // from 0
    const FactoryBuildingMeta::Level* now = nullptr;
    const FactoryBuildingMeta::Level* next = nullptr; // null at the highest level
    bool hasLevel = false;                            // the player has reached the level that this needs
    bool hasMoney = false;
};

// The factory's buildings, quests and events. Buildings produce over time until the player collects.
class Factory
{
public:
    Factory(ProfileContext& profile, const Wallet& wallet, const Experience& experience, const GameSections& sections);
    void ListFields(ProfileFields<Factory>& fields);

    static bool IsDisabled(); // the game has none

    int GetLevel(const DefFactoryBuilding* building) const { return buildings.GetLevel(building); } // -1: not owned
    void SetLevel(const DefFactoryBuilding* building, int level); // a new building starts producing now
    BuildingUpgrade GetUpgrade(const DefFactoryBuilding* building) const;
    bool IsUnlocked(const DefFactoryBuilding* building) const;
    void SetUnlocked(const DefFactoryBuilding* building, bool isUnlocked);

    void Collect(const DefFactoryBuilding* building);
    void SetCollectTime(const DefFactoryBuilding* building, int64_t time);
    int64_t SecondsSinceCollect(const DefFactoryBuilding* building) const;
    int GetStock(const DefFactoryBuilding* building) const;
    int64_t SecondsUntilFull(const DefFactoryBuilding* building) const;
    int64_t SecondsUntilFullByName(std::string_view id) const;

    bool HasNews() const;
    void FixClocks(); // forgets times in the future; saves when something changes
    void BeginPrestige();

    FactoryQuests quests;
    FactoryEvents events;

private:
    bool HasNews(const BuildingProgress& building) const;

    Neighbour<ProfileContext> profile;
    Neighbour<const Wallet> wallet;
    Neighbour<const Experience> experience;
    Neighbour<const GameSections> sections;
    ProgressList<BuildingProgress> buildings;
};
}
