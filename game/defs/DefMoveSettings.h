/*
 * Holds the settings with which tasks move, turn or steer an entity, one struct for each kind of
 * task. All these structs derive from KindSettings and override its Bind, so code that knows just
 * the base can read or write them. The initial values are what a setting has before Bind reads it.
 * The type of a member, TaskParam or plain, decides how the serializer handles it, so a change of
 * type can change what the files must hold.
 */
#pragma once

#include "game/defs/DefTask.h"
#include "game/defs/TaskParam.h"

namespace Tavrel
{
// Settings of tasks that move or turn an entity.

// Moves in a direction, to a place, or around or behind something.
struct MoveSettings : KindSettings
{
    // The texts for these values are in a table beside the Bind functions, in the same order. When
    // a value is inserted or moved, the table has to follow. That goes for the other enums in this
    // header, too.
    enum class Direction
    {
        Angle,
        Destination,
        Position,
        Hero,
        Target,
        Follow,
        Circle
    };
    // Chosen separately for x and y, so a move can combine two different sources.
    enum class Axis
    {
        Value,
        Hero,
        Ancestor,
        None
    };
    enum class PositionMode
    {
        Default,
        View,
        World
    };
    enum class TargetMode
    {
        LeftToRight,
        RightToLeft
    };
    enum class Followed
    {
        Hero,
        Spawner,
        EntityType
    };
    enum class FollowAxis
    {
        Both,
        X,
        Y
    };
    void Bind(JsonSerializer& json) override;

    Direction direction = Direction::Angle;
    TaskParam<float> angle;
    TaskParam<bool> isAngleRelative;
    // Some parameters get a number here. Those without one, such as angle, start with what a
    // default TaskParam holds.
    TaskParam<float> speed = 1.0f;
    TaskParam<float> startSpeed;
    TaskParam<Vector2> destination;
    TaskParam<bool> clampsX;
    TaskParam<Vector2> minMaxX;
    TaskParam<bool> clampsY;
    TaskParam<Vector2> minMaxY;
    TaskParam<float> timeAcceleration;
    TaskParam<float> distanceDeceleration;
    TaskParam<float> sinePhase;
    TaskParam<float> sineAmplitude;
    TaskParam<float> sineFrequency = 1.0f;
    Axis axisX = Axis::Value;
    Axis axisY = Axis::Value;
    TaskParam<float> axisXReevaluationTime;
    TaskParam<float> axisYReevaluationTime;
    TaskParam<Vector2> positionSpread;
    // On unless the file turns it off. It is a plain bool, unlike the clamp switches above.
    bool finishesAtDestination = true;
    PositionMode overwritesPositionMode = PositionMode::Default;
    TargetMode targetMode = TargetMode::LeftToRight;
    TaskParam<float> aimTimeStart;
    TaskParam<float> aimMaxRightViewDistance = 100.0f;
    TaskParam<float> aimTimeRecalculation;
    TaskParam<float> aimMaxAngle = 90.0f;
    TaskParam<float> aimInertia = 0.9f;
    Followed followed = Followed::Hero;
    // Separate from followed, which starts as Hero: an entity can be set here while followed says
    // something else.
    TaskParam<DefRef<DefEntity>> followedEntity;
    TaskParam<bool> followStartsWithTeleport;
    TaskParam<Vector2> followStartOffset;
    DefRef<DefTrigger> onFollowedEntityDie;
    FollowAxis followAxis = FollowAxis::Both;
    TaskParam<AsciiString> followBone;
    TaskParam<Vector2> circleOffset;
    TaskParam<float> circleRadius = 10.0f;
    TaskParam<float> circlePhase;
    TaskParam<float> circleScaleX = 1.0f;
    TaskParam<float> circleScaleY = 1.0f;
    CollisionGroups targets;
    DefRef<DefTrigger> onDestinationReached;
};

// Moves with acceleration and bounces off the ground and the ceiling.
struct MoveAccelSettings : KindSettings
{
    // One surface to bounce off. It is only a part of MoveAccelSettings and has no base, so its
    // Bind isn't virtual and is reached through that of its owner.
    struct Bounce
    {
        void Bind(JsonSerializer& json);

