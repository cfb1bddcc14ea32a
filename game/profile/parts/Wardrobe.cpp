/*
 * Decides which skins are worn and records the player's choices. Choosing a hero or jetpack skin
 * stores it, raises its counter and asks for a save; the counters later decide which of two
 * profile copies wins a merge. The getters fall back to a default when nothing is stored. Unlocked
 * and worn skins are separate state: the setters take a skin whether or not it is unlocked.
 */
#include "game/profile/parts/Wardrobe.h"

namespace Tavrel
{
namespace
{
// The skin to wear while nothing is chosen
template <typename T>
const T* GetFirstSkin()
{
    // A random skin only stands for another one, so it can't be the fallback itself.
    for (const T& skin : GetDefs<T>())
        if (skin.isUnlockedByDefault && !skin.isRandom)
            return &skin;
    return GetDefs<T>().GetNearest(0);
}

// With 3 choices here and 5 there, the other skin is taken and the count becomes 5. A tie keeps
// the own skin. An empty other skin hands over its count but leaves the own skin in place.
template <typename T>
void TakeLatestChoice(DefRef<T>& skin, int& times, const DefRef<T>& otherSkin, int otherTimes)
{
    if (otherTimes <= times)
        return;
    times = otherTimes;
    if (otherSkin)
        skin = otherSkin;
}
}

void Wardrobe::ListFields(ProfileFields<Wardrobe>& fields)
{
    // A skin and its count have to be merged as a pair, which the function at the end does. Merged
    // one by one, a skin could end up with the count of the other copy.
    fields.Add("hero_skin", &Wardrobe::heroSkin, Merge::Together);
    fields.Add("hero_skin_times", &Wardrobe::heroSkinTimes, Merge::Together);
    fields.Add("last_random_hero_skin", &Wardrobe::lastRandomHeroSkin, Merge::Local);
    fields.Add("hero_skins", &Wardrobe::heroSkins, Merge::Joined);
    fields.Add("jetpack_skin", &Wardrobe::jetpackSkin, Merge::Together);
    fields.Add("jetpack_skin_times", &Wardrobe::jetpackSkinTimes, Merge::Together);
    fields.Add("last_random_jetpack_skin", &Wardrobe::lastRandomJetpackSkin, Merge::Local);
    fields.Add("jetpack_skins", &Wardrobe::jetpackSkins, Merge::Joined);
    fields.Add("unlocked_wow_skins", &Wardrobe::wowSkins, Merge::Joined);
    fields.Add("equipped_wow_skins", &Wardrobe::wornWowSkins, Merge::Local);
    fields.Add("random_hero_skin_discovered", &Wardrobe::isRandomHeroSkinDiscovered, Merge::Local);
    fields.Add("random_jetpack_skin_discovered", &Wardrobe::isRandomJetpackSkinDiscovered, Merge::Local);
    fields.MergeTogether(
        [](Wardrobe& own, const Wardrobe& other, const MergeTerms&)
        {
            TakeLatestChoice(own.heroSkin, own.heroSkinTimes, other.heroSkin, other.heroSkinTimes);
            TakeLatestChoice(own.jetpackSkin, own.jetpackSkinTimes, other.jetpackSkin, other.jetpackSkinTimes);
        });
}

void Wardrobe::SetUnlocked(const DefHeroSkin* skin, bool isUnlocked)
{
    heroSkins.Set(skin, isUnlocked);
    profile->RequestSave();
}

void Wardrobe::SetUnlocked(const DefJetpackSkin* skin, bool isUnlocked)
{
    jetpackSkins.Set(skin, isUnlocked);
    profile->RequestSave();
}

void Wardrobe::SetUnlocked(const DefWowSkin* skin, bool isUnlocked)
{
    wowSkins.Set(skin, isUnlocked);
    profile->RequestSave();
}

// Asks for no save itself, unlike SetUnlocked.
void Wardrobe::UnlockAll()
{
    heroSkins.SetAll(true);
    jetpackSkins.SetAll(true);
    wowSkins.SetAll(true);
}

// False for a null group. A group that no skin belongs to counts as complete.
bool Wardrobe::AreGroupHeroSkinsUnlocked(const DefCharacterSkin* group) const
{
    for (const DefHeroSkin& skin : GetDefs<DefHeroSkin>())
        if (skin.character == group && !IsUnlocked(&skin))
            return false;
    return group != nullptr;
}

const DefHeroSkin* Wardrobe::GetHeroSkin() const { return heroSkin ? heroSkin.Get() : GetFirstSkin<DefHeroSkin>(); }

void Wardrobe::SetHeroSkin(const DefHeroSkin* skin)
{
    if (!skin)
        return;
    heroSkin = skin;
    ++heroSkinTimes;
    profile->RequestSave();
}

const DefHeroSkin* Wardrobe::GetLastRandomHeroSkin() const
{
    // The remembered skin can be locked again by now, for instance when KeepLastRandomHeroSkin
    // carried it over a reset.
    return IsUnlocked(lastRandomHeroSkin.Get()) ? lastRandomHeroSkin.Get() : nullptr;
}

const DefHeroSkin* Wardrobe::ResolveHeroSkin(const DefHeroSkin* skin) const
{
    skin = skin ? skin : GetHeroSkin();
    if (!skin || !skin->isRandom)
        return skin;
    const DefHeroSkin* last = GetLastRandomHeroSkin();
    return last ? last : GetFirstSkin<DefHeroSkin>();
}

const DefJetpackSkin* Wardrobe::GetJetpackSkin() const
{
    return jetpackSkin ? jetpackSkin.Get() : GetFirstSkin<DefJetpackSkin>();
}

void Wardrobe::SetJetpackSkin(const DefJetpackSkin* skin)
{
    if (!skin)
        return;
    jetpackSkin = skin;
    ++jetpackSkinTimes;
    profile->RequestSave();
}

const DefJetpackSkin* Wardrobe::GetLastRandomJetpackSkin() const
{
    return IsUnlocked(lastRandomJetpackSkin.Get()) ? lastRandomJetpackSkin.Get() : nullptr;
}

const DefWowSkin* Wardrobe::GetWowSkin(const DefWowMoment* moment) const
{
    for (const auto& entry : wornWowSkins)
        if (moment && entry.record->wowMoment == moment)
            return entry.record.Get();
    return moment ? moment->defaultSkin.Get() : nullptr;
}

void Wardrobe::SetWowSkin(const DefWowMoment* moment, const DefWowSkin* skin)
{
    if (!moment)
        return;
    // Removing the old skin first keeps at most one per moment; with two, GetWowSkin would return
    // whichever comes first in the list.
    wornWowSkins.RemoveIf([moment](const DefWowSkin& worn) { return worn.wowMoment == moment; });
    wornWowSkins.Set(skin, true);
    profile->RequestSave();
}
}
