/*
 * Moves each kind of vehicle and creates the one that a move_input task names in its settings.
 * RideTask::Update refreshes place and steps before it calls Move; the ride then changes place,
 * and Update stops it at the ceiling and stores it. Reaching the floor is left to the rides.
 * Several of them keep a phase and fire a trigger when it changes, not in each step. Custom events
 * are kept as flags until the next Move.
 */
#include "game/defs/DefTag.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackFlight.h"
#include "game/gameplay/hero/RideTask.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>
#include <cmath>

// The vehicles. All are steered with one button, each in its own way.
namespace Tavrel
{
namespace
{
// Moves value by at most step and stops at goal: from 5 to 8 in steps of 2 gives 7, then 8. The
// step mustn't be negative, since std::clamp needs a lower bound that isn't above the upper one.
float StepTowards(float value, float goal, float step) { return value + std::clamp(goal - value, -step, step); }

// Hops off the floor; hovers while the button is held.
class MechRide final : public RideTask
{
public:
    using RideTask::RideTask;

private:
    // Run goes to Boost on a press, or to Fall where the floor drops away. Boost ends in Hover or
    // Fall, and these two can alternate until landing brings back Run.
    enum class Phase
    {
        Run,
        Boost,
        Fall,
        Hover
    };

    void Move(float seconds) override
    {
        place.x += speed * steps;
        speed = std::min(speed + settings.incVelocityX * steps, settings.maxVelocityX);
        switch (phase)
        {
        case Phase::Run: Run(); break;
        case Phase::Boost: Boost(seconds); break;
        case Phase::Fall: Fall(); break;
        case Phase::Hover: Hover(); break;
        }
        // A hop begins with the vehicle still on the floor and fall at 0, so landing requires a
        // real fall. Without that condition, the hop would end in the step that started it.
        if (phase != Phase::Run && IsOnFloor() && fall > 0)
        {
            place.y = GetFloor();
            phase = Phase::Run;
        }
    }

    void Run()
    {
        GetEntity().PlayAnimation("land_run", true);
        if (!IsOnFloor())
            phase = Phase::Fall;
        else if (WasPressed())
        {
            fall = boostTime = 0;
            // The hop itself isn't counted. The counter is for presses during a fall.
            jumps = 0;
            GetEntity().PlayAnimation("jump_hover", true);
            phase = Phase::Boost;
        }
    }

    void Boost(float seconds)
    {
        Rise(settings.firstBoost);
        if (boostTime >= settings.firstBoostMaxDuration)
            phase = Phase::Hover;
        // Checked after the longest duration, so a released button leads to Fall even when both
        // are reached. Before the shortest duration has passed, releasing changes nothing, so a
        // brief tap still gives a hop of some height.
        if (boostTime >= settings.firstBoostMinDuration && !IsHeld())
            phase = Phase::Fall;
        boostTime += seconds;
    }

    void Fall()
    {
        GetEntity().PlayAnimation("fall_loop", true);
        Rise(0);
        // The counter rises with each press while falling. With maxJumps at 3, the first two
        // presses start a hover and the third doesn't.
        if (WasPressed() && ++jumps < settings.maxJumps)
            phase = Phase::Hover;
    }

    void Hover()
    {
        GetEntity().PlayAnimation("hover", true);
        Rise(settings.postBoost);
        if (!IsHeld())
            phase = Phase::Fall;
    }

    // Boost works against gravity; if it is the stronger one, fall turns negative, which is up.
    // Friction is raised to the power of steps so that damping doesn't depend on the frame rate:
    // 0.9 over two steps leaves 0.81, the same as two single steps.
    void Rise(float boost)
    {
        fall = (fall + (settings.gravity - boost) * steps) * std::pow(settings.friction, steps);
        place.y += fall * steps;
    }

    Phase phase = Phase::Run;
    float boostTime = 0;
    int jumps = 0;
};

// Flies like the hero, or inverted, from the ceiling down.
class JetpackRide final : public RideTask
{
public:
    explicit JetpackRide(const TaskStart& start) : RideTask(start)
    {
        // The flight keeps its own position and velocity for the whole ride, and Move fills place
        // from it each time.
        flight.position = {place.x, GetSign() * place.y};
        flight.velocity.x = speed;
    }

private:
    enum class Phase
    {
        // Differs from the real phases, so the first Move always counts as a change and fires a
        // trigger.
        None,
        Ground,
        Up,
        Down
    };

