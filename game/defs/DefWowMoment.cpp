#include "game/defs/DefWowMoment.h"

#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"

namespace Tavrel
{
void VerticalLimits::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("ceiling_height", ceilingHeight);
    json.Field("ground_height", groundHeight);
    json.Field("camera_move_dir_vert_edge_distance", cameraEdge);
    json.Field("camera_speed_factor", cameraSpeed);
    json.Field("camera_inertia", cameraInertia);
    json.Field("camera_height_factor", cameraHeight);
}

void DefWowMoment::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    json.Field("description", description);
    icon.Bind(json);
    json.Field("duration", duration);
    json.Field("extra_duration_per_upgrade", extraDurationPerUpgrade);
    json.Field("time_damage", timeDamage);
    json.Field("time_after_finish", timeAfterFinish);
    json.Field("kudos_perc", kudosPercent);
    json.Field("kudos_factor", kudosFactor);
    json.Field("extra_kudos_factor", extraKudosFactor);
    json.Field("coins_factor", coinsFactor);
    json.Field("extra_coins_factor", extraCoinsFactor);
    json.Field("default_skin", defaultSkin);
    json.Field("vertical_limits", verticalLimits);
    json.Object("collisions", [this](JsonSerializer& inner) { inner.Field("object_collisions", hasObjectCollisions); });
    json.List("displays", displays, "value");
}

void DefWowMomentsList::BindSettings(JsonSerializer& json) { json.Field("get_wow_gffx", startGFFX); }

void DefWowSkin::Sprite::Bind(JsonSerializer& json)
{
    json.Field("character", character);
    json.Field("sprite", sprite);
}

void DefWowSkin::Bind(JsonSerializer& json)
{
    json.Field("unlocked_by_default", isUnlockedByDefault);
    json.Field("released", isReleased);
    json.Field("wow_moment", wowMoment);
    json.Field("vehicle", vehicle);
    json.Field("music", music);
    json.Field("background", background);
    json.Field("clear_background_begin", clearsBackgroundAtBegin);
    json.Field("clear_background_end", clearsBackgroundAtEnd);
    json.Field("name", name);
    json.Unused({"description"}); // the ride's is shown
    json.Field("icon", icon.texture);
    json.Field("atlas", icon.atlas);
    json.Field("icon_gallery", iconGallery.texture);
    json.Field("atlas_gallery", iconGallery.atlas);
    json.Field("icon_health", iconHealth.texture);
    json.Field("atlas_health", iconHealth.atlas);
    json.References("wave_families", waveFamilies, "id");
    json.Field("footsteps", footsteps);
    json.List("sprites", sprites);
}

const DefSprite* DefWowSkin::GetSpriteForCharacter(const DefCharacterSkin* character) const
{
    for (const Sprite& entry : sprites)
        if (character && entry.character == character)
            return entry.sprite.Get();
    return nullptr;
}
}