        TaskParam<bool> isEnabled;
        bool hasTwoRestitutions = false; // one for each axis
        TaskParam<float> restitutionX;
        TaskParam<float> restitutionY;
        TaskParam<bool> rotates = true;
        TaskParam<float> rotationRestitution = 1.0f;
        DefRef<DefTrigger> trigger;
    };
    void Bind(JsonSerializer& json) override;

    TaskParam<float> angle;
    TaskParam<float> amount;
    TaskParam<bool> usesRotationAsAngle;
    TaskParam<float> startAngle;
    TaskParam<float> startSpeed;
    TaskParam<float> maxSpeed;
    // Two independent copies, so the ground can bounce while the ceiling doesn't, each with its
    // own restitution and trigger.
    Bounce ground;
    Bounce ceiling;
    TaskParam<float> startRotationSpeed;
    TaskParam<float> rotationFriction;
};

// Follows a line of points.
struct MovePathSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    // Empty until Bind fills it, so code that follows the path must check for points before it
    // takes the first.
    std::vector<Vector2> points;
    float inertia = 0.7f;
    TaskParam<float> speed = 1.0f;
};

// A position and the coordinate system it is given in, World at first. The two belong together:
// the same numbers can mean another place in another system.
struct MoveTeleportSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    Coordinates coordinates = Coordinates::World;
    TaskParam<Vector2> position;
};

// The speed has no number here, unlike that of ChangeRotationSettings, which starts at 5.
struct RotateSettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    TaskParam<float> speed;
};

// Turns an entity in one of four modes. The settings for all modes are stored side by side, and
// mode tells which way of turning is wanted.
struct ChangeRotationSettings : KindSettings
{
    enum class Mode
    {
        Direct,
        Accelerated,
        FollowSpawner,
        FollowHero
    };
    enum class Turn
    {
        Straight,
        Clockwise,
        CounterClockwise
    };
    void Bind(JsonSerializer& json) override;

    Mode mode = Mode::Direct;
    // A whole number, like rotationDeceleration, while the speeds are floats. A rotation of 22.5
    // can't be held here.
    TaskParam<int> rotation;
    TaskParam<float> speed = 5.0f;
    TaskParam<float> acceleration = 2.0f;
    TaskParam<float> deceleration;
    TaskParam<int> rotationDeceleration;
    TaskParam<bool> inheritsSpawnerRotation;
    Turn turn = Turn::Straight;
};

// Gravity and friction start with the same numbers as in MoveInputSettings, 0.55 and 0.96, but
// they are separate values. Whoever tunes one and wants both to match must change the other as
// well.
struct ApplyGravitySettings : KindSettings
{
    void Bind(JsonSerializer& json) override;

    float gravity = 0.55f;
    float friction = 0.96f;
    TaskParam<bool> startsDown = true;
    DefRef<DefCustomEvent> switchEvent;
};

// Lets the player steer a vehicle. Each vehicle uses the settings that begin with its name; the mech uses those without
// a name.
struct MoveInputSettings : KindSettings
{
    // The value selects a vehicle but not the storage: the settings of all six exist in each
    // MoveInputSettings, and those of the other five are simply carried along.
    enum class Vehicle
    {
        Mech,
        Jetpack,
        Gravity,
        Dino,
        Hamster,
        VoidJumper
    };
    void Bind(JsonSerializer& json) override;

