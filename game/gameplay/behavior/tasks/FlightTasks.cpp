/*
 * Moves entities: with acceleration and bounces, along a list of points, by a jump to a place, or
 * by gravity between floor and ceiling. Each task is registered under its name in the content
 * along with its settings. The tasks that last keep their speed as their own state and apply it to
 * the entity's position with each update, so two of them on one entity add up or override each
 * other by the order of their updates. Y grows downwards: the floor has a larger y than the
 * ceiling. Units of speed differ from task to task.
 */
#include "engine/core/MathHelpers.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefMoveSettings.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <cmath>

// More ways to move: thrown, falling, along a path, teleported.
namespace Tavrel
{
namespace
{
// Angles in the content are clockwise from the left
Vector2 GetWay(float degrees)
{
    // Turns the content's angle into one for sine and cosine: 0 gives (-1, 0), which is left, 90
    // gives (0, -1), which is up, and 180 gives (1, 0), which is right.
    const float angle = -(degrees + 90) * RadiansPerDegree;
    return {std::sin(angle), std::cos(angle)};
}

// Flies with a constant acceleration, and bounces off floor and ceiling. Speeds are per second.
class MoveAccelTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override
    {
        const MoveAccelSettings& settings = Get();
        const float rotation = GetEntity().GetRotation();
        // The entity's rotation is measured from the right, in radians, so it can't go through
        // GetWay, which expects the content's degrees from the left.
        velocity = (Read(settings.usesRotationAsAngle) ? Vector2{std::cos(rotation), std::sin(rotation)}
                                                       : GetWay(Read(settings.startAngle))) *
                   Read(settings.startSpeed);
        spin = Read(settings.startRotationSpeed);
    }

    void Update(float seconds) override
    {
        const MoveAccelSettings& settings = Get();
        GameEntity& entity = GetEntity();
        // The velocity changes before the position, so the acceleration already counts in the same
        // update.
        velocity += GetWay(Read(settings.angle)) * (Read(settings.amount) * seconds);
        // A maximum of 0 or less means no limit. Above it, the direction is kept and only the
        // length is cut.
        if (const float most = Read(settings.maxSpeed); most > 0 && velocity.Length() > most)
            velocity = velocity.Normalised() * most;
        // Held at 0 so that a long update can't turn the spin round: a friction of 2 over 0.1
        // seconds keeps 80 percent, a friction of 20 would give -1 and stops it instead.
        spin *= std::max(1 - Read(settings.rotationFriction) * seconds, 0.0f);
        entity.SetRotation(entity.GetRotation() + spin * seconds);

        // The movement happens in the entity's own coordinates, which may be those of the view,
        // but the borders below are compared with its world position. That is why the position is
        // read again after the move.
        Vector2 place = entity.GetPositionIn(entity.GetPositionMode()) + velocity * seconds;
        entity.SetPositionIn(entity.GetPositionMode(), place);
        const WorldView& view = GetWorld().GetView();
        const float size = entity.GetDefinition()->collision.groundCeilingSize;
        const Vector2 position = entity.GetPosition();
        // The amount beyond the border is positive below the floor and negative above the ceiling;
        // Bounce relies on these signs.
        Bounce(settings.ground, position.y + size - view.GetFloorAt(position));
        Bounce(settings.ceiling, position.y - size - view.GetCeilingAt(position));
    }

private:
    const MoveAccelSettings& Get() const { return BehaviorTask::Get<MoveAccelSettings>(); }

    // When it is beyond a border and still moving away
    void Bounce(const MoveAccelSettings::Bounce& rule, float beyond)
    {
        // Both rules have the same type, so the address tells which border it is. The rule has to
        // be passed by reference, straight from the settings: a copy would count as the ground.
        const bool isCeiling = &rule == &Get().ceiling;
        if ((isCeiling ? beyond >= 0 || velocity.y >= 0 : beyond <= 0 || velocity.y <= 0) || !Read(rule.isEnabled))
            return;
        // Puts the entity exactly at the border: with the floor at 500, a size of 10 and y at 495,
        // it is 5 beyond and goes back to 490.
        GetEntity().SetPosition(GetEntity().GetPosition() - Vector2{0, beyond});
        const float x = Read(rule.restitutionX);
        // With one restitution of 0.5, a velocity of (100, 200) becomes (50, -100). With a
        // separate 0.8 for y, it becomes (50, -160).
        velocity = {velocity.x * x, -velocity.y * (rule.hasTwoRestitutions ? Read(rule.restitutionY) : x)};
        spin = Read(rule.rotates) ? -spin * Read(rule.rotationRestitution) : 0;
        if (const DefEntity& definition = *GetEntity().GetDefinition(); !isCeiling && definition.hasGroundAngle)
        {
            spin = 0; // rests on the ground at a fixed angle
            GetEntity().SetRotation(float(definition.groundAngle) * RadiansPerDegree);
        }
        // Comes last, so that whatever the trigger starts finds the entity already back at the
        // border with its new rotation.
        Fire(rule.trigger);
    }

