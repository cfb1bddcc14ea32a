/*
 * Holds the data that tells a task what to do, one struct for each kind of task or for a few
 * similar ones. The structs derive from KindSettings and override Bind, while the nested structs
 * for list entries have a plain Bind and no base. Some members are a TaskParam and others plain
 * values, so a member's type matters to the code that reads it. The initial values are what new
 * settings start with before Bind runs. Enums at namespace level have their names right below
 * them, and nested enums have theirs in the .cpp file.
 */
#pragma once

#include "game/defs/DefTask.h"
#include "game/defs/TaskParam.h"

namespace Tavrel
{
// Settings of tasks that don't move anything. Those that do are in DefMoveSettings.h.

struct DieSettings : KindSettings
{
    // The order is tied to the name table in the .cpp file; a new mode needs a name at the same
    // position.
    enum class Mode
    {
        Die,
        Destroy // without any effects
    };
    void Bind(JsonSerializer& json) override;

    Mode mode = Mode::Die;
};

// Holds plain values only, in contrast to the two scale structs below.
struct SetSpriteScaleSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    float scale = 1;
    float transitionTime = 0;
    Ease ease = Ease::Linear;
};

// For IncreaseSpriteScale, IncreaseBBoxScale and SetBBoxScale
struct ScaleSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<float> scale = 1.0f;
    float transitionTime = 0;
    Ease ease = Ease::Linear;
};

// Unlike in ScaleSettings, the transition time is a TaskParam too. It has no initial value here,
// so it starts with the default of TaskParam itself.
struct SetSpriteScale2Settings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<float> scale = 1.0f;
    TaskParam<float> transitionTime;
    Ease ease = Ease::Linear;
};

// Looping is on from the start, so an animation that should play once has to set "loop" to false.
struct PlayAnimSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<AsciiString> anim;
    bool ignoresWorldFreeze = false;
    bool isLooping = true;
    TaskParam<float> speed = 1.0f;
    int track = 0;
    DefRef<DefTrigger> onIntroAnimFinished;
};

struct PlayEffectSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<DefRef<DefEffect>> effect;
    TaskParam<AsciiString> bone;
    TaskParam<bool> isAttached;
    TaskParam<bool> usesViewPosition = true;
    // The starting pair is Stop on Die. The two are independent fields, so a change to one leaves
    // the other as it is.
    EntityEffectAttachment::StopMode stopMode = EntityEffectAttachment::StopMode::Stop;
    EntityEffectAttachment::StopOn stopOn = EntityEffectAttachment::StopOn::Die;
    TaskParam<float> scale = 1.0f;
    TaskParam<bool> isPermanent;
    TaskParam<Vector2> positionOffset;
};

struct StopEffectSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<DefRef<DefEffect>> effect;
};

struct PlaySoundCueSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<DefRef<DefSoundCue>> soundCue;
    TaskParam<bool> stopsOnFinish;
};

// Starts at a time of 1. The trigger is a plain reference while the time is a TaskParam.
struct TimerSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<float> time = 1.0f;
    DefRef<DefTrigger> onTimeout;
};

// The fields fall into groups: what to spawn and how it is animated, where to place it, how to
// rotate it, and what it inherits. The inherit flags start as false, so anything to be passed on
// must be asked for.
struct SpawnSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<DefRef<DefEntity>> entity;
    bool usesDefaultAnim = true;
    TaskParam<AsciiString> startAnimation;
    bool spawnsOnCreate = false;
    bool hasEntityRotation = false;
    // A float, whereas rotation further down is an int and can't hold a fraction.
    TaskParam<float> entityRotation;
    DefRef<DefCoinPattern> coinPattern;
    TaskParam<Vector2> offset;
    TaskParam<AsciiString> pivot;
    bool isShot = false;
    // World is the starting choice, in line with the coordinates of a DefSpriteSpineEvent.
    Coordinates coordinates = Coordinates::World;
    TaskParam<Vector2> viewPosition;
    TaskParam<bool> isViewPositionRelative;
    TaskParam<bool> alignsRightOfLogicView;
    bool inheritsAllDeath = false;
    bool inheritsEnemyMultiplier = false;
    bool inheritsDamageSource = false;
    bool isShootable = false;
    bool setsRotation = false;
    bool inheritsRotation = false;
    bool inheritsPivotRotation = false;
    TaskParam<int> rotation;
    bool isBehind = false;
};

