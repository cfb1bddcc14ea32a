/*
 * Stores which collectibles of one kind are unlocked, as a list of references with a flag. Set is
 * the way in for single changes, and SetAll and Merge go through it when they unlock, which keeps
 * one entry per record and the order of finding. Records that are free from the start are answered
 * by IsUnlocked without an entry, so code that walks the list won't meet them unless they were set
 * explicitly.
 */
#pragma once

#include "game/defs/DefCollection.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSticker.h"
#include "game/defs/DefWowMoment.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// The key of a collectible in saved games
template <typename T>
inline constexpr const char* UnlockKey = nullptr;
// A type without its own line keeps the null key, so a new kind needs one before its entries can
// be saved.
template <>
inline constexpr const char* UnlockKey<DefSticker> = "sticker";
template <>
inline constexpr const char* UnlockKey<DefTrophy> = "trophy";
template <>
inline constexpr const char* UnlockKey<DefAvatar> = "avatar";
template <>
inline constexpr const char* UnlockKey<DefHeroSkin> = "hero_skin";
template <>
inline constexpr const char* UnlockKey<DefJetpackSkin> = "jetpack_skin";
template <>
inline constexpr const char* UnlockKey<DefWowSkin> = "wow_skin";

// Everybody has these from the start, without an entry in the list.
template <typename T>
bool IsFree(const T& record)
{
    // Checked when compiling: a type without this member simply has no free records.
    if constexpr (requires { record.isUnlockedByDefault; })
        return record.isUnlockedByDefault;
    else
        return false;
}

// The collectibles of one kind that the player has, in the order in which they were found.
template <typename T>
class UnlockList
{
public:
    struct Entry
    {
        void Bind(JsonSerializer& json)
        {
            json.Field(UnlockKey<T>, record);
            json.Field("unlocked", isUnlocked);
        }

        DefRef<T> record;
        bool isUnlocked = false;
    };

    bool IsUnlocked(const T* record) const
    {
        // Null gives false and a free record true, whatever the list says.
        if (!record || IsFree(*record))
            return record != nullptr;
        const auto found = Find(record);
        return found != entries.end() && found->isUnlocked;
    }

    void Set(const T* record, bool isUnlocked)
    {
        if (!record)
            return;
        const auto found = Find(record);
        // Find gives a const iterator, so its position is used to reach the entry for writing. A
        // new record goes to the end.
        Entry& entry = found == entries.end() ? entries.emplace_back() : entries[size_t(found - entries.begin())];
        entry.record = record;
        entry.isUnlocked = isUnlocked;
    }

    void SetAll(bool isUnlocked)
    {
        // Locking keeps the entries and their order. Unlocking skips what is unlocked already, so
        // free records get no needless entry.
        if (!isUnlocked)
            for (Entry& entry : entries)
                entry.isUnlocked = false;
        else
            for (const T& record : GetDefs<T>())
                if (!IsUnlocked(&record))
                    Set(&record, true);
    }

    void Merge(const UnlockList& other, const MergeTerms&) // unlocked when either list says so
    {
        for (const Entry& entry : other)
            if (entry.isUnlocked || Find(entry.record.Get()) == entries.end())
                Set(entry.record.Get(), entry.isUnlocked);
    }

    int CountUnlocked() const // without random skins
    {
        return int(std::count_if(entries.begin(), entries.end(),
                                 [](const Entry& entry) { return entry.isUnlocked && !entry.record->isRandom; }));
    }

    template <typename Predicate>
    void RemoveIf(Predicate isUnwanted)
    {
        std::erase_if(entries, [&](const Entry& entry) { return isUnwanted(*entry.record); });
    }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    void Bind(JsonSerializer& json, const char* key) // drops what is no longer in the content
    {
        json.List(key, entries);
        // Has to follow the reading at once: CountUnlocked and RemoveIf use the record without a
        // check for null.
        std::erase_if(entries, [](const Entry& entry) { return !entry.record; });
    }

private:
    auto Find(const T* record) const
    {
        return std::find_if(entries.begin(), entries.end(),
                            [record](const Entry& entry) { return entry.record == record; });
    }

    std::vector<Entry> entries;
};
}
