#include "game/defs/DefSticker.h"

namespace Tavrel
{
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
}

void DefSticker::Bind(JsonSerializer& json)
{
    json.Field("sprite", sprite);
    json.Field("skin", skin);
    json.Field("effect_trigger", effectTrigger);
    json.Field("price_tier", priceTier);
    unlock.Bind(json);
}

std::string_view DefSticker::GetEffectName() const { return NameOf(effectTrigger); }

void DefStickersList::BindSettings(JsonSerializer& json) { json.Field("sticky_loot_entity", stickyLootEntity); }
}
