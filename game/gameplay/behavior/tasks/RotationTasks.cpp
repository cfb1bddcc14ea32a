/*
 * Turns entities, either steadily or towards an angle. Angles are in radians inside and in degrees
 * in most of the settings, so they are converted when read. Turning to a fixed angle works out the
 * signed way once, then uses it up step by step and finishes at zero. Following the spawner or the
 * hero computes the angle anew in each update and doesn't finish by itself.
 */
#include "engine/core/MathHelpers.h"
#include "game/defs/DefMoveSettings.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

// Rotates the entity at a constant speed, in radians per second.
class RotateTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float seconds) override
    {
        GetEntity().SetRotation(GetEntity().GetRotation() + Read(Get<RotateSettings>().speed) * seconds);
    }
};
const RegisterTask<RotateTask, RotateSettings> rotate("rotate");

// Rotates to an angle, at full speed or accelerating, or copies the spawner's angle, or keeps turning towards the hero.
class ChangeRotationTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Update(float seconds) override
    {
        const ChangeRotationSettings& settings = Get();
        GameEntity& entity = GetEntity();
        if (settings.mode == ChangeRotationSettings::Mode::FollowSpawner)
        {
            // Once the spawner is gone, the entity keeps its last angle.
            if (const GameEntity* spawner = entity.GetAncestor(0))
                entity.SetRotation(spawner->GetRotation() + float(Read(settings.rotation)) * RadiansPerDegree);
            return;
        }
        if (settings.mode == ChangeRotationSettings::Mode::FollowHero)
            return TurnToHero(seconds);
        // Measured just once, so the chosen sense of rotation holds to the end. A new measurement
        // after each step could switch to the other way round.
        if (std::exchange(isFirst, false))
            wayLeft = FindWay();
        // The step never exceeds the way left, so the turn can't overshoot, and copysign gives it
        // the direction of that way.
        const float step = std::min(GetSpeed(seconds) * seconds, std::abs(wayLeft));
        const float turn = std::copysign(step, wayLeft);
        entity.SetRotation(entity.GetRotation() + turn);
        wayLeft -= turn;
        if (std::abs(wayLeft) < 0.0001f)
            Finish();
    }

private:
    const ChangeRotationSettings& Get() const { return BehaviorTask::Get<ChangeRotationSettings>(); }

    void TurnToHero(float seconds)
    {
        const GameEntity* hero = GetWorld().GetHero();
        if (!hero)
            return;
        const Vector2 way = hero->GetPosition() - GetEntity().GetPosition();
        const float target = std::atan2(way.y, way.x) + float(Read(Get().rotation)) * RadiansPerDegree;
        const float turn = std::remainder(target - GetEntity().GetRotation(), FullTurn);
        // The first turn is a jump: the remainder is at most half a turn, so a limit of a full
        // turn doesn't restrict it. If the hero is missing at first, the jump waits for him.
        const float most = std::exchange(isFirst, false) ? FullTurn : Read(Get().speed) * seconds;
        GetEntity().SetRotation(GetEntity().GetRotation() + std::clamp(turn, -most, most));
    }

    float FindWay()
    {
        const ChangeRotationSettings& settings = Get();
        float target = float(Read(settings.rotation)) * RadiansPerDegree;
        if (const GameEntity* spawner = GetEntity().GetAncestor(0); spawner && Read(settings.inheritsSpawnerRotation))
            target += spawner->GetRotation();
        // Between minus and plus half a turn: from 350 to 10 degrees it is 20. Counter-clockwise,
        // that becomes 20 - 360 = -340. If the angle is already right, the way stays 0 and no full
        // turn is made.
        const float shortest = std::remainder(target - GetEntity().GetRotation(), FullTurn);
        if (settings.turn == ChangeRotationSettings::Turn::Clockwise && shortest < 0)
            return shortest + FullTurn;
        if (settings.turn == ChangeRotationSettings::Turn::CounterClockwise && shortest > 0)
            return shortest - FullTurn;
        return shortest;
    }

    // Radians per second. Slows down near the end, but never stops before.
    float GetSpeed(float seconds)
    {
        constexpr float MinSpeed = 0.1f;
        const ChangeRotationSettings& settings = Get();
        const float most = Read(settings.speed);
        if (settings.mode == ChangeRotationSettings::Mode::Direct)
            return most;
        const bool brakes = std::abs(wayLeft) < float(Read(settings.rotationDeceleration)) * RadiansPerDegree;
        speed += (brakes ? -Read(settings.deceleration) : Read(settings.acceleration)) * seconds;
        // The lower bound keeps braking from stopping the turn before its end. It is capped by the
        // maximum because std::clamp needs its bounds in order: with a maximum of 0.05, both are
        // 0.05.
        return speed = std::clamp(speed, std::min(MinSpeed, most), most);
    }

    bool isFirst = true;
    float wayLeft = 0;
    float speed = 0;
};
const RegisterTask<ChangeRotationTask, ChangeRotationSettings> changeRotation("change_rotation");
}
}