    // The inverted ride runs the normal flight on a mirrored y axis: a place at y 100 is -100 for
    // the flight. Multiplying by the same sign again turns the result back.
    float GetSign() const { return settings.jetpackFlipsY ? -1.0f : 1.0f; }

    void Move(float seconds) override
    {
        JetpackFlight::Settings flying;
        flying.inertia = 0;
        flying.targetSpeed = settings.startVelocityX;
        flying.thrust = settings.jetpackThrust;
        flying.gravity = settings.jetpackGravity;
        flying.velocityBase = settings.jetpackVelocityBase;
        flying.velocityScalar = settings.jetpackVelocityScalar;
        flying.bouncesOff = true;
        flight.Step(flying, IsHeld(), GetHalfHeight(), GetWorld().GetView(), seconds);
        place = {flight.position.x, GetSign() * flight.position.y};
        // The floor goes first, because a vehicle standing there would otherwise count as going up
        // or down. The flight's velocity is mirrored too, so it needs the sign before it tells up
        // from down.
        if (IsOnFloor())
            Enter(Phase::Ground, settings.jetpackAnimOnFloor, settings.jetpackOnGrounded);
        else if (flight.velocity.y * GetSign() <= 0)
            Enter(Phase::Up, settings.jetpackAnimUp, settings.jetpackOnGoingUp);
        else
            Enter(Phase::Down, settings.jetpackAnimDown, settings.jetpackOnGoingDown);
        UpdateEffect();
    }

    void Enter(Phase next, const TaskParam<AsciiString>& anim, const DefRef<DefTrigger>& trigger)
    {
        GetEntity().PlayAnimation(Read(anim), true);
        // The animation is requested in each step, but the trigger fires just when the phase is
        // new.
        if (std::exchange(phase, next) != next)
            Fire(trigger);
    }

    void UpdateEffect()
    {
        EntityAttachments& effects = GetEntity().attachments;
        // Nothing changes while the effect runs with the button down, or is off with the button
        // up. With no effect set, effect stays 0, so the lines below run in each step of holding.
        if (IsHeld() == (effect != 0))
            return;
        effects.Stop(std::exchange(effect, 0));
        EntityEffectAttachment touch;
        touch.effect = Read(settings.jetpackEffectTouch);
        touch.bone = Read(settings.jetpackEffectTouchBone);
        touch.isAttached = true;
        if (IsHeld() && touch.effect)
            effect = effects.Play(touch);
    }

    JetpackFlight flight;
    Phase phase = Phase::None;
    int effect = 0;
};

// A press inverts gravity. Plates on the floor speed the suit up or slow it down. Figures with an animation for the
// ceiling aren't flipped.
class GravityRide final : public RideTask
{
public:
    using RideTask::RideTask;
    // Keeps the request until the next Move. A request and a press in the same step turn gravity
    // once, not twice.
    void OnCustomEvent(const DefCustomEvent& event) override { isSwitched |= settings.gravityEventListen == &event; }

private:
    enum class Plate
    {
        None,
        Faster,
        Slower
    };

    void Move(float seconds) override
    {
        // Plates come before speed and speed before movement, so a plate touched now already
        // counts in this step.
        UpdatePlate();
        UpdateSpeed(seconds);
        place.x += speed * steps;
        if (isSwitched || WasPressed())
        {
            SendEvent(settings.gravityEventSend);
            isSwitched = false; // the suit hears the event, too
            direction = -direction;
            Fire(direction < 0 ? settings.onSwitchUp : settings.onSwitchDown);
        }
        fall = (fall + direction * settings.gravitySuitGravity * steps) * std::pow(settings.gravitySuitFriction, steps);
        place.y += fall * steps;
        place = GetWorld().GetView().ClampToBounds(place, GetHalfHeight());
        Land();
        GetEntity().isFlipped = direction < 0 && !GetEntity().HasAnimation("move_up");
    }

    // The direction of gravity decides whether floor or ceiling is the ground. Contact is worked
    // out in each step, but the trigger fires just in the one where it begins, not while the suit
    // runs on.
    void Land()
    {
        const float ground = direction > 0 ? GetFloor() : GetCeiling();
        const bool isThere = direction > 0 ? place.y >= ground : place.y <= ground;
        if (isThere)
        {
            place.y = ground;
            fall = 0;
        }
        if (std::exchange(isGrounded, isThere) != isThere && isThere)
            Fire(settings.onGrounded);
    }

