#pragma once

#include "game/defs/DefTaskSettings.h"

namespace Tavrel
{
enum class ActionType
{
    None = -1,
    StartTask,
    StopTask,
    StopAllTasks,
    ResumeTask,
    SetState,
    PlayAnim,
    SetInvulnerability,
    PrintDebug,
    SetPositionMode,
    SetRotation,
    IncreaseCounter,
    RefillHealth,
    KillEntities,
    StartBlink,
    StartRecoil,
    SetLayerDepth,
    StartSequenceTrigger,
    ResumeSequence,
    SetSpriteRenderLayer,
    Spawn,
    ChangePowerup,
    SpawnRandomPowerups,
    EmitDamage,
    OverwriteAutoEmitDamage = 24,
    OverwriteAutoOrientation,
    SetBBoxContext,
    CustomEventSend,
    SetGameModeValue,
    GameModeIntroDone,
    GameModeStartLogic,
    FinishGameMode,
    GameModeCompleted,
    ClearWorld,
    HudMessageIncrease,
    AddKudos,
    SetGameModeCounter,
    AddGameModeCounter,
    AddGameModeLife,
    PlayUpgradesPopup,
    SetHealthVisible,
    PlaySkinFlinch,
    CountAsKilled
};
template <>
inline constexpr auto NamesOf<ActionType> =
    MakeNames("start_task", "stop_task", "stop_all_tasks", "resume_task", "set_state", "play_anim",
              "set_invulnerability", "print_debug", "set_pos_mode", "set_rotation", "inc_counter", "refill_health",
              "kill_entities", "start_blink", "start_recoil", "set_layer_depth", "start_sequence_trigger",
              "resume_sequence", "set_sprite_render_layer", "spawn", "change_powerup", "spawn_random_powerups",
              "emit_damage", "", "overwrite_autoemit_damage", "overwrite_auto_orientation", "set_bbox_context",
              "custom_event_send", "set_gamemode_value", "gamemode_intro_done", "gamemode_start_logic",
              "finish_gamemode", "gamemode_completed", "clear_world", "hud_message_increase", "add_kudos",
              "set_gamemode_counter", "add_gamemode_counter", "add_gamemode_life", "play_upgrades_popup",
              "set_health_visible", "play_skin_flinch", "count_as_killed")
        .OrElse(-1);

// One thing that a behaviour does when a trigger fires or a state changes.
class DefAction : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    // The settings of the type: StartTaskAction for StartTask, and so on.
    template <typename T>
    const T& Get() const
    {
        return static_cast<const T&>(*settings);
    }

    ActionType type = ActionType::None;

private:
    std::unique_ptr<KindSettings> settings; // null when the type has no settings
};

struct StartTaskAction : KindSettings
{
    struct Parameter
    {
        void Bind(JsonSerializer& json);

        AsciiString name;
        VariableValue value;
        DefRef<DefParameter> overridden; // a parameter of the started task
    };
    void Bind(JsonSerializer& json) override;

    DefRef<DefTask> task;
    std::vector<Parameter> parameters;
};

struct StopTaskAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefTask> task;
    bool invokesOnFinished = true;
};

struct StopAllTasksAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    bool invokesOnFinished = true;
};

struct ResumeTaskAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefTask> task;
};

struct SetStateAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefState> state;
};

struct PlayAnimAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    AsciiString anim;
    float speed = 1;
    int track = 0;
};

struct SetInvulnerabilityAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    bool isInvulnerable = true;
};

struct PrintDebugAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    AsciiString message;
};

struct SetPositionModeAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    Coordinates mode = Coordinates::World;
};

struct SetRotationAction : KindSettings
{
    enum class Mode
    {
        Set,
        Align
    };
    void Bind(JsonSerializer& json) override;

    Mode mode = Mode::Set;
    int angle = 0; // degrees
};

struct IncreaseCounterAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefCounter> counter;
    int amount = 1;
};

struct RefillHealthAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    RefillType type = RefillType::Increase;
    AmountUnit amountType = AmountUnit::Value;
    int amount = 50;
    bool isCapped = false; // limited to the entity's maximum
};

struct KillEntitiesAction : KindSettings
{
    enum class Who
    {
        Offspring
    };
    void Bind(JsonSerializer& json) override;

    Who who = Who::Offspring;
    std::vector<DefRef<DefEntityTag>> excludedTags;
};

struct SetLayerDepthAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    int depth = 0;
};

struct StartSequenceTriggerAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefSeqTrigger> trigger;
};

struct SetSpriteRenderLayerAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefRenderLayer> layer;
};

struct SpawnAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefEntity> entity;
    DefRef<DefCoinPattern> coinPattern;
    Vector2 offset;
    AsciiString pivot; // a bone
    bool isShot = false;
    bool inheritsAllDeath = false;
    bool isShootable = false;
    bool setsRotation = false;
    bool inheritsRotation = false;
    int rotation = 0;
    bool isSkippedInLastLab = false;
    Coordinates coordinates = Coordinates::World;
    Vector2 viewPosition;
};

struct ChangePowerupAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    bool isRandom = false;
    DefRef<DefPowerup> powerup;
};

struct SpawnRandomPowerupsAction : KindSettings
{
    enum class Step
    {
        Spawn,
        SetSprite,
        SetPowerup
    };
    void Bind(JsonSerializer& json) override;

    Step step = Step::Spawn;
    float offsetY = 120;
};

struct OverwriteAutoEmitDamageAction : KindSettings
{
    enum class Value
    {
        Default,
        Enable,
        Disable
    };
    void Bind(JsonSerializer& json) override;

    Value value = Value::Default;
};

struct OverwriteAutoOrientationAction : KindSettings
{
    enum class Value
    {
        Default,
        Enable,
        Inverse,
        Disabled
    };
    void Bind(JsonSerializer& json) override;

    Value value = Value::Default;
};

struct SetBBoxContextAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    AsciiString context; // its id
};

struct CustomEventSendAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefCustomEvent> customEvent;
    EventAudience to = EventAudience::World;
};

struct SetGameModeValueAction : KindSettings
{
    enum class Target
    {
        UserActionScore,
        RemainingTime
    };
    enum class Operation
    {
        Set,
        Add
    };
    void Bind(JsonSerializer& json) override;

    Target target = Target::UserActionScore;
    Operation operation = Operation::Set;
    int integer = 0;
    float number = 0;
};

struct FinishGameModeAction : KindSettings
{
    enum class Result
    {
        Win,
        Lose
    };
    void Bind(JsonSerializer& json) override;

    Result result = Result::Win;
};

struct ClearWorldAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    bool clearsMe = false;
    bool clearsWave = false;
    float timeBeforeNextWave = 0;
    std::vector<DefRef<DefEntityTag>> excludedTags;
};

struct HudMessageIncreaseAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    int amount = 1;
};

struct AddKudosAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    int amount = 0;
};

struct SetGameModeCounterAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    AsciiString counter;
    int amount = 0;
};

struct AddGameModeCounterAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    AsciiString counter;
    int amount = 0;
};

struct AddGameModeLifeAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    int amount = 0;
};

struct SetHealthVisibleAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    bool isVisible = true;
};

struct CountAsKilledAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    AsciiString tag;
};
}
