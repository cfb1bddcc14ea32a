#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/UnlockList.h"

namespace Tavrel
{
// The player's skins, and which ones the hero, the jetpack and the rides wear.
class Wardrobe
{
public:
    explicit Wardrobe(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<Wardrobe>& fields);

    bool IsUnlocked(const DefHeroSkin* skin) const { return heroSkins.IsUnlocked(skin); }
    bool IsUnlocked(const DefJetpackSkin* skin) const { return jetpackSkins.IsUnlocked(skin); }
    bool IsUnlocked(const DefWowSkin* skin) const { return wowSkins.IsUnlocked(skin); }
    void SetUnlocked(const DefHeroSkin* skin, bool isUnlocked);    // saves
    void SetUnlocked(const DefJetpackSkin* skin, bool isUnlocked); // saves
    void SetUnlocked(const DefWowSkin* skin, bool isUnlocked);     // saves
    void UnlockAll();
    int CountHeroSkins() const { return heroSkins.CountUnlocked(); } // that were found, without random ones
    int CountJetpackSkins() const { return jetpackSkins.CountUnlocked(); }
    bool AreGroupHeroSkinsUnlocked(const DefCharacterSkin* group) const;

    const DefHeroSkin* GetHeroSkin() const;    // the first free one when nothing is selected
    void SetHeroSkin(const DefHeroSkin* skin); // saves
    const DefHeroSkin* GetLastRandomHeroSkin() const;
    void SetLastRandomHeroSkin(const DefHeroSkin* skin) { lastRandomHeroSkin = skin; }
    void KeepLastRandomHeroSkin(const Wardrobe& old) { lastRandomHeroSkin = old.lastRandomHeroSkin; } // after a reset
    const DefHeroSkin* ResolveHeroSkin(const DefHeroSkin* skin = nullptr) const; // never the random skin itself

    const DefJetpackSkin* GetJetpackSkin() const;
    void SetJetpackSkin(const DefJetpackSkin* skin); // saves
    const DefJetpackSkin* GetLastRandomJetpackSkin() const;
    void SetLastRandomJetpackSkin(const DefJetpackSkin* skin) { lastRandomJetpackSkin = skin; }

    const DefWowSkin* GetWowSkin(const DefWowMoment* moment) const;
    void SetWowSkin(const DefWowMoment* moment, const DefWowSkin* skin); // saves; null: back to the default

    bool isRandomHeroSkinDiscovered = false;
    bool isRandomJetpackSkinDiscovered = false;

private:
    Neighbour<ProfileContext> profile;
    UnlockList<DefHeroSkin> heroSkins;
    UnlockList<DefJetpackSkin> jetpackSkins;
    UnlockList<DefWowSkin> wowSkins;
    DefRef<DefHeroSkin> heroSkin;
    int heroSkinTimes = 0; // how often the player chose one; when copies are merged, the higher count wins
    DefRef<DefHeroSkin> lastRandomHeroSkin;
    DefRef<DefJetpackSkin> jetpackSkin;
    int jetpackSkinTimes = 0;
    DefRef<DefJetpackSkin> lastRandomJetpackSkin;
    UnlockList<DefWowSkin> wornWowSkins;
};
}
