#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// Things to collect and show: avatars, trophies and sticker albums.

class DefAvatar : public DefRecord
{
public:
    enum class UnlockMethod
    {
        Prestige,
        Event,
        SeasonEvent
    };

    void Bind(JsonSerializer& json) override;

    AsciiString name;
    Picture icon;
    bool isUnlockedByDefault = false;
    bool isHiddenUntilOwned = false;
    UnlockMethod unlockMethod = UnlockMethod::Prestige;
    AsciiString unlockMessage;
    Picture eventIcon;
};

class DefAvatarsList : public DefList<DefAvatar>
{
public:
    DefRef<DefAvatar> defaultAvatar;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefAvatar>
{
    using Type = DefAvatarsList;
};

class DefTrophy : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    AsciiString name;
    AsciiString description;
    AsciiString hint; // how to get it; may be empty
    Picture icon;
    AsciiString lockedTexture; // replaces the icon's until then; may be empty
    AsciiString spineAtlas;
    AsciiString spineSkeleton;
    AsciiString spineAnim;
    DefRef<DefAchievement> achievement; // the achievement that gives it
};

// The layout of the slots on a page.
class DefAlbumPageTemplate : public DefRecord
{
public:
    struct Slot
    {
        void Bind(JsonSerializer& json);

        AsciiString id = "slot";
        Vector2 position;
    };

    void Bind(JsonSerializer& json) override;

    std::vector<Slot> slots;
};

class DefAlbumPage : public DefRecord
{
public:
    struct Slot
    {
        void Bind(JsonSerializer& json);

        AsciiString id = "slot";
        DefRef<DefSticker> sticker;
        Vector2 offset; // from the position in the template
        float scale = 1;
        Vector2 numberPosition;
        Vector2 pricePosition;
        Vector2 buttonSize{115, 115};
    };

    void Bind(JsonSerializer& json) override;
    Vector2 GetSlotPosition(size_t slot) const; // 0,0 for unknown slots

    bool isReleased = false;
    DefRef<DefAlbumPageTemplate> pageTemplate;
    std::vector<Slot> slots;
};

class DefAlbum : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    bool isEnabled = true;
    AsciiString name;
    int storyLabIndex = 0; // unlocked after this lab
    DefList<DefAlbumPage> pages;
};
}
