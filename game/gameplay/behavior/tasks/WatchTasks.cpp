/*
 * Watches an entity for conditions and answers them with triggers of its behavior. Contact with
 * other entities, position and health are polled in Update; animation events and broken walls
 * arrive through callbacks, so those tasks leave Update empty. The position, health and animation
 * tasks finish once their condition is met. The collision and wall tasks don't finish themselves
 * and can fire again and again.
 */
#include "game/defs/DefBehavior.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

// Tasks that wait for something to happen to the entity.
namespace Tavrel
{
namespace
{
// Reacts to collisions with other entities, one at a time. The entity's own "against" setting can restrict them.
class CollisionCheckerTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    // Stops at the first entity that passes all tests, so another one touched at the same moment
    // has to wait for a later update.
    void Update(float) override
    {
        GameEntity& entity = GetEntity();
        if (!entity.IsCollidable())
            return;
        const CollisionGroups& narrowed = entity.GetDefinition()->collision.against;
        // Depends on the task's settings only; what depends on this entity is tested in the loop.
        // It also drops entities without a definition, which is why the loop can use the
        // definition unchecked.
        const auto looksFor = [this](const GameEntity& other)
        { return other.GetDefinition() && LooksFor(other.GetDefinition()->collision.own); };
        for (GameEntity* other : GetWorld().GetLists().Find(&GetTask(), looksFor))
            if (other != &entity && other->IsCollidable() &&
                (narrowed.empty() || HasAny(other->GetDefinition()->collision.own, narrowed)))
                if (const DefBBox* box = entity.FindTouchedBox(*other))
                    return React(*other, *box);
    }

private:
    using Collision = CollisionCheckerSettings::Collision;

    // One matching entry is enough. An entry with an empty set accepts members of any group, but
    // an entity in no group at all is never found.
    bool LooksFor(const CollisionGroups& groups) const
    {
        const auto& collisions = Get<CollisionCheckerSettings>().collisions;
        return std::any_of(collisions.begin(), collisions.end(),
                           [&](const Collision& collision)
                           { return collision.against.empty() ? !groups.empty() : HasAny(groups, collision.against); });
    }

    // Fires the matching entries in the order of the settings. If two of them match, both triggers
    // fire in the same update, unless isOncePerFrame ends the loop after the first.
    void React(GameEntity& other, const DefBBox& box)
    {
        const auto& settings = Get<CollisionCheckerSettings>();
        for (const Collision& collision : settings.collisions)
            if (collision.against.empty() || HasAny(other.GetDefinition()->collision.own, collision.against))
            {
                GetController().FireFor({&other, &box}, collision.trigger);
                if (settings.isOncePerFrame)
                    return;
            }
    }
};
const RegisterTask<CollisionCheckerTask, CollisionCheckerSettings> collisionChecker("collision_checker");

class PositionCheckerTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    // The limits are inclusive and y grows downwards. With a target of (100, 50) and the checks
    // Right and Down, (100, 60) is there and (99, 60) isn't. An axis without a check counts as
    // reached, so with neither check the task fires on its first update.
    void Update(float) override
    {
        using Settings = PositionCheckerSettings;
        const auto& settings = Get<Settings>();
        const Vector2 place = GetEntity().GetPosition();
        const Vector2 target = GetTarget();
        const bool isThereX = settings.checkX == Settings::CheckX::Right  ? place.x >= target.x
                              : settings.checkX == Settings::CheckX::Left ? place.x <= target.x
                                                                          : true;
        const bool isThereY = settings.checkY == Settings::CheckY::Down ? place.y >= target.y
                              : settings.checkY == Settings::CheckY::Up ? place.y <= target.y
                                                                        : true;
        if (!isThereX || !isThereY)
            return;
        Fire(settings.onPosition);
        Finish();
    }

private:
    // Worked out anew on each update, because the hero and the view can move while the task waits.
    Vector2 GetTarget()
    {
        using Settings = PositionCheckerSettings;
        const auto& settings = Get<Settings>();
        const bool isHero = settings.positionMode == Settings::PositionMode::Hero;
        // In hero mode the setting is an offset from the hero. Without a hero the offset is
        // dropped and the origin of the chosen space takes its place.
        if (const GameEntity* hero = isHero ? GetWorld().GetHero() : nullptr)
            return hero->GetPosition() + Read(settings.position);
        const Vector2 target = isHero ? Vector2::Zero : Read(settings.position);
        // Default takes the space from the behavior itself; the other values override it.
        const bool isInView = settings.coordinates == Settings::Space::View ||
                              (settings.coordinates == Settings::Space::Default &&
                               GetController().GetBehavior()->positionMode == Coordinates::View);
        return isInView ? GetWorld().GetView().ToWorld(target) : target;
    }
};
const RegisterTask<PositionCheckerTask, PositionCheckerSettings> positionChecker("position_checker");

class HealthCheckerTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    // Compares either the percentage or the plain value, and the limit counts: with a setting of
    // 30, a health of 30 fires and 31 waits.
    void Update(float) override
    {
        const auto& settings = Get<HealthCheckerSettings>();
        const bool isPercent = settings.type == HealthCheckerSettings::Type::Percentage;
        const float health = isPercent ? float(GetEntity().GetHealthPercent()) : GetEntity().GetHealth();
        if (health > float(Read(settings.health)))
            return;
        Fire(settings.onHealth);
        Finish();
    }
};
const RegisterTask<HealthCheckerTask, HealthCheckerSettings> healthChecker("health_checker");

// Waits for the animation event with the task's name.
class AnimationEventTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float) override {}
    void OnAnimationEvent(const AsciiString& event) override
    {
        // Events that arrive while the task isn't running are ignored and not remembered.
        if (IsRunning() && event == GetTask().GetId())
            Finish();
    }
};
const RegisterTask<AnimationEventTask> animationEvent("spine_event");

class WorldEventsTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float) override {}
    // Doesn't finish the task, so each further wall fires the trigger again.
    void OnWallBroken() override { Fire(Get<WorldEventsSettings>().onWallBreak); }
};
const RegisterTask<WorldEventsTask, WorldEventsSettings> worldEvents("world_events");
}
}
