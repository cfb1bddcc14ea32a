/*
 * Binds avatars, trophies and sticker albums to JSON. An album holds its pages as a nested list,
 * and each page refers to a template that gives the basic layout. GetSlotPosition brings the two
 * together, so a page's stickers can be moved without changing the template.
 */
#include "game/defs/DefCollection.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefAvatar::UnlockMethod> = MakeNames("prestige", "event", "season_event");

void DefAvatar::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    icon.Bind(json);
    json.Field("unlocked_by_default", isUnlockedByDefault);
    json.Field("hidden_until_owned", isHiddenUntilOwned);
    json.Field("unlock_method", unlockMethod);
    json.Field("unlock_message", unlockMessage);
    // The event icon needs keys of its own, since icon.Bind has taken the common ones in this
    // object.
    json.Field("event_icon_texture", eventIcon.texture);
    json.Field("event_icon_atlas", eventIcon.atlas);
}

void DefAvatarsList::BindSettings(JsonSerializer& json) { json.Field("default_avatar", defaultAvatar); }

void DefTrophy::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("desc", description);
    json.Field("desc_locked", hint);
    icon.Bind(json);
    // Only the texture has a locked variant; there is no separate atlas for it.
    json.Field("icon_texture_locked", lockedTexture);
    json.Field("spine_atlas", spineAtlas);
    json.Field("spine_skel", spineSkeleton);
    json.Field("spine_anim", spineAnim);
    json.Unused({"ui_handle"});
    json.Field("achievement", achievement);
}

void DefAlbumPageTemplate::Slot::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Unused({"sticker_test"});
    json.Field("position", position);
}

void DefAlbumPageTemplate::Bind(JsonSerializer& json) { json.List("sticker_slot_templates", slots); }

void DefAlbumPage::Slot::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Field("sticker", sticker);
    json.Field("offset_position", offset);
    json.Field("scale", scale);
    json.Field("number_position", numberPosition);
    json.Field("price_position", pricePosition);
    json.Field("button_size", buttonSize);
}

void DefAlbumPage::Bind(JsonSerializer& json)
{
    json.Field("released", isReleased);
    json.Field("album_page_template", pageTemplate);
    json.List("sticker_slots", slots);
}

Vector2 DefAlbumPage::GetSlotPosition(size_t slot) const
{
    // Slots are matched by index, not by id, so their order in the page must follow the
    // template's. The page may have more slots than its template, or no template at all; both
    // cases give 0,0. Otherwise a template position of 100,50 and an offset of 5,-10 give 105,40.
    if (!pageTemplate || slot >= slots.size() || slot >= pageTemplate->slots.size())
        return {};
    return pageTemplate->slots[slot].position + slots[slot].offset;
}

void DefAlbum::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("name", name);
    json.Field("story_lab_idx", storyLabIndex);
    // The pages are records inside the album's own object, not a file of their own.
    pages.Bind(json, "pages");
}
}
