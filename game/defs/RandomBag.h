#pragma once

#include "engine/core/Random.h"
#include "game/defs/DefRef.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace Tavrel
{
class JsonSerializer;

// The saved state of an entry in a bag.
struct SavedBagEntry
{
    AsciiString name; // the guid of a record
    float startWeight = 1;
    float weight = 1;
    bool wasPicked = false;
    bool wasPickedInPass = false;

    void Bind(JsonSerializer& json);
    bool operator==(const SavedBagEntry&) const = default;
};
using SavedBag = std::vector<SavedBagEntry>;

// Whether both have the same entries, in any order.
bool HasSameEntries(const SavedBag& a, const SavedBag& b);

// Weighted random picks. Entries that weren't picked yet come first, nothing comes twice in a row if avoidable, and
// each pick makes an entry less likely.
template <typename T>
class RandomBag
{
public:
    void Reset() { *this = {}; }
    void Add(T value, AsciiString name, float weight)
    {
        entries.push_back({std::move(value), {std::move(name), weight, weight}});
    }
    bool IsEmpty() const { return entries.empty(); }

    std::optional<T> Draw(const std::vector<T>& excluded = {}, Random& random = Random::GetGlobal())
    {
        const bool hasPass =
            std::any_of(entries.begin(), entries.end(), [](const Entry& entry) { return entry.state.wasPickedInPass; });
        std::optional<T> drawn = hasPass ? Draw(excluded, random, true) : std::nullopt;
        return drawn ? drawn : Draw(excluded, random, false);
    }

    SavedBag Save() const
    {
        SavedBag saved;
        for (const Entry& entry : entries)
            saved.push_back(entry.state);
        return saved;
    }

    // Continues a saved bag. If the entries have changed since, only what was picked in the current pass is restored.
    void Restore(const SavedBag& saved)
    {
        const bool isSame = HasSameEntries(Save(), saved);
        std::vector<Entry> restored;
        for (const SavedBagEntry& state : saved)
        {
            const auto entry = std::find_if(entries.begin(), entries.end(),
                                            [&](const Entry& each) { return each.state.name == state.name; });
            if (entry == entries.end())
                continue;
            if (isSame)
            {
                restored.push_back({std::move(entry->value), state});
                entries.erase(entry);
            }
            else
                entry->state.wasPickedInPass = state.wasPickedInPass;
        }
        if (isSame)
            entries = std::move(restored);
        last = std::nullopt;
    }

private:
    struct Entry
    {
        T value;
        SavedBagEntry state;
    };

    std::optional<T> Draw(const std::vector<T>& excluded, Random& random, bool isFreshOnly)
    {
        if (!isFreshOnly)
            RaiseWeights();
        std::vector<size_t> candidates;
        const auto collect = [&](bool mayRepeat)
        {
            for (size_t i = 0; i < entries.size(); ++i)
                if ((mayRepeat || entries.size() == 1 || last != i) &&
                    !(isFreshOnly && entries[i].state.wasPickedInPass) &&
                    std::find(excluded.begin(), excluded.end(), entries[i].value) == excluded.end())
                    candidates.push_back(i);
        };
        collect(false);
        if (candidates.empty() && !isFreshOnly)
            collect(true);
        if (candidates.empty())
            return std::nullopt;
        return Pick(ChooseByWeight(candidates, random));
    }

    size_t ChooseByWeight(const std::vector<size_t>& candidates, Random& random) const
    {
        float total = 0;
        for (const size_t i : candidates)
            total += entries[i].state.weight;
        float left = random.NextBetween(0.0f, total);
        for (const size_t i : candidates)
            if ((left -= entries[i].state.weight) < 0)
                return i;
        return candidates.back();
    }

    T Pick(size_t index)
    {
        Entry& entry = entries[index];
        entry.state.wasPicked = entry.state.wasPickedInPass = true;
        entry.state.weight *= 0.5f;
        last = index;
        return entry.value;
    }

    // Once all were picked, scales the weights so that the most likely entry has its original weight again.
    void RaiseWeights()
    {
        float most = 0;
        for (const Entry& entry : entries)
        {
            if (!entry.state.wasPicked)
                return;
            most = std::max(most, entry.state.weight);
        }
        for (Entry& entry : entries)
            if (most > 0)
                entry.state.weight = entry.state.startWeight * entry.state.weight / most;
    }

    std::vector<Entry> entries;
    std::optional<size_t> last;
};
}
