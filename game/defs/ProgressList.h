#pragma once

#include "game/defs/DefBadge.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefWowMoment.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{

// How far a player has come with one thing, as his saved game keeps it. A level of -1 is not owned.
template <typename T>
struct Progress
{
    using Record = T;

    bool IsOwned() const { return level >= 0; }

    DefRef<T> record;
    int level = -1;
};

struct PowerupProgress : Progress<DefPowerup>
{
    void Bind(JsonSerializer& json);

    int cards = 0;
    bool isDiscovered = false;
};

struct WowMomentProgress : Progress<DefWowMoment>
{
    void Bind(JsonSerializer& json);

    bool isDiscovered = false;
    int uses = 0;
};

struct BadgeProgress : Progress<DefBadge>
{
    void Bind(JsonSerializer& json);

    bool isDiscovered = false;
    bool isTried = false;
};

struct BuildingProgress : Progress<DefFactoryBuilding>
{
    void Bind(JsonSerializer& json);
    uint32_t GetSecondsSinceCollect(int64_t now) const { return uint32_t(now - lastCollect); }

    bool isUnlocked = true;
    bool isDiscovered = false;
    int64_t lastCollect = 0; // seconds since 1970
};

// The player's progress with all things of one kind, in the order in which he came to them.
template <typename Entry>
class ProgressList
{
public:
    using Record = typename Entry::Record;

    const Entry* Find(const Record* record) const
    {
        const auto found = std::find_if(entries.begin(), entries.end(),
                                        [record](const Entry& entry) { return record && entry.record == record; });
        return found == entries.end() ? nullptr : &*found;
    }
    Entry* Find(const Record* record) { return const_cast<Entry*>(std::as_const(*this).Find(record)); }
    Entry& FindOrAdd(const Record* record)
    {
        if (Entry* known = Find(record))
            return *known;
        Entry& entry = entries.emplace_back();
        entry.record = record;
        return entry;
    }

    int GetLevel(const Record* record) const
    {
        const Entry* entry = Find(record);
        return entry ? entry->level : -1;
    }
    void SetLevel(const Record* record, int level) { FindOrAdd(record).level = level; }
    int CountOwned() const
    {
        return int(std::count_if(entries.begin(), entries.end(), [](const Entry& entry) { return entry.IsOwned(); }));
    }

    void Clear() { entries.clear(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    void Bind(JsonSerializer& json, const char* key) // things that the game no longer has are forgotten
    {
        json.List(key, entries);
        std::erase_if(entries, [](const Entry& entry) { return !entry.record; });
    }

private:
    std::vector<Entry> entries;
};

void AddCards(ProgressList<PowerupProgress>& powerups, const DefPowerup* powerup, int count); // or takes them away

// A building that the player gets begins to fill now.
void SetBuildingLevel(ProgressList<BuildingProgress>& buildings, const DefFactoryBuilding* building, int level,
                      int64_t now);
// After the clock was set back; true when something changed.
bool ClampCollectTimes(ProgressList<BuildingProgress>& buildings, int64_t now);
}
