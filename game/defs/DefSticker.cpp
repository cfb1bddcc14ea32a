/*
 * Binds stickers and the conditions that unlock them, and turns a condition into the message, name
 * and amount that describe it to the player. StickerUnlock::Bind also uses that description to
 * check what it has just read: an empty message means that the type lacks its reference.
 */
#include "game/defs/DefSticker.h"

#include "engine/core/Format.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefWowMoment.h"

namespace Tavrel
{
// The order must match the enum, as names go by position.
template <>
inline constexpr auto NamesOf<StickerUnlock::Type> = MakeNames("default", "enemies_defeated", "core_installed",
                                                               "powerup_upgrade", "wow_upgrade", "badge_upgrade",
                                                               "skin_hero_unlock", "skin_jetpack_unlock");
template <>
inline constexpr auto NamesOf<DefSticker::EffectTrigger> = MakeNames("set_fx_1", "set_fx_2", "set_fx_3", "set_fx_4");

void StickerUnlock::Bind(JsonSerializer& json)
{
    json.Field("unlock_method_type", type);
    json.Field("unlock_method_jetpack", jetpack);
    json.Field("unlock_method_powerup", powerup);
    json.Field("unlock_method_wow_moment", wowMoment);
    json.Field("unlock_method_badge", badge);
    json.Field("unlock_method_skin_hero", heroSkin);
    json.Field("unlock_method_skin_jetpack", jetpackSkin);
    json.Field("unlock_method_amount", amount);
    json.Field("unlock_method_name", name);
    json.Field("enemy_tag", enemyTag);
    const bool isChecked = json.IsReading() && json.GetReading() && json.GetReading()->IsStrict();
    // Comes after the fields because GetChallenge looks at the reference that belongs to the type.
    // A count of 0 will do, since the count changes only the amount and not the message.
    if (isChecked && type != Type::Default && GetChallenge(0).message.empty())
        json.GetReading()->AddFault("unlock_method_type", "lacks what the player needs");
}

StickerChallenge StickerUnlock::GetChallenge(int defeated) const
{
    // A reference that isn't set gives an empty challenge. A number of 0 leaves the amount's text
    // empty, for conditions without a level.
    const auto describe = [](std::string_view message, const auto& thing, int number = 0) {
        return thing ? StickerChallenge{message, thing->name, number ? Format("{0}", number) : ""} : StickerChallenge();
    };

    switch (type)
    {
    case Type::EnemiesDefeated:
        // Shows what is left to do: with an amount of 50 and 20 enemies defeated, the text is
        // "30".
        return enemyTag ? StickerChallenge{"STICKER_CHALLENGE_ENEMY", name, Format("{0}", amount - defeated)}
                        : StickerChallenge();
    case Type::CoreInstalled: return describe("STICKER_CHALLENGE_CORE", jetpack);
    // Levels are shown one higher than they are stored, here and in the next two cases: 2 becomes
    // "3", and 0 becomes "1" instead of an empty text.
    case Type::PowerupUpgrade: return describe("STICKER_CHALLENGE_POWERUP", powerup, amount + 1);
    case Type::WowUpgrade: return describe("STICKER_CHALLENGE_VEHICLE", wowMoment, amount + 1);
    case Type::BadgeUpgrade: return describe("STICKER_CHALLENGE_BADGE", badge, amount + 1);
    case Type::SkinHeroUnlock: return describe("STICKER_CHALLENGE_SKIN", heroSkin);
    case Type::SkinJetpackUnlock: return describe("STICKER_CHALLENGE_JETPACK", jetpackSkin);
    case Type::Default: break;
    }
    return {};
}

void DefSticker::Bind(JsonSerializer& json)
{
    json.Field("sprite", sprite);
    json.Field("skin", skin);
    json.Field("effect_trigger", effectTrigger);
    json.Field("price_tier", priceTier);
    // Uses the same serializer without a nested object, so the unlock fields lie beside the
    // sticker's own and their keys must not clash.
    unlock.Bind(json);
}

// The JSON name is also the effect's name in the layout, so a change to the table affects both.
std::string_view DefSticker::GetEffectName() const { return NameOf(effectTrigger); }

void DefStickersList::BindSettings(JsonSerializer& json) { json.Field("sticky_loot_entity", stickyLootEntity); }
}
