#pragma once

#include "game/profile/PlayerProfile.h"

#include <optional>
#include <vector>

namespace Tavrel
{
// One page of the skins screen, for heroes or for jetpacks: the skins that pass its filters, and the one that is tried
// on.
class SkinPage
{
public:
    enum class Locks
    {
        Locked,
        Unlocked
    };
    struct Kind; // what heroes' skins and jetpacks' differ in
    static const Kind Heroes;
    static const Kind Jetpacks;
    static constexpr int SkinsForRandomOne = 5; // of the player's own; then there is one that changes by itself

    explicit SkinPage(const Kind& kind) : kind(kind) {}

    const char* GetName() const; // in the elements and triggers of the layout
    std::vector<const DefSkin*> FindListed() const;
    bool IsOwned(const DefSkin& skin) const;
    bool IsWorn(const DefSkin& skin) const { return GetWorn() == &skin; }
    const DefSkin* GetWorn() const;
    bool IsDailyLoginReward(const DefSkin& skin) const;
    bool IsFromEvent(const DefSkin& skin) const;

    const DefSkin* GetSelected() const { return selected; }
    void Select(std::string_view id); // one that there isn't: none
    void ClearSelection() { selected = nullptr; }
    bool WearSelected(); // false when it isn't the player's

    // Filters; the same choice again takes it back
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
