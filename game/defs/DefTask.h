#pragma once

#include "game/defs/DefList.h"
#include "game/defs/DefVariable.h"

namespace Tavrel
{
enum class TaskKind
{
    None = -1,
    Die,
    SpineEvent,
    SetSpriteScale,
    Move,
    MoveAccel,
    MovePath,
    MoveInput,
    MoveTeleport,
    PlayAnim,
    PlayEffect,
    StopEffect,
    PlaySoundCue,
    Timer,
    Spawn,
    Random,
    CollisionChecker,
    WorldEvents,
    Anims,
    Rotate,
    ChangeRotation,
    PickItem,
    ChangePowerup,
    PickVehicle,
    StartWowMoment,
    SpawnGFFX,
    WarningMsg,
    CustomEventSender,
    CustomEventListener,
    Counter,
    HealthChecker,
    RefillHealth,
    PositionChecker,
    ApplyGravity,
    PlayDialogue,
    SetSpriteFromSkin,
    HeroReceiveDamage,
    IncreaseSpriteScale,
    IncreaseBBoxScale,
    SetBBoxScale,
    CheckState,
    SetSpriteScale2,
    Request3DSpawn
};
template <>
inline constexpr auto NamesOf<TaskKind> =
    MakeNames("die", "spine_event", "set_sprite_scale", "move", "move_accel", "move_path", "move_input",
              "move_teleport", "play_anim", "play_effect", "stop_effect", "play_soundcue", "timer", "spawn", "random",
              "collision_checker", "world_events", "anims", "rotate", "change_rotation", "pick_item", "change_powerup",
              "pick_vehicle", "start_wow_moment", "spawn_gffx", "warning_msg", "custom_event_sender",
              "custom_event_listener", "counter", "health_checker", "refill_health", "position_checker",
              "apply_gravity", "play_dialogue", "set_sprite_from_skin", "hero_receive_damage", "increase_sprite_scale",
              "increase_bbox_scale", "set_bbox_scale", "check_state", "set_sprite_scale2", "request_3d_spawn")
        .OrElse(-1);

// The settings of a task or an action. Each kind has its own class.
class KindSettings
{
public:
    virtual ~KindSettings() = default;
    virtual void Bind(JsonSerializer& json) = 0;
};

// The tables of kinds have one of these functions for each kind, or NoKind for a kind without settings.
using KindMaker = std::unique_ptr<KindSettings> (*)();
inline constexpr KindMaker NoKind = nullptr;

template <typename T>
std::unique_ptr<KindSettings> MakeKind()
{
    return std::make_unique<T>();
}

// Something that an entity does for a while: move, wait, play an animation or watch for a collision.
class DefTask : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    // The settings of the kind, from DefTaskSettings.h or DefMoveSettings.h
    template <typename T>
    const T& Get() const
    {
        return static_cast<const T&>(*settings);
    }

    TaskKind kind = TaskKind::None;
    DefList<DefParameter> parameters;
    bool ignoresStopAllTasks = false;
    bool updatesOnInit = false;
    DefRef<DefTrigger> onFinished;

private:
    std::unique_ptr<KindSettings> settings; // null when the kind has no settings
};
}
