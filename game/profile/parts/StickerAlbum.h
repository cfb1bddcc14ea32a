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

// The stickers that the player has, and the enemies he has defeated for them.
class StickerAlbum
{
public:
    explicit StickerAlbum(const PlayerProfile& profile) : profile(profile) {}
    void ListFields(ProfileFields<StickerAlbum>& fields);

    // What a sticker asks for besides its price: things from all over the profile
    bool IsUnlockConditionMet(const DefSticker* sticker, bool reportsFaults = false) const;
    bool HasAffordable() const;

    int GetEnemyKills(const DefEnemyTag* tag) const;
    void AddEnemyKills(const DefEnemyTag* tag, int amount);
    bool IsEnemyTagTracked(const DefEnemyTag* tag) const; // some sticker asks for it

    AlbumCount Count(const DefAlbum& album) const;
    AlbumCount Count(const DefAlbumPage& page) const;
    bool IsAvailable(const DefAlbum& album) const;
    bool IsPageComplete(const DefAlbumPage& page) const;
    bool IsComplete() const;                 // all albums
    const DefHeroSkin* GetDueReward() const; // null unless all is complete and the skin still missing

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