// Not invoked on create but pausing, unless the JSON sets these flags differently.
struct RandomSettings : KindSettings
{
    struct Slot
    {
        void Bind(JsonSerializer& json);

        // Slots start with the same weight, so they are equal until one is given another. Two
        // slots at 10 and one set to 20 have weights of 10, 10 and 20.
        TaskParam<int> weight = 10;
        DefRef<DefTrigger> trigger;
    };
    void Bind(JsonSerializer& json) override;

    bool invokesOnCreate = false;
    bool pauses = true;
    std::vector<Slot> slots;
};

struct CollisionCheckerSettings : KindSettings
{
    // Pairs a set of groups with one trigger, so groups that need different triggers go into
    // different entries.
    struct Collision
    {
        void Bind(JsonSerializer& json);

        CollisionGroups against;
        DefRef<DefTrigger> trigger;
    };
    void Bind(JsonSerializer& json) override;

    bool isOncePerFrame = false;
    std::vector<Collision> collisions;
};

struct WorldEventsSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefTrigger> onWallBreak;
};

// Chooses the animation by the direction in which the entity moves.
struct AnimsSettings : KindSettings
{
    // One direction with the name of its animation. The angle is a whole number.
    struct Animation
    {
        void Bind(JsonSerializer& json);

        int angle = 0;
        AsciiString name;
    };
    void Bind(JsonSerializer& json) override;

    std::vector<Animation> animations;
    bool usesInertia = false;
    bool hasShootAnim = true;
};

// The values and the names below must be changed together and in the same order. An item put in
// the middle of only one of them would shift the names after it.
enum class ItemType
{
    Coin,
    HC,
    XP,
    Health,
    Sticky,
    SeasonEventCurrency
};
template <>
inline constexpr auto NamesOf<ItemType> = MakeNames("coin", "hc", "xp", "health", "sticky", "season_event_currency");

// The starting values stand for one coin with a custom amount.
struct PickItemSettings : KindSettings
{
    enum class AmountType
    {
        Custom,
        Meta // files may have it, but the balancing tables have no amounts
    };
    void Bind(JsonSerializer& json) override;

    ItemType itemType = ItemType::Coin;
    AmountType amountType = AmountType::Custom;
    TaskParam<int> amount = 1;
    TaskParam<bool> appliesMultiplier;
};

// Two pairs of fields: isRandom with a given powerup, and forcesTimer with the timer's value.
struct ChangePowerupSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<bool> isRandom;
    TaskParam<DefRef<DefPowerup>> powerup;
    TaskParam<bool> forcesTimer;
    TaskParam<float> timer;
};

struct PickVehicleSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    // A plain reference, while SpawnSettings has its entity as a TaskParam.
    DefRef<DefEntity> entity;
};

// Only the random flag is a TaskParam; the moment itself is a plain reference.
struct StartWowMomentSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<bool> isRandom;
    DefRef<DefWowMoment> wowMoment;
};

struct SpawnGFFXSettings : KindSettings
{
    enum class Target
    {
        None,
        // Skips the value 1, for which the name table has an empty string. Hero follows as 3.
        // Closing the gap needs the same change in the table, or the names would no longer fit the
        // values.
        Spawner = 2,
        Hero
    };
    void Bind(JsonSerializer& json) override;

    TaskParam<DefRef<DefGFFX>> gffx;
    Target target = Target::None;
    TaskParam<Vector2> offset;
};

// Both stages start with a time of 1, and each has its own effect. The offset is common to them.
struct WarningMsgSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<DefRef<DefEffect>> trackEffect;
    TaskParam<float> trackTime = 1.0f;
    TaskParam<DefRef<DefEffect>> tellEffect;
    TaskParam<float> tellTime = 1.0f;
    TaskParam<Vector2> offset;
    bool isBehind = false; // at the left edge
};

// Shared by the sender, which says whom an event is for, and the listener, which says from whom it
// takes one. A new audience therefore appears in both settings.
enum class EventAudience
{
    World,
    Ancestry,
    Offspring,
    Mission
};
template <>
inline constexpr auto NamesOf<EventAudience> = MakeNames("world", "ancestry", "offspring", "mission");

