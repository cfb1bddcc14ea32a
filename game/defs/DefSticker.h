#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// What a screen tells the player to do for a sticker: the message is a key of the text tables, and so is the name
// that it mentions.
struct StickerChallenge
{
    std::string_view message; // empty when there is nothing to tell
    AsciiString name;
    AsciiString amount;
};

// What the player must have done before a sticker can be bought. Each type uses some of the fields.
struct StickerUnlock
{
    enum class Type
    {
        Default,
        EnemiesDefeated,
        CoreInstalled,
        PowerupUpgrade,
        WowUpgrade,
        BadgeUpgrade,
        SkinHeroUnlock,
        SkinJetpackUnlock
    };
    void Bind(JsonSerializer& json);
    StickerChallenge GetChallenge(int defeated) const; // enemies with the tag, so far

    Type type = Type::Default;
    DefRef<DefJetpack> jetpack;
    DefRef<DefPowerup> powerup;
    DefRef<DefWowMoment> wowMoment;
    DefRef<DefBadge> badge;
    DefRef<DefHeroSkin> heroSkin;
    DefRef<DefJetpackSkin> jetpackSkin;
    int amount = 0;   // of enemies, or the level
    AsciiString name; // of the enemies, a key of the text tables
    DefRef<DefEnemyTag> enemyTag;
};

class DefSticker : public DefRecord
{
public:
    enum class EffectTrigger
    {
        SetFx1,
        SetFx2,
        SetFx3,
        SetFx4
    };

    void Bind(JsonSerializer& json) override;
    std::string_view GetEffectName() const; // as the sticker's screen element calls it

    DefRef<DefSprite> sprite;
    AsciiString skin;
    EffectTrigger effectTrigger = EffectTrigger::SetFx1;
    int priceTier = 0; // see MetaTables::GetStickerPrice
    StickerUnlock unlock;
};

class DefStickersList : public DefList<DefSticker>
{
public:
    DefRef<DefEntity> stickyLootEntity; // carries stickers in a run

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefSticker>
{
    using Type = DefStickersList;
};
}
