#include "game/defs/DefTask.h"

#include "game/defs/DefMoveSettings.h"
#include "game/defs/DefTaskSettings.h"

namespace Tavrel
{
namespace
{
using Maker = std::unique_ptr<KindSettings> (*)();

template <typename T>
std::unique_ptr<KindSettings> Make()
{
    return std::make_unique<T>();
}
constexpr Maker Nothing = nullptr;

constexpr Maker Makers[] = {
    Make<DieSettings>,                 // Die
    Nothing,                           // SpineEvent
    Make<SetSpriteScaleSettings>,      // SetSpriteScale
    Make<MoveSettings>,                // Move
    Make<MoveAccelSettings>,           // MoveAccel
    Make<MovePathSettings>,            // MovePath
    Make<MoveInputSettings>,           // MoveInput
    Make<MoveTeleportSettings>,        // MoveTeleport
    Make<PlayAnimSettings>,            // PlayAnim
    Make<PlayEffectSettings>,          // PlayEffect
    Make<StopEffectSettings>,          // StopEffect
    Make<PlaySoundCueSettings>,        // PlaySoundCue
    Make<TimerSettings>,               // Timer
    Make<SpawnSettings>,               // Spawn
    Make<RandomSettings>,              // Random
    Make<CollisionCheckerSettings>,    // CollisionChecker
    Make<WorldEventsSettings>,         // WorldEvents
    Make<AnimsSettings>,               // Anims
    Make<RotateSettings>,              // Rotate
    Make<ChangeRotationSettings>,      // ChangeRotation
    Make<PickItemSettings>,            // PickItem
    Make<ChangePowerupSettings>,       // ChangePowerup
    Make<PickVehicleSettings>,         // PickVehicle
    Make<StartWowMomentSettings>,      // StartWowMoment
    Make<SpawnGFFXSettings>,           // SpawnGFFX
    Make<WarningMsgSettings>,          // WarningMsg
    Make<CustomEventSenderSettings>,   // CustomEventSender
    Make<CustomEventListenerSettings>, // CustomEventListener
    Make<CounterSettings>,             // Counter
    Make<HealthCheckerSettings>,       // HealthChecker
    Make<RefillHealthSettings>,        // RefillHealth
    Make<PositionCheckerSettings>,     // PositionChecker
    Make<ApplyGravitySettings>,        // ApplyGravity
    Make<PlayDialogueSettings>,        // PlayDialogue
    Make<SetSpriteFromSkinSettings>,   // SetSpriteFromSkin
    Nothing,                           // HeroReceiveDamage
    Make<ScaleSettings>,               // IncreaseSpriteScale
    Make<ScaleSettings>,               // IncreaseBBoxScale
    Make<ScaleSettings>,               // SetBBoxScale
    Make<CheckStateSettings>,          // CheckState
    Make<SetSpriteScale2Settings>,     // SetSpriteScale2
    Make<Request3DSpawnSettings>,      // Request3DSpawn
};
static_assert(std::size(Makers) == NamesOf<TaskKind>.texts.size());
}

void DefTask::Bind(JsonSerializer& json)
{
    json.Field("type", kind);
    const Maker make = kind == TaskKind::None ? Nothing : Makers[size_t(kind)];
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