    // The plate rates are multiplied by seconds, unlike gravity in Move, which is multiplied by
    // steps. Off the plates, the speed goes back to the start speed at the acceleration rate,
    // whether it was above or below.
    void UpdateSpeed(float seconds)
    {
        const float gain = settings.gravitySuitPanelAcceleration * seconds;
        if (plate == Plate::Slower)
            speed =
                std::max(speed - settings.gravitySuitPanelDeceleration * seconds, settings.gravitySuitPanelSpeedMin);
        else if (plate == Plate::Faster)
            speed = std::min(speed + gain, settings.gravitySuitPanelSpeedMax);
        else
            speed = StepTowards(speed, settings.startVelocityX, gain);
    }

    void UpdatePlate()
    {
        // Touching both kinds at once counts as Faster.
        const Plate next = Touches(settings.gravitySuitCollisionGroupSpeedUp)     ? Plate::Faster
                           : Touches(settings.gravitySuitCollisionGroupSpeedDown) ? Plate::Slower
                                                                                  : Plate::None;
        if (next == plate)
            return;
        // Changing straight from one kind to the other fires the exit trigger of the old plate,
        // then the enter trigger of the new one.
        if (plate != Plate::None)
            Fire(plate == Plate::Faster ? settings.onExitAccel : settings.onExitDecel);
        plate = next;
        if (plate != Plate::None)
            Fire(plate == Plate::Faster ? settings.onEnterAccel : settings.onEnterDecel);
    }

    bool Touches(const CollisionGroups& groups) const
    {
        if (groups.empty())
            return false;
        for (const auto& other : GetWorld().GetEntities())
        {
            // UpdatePlate can search all entities twice per step, so the cheap checks go before
            // the comparison of boxes. The vehicle itself is skipped, as its boxes would overlap
            // themselves.
            const DefEntity* const definition = other->GetDefinition();
            if (other.get() == &GetEntity() || !definition || !other->IsCollidable() ||
                !HasAny(definition->collision.own, groups))
                continue;
            for (const PlacedBox& box : GetEntity().GetBoxes())
                for (const PlacedBox& plateBox : other->GetBoxes())
                    if (DoBoxesOverlap(box, plateBox))
                        return true;
        }
        return false;
    }

    Plate plate = Plate::None;
    float direction = 1; // down
    bool isGrounded = false;
    bool isSwitched = false;
};

// Jumps, and dashes once per jump.
class DinoRide final : public RideTask
{
public:
    using RideTask::RideTask;
    // The ride starts in Fall, and Enter fires nothing for a phase that is already set, so this
    // trigger is fired by hand.
    void Start() override { Fire(settings.dinoOnFall); }

private:
    enum class Phase
    {
        Ground,
        Jump,
        Fall,
        Dash
    };

    void Move(float seconds) override
    {
        switch (phase)
        {
        case Phase::Ground: Stand(); break;
        case Phase::Jump:
        case Phase::Fall: Fly(); break;
        case Phase::Dash: Dash(seconds); break;
        }
        // The extra speed wears off in whatever phase the ride is in, so it can outlast the dash.
        // With a deceleration of 0.5, 12 becomes 11.5 after one sixtieth of a second, and it stops
        // at 0.
        dash = std::max(dash - settings.dinoDeceleration * steps, 0.0f);
        place.x += (speed + dash) * steps;
        speed = std::min(speed, settings.maxVelocityX);
    }

    void Enter(Phase next)
    {
        const Phase from = std::exchange(phase, next);
        if (from == next)
            return;
        // Leaving a dash is tested first: it leads to Fall, but fires dinoOnDashEnd instead of
        // dinoOnFall.
        Fire(from == Phase::Dash     ? settings.dinoOnDashEnd
             : next == Phase::Ground ? settings.dinoOnGrounded
             : next == Phase::Jump   ? settings.dinoOnJump
             : next == Phase::Fall   ? settings.dinoOnFall
                                     : settings.dinoOnDash);
    }

    void Stand()
    {
        if (!IsOnFloor())
            Enter(Phase::Fall);
        else if (WasPressed())
        {
            // Negative is up. The ride leaves the floor in the next step, when Fly takes over; as
            // fall is still below 0 at first, it isn't taken for a landing.
            fall = -settings.dinoJumpForce;
            Enter(Phase::Jump);
        }
    }

