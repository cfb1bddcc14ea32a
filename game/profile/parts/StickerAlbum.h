#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/UnlockList.h"

namespace Tavrel
{
class DefEnemyTag;
class PlayerProfile;

struct AlbumCount
{
    int unlocked = 0;
    int total = 0;
};

// The player's stickers, and the defeated enemies that some of them require.
class StickerAlbum
{
public:
    explicit StickerAlbum(const PlayerProfile& profile) : profile(profile) {}
    void ListFields(ProfileFields<StickerAlbum>& fields);

    // Stickers can require things from all over the profile, besides their price.
    bool IsUnlockConditionMet(const DefSticker* sticker, bool reportsFaults = false) const;

    int GetEnemyKills(const DefEnemyTag* tag) const;
    void AddEnemyKills(const DefEnemyTag* tag, int amount);
    bool IsEnemyTagTracked(const DefEnemyTag* tag) const; // some sticker requires it

    AlbumCount Count(const DefAlbum& album) const;
    AlbumCount Count(const DefAlbumPage& page) const;
    bool IsAvailable(const DefAlbum& album) const;
    bool IsComplete() const;                  // all albums
    const DefHeroSkin* GetNextReward() const; // for all albums; null once the player has it
    const DefHeroSkin* GetDueReward() const { return IsComplete() ? GetNextReward() : nullptr; }

    UnlockList<DefSticker> stickers;
    int lastLabChecked = 0; // for new albums
    bool isNotificationPending = false;

private:
    struct EnemyKills
    {
        void ListFields(ProfileFields<EnemyKills>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        AsciiString tag;
        int amount = 0;
    };

    template <typename Function>
    bool AnyAvailable(Function test) const;

    Neighbour<const PlayerProfile> profile;
    std::vector<EnemyKills> enemyKills;
};
}
