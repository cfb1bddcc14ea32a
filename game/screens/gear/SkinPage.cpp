/*
 * Answers for one page of the skins screen which skins to list, which one is selected, owned or
 * worn, and where a skin comes from. What differs between heroes and jetpacks lies in a Kind table
 * of functions, so the methods themselves are shared. Filters and selection live in the page,
 * while ownership and the worn skin are read from the profile on each call; trying a skin on
 * changes nothing in the profile until WearSelected.
 */
#include "game/screens/gear/SkinPage.h"

#include "game/defs/MetaTables.h"
#include "game/profile/parts/Wardrobe.h"

namespace Tavrel
{
namespace
{
template <typename T>
std::vector<const DefSkin*> GetAll()
{
    std::vector<const DefSkin*> skins;
    for (const T& skin : GetDefs<T>())
        skins.push_back(&skin);
    return skins;
}

// These casts are unchecked, so a skin must come from the list of the same kind: a jetpack passed
// to the heroes' table would be read as the wrong type.
const DefHeroSkin* AsHeroSkin(const DefSkin& skin) { return static_cast<const DefHeroSkin*>(&skin); }
const DefJetpackSkin* AsJetpackSkin(const DefSkin& skin) { return static_cast<const DefJetpackSkin*>(&skin); }
}

struct SkinPage::Kind
{
    const char* name;
    RewardType reward;
    SkinGetBy lastEvent; // the last of the ways to get a skin that are events
    std::vector<const DefSkin*> (*getAll)();
    const DefSkin* (*getWorn)(const PlayerProfile& profile);
    void (*wear)(PlayerProfile& profile, const DefSkin& skin);
    bool (*isUnlocked)(const PlayerProfile& profile, const DefSkin& skin);
    int (*countUnlocked)(const PlayerProfile& profile);
    const DefCharacterSkin* (*getCharacter)(const DefSkin& skin);
};

const SkinPage::Kind SkinPage::Heroes = {
    "hero",
    RewardType::SkinHero,
    SkinGetBy::StickerAlbum,
    GetAll<DefHeroSkin>,
    [](const PlayerProfile& profile) -> const DefSkin* { return profile.wardrobe.GetHeroSkin(); },
    [](PlayerProfile& profile, const DefSkin& skin) { profile.wardrobe.SetHeroSkin(AsHeroSkin(skin)); },
    [](const PlayerProfile& profile, const DefSkin& skin) { return profile.wardrobe.IsUnlocked(AsHeroSkin(skin)); },
    [](const PlayerProfile& profile) { return profile.wardrobe.CountHeroSkins(); },
    [](const DefSkin& skin) { return AsHeroSkin(skin)->character.Get(); },
};

const SkinPage::Kind SkinPage::Jetpacks = {
    "jetpack",
    RewardType::SkinJetpack,
    SkinGetBy::BossRush,
    GetAll<DefJetpackSkin>,
    [](const PlayerProfile& profile) -> const DefSkin* { return profile.wardrobe.GetJetpackSkin(); },
    [](PlayerProfile& profile, const DefSkin& skin) { profile.wardrobe.SetJetpackSkin(AsJetpackSkin(skin)); },
    [](const PlayerProfile& profile, const DefSkin& skin) { return profile.wardrobe.IsUnlocked(AsJetpackSkin(skin)); },
    [](const PlayerProfile& profile) { return profile.wardrobe.CountJetpackSkins(); },
    [](const DefSkin&) -> const DefCharacterSkin* { return nullptr; },
};

const char* SkinPage::GetName() const { return kind.name; }

std::vector<const DefSkin*> SkinPage::FindListed() const
{
    std::vector<const DefSkin*> skins = kind.getAll();
    std::erase_if(skins, [this](const DefSkin* skin) { return !skin->isReleased || !PassesFilters(*skin); });
    return skins;
}

// The random skin isn't matched by character or rarity. It is listed when the player may use it
// and no character, rarity or Locked filter is on.
bool SkinPage::PassesFilters(const DefSkin& skin) const
{
    const bool isOwned = IsOwned(skin);
    if (skin.isRandom)
        return isOwned && !character && !rarity && locks != Locks::Locked;
    const DefCharacterSkin* owner = kind.getCharacter(skin);
    // Characters past Dorsk and rarities past Legendary can't be filtered for, so such skins pass
    // whichever character or rarity is chosen.
    const bool isAnyones = !owner || owner->filter > DefCharacterSkin::Character::Dorsk;
    const bool hasRarity = skin.rarity <= SkinRarity::Legendary;
    return (isAnyones || Shows(owner->filter)) && (!hasRarity || Shows(skin.rarity)) &&
           Shows(isOwned ? Locks::Unlocked : Locks::Locked);
}

// The random skin depends on a count: with 4 unlocked skins of this kind it is closed, with 5 it
// is open.
bool SkinPage::IsOwned(const DefSkin& skin) const
{
    const PlayerProfile& profile = *GetProfile();
    return skin.isRandom ? kind.countUnlocked(profile) >= SkinsForRandomOne : kind.isUnlocked(profile, skin);
}

const DefSkin* SkinPage::GetWorn() const { return kind.getWorn(*GetProfile()); }

bool SkinPage::IsDailyLoginReward(const DefSkin& skin) const
{
    return skin.getBy == SkinGetBy::DailyLogin && GetMetaTables()->HasDailyLoginReward(kind.reward, skin.GetId());
}

// Relies on the order of SkinGetBy: the ways from SeasonEvent to the kind's lastEvent, both
// included, count as events.
bool SkinPage::IsFromEvent(const DefSkin& skin) const
{
    return skin.getBy >= SkinGetBy::SeasonEvent && skin.getBy <= kind.lastEvent;
}

// The id is looked up in the whole kind, so a skin hidden by the filters can be selected too.
void SkinPage::Select(std::string_view id)
{
    selected = nullptr;
    for (const DefSkin* skin : kind.getAll())
        if (skin->GetId() == id)
            selected = skin;
}

bool SkinPage::WearSelected()
{
    if (!selected || !IsOwned(*selected))
        return false;
    kind.wear(*GetProfile(), *selected);
    return true;
}

void SkinPage::ClearFilters()
{
    character.reset();
    rarity.reset();
    locks.reset();
}
}
