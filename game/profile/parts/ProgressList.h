/*
 * Stores progress per content record in a flat list, where a missing entry means the same as a
 * default one. Reads go through Get, which adds nothing, and SetLevel goes through FindOrAdd.
 * Look-ups are linear, Bind loads and writes the list, and Merge joins in another copy of it.
 */
#pragma once

#include "game/defs/MaxUpgradeLevel.h"
#include "game/profile/parts/ProfileFields.h"

#include <utility>

namespace Tavrel
{
// The player's progress with one thing. Level -1: not owned.
template <typename T>
struct Progress
{
    using Record = T;

    bool IsOwned() const { return level >= 0; }

    DefRef<T> record;
    int level = -1;
};

// The player's progress with all things of one kind, in the order in which they were found.
template <typename Entry>
class ProgressList
{
public:
    using Record = typename Entry::Record;

    const Entry* Find(const Record* record) const
    {
        // A null record matches no entry, so Get(nullptr) gives the empty one.
        const auto found = std::find_if(entries.begin(), entries.end(),
                                        [record](const Entry& entry) { return record && entry.record == record; });
        return found == entries.end() ? nullptr : &*found;
    }
    Entry* Find(const Record* record) { return const_cast<Entry*>(std::as_const(*this).Find(record)); }
    const Entry& Get(const Record* record) const // empty for what the player doesn't have
    {
        static const Entry none;
        const Entry* entry = Find(record);
        return entry ? *entry : none;
    }
    Entry& FindOrAdd(const Record* record)
    {
        // The returned reference lasts only until the next entry is added, as the vector may move.
        // A null record is never found and would add another empty entry on each call, so check
        // for it first, as SetLevel does.
        if (Entry* known = Find(record))
            return *known;
        Entry& entry = entries.emplace_back();
        entry.record = record;
        return entry;
    }

    int GetLevel(const Record* record) const { return Get(record).level; }
    void SetLevel(const Record* record, int level)
    {
        if (record)
            FindOrAdd(record).level = level;
    }
    int CountOwned() const
    {
        return int(std::count_if(entries.begin(), entries.end(), [](const Entry& entry) { return entry.IsOwned(); }));
    }
    void UnlockAll() // only affects things in the list
    {
        for (Entry& entry : entries)
            entry.level = std::max(entry.level, 0);
    }

    void Clear() { entries.clear(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    void Bind(JsonSerializer& json, const char* key) // drops what is no longer in the content
    {
        json.List(key, entries);
        // Runs after the list is read, when references to removed content have come out empty.
        std::erase_if(entries, [](const Entry& entry) { return !entry.record; });
        for (Entry& entry : entries)
            entry.level = std::clamp(entry.level, -1, MaxUpgradeLevel);
    }
    void Merge(const ProgressList& others, const MergeTerms& terms)
    {
        // Entries that both copies have are merged field by field; the rest are appended whole, so
        // our own order stays as it is.
        for (const Entry& other : others)
            if (Entry* known = Find(other.record.Get()))
                MergeFields(*known, other, terms);
            else
                entries.push_back(other);
    }

private:
    std::vector<Entry> entries;
};
}