    Vector2 velocity;
    float spin = 0;
};
const RegisterTask<MoveAccelTask, MoveAccelSettings> moveAccel("move_accel");

// Follows a path. Speed and inertia are per step.
class MovePathTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Update(float) override
    {
        // Only within this distance can a point count as passed, so moving away from a distant
        // point, as in a wide turn, doesn't skip it.
        constexpr float Near = 20;
        const MovePathSettings& settings = Get<MovePathSettings>();
        GameEntity& entity = GetEntity();
        // Also ends the task at once for a path without points.
        if (next >= settings.points.size())
            return Finish();
        const Coordinates mode = entity.GetPositionMode();
        const Vector2 offset = settings.points[next] - entity.GetPositionIn(mode);
        // The share of the old velocity that is kept. An inertia of 0 keeps nothing and heads
        // straight for the point at full speed; an inertia of 1 keeps everything, and the path has
        // no influence.
        const float kept = std::pow(settings.inertia, 0.1f);
        velocity = velocity * kept + offset.Normalised() * (Read(settings.speed) * (1 - kept));
        entity.SetPositionIn(mode, entity.GetPositionIn(mode) + velocity);

        const float distance = offset.Length();
        // The point is passed when this step has led farther away from it than before. At a
        // distance of 6, a step of 15 straight ahead ends 9 beyond, so it counts; a step of 5 ends
        // 1 before it, so it doesn't.
        const bool hasPassed = distance < Near && (offset - velocity).Length() > distance;
        if (hasPassed && ++next == settings.points.size())
            Finish();
    }

private:
    size_t next = 0;
    Vector2 velocity;
};
const RegisterTask<MovePathTask, MovePathSettings> movePath("move_path");

// Puts the entity at a position in one go. The coordinates come from the settings and need not be
// the entity's own position mode.
class MoveTeleportTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        const auto& settings = Get<MoveTeleportSettings>();
        GetEntity().SetPositionIn(settings.coordinates, Read(settings.position));
    }
};
const RegisterTask<MoveTeleportTask, MoveTeleportSettings> moveTeleport("move_teleport");

// Falls to the floor or the ceiling; an event switches between them. Speeds are per sixtieth of a second.
class ApplyGravityTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override { isDown = Read(Get<ApplyGravitySettings>().startsDown); }

    void Update(float seconds) override
    {
        const ApplyGravitySettings& settings = Get<ApplyGravitySettings>();
        GameEntity& entity = GetEntity();
        const float steps = seconds * 60;
        // Scaled to sixtieths of a second, so friction works alike at other frame rates. With a
        // gravity of 1 and a friction of 0.9, the speed is 0.9 after one step from rest and 1.71
        // after two.
        speed = std::pow(settings.friction, steps) * (speed + (isDown ? settings.gravity : -settings.gravity) * steps);

        const Vector2 position = entity.GetPosition();
        const WorldView& view = GetWorld().GetView();
        const float size = entity.GetDefinition()->collision.groundCeilingSize;
        const float ceiling = view.GetCeilingAt(position) + size;
        // Where the passage is too low for the entity, the ceiling wins. Without this, the lower
        // limit could exceed the upper one, which std::clamp doesn't allow.
        const float floor = std::max(view.GetFloorAt(position) - size, ceiling);
        const float y = std::clamp(position.y + speed * steps, ceiling, floor);
        // Clamping returns the limit itself, so the exact comparison works. Resetting the speed
        // keeps it from building up while the entity rests, which would delay its start after a
        // switch.
        if (y == floor || y == ceiling)
            speed = 0;
        entity.SetPosition({position.x, y});
    }

    // The speed is kept on a switch, so an entity in mid-air slows down first and then turns
    // round.
    void OnCustomEvent(const DefCustomEvent& event) override
    {
        if (Get<ApplyGravitySettings>().switchEvent == &event)
            isDown = !isDown;
    }

private:
    bool isDown = true;
    float speed = 0;
};
const RegisterTask<ApplyGravityTask, ApplyGravitySettings> applyGravity("apply_gravity");
}
}