// The starting values fit those of the listener: one ack is expected, the listener sends one, and
// both sides use World. There are separate triggers for having all the acks and for the timeout.
struct CustomEventSenderSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefCustomEvent> customEvent;
    TaskParam<int> expectedAcks = 1;
    TaskParam<float> timeout = 0.2f;
    EventAudience to = EventAudience::World;
    DefRef<DefTrigger> onAllAcks;
    DefRef<DefTrigger> onTimeout;
};

// Finishes on the first event by default. To keep listening, "finish_on_listened" has to be set to
// false.
struct CustomEventListenerSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefCustomEvent> customEvent;
    EventAudience from = EventAudience::World;
    TaskParam<bool> sendsAck = true;
    TaskParam<bool> finishesOnListened = true;
    DefRef<DefTrigger> onListened;
};

// With the initial maximum of 1, a single count is enough to reach it. The counter is a reference
// to a record, so this struct holds the rules for the count but not the count itself.
struct CounterSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<DefCounter> counter;
    TaskParam<bool> resetsOnStart = true;
    TaskParam<int> max = 1;
    TaskParam<bool> resetsOnMax;
    TaskParam<bool> finishesOnMax = true;
    DefRef<DefTrigger> onMax;
};

// The two initial values belong together: 50 is meant as a percentage. If the JSON changes only
// the type to "value", the same 50 becomes a plain amount of health.
struct HealthCheckerSettings : KindSettings
{
    enum class Type
    {
        Percentage,
        Value
    };
    void Bind(JsonSerializer& json) override;

    Type type = Type::Percentage;
    TaskParam<int> health = 50;
    DefRef<DefTrigger> onHealth;
};

// Keeps the direction apart from the amount, so the same amount can be used for either.
enum class RefillType
{
    Increase,
    Decrease
};
template <>
inline constexpr auto NamesOf<RefillType> = MakeNames("increase", "decrease");

// Value is first here, while HealthCheckerSettings::Type begins with Percentage. Compare or
// convert them by name and not by number.
enum class AmountUnit
{
    Value,
    Percentage
};
template <>
inline constexpr auto NamesOf<AmountUnit> = MakeNames("value", "percentage");

// The unit starts as Value, the opposite of the percentage in HealthCheckerSettings.
struct RefillHealthSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    RefillType type = RefillType::Increase;
    AmountUnit amountType = AmountUnit::Value;
    TaskParam<int> amount;
    TaskParam<float> time;
};

// Both checks start as None, so no side is chosen until "check_x" or "check_y" is set. The two are
// separate, so one checker can have a side on each axis.
struct PositionCheckerSettings : KindSettings
{
    // Has a Default besides View and World, so leaving the field out can be told from choosing
    // either of them.
    enum class Space
    {
        Default,
        View,
        World
    };
    enum class PositionMode
    {
        Value,
        Hero
    };
    enum class CheckX
    {
        None,
        Left,
        Right
    };
    enum class CheckY
    {
        None,
        Up,
        Down
    };
    void Bind(JsonSerializer& json) override;

    Space coordinates = Space::Default;
    PositionMode positionMode = PositionMode::Value;
    TaskParam<Vector2> position;
    CheckX checkX = CheckX::None;
    CheckY checkY = CheckY::None;
    DefRef<DefTrigger> onPosition;
};

struct PlayDialogueSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<DefRef<DefDialogue>> dialogue;
};

struct SetSpriteFromSkinSettings : KindSettings
{
    // Pairs one character skin with the sprite for it.
    struct Character
    {
        void Bind(JsonSerializer& json);

        DefRef<DefCharacterSkin> character;
        DefRef<DefSprite> sprite;
    };
    void Bind(JsonSerializer& json) override;

    std::vector<Character> characters;
};

struct CheckStateSettings : KindSettings
{
    // Pairs one state with one trigger. States that should lead to the same trigger need a slot
    // each.
    struct Slot
    {
        void Bind(JsonSerializer& json);

        DefRef<DefState> state;
        DefRef<DefTrigger> trigger;
    };
    void Bind(JsonSerializer& json) override;

    DefRef<DefTrigger> defaultTrigger;
    std::vector<Slot> slots;
};

struct Request3DSpawnSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    DefRef<Def3DModel> model;
};
}