    void Fly()
    {
        fall += settings.dinoGravity * steps;
        place.y += fall * steps;
        // Landing is what clears hasDashed, so a second dash in the air is refused. Height is the
        // floor minus y: with the floor at 300, a y of 220 is 80 up.
        if (WasPressed() && !hasDashed && GetFloor() - place.y > settings.dinoMinHeightToDash)
        {
            fall = dashTime = 0;
            dash = settings.dinoDashSpeed;
            hasDashed = true;
            Enter(Phase::Dash);
        }
        else if (IsOnFloor() && fall >= 0)
        {
            place.y = GetFloor();
            hasDashed = false;
            Enter(Phase::Ground);
        }
        else if (fall > 0)
            Enter(Phase::Fall);
    }

    // Leaves place.y alone, so the height is held until the button is released or the time is
    // over. Fly has set fall to 0, so the fall that follows starts from rest.
    void Dash(float seconds)
    {
        dashTime += seconds;
        if (!IsHeld() || dashTime > settings.dinoExtraDashTime)
            Enter(Phase::Fall);
    }

    Phase phase = Phase::Fall;
    float dash = 0; // extra speed
    float dashTime = 0;
    bool hasDashed = false;
};

// Bounces by itself. A press smashes it down, which makes the next bounce higher.
class HamsterRide final : public RideTask
{
public:
    explicit HamsterRide(const TaskStart& start) : RideTask(start), jumpForce(settings.hamsterMinJumpForce) {}
    void OnCustomEvent(const DefCustomEvent& event) override
    {
        // Both flags wait for the next Move, which uses each of them once. Several events before
        // that count as one.
        hasBeatenEnemy |= settings.hamsterEnemyDeathEventListen == &event;
        isPushed |= settings.hamsterEventBoostListen == &event;
    }

private:
    void Move(float) override
    {
        const float before = fall;
        fall += settings.hamsterGravity * steps;
        place.y += fall * steps;
        const bool isOnFloor = IsOnFloor();
        // Takes the flag even on the floor, so that a beaten enemy doesn't cause another bounce in
        // a later step.
        const bool bouncesOffEnemy = std::exchange(hasBeatenEnemy, false) && !isOnFloor;
        if (isOnFloor || bouncesOffEnemy)
            Bounce(isOnFloor);
        // Bounce has just cleared hasSmashed, so a press in the step of a bounce off an enemy can
        // smash at once. The smash then fires its own trigger in place of the bounce's.
        if (WasPressed() && !hasSmashed && GetFloor() - place.y >= settings.hamsterSmashMinHeight)
            Smash();
        else if (isOnFloor || bouncesOffEnemy)
            Fire(isOnFloor ? settings.hamsterOnGround : settings.hamsterOnGroundBot);
        ReportTurn(before);
        UpdateSpeed();
    }

    void Bounce(bool isOnFloor)
    {
        if (isOnFloor)
            place.y = GetFloor();
        // Uses the force first and lowers it afterwards, so one smash lifts several bounces. With
        // a minimum of 10, a gain of 5 and a loss of 2, the bounces after it start at 15, 13, 11
        // and 10.
        fall = -jumpForce;
        jumpForce = std::max(jumpForce - settings.hamsterDecreasingFactor, settings.hamsterMinJumpForce);
        hasSmashed = false;
    }

    void Smash()
    {
        fall = settings.hamsterSmashForce;
        jumpForce = std::min(jumpForce + settings.hamsterIncreasingFactor, settings.hamsterMaxJumpForce);
        hasSmashed = true;
        Fire(settings.hamsterOnSmashPressed);
    }

    // Compares the speed before and after the step. Turning downwards is the top of a bounce or a
    // smash on the way up; turning upwards is a bounce. Bouncing off an enemy while already rising
    // reports nothing.
    void ReportTurn(float before)
    {
        if (before <= 0 && fall > 0)
        {
            Fire(settings.hamsterOnFall);
            SendEvent(settings.hamsterFallEventSend);
        }
        else if (before >= 0 && fall < 0)
            SendEvent(settings.hamsterJumpEventSend);
    }

