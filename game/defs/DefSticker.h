#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// What the player has to do for a sticker. The message and the name in it are keys in the text tables.
struct StickerChallenge
{
    std::string_view message; // empty when there is nothing to do
    AsciiString name;
    AsciiString amount;
};

// What the player has to do before a sticker can be bought. Each type uses some of the fields.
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
    StickerChallenge GetChallenge(int defeated) const; // the number of defeated enemies with the tag

    Type type = Type::Default;
    DefRef<DefJetpack> jetpack;
    DefRef<DefPowerup> powerup;
    DefRef<DefWowMoment> wowMoment;
    DefRef<DefBadge> badge;
    DefRef<DefHeroSkin> heroSkin;
    DefRef<DefJetpackSkin> jetpackSkin;
    int amount = 0;   // number of enemies, or a level
    AsciiString name; // the enemies' name, a key in the text tables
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
    std::string_view GetEffectName() const; // in the sticker's layout

    DefRef<DefSprite> sprite;
    AsciiString skin;
    EffectTrigger effectTrigger = EffectTrigger::SetFx1;
    int priceTier = 0; // see MetaTables::GetStickerPrice
    StickerUnlock unlock;
};

class DefStickersList : public DefList<DefSticker>
{
public:
    DefRef<DefEntity> stickyLootEntity; // drops stickies in a run

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefSticker>
{
    using Type = DefStickersList;
};
}
