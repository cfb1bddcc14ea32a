/*
 * Declares the settings that the kinds of action carry: plain data with defaults, where the
 * settings structs override KindSettings::Bind to exchange them with JSON. A DefAction record has
 * one kind, and its Bind hands over to the settings of that kind, so these structs describe an
 * action and don't perform it. Other records are mostly held as DefRef, but some are named by
 * plain text. The two aren't interchangeable, since a DefRef leads to a record and text is just a
 * name.
 */
#pragma once

#include "game/defs/DefTaskSettings.h"

namespace Tavrel
{
// One thing that a behaviour does when a trigger fires or a state changes.
class DefAction : public DefKindRecord
{
public:
    // Binds the kind before its settings, an order that has to stay.
    void Bind(JsonSerializer& json) override;
};

struct StartTaskAction : KindSettings
{
    struct Parameter
    {
        // Not an override, since a parameter is an entry in a list and not a kind of its own.
        void Bind(JsonSerializer& json);

        AsciiString name;
        VariableValue value;
        DefRef<DefParameter> overridden; // a parameter of the started task
    };
    void Bind(JsonSerializer& json) override;

    DefRef<DefTask> task;
    // Bound only when the task is set, because the entries refer to parameters of that task.
    std::vector<Parameter> parameters;
};

struct StopTaskAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefTask> task;
    // True unless the file says otherwise, so a file has to ask for a silent stop.
    // StopAllTasksAction has the same default.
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

    // The only setting: there is no switch for a task that doesn't exist yet, and Bind lists the
    // key for it as unused.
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
    // A factor, so 1 leaves the speed of the animation as it is.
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
    // The order has to match the name table in the source file, as for the other enums here that
    // have one.
    enum class Mode
    {
        Set,
        Align
    };
    void Bind(JsonSerializer& json) override;

    Mode mode = Mode::Set;
    // Whole degrees only, as this is an integer.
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
    // Says how to read the amount below, which is why 50 alone tells nothing about the health
    // gained.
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

    // There is just one choice so far, so the key can be left out without changing the meaning.
    Who who = Who::Offspring;
    // Empty by default, which excludes nobody.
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
    // Independent of the entity above: either, both or neither may be set, so check a reference
    // before following it.
    DefRef<DefCoinPattern> coinPattern;
    Vector2 offset;
    AsciiString pivot; // a bone
    bool isShot = false;
    bool inheritsAllDeath = false;
    bool isShootable = false;
    // Separate from the angle below, so that a rotation of 0 can be told apart from no rotation at
    // all.
    bool setsRotation = false;
    bool inheritsRotation = false;
    int rotation = 0;
    bool isSkippedInLastLab = false;
    Coordinates coordinates = Coordinates::World;
    // Separate from the offset above and bound under its own key, "view_pos".
    Vector2 viewPosition;
};

struct ChangePowerupAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    bool isRandom = false;
    // May be null, and may also be set while isRandom is true.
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

    // Default is a third state beside on and off, so this can't be turned into a bool.
    Value value = Value::Default;
};

// Whether an entity turns to its direction of movement
enum class OrientationOverride
{
    Default, // as its record says
    // Files say "enable" for this one, without the final d.
    Enabled,
    Inverse,
    // Differs from Default, which leaves the decision to the record of the entity.
    Disabled
};

struct OverwriteAutoOrientationAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    OrientationOverride value = OrientationOverride::Default;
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
    // Without the key, the event goes to the world and not to a narrower audience.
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
    // An integer and a float stand side by side, and both are kept whatever the target is. Filling
    // one does not convert or clear the other.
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
    // Stored even if clearsWave is false.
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

    // Starts at 0, unlike the amount of HudMessageIncreaseAction, which starts at 1. A file
    // without the key therefore adds nothing.
    int amount = 0;
};

struct SetGameModeCounterAction : KindSettings
{
    void Bind(JsonSerializer& json) override;

    // An id in text, whereas IncreaseCounterAction refers to a DefCounter record. The two kinds of
    // counter are not interchangeable.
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

    // Plain text, unlike the excluded tags of KillEntitiesAction, which are references to records.
    AsciiString tag;
};
}
