/*
 * Binds a shop item's looks and its offer conditions to their JSON keys. The item's Bind covers
 * the two condition lists, whose entries bind themselves through Condition::Bind.
 */
#include "game/defs/DefShopItem.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefShopItem::TagType> = MakeNames("tag_type_disable", "tag_type_red", "tag_type_yellow",
                                                                "tag_type_green");
template <>
inline constexpr auto NamesOf<DefShopItem::Condition::Type> = MakeNames("story_lab_reached", "offer_bought");

void DefShopItem::Condition::Bind(JsonSerializer& json)
{
    // Both references are bound whatever the type says; one that the file leaves out stays empty.
    json.Field("condition", type);
    json.Field("lab", lab);
    json.Field("offer", offer);
}

void DefShopItem::Bind(JsonSerializer& json)
{
    json.Field("title", title);
    // Thumbnail and backing have prefixed keys, so their parts are bound singly, while the icon
    // brings its keys through its own Bind.
    json.Field("thumbnail_texture", thumbnail.texture);
    json.Field("thumbnail_atlas", thumbnail.atlas);
    icon.Bind(json);
    json.Field("backing_texture", backing.texture);
    json.Field("backing_atlas", backing.atlas);
    json.Field("sprite", sprite);
    json.Field("animation", animation);
    json.Field("animation_popup", animationPopup);
    json.Field("tag_text", tagText);
    json.Field("tag_value", tagValue);
    json.Field("tag_type", tagType);
    json.Unused({"description", "item_type"}); // the price tables know the types
    json.Field("show_on_app_launch", isShownOnAppLaunch);
    json.List("enable_offer_conditions", enableOfferConditions);
    json.List("disable_offer_conditions", disableOfferConditions);
}
}
