#pragma once

#include "game/defs/DefSkin.h"
#include "game/profile/PlayerProfile.h"

#include <optional>
#include <vector>

namespace Tavrel
{
// One page of the skins screen, for heroes or for jetpacks: its filters, and the skin that is being tried on
class SkinPage
{
public:
    enum class Locks
    {
        Locked,
        Unlocked
    };
    struct Kind; // the differences between skins of heroes and of jetpacks
    static const Kind Heroes;
    static const Kind Jetpacks;
    static constexpr int SkinsForRandomOne = 5; // with this many of his own, the player can also choose a random one

    explicit SkinPage(const Kind& kind) : kind(kind) {}

    const char* GetName() const; // as in the names of the layout's elements and triggers
    std::vector<const DefSkin*> FindListed() const;
    bool IsOwned(const DefSkin& skin) const;
    bool IsWorn(const DefSkin& skin) const { return GetWorn() == &skin; }
    const DefSkin* GetWorn() const;
    bool IsDailyLoginReward(const DefSkin& skin) const;
    bool IsFromEvent(const DefSkin& skin) const;

    const DefSkin* GetSelected() const { return selected; }
    void Select(std::string_view id); // an unknown id selects nothing
    void ClearSelection() { selected = nullptr; }
    bool WearSelected(); // false if the player doesn't own it

    // Filters. Choosing the same one again switches it off.
    void Toggle(DefCharacterSkin::Character value) { Toggle(character, value); }
    void Toggle(SkinRarity value) { Toggle(rarity, value); }
    void Toggle(Locks value) { Toggle(locks, value); }
    void ClearFilters();
    bool Shows(DefCharacterSkin::Character value) const { return !character || character == value; }
    bool Shows(SkinRarity value) const { return !rarity || rarity == value; }
    bool Shows(Locks value) const { return !locks || locks == value; }

private:
    template <typename T>
    static void Toggle(std::optional<T>& filter, T value)
    {
        filter = filter == value ? std::nullopt : std::optional(value);
    }
    bool PassesFilters(const DefSkin& skin) const;

    const Kind& kind;
    const DefSkin* selected = nullptr;
    std::optional<DefCharacterSkin::Character> character;
    std::optional<SkinRarity> rarity;
    std::optional<Locks> locks;
};
}
