/*
 * Fills the settings of the workers from JSON and then tidies the lists of animations. The work is
 * done in a single pass: plain values, tags, collision groups, effects and animation names are
 * bound first, and the clean-up follows once both lists are there.
 */
#include "game/defs/WorkerSettings.h"

namespace Tavrel
{
void WorkerSettings::Bind(JsonSerializer& json)
{
    // The quoted keys belong to the data files, so renaming a member must leave its key alone.
    json.Field("coward_perc", cowardPercent);
    json.Field("run_time_min", runTimeMin);
    json.Field("run_time_max", runTimeMax);
    json.Field("stumble_amount", stumbleAmount);
    json.Field("knocked_amount", knockedAmount);
    json.Field("trampled_amount", trampledAmount);
    json.Field("ground_offset", groundOffset);
    json.Field("ground_amplitude", groundAmplitude);
    json.Field("hero_near_distance", heroNearDistance);
    json.Field("obstacles_distance", obstaclesDistance);
    json.References("obstacles_tags", obstaclesTags, "guid");
    json.References("collision_group_high_five", highFiveGroups, "group");
    json.Field("effect_high_five", effectHighFive);
    json.Field("effect_bounce", effectBounce);
    json.Field("anim_walk", animWalk);
    json.Field("anim_run", animRun);
    // This key and the next have no "anim_" in front, unlike their neighbours.
    json.Field("dead_first_front", animDeadFirstFront);
    json.Field("dead_first_back", animDeadFirstBack);
    json.Field("anim_lie_face_down", animLieFaceDown);
    json.Field("anim_lie_face_up", animLieFaceUp);
    json.Field("anim_slide_face_down", animSlideFaceDown);
    json.Field("anim_slide_face_up", animSlideFaceUp);
    json.Field("anim_frightened", animFrightened);
    json.Field("anim_react", animReact);
    json.Field("anim_electrified", animElectrified);
    json.Field("anim_burned", animBurned);
    json.Field("anim_frozen", animFrozen);
    json.Field("anim_warned", animWarned);
    json.List("anims_idle", animsIdle, "name");
    json.List("anims_bounce", animsBounce, "name");
    // Must come after both lists are bound. A list of "a", "" and "b" shrinks to two names, so
    // positions may differ from those in the data, and a list can end up empty.
    for (auto* anims : {&animsIdle, &animsBounce})
        std::erase_if(*anims, [](const AsciiString& name) { return name.IsEmpty(); });
}
}