    Vehicle vehicle = Vehicle::Mech;
    // With these three numbers the speed has no room to grow: it starts at 4, which is also the
    // maximum, and the increase is 0. A file that wants a vehicle to speed up has to raise both
    // the maximum and the increase.
    float startVelocityX = 4.0f;
    float maxVelocityX = 4.0f;
    float incVelocityX = 0.0f;
    float gravity = 0.55f;
    float firstBoost = 1.5f;
    float firstBoostMinDuration = 0.02f;
    float firstBoostMaxDuration = 0.03f;
    float postBoost = 0.43f;
    float friction = 0.96f;
    int maxJumps = 8;
    bool jetpackFlipsY = false;
    float jetpackThrust = 0.36f;
    // Not the same as gravity above: the jetpack has its own value, 0.15 against 0.55, so tuning
    // one doesn't touch the other.
    float jetpackGravity = 0.15f;
    float jetpackVelocityBase = 3.3f;
    float jetpackVelocityScalar = 0.5f;
    TaskParam<AsciiString> jetpackAnimUp;
    TaskParam<AsciiString> jetpackAnimDown;
    TaskParam<AsciiString> jetpackAnimOnFloor;
    TaskParam<DefRef<DefEffect>> jetpackEffectTouch;
    TaskParam<AsciiString> jetpackEffectTouchBone;
    DefRef<DefTrigger> jetpackOnGrounded;
    DefRef<DefTrigger> jetpackOnGoingUp;
    DefRef<DefTrigger> jetpackOnGoingDown;
    float gravitySuitGravity = 0.55f;
    float gravitySuitFriction = 0.96f;
    float gravitySuitPanelSpeedMax = 4.0f;
    float gravitySuitPanelSpeedMin = 1.0f;
    CollisionGroups gravitySuitCollisionGroupSpeedUp;
    CollisionGroups gravitySuitCollisionGroupSpeedDown;
    float gravitySuitPanelAcceleration = 0.5f;
    float gravitySuitPanelDeceleration = 0.5f;
    DefRef<DefTrigger> onEnterAccel;
    DefRef<DefTrigger> onExitAccel;
    DefRef<DefTrigger> onEnterDecel;
    DefRef<DefTrigger> onExitDecel;
    DefRef<DefTrigger> onSwitchUp;
    DefRef<DefTrigger> onSwitchDown;
    DefRef<DefTrigger> onGrounded;
    // These two are custom events, one sent and one listened for, while the members before them
    // are triggers.
    DefRef<DefCustomEvent> gravityEventSend;
    DefRef<DefCustomEvent> gravityEventListen;
    float dinoGravity = 0.55f;
    float dinoJumpForce = 10.0f;
    float dinoDashSpeed = 12.0f;
    float dinoDeceleration = 0.25f;
    float dinoExtraDashTime = 0.25f;
    float dinoMinHeightToDash = 1.0f;
    DefRef<DefTrigger> dinoOnGrounded;
    DefRef<DefTrigger> dinoOnJump;
    DefRef<DefTrigger> dinoOnFall;
    DefRef<DefTrigger> dinoOnDash;
    DefRef<DefTrigger> dinoOnDashEnd;
    float hamsterGravity = 0.55f;
    float hamsterMaxJumpForce = 10.0f;
    float hamsterMinJumpForce = 5.0f;
    float hamsterSmashForce = 5.0f;
    float hamsterIncreasingFactor = 0.5f;
    float hamsterDecreasingFactor = 0.5f;
    float hamsterSmashMinHeight = 4.0f;
    float hamsterBoostSpeed = 15.0f;
    float hamsterBoostDecreasingFactor = 0.2f;
    float hamsterBoostInvulnerabilityTime = 1.0f;
    DefRef<DefCustomEvent> hamsterJumpEventSend;
    DefRef<DefCustomEvent> hamsterFallEventSend;
    DefRef<DefCustomEvent> hamsterBoostEndEventSend;
    DefRef<DefCustomEvent> hamsterEnemyDeathEventListen;
    DefRef<DefCustomEvent> hamsterEventBoostListen;
    DefRef<DefTrigger> hamsterOnGround;
    DefRef<DefTrigger> hamsterOnGroundBot;
    DefRef<DefTrigger> hamsterOnSmashPressed;
    DefRef<DefTrigger> hamsterOnBoostEnd;
    DefRef<DefTrigger> hamsterOnFall;
    // All three positions start at 0 and so coincide until a file sets them apart.
    float voidJumperPositionTop = 0.0f;
    float voidJumperPositionCenter = 0.0f;
    float voidJumperPositionBottom = 0.0f;
    float voidJumperTapCooldown = 0.25f;
    DefRef<DefEntity> voidJumperEntityNextPosition;
    DefRef<DefTrigger> voidJumperOnNextMoveUp;
    DefRef<DefTrigger> voidJumperOnNextMoveDown;
};
}
