#include "game/defs/DefTask.h"

#include "game/defs/DefMoveSettings.h"
#include "game/defs/DefTaskSettings.h"

namespace Tavrel
{
namespace
{
constexpr KindMaker Makers[] = {
    MakeKind<DieSettings>,                 // Die
    NoKind,                                // SpineEvent
    MakeKind<SetSpriteScaleSettings>,      // SetSpriteScale
    MakeKind<MoveSettings>,                // Move
    MakeKind<MoveAccelSettings>,           // MoveAccel
    MakeKind<MovePathSettings>,            // MovePath
    MakeKind<MoveInputSettings>,           // MoveInput
    MakeKind<MoveTeleportSettings>,        // MoveTeleport
    MakeKind<PlayAnimSettings>,            // PlayAnim
    MakeKind<PlayEffectSettings>,          // PlayEffect
    MakeKind<StopEffectSettings>,          // StopEffect
    MakeKind<PlaySoundCueSettings>,        // PlaySoundCue
    MakeKind<TimerSettings>,               // Timer
    MakeKind<SpawnSettings>,               // Spawn
    MakeKind<RandomSettings>,              // Random
    MakeKind<CollisionCheckerSettings>,    // CollisionChecker
    MakeKind<WorldEventsSettings>,         // WorldEvents
    MakeKind<AnimsSettings>,               // Anims
    MakeKind<RotateSettings>,              // Rotate
    MakeKind<ChangeRotationSettings>,      // ChangeRotation
    MakeKind<PickItemSettings>,            // PickItem
    MakeKind<ChangePowerupSettings>,       // ChangePowerup
    MakeKind<PickVehicleSettings>,         // PickVehicle
    MakeKind<StartWowMomentSettings>,      // StartWowMoment
    MakeKind<SpawnGFFXSettings>,           // SpawnGFFX
    MakeKind<WarningMsgSettings>,          // WarningMsg
    MakeKind<CustomEventSenderSettings>,   // CustomEventSender
    MakeKind<CustomEventListenerSettings>, // CustomEventListener
    MakeKind<CounterSettings>,             // Counter
    MakeKind<HealthCheckerSettings>,       // HealthChecker
    MakeKind<RefillHealthSettings>,        // RefillHealth
    MakeKind<PositionCheckerSettings>,     // PositionChecker
    MakeKind<ApplyGravitySettings>,        // ApplyGravity
    MakeKind<PlayDialogueSettings>,        // PlayDialogue
    MakeKind<SetSpriteFromSkinSettings>,   // SetSpriteFromSkin
    NoKind,                                // HeroReceiveDamage
    MakeKind<ScaleSettings>,               // IncreaseSpriteScale
    MakeKind<ScaleSettings>,               // IncreaseBBoxScale
    MakeKind<ScaleSettings>,               // SetBBoxScale
    MakeKind<CheckStateSettings>,          // CheckState
    MakeKind<SetSpriteScale2Settings>,     // SetSpriteScale2
    MakeKind<Request3DSpawnSettings>,      // Request3DSpawn
};
static_assert(std::size(Makers) == NamesOf<TaskKind>.texts.size());
}

void DefTask::Bind(JsonSerializer& json)
{
    json.Field("type", kind);
    const KindMaker make = kind == TaskKind::None ? NoKind : Makers[size_t(kind)];
    if (json.IsReading())
        settings = make ? make() : nullptr;
    parameters.Bind(json, "parameters");
    const DefScope scope(json.GetReading(), {&parameters});
    if (settings)
        json.Field("data", *settings);
    json.Field("ignore_stop_all_tasks", ignoresStopAllTasks);
    json.Field("update_on_init", updatesOnInit);
    json.Field("on_finished", onFinished);
}
}