    void UpdateSpeed()
    {
        if (std::exchange(isPushed, false))
        {
            isBoosting = true;
            speed = settings.hamsterBoostSpeed;
            GetEntity().ProtectFor(settings.hamsterBoostInvulnerabilityTime);
        }
        // The speed sinks back to the start speed. The upper bound is the larger of two values
        // because std::clamp needs it to be no lower than the first. It caps a boost as well: with
        // start 5, maximum 12 and a loss of 0.5, a boost of 14 gives 12.
        speed = std::clamp(speed - settings.hamsterBoostDecreasingFactor * steps, settings.startVelocityX,
                           std::max(settings.startVelocityX, settings.maxVelocityX));
        place.x += speed * steps;
        // The end of the immunity ends the boost, even if the speed has sunk back earlier or is
        // still higher.
        if (isBoosting && !GetEntity().IsImmune())
        {
            isBoosting = false;
            Fire(settings.hamsterOnBoostEnd);
            SendEvent(settings.hamsterBoostEndEventSend);
        }
    }

    float jumpForce;
    bool hasSmashed = false;
    bool hasBeatenEnemy = false;
    bool isPushed = false;
    bool isBoosting = false;
};

// Leaps between three heights, from the middle up and down by turns. A marker shows the next one.
class VoidJumperRide final : public RideTask
{
public:
    using RideTask::RideTask;

    void Start() override
    {
        GetEntity().SetPosition({place.x, settings.voidJumperPositionCenter});
        GameEntity* const shown =
            GetEntity().SpawnChild(settings.voidJumperEntityNextPosition.Get(), GetEntity().GetKind());
        // Kept as a serial, not a pointer, because the marker can disappear during the ride. Find
        // looks it up each time, and null is skipped.
        marker = shown ? shown->GetSerial() : 0;
        PlaceMarker();
    }

    void OnEnd() override
    {
        if (GameEntity* shown = GetWorld().Find(marker))
            shown->Remove();
    }

private:
    // Ordered from top to bottom, since Leap compares two lanes to tell up from down.
    enum Lane
    {
        Top,
        Centre,
        Bottom
    };

    void Move(float seconds) override
    {
        // Ends the hiding of the last leap. It must come before Leap, which may hide the entity
        // again.
        GetEntity().isHidden = false;
        cooldown = std::max(cooldown - seconds, 0.0f);
        if (WasPressed() && cooldown == 0)
            Leap();
        place.x += speed * steps;
        PlaceMarker();
    }

    void Leap()
    {
        cooldown = settings.voidJumperTapCooldown;
        const Lane from = std::exchange(lane, next);
        // The lanes go Centre, Top, Centre, Bottom, Centre and then Top again. In Centre, the lane
        // just left decides: from Top it goes on to Bottom, otherwise to Top.
        next = lane != Centre ? Centre : from == Top ? Bottom : Top;
        place.y = GetHeight(lane);
        // Tells the direction of the leap to come, not of the one just made.
        Fire(next < lane ? settings.voidJumperOnNextMoveUp : settings.voidJumperOnNextMoveDown);
        GetEntity().isHidden = true; // for one step, while he leaps
    }

    float GetHeight(Lane of) const
    {
        return of == Top      ? settings.voidJumperPositionTop
               : of == Bottom ? settings.voidJumperPositionBottom
                              : settings.voidJumperPositionCenter;
    }

    void PlaceMarker()
    {
        if (GameEntity* shown = GetWorld().Find(marker))
            shown->SetPosition({place.x, GetHeight(next)});
    }

    Lane lane = Centre;
    Lane next = Top;
    float cooldown = 0;
    int marker = 0; // its serial
};

// Returns null for a vehicle without a case. The registration below connects this function with
// the task's name.
std::unique_ptr<BehaviorTask> MakeRide(const TaskStart& start)
{
    switch (start.task.Get<MoveInputSettings>().vehicle)
    {
    case MoveInputSettings::Vehicle::Mech: return std::make_unique<MechRide>(start);
    case MoveInputSettings::Vehicle::Jetpack: return std::make_unique<JetpackRide>(start);
    case MoveInputSettings::Vehicle::Gravity: return std::make_unique<GravityRide>(start);
    case MoveInputSettings::Vehicle::Dino: return std::make_unique<DinoRide>(start);
    case MoveInputSettings::Vehicle::Hamster: return std::make_unique<HamsterRide>(start);
    case MoveInputSettings::Vehicle::VoidJumper: return std::make_unique<VoidJumperRide>(start);
    }
    return nullptr;
}

const TaskRegistration registration("move_input", MakeSettings<MoveInputSettings>, MakeRide);
}
}
