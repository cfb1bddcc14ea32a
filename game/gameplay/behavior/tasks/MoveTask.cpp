/*
 * Moves an entity step by step in one of seven ways. The first update fixes the start, a random
 * spread and the way to the hero; after that, a table picks the function for the direction
 * setting, and it changes the present position. All modes but following take their speed from
 * GetSpeed, which depends on the elapsed time. Shot targets and followed entities are remembered
 * by serial and looked up again in each update, so that a lost one is noticed. An aiming shot also
 * holds a count in its target, which Aim takes and gives back.
 */
#include "engine/core/MathHelpers.h"
#include "game/defs/DefMoveSettings.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float FullTurn = 6.2918f; // slightly more than a full turn; the content is tuned for it

// Moves the entity in one of seven modes: straight or in a wave, to a place, after another entity, in a circle.
class MoveTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    // Gives back the count held in the target, or other shots would go on avoiding it in their
    // exclusive search. If there is a target, the world must still exist here.
    ~MoveTask() override { Aim(nullptr); }

    void Start() override
    {
        // Both directions start as right. A leftward shot needs them reversed, as TurnTowards
        // limits the turn from the present aim and ignores targets on the other side.
        if (Get().targetMode == MoveSettings::TargetMode::RightToLeft)
            aim = movingDirection = {-1, 0};
    }

    void Update(float seconds) override
    {
        if (std::exchange(isFirst, false))
            Begin();
        // Must run before the mode: a lost entity of a followed type is replaced here, so Follow
        // sees the new one and onFollowedEntityDie is fired only if no replacement was found.
        if (Get().direction == MoveSettings::Direction::Follow)
            FindFollowed();
        if (GetEntity().IsFalling())
            return Finish();

        // Indexed by the value of Direction, so the order must match its enumerators. A value
        // beyond the table moves nothing, but time still passes.
        static constexpr void (MoveTask::*Modes[])(float) = {&MoveTask::MoveByAngle,   &MoveTask::MoveToDestination,
                                                             &MoveTask::MoveTowards,   &MoveTask::MoveTowardsHero,
                                                             &MoveTask::MoveAtTargets, &MoveTask::Follow,
                                                             &MoveTask::Circle};
        if (const size_t mode = size_t(Get().direction); mode < std::size(Modes))
            (this->*Modes[mode])(seconds);
        elapsed += seconds;
    }

private:
    const MoveSettings& Get() const { return BehaviorTask::Get<MoveSettings>(); }
    Vector2 GetPlace() const { return GetEntity().GetPositionIn(GetEntity().GetPositionMode()); }
    void SetPlace(Vector2 place) { GetEntity().SetPositionIn(GetEntity().GetPositionMode(), place); }
    void MoveBy(Vector2 offset) { SetPlace(GetPlace() + offset); }

    Vector2 GetHeroPlace() const
    {
        const GameEntity* hero = GetWorld().GetHero();
        return hero ? hero->GetPositionIn(GetEntity().GetPositionMode()) : GetPlace();
    }

    void Begin()
    {
        start = GetPlace();
        const Vector2 most = Read(Get().positionSpread);
        Random& random = Random::GetGlobal();
        // Drawn once, so that the destination doesn't tremble between updates. A limit of 2 gives
        // a value between -2 and 2; zero or less gives no spread on that axis.
        spread = {most.x > 0 ? random.NextBetween(-most.x, most.x) : 0,
                  most.y > 0 ? random.NextBetween(-most.y, most.y) : 0};
        // Fixed here, so a shot towards the hero flies straight on when he moves away.
        wayToHero = (GetHeroPlace() + spread - start).Normalised();
    }

    // Blends from startSpeed to speed during timeAcceleration: from 2 to 10 in 4 seconds, it is 2
    // * 0.75 + 10 * 0.25 = 4 after one second. Without a time, the full speed applies at once.
    float GetSpeed()
    {
        const float time = Read(Get().timeAcceleration);
        const float share = time > 0 ? std::clamp(elapsed / time, 0.0f, 1.0f) : 1;
        return Read(Get().startSpeed) * (1 - share) + Read(Get().speed) * share;
    }

    // Angles are clockwise from the left. The wave is perpendicular to the movement.
    void MoveByAngle(float seconds)
    {
        const float relative = Read(Get().isAngleRelative) ? GetEntity().GetRotation() : 0;
        // An angle of 0 without rotation becomes -90 degrees, whose sine and cosine give (-1, 0),
        // which is left.
        const float angle = -(Read(Get().angle) + 90) * RadiansPerDegree - relative;
        const Vector2 direction = {std::sin(angle), std::cos(angle)};
        const float phase = elapsed * Read(Get().sineFrequency) + Read(Get().sinePhase) / 360;
        const float swing = Read(Get().sineAmplitude) * 100 * std::sin(phase * FullTurn);
        const float change = swing - std::exchange(lastSwing, swing);
        MoveBy((direction * GetSpeed() + Vector2{direction.y, -direction.x} * change) * seconds);
    }

    // In halves of the view, from its middle
    Vector2 GetDestination() { return Read(Get().destination) * (WorldView::GetLogicSize() * 0.5f) + spread; }

    // The direction is measured from the start, not from the present place, so the entity passes
    // the destination and flies on instead of turning back.
    void MoveTowards(float seconds) { MoveBy((GetDestination() - start).Normalised() * (GetSpeed() * seconds)); }
    void MoveTowardsHero(float seconds) { MoveBy(wayToHero * (GetSpeed() * seconds)); }

    void MoveToDestination(float seconds)
    {
        constexpr float Near = 0.001f;
        constexpr float MinSpeed = 2;
        const Vector2 place = GetPlace();
        const Vector2 offset = FindDestination(seconds) - place;
        const float distance = offset.Length();
        if (distance < Near)
            return Arrive();
        const float braking = Read(Get().distanceDeceleration);
        const float speed = GetSpeed();
        // Slows down in proportion to the way left. With braking 4 and speed 20, it is 1 / 4 * 20
        // = 5 at distance 1. At 0.2 it would be 1 and is raised to 2, as a speed that shrinks with
        // the distance would take ever longer to arrive.
        const float present =
            braking > 0 && distance < braking ? std::max(distance / braking * speed, MinSpeed) : speed;
        const Vector2 step = offset.Normalised() * (present * seconds);
        SetPlace(place + step);
        if ((offset - step).Length() > distance)
            Arrive();
    }

    void Arrive()
    {
        Fire(Get().onDestinationReached);
        if (Get().finishesAtDestination)
            Finish();
    }

    // Returns the destination in the entity's own coordinates. The conversion comes first, as the
    // axis lookups already yield those coordinates; the clamps come last, so they also limit a
    // position taken from the hero or the ancestor.
    Vector2 FindDestination(float seconds)
    {
        const MoveSettings& settings = Get();
        const Coordinates mode = GetEntity().GetPositionMode();
        Vector2 target = GetDestination();
        if (settings.overwritesPositionMode == MoveSettings::PositionMode::World && mode == Coordinates::View)
            target = GetWorld().GetView().ToView(target);
        else if (settings.overwritesPositionMode == MoveSettings::PositionMode::View && mode == Coordinates::World)
            target = GetWorld().GetView().ToWorld(target);

        target.x = FindAxis(0, settings.axisX, target.x, Read(settings.axisXReevaluationTime), seconds);
        target.y = FindAxis(1, settings.axisY, target.y, Read(settings.axisYReevaluationTime), seconds);
        if (Read(settings.clampsX))
            target.x = ClampTo(Read(settings.minMaxX), target.x);
        if (Read(settings.clampsY))
            target.y = ClampTo(Read(settings.minMaxY), target.y);
        return target;
    }

    // Unlike std::clamp, this is defined for a reversed range, where range.x wins: (5, 3) turns
    // any value into 5.
    static float ClampTo(Vector2 range, float value) { return std::max(range.x, std::min(value, range.y)); }

    // Looks up the other entity's position only at intervals.
    float FindAxis(int axis, MoveSettings::Axis kind, float value, float interval, float seconds)
    {
        if (kind == MoveSettings::Axis::Value)
            return value;
        if (kind == MoveSettings::Axis::None)
            return GetPlace()[axis];
        AxisTarget& target = axes[size_t(axis)];
        target.timeLeft -= seconds;
        // timeLeft starts at 0, so the first call looks at once. In between, the remembered value
        // serves even if the other entity has moved on.
        if (target.timeLeft <= 0)
        {
            target.timeLeft = interval;
            const GameEntity* ancestor = GetEntity().GetAncestor(0);
            const bool isAncestor = kind == MoveSettings::Axis::Ancestor;
            if (!isAncestor)
                target.value = GetHeroPlace()[axis];
            else if (ancestor)
                target.value = ancestor->GetPositionIn(GetEntity().GetPositionMode())[axis];
            else
                target.value = GetPlace()[axis];
        }
        return target.value;
    }

    // Shots that find their targets

    bool LooksLeft() const { return Get().targetMode == MoveSettings::TargetMode::RightToLeft; }
    bool IsAhead(float x) const
    {
        return LooksLeft() ? x <= GetEntity().GetPosition().x : x >= GetEntity().GetPosition().x;
    }

    // Changes the target and both counts together, so that a shot counts for one entity at most.
    // The old target may have left the world, hence the lookup.
    void Aim(GameEntity* next)
    {
        if (GameEntity* before = target ? GetWorld().Find(target) : nullptr)
            --before->aimerCount;
        target = next ? next->GetSerial() : 0;
        if (next)
            ++next->aimerCount;
    }

    void MoveAtTargets(float seconds)
    {
        GameEntity* aimed = target ? GetWorld().Find(target) : nullptr;
        if (!aimed || !aimed->IsAlive() || !IsAhead(aimed->GetPosition().x))
        {
            Aim(nullptr);
            aimed = MaySeek() ? FindTarget(true) : nullptr;
            if (!aimed && MaySeek())
                aimed = FindTarget(false);
            Aim(aimed);
            aimTimeLeft = 0;
        }
        if (aimed && (aimTimeLeft -= seconds) <= 0)
        {
            aimTimeLeft = Read(Get().aimTimeRecalculation);
            TurnTowards((aimed->GetPosition() - GetEntity().GetPosition()).Normalised());
        }
        // The share of the old direction that stays in each update: 0 follows the aim at once, 1
        // never turns.
        const float inertia = std::clamp(Read(Get().aimInertia), 0.0f, 1.0f);
        movingDirection = aim * (1 - inertia) + movingDirection * inertia;
        MoveBy(movingDirection * (GetSpeed() * seconds));
    }

    // The limit is a distance from the right edge of the view. With the edge at 20 and a limit of
    // 3, a rightward shot seeks while its x is at most 17, a leftward one while it is at least 17.
    bool MaySeek()
    {
        const float distance = GetWorld().GetView().GetRightEdge() - GetEntity().GetPosition().x;
        const float most = Read(Get().aimMaxRightViewDistance);
        return elapsed >= Read(Get().aimTimeStart) && (LooksLeft() ? distance <= most : distance >= most);
    }

    void TurnTowards(Vector2 wanted)
    {
        if (LooksLeft() ? wanted.x >= 0 : wanted.x <= 0)
            return;
        const float most = Read(Get().aimMaxAngle) * RadiansPerDegree;
        const float now = std::atan2(aim.y, aim.x);
        // The remainder gives the shorter way round: from 170 to -170 degrees it is 20, not -340.
        // The limit holds for each call, so with aimMaxAngle 10 a turn of 30 takes three
        // recalculations.
        const float turn = std::remainder(std::atan2(wanted.y, wanted.x) - now, 6.2831853f);
        const float next = now + std::clamp(turn, -most, most);
        aim = {std::cos(next), std::sin(next)};
    }

    // Finds the target nearest to the hero. If exclusive, only considers targets that no other shot is following.
    GameEntity* FindTarget(bool isExclusive)
    {
        const CollisionGroups& wanted = Get().targets;
        const GameEntity* hero = GetWorld().GetHero();
        GameEntity* nearest = nullptr;
        float shortest = 0;
        const auto belongs = [&](const GameEntity& entity)
        { return entity.GetDefinition() && HasAny(entity.GetDefinition()->collision.own, wanted); };
        for (GameEntity* each : GetWorld().GetLists().Find(&wanted, belongs))
        {
            if (each == &GetEntity() || !each->IsAlive() || !IsAhead(each->GetPosition().x) ||
                (isExclusive && each->aimerCount > 0))
                continue;
            const float distance = hero ? (each->GetPosition() - hero->GetPosition()).Length() : 0;
            // At equal distances the later one wins. Without a hero, every distance is 0 and the
            // last suitable entity is taken.
            if (nearest && distance > shortest)
                continue;
            nearest = each;
            shortest = distance;
        }
        return nearest;
    }

    // Following

    Vector2 GetFollowedPlace(const GameEntity& entity)
    {
        Vector2 point;
        if (!entity.GetPoint(Read(Get().followBone), point))
            return entity.GetPositionIn(entity.GetPositionMode());
        return entity.GetPositionMode() == Coordinates::View ? GetWorld().GetView().ToView(point) : point;
    }

    const GameEntity* ChooseFollowed()
    {
        switch (Get().followed)
        {
        case MoveSettings::Followed::Hero: return GetWorld().GetHero();
        case MoveSettings::Followed::Spawner: return GetEntity().GetAncestor(0);
        default: break;
        }
        // Takes the first match, not the nearest. An empty reference matches nothing, not even an
        // entity without a definition.
        const DefRef<DefEntity> wanted = Read(Get().followedEntity);
        for (const auto& each : GetWorld().GetEntities())
            if (wanted && wanted == each->GetDefinition())
                return each.get();
        return nullptr;
    }

    void FindFollowed()
    {
        // A type is searched for whenever its present entity is gone, but the hero or the spawner
        // just once, even if that found nothing.
        const bool looksAgain = Get().followed == MoveSettings::Followed::EntityType;
        if (looksAgain ? GetWorld().Find(followed) != nullptr : hasLookedForFollowed)
            return;
        hasLookedForFollowed = true;
        const GameEntity* chosen = ChooseFollowed();
        if (!chosen)
            return;
        followed = chosen->GetSerial();
        GetEntity().SetPositionMode(chosen->GetPositionMode()); // otherwise it would follow the camera, too
        // Follow measures movement from this place. Without it, the first step would be a jump by
        // the leader's whole position.
        followedPlace = GetFollowedPlace(*chosen);
        if (Read(Get().followStartsWithTeleport))
            GetEntity().SetPositionIn(chosen->GetPositionMode(), followedPlace + Read(Get().followStartOffset));
    }

    void Follow(float)
    {
        if (!followed)
            return;
        const GameEntity* leader = GetWorld().Find(followed);
        if (!leader)
        {
            followed = 0;
            Fire(Get().onFollowedEntityDie);
            return;
        }
        const Vector2 place = GetFollowedPlace(*leader);
        // Copies the leader's movement, not its place, so the distance between the two stays. From
        // (3, 1) to (5, 2) the step is (2, 1), or (2, 0) if just X is followed.
        Vector2 step = place - std::exchange(followedPlace, place);
        if (Get().followAxis == MoveSettings::FollowAxis::X)
            step.y = 0;
        else if (Get().followAxis == MoveSettings::FollowAxis::Y)
            step.x = 0;
        const Coordinates mode = leader->GetPositionMode();
        GetEntity().SetPositionIn(mode, GetEntity().GetPositionIn(mode) + step);
    }

    void Circle(float seconds)
    {
        circleAngle += seconds * GetSpeed() * FullTurn;
        const float angle = Read(Get().circlePhase) * FullTurn + circleAngle;
        const float radius = Read(Get().circleRadius);
        const Vector2 offset = Read(Get().circleOffset) + Vector2{Read(Get().circleScaleX) * radius * std::cos(angle),
                                                                  Read(Get().circleScaleY) * radius * std::sin(angle)};
        // Applies only the change since the last update, so that other movements of the entity are
        // kept.
        MoveBy(offset - std::exchange(circleOffset, offset));
    }

    bool isFirst = true;
    float elapsed = 0;
    Vector2 start;
    Vector2 spread;
    Vector2 wayToHero;
    float lastSwing = 0;

    struct AxisTarget
    {
        float value = 0;
        float timeLeft = 0;
    };
    std::array<AxisTarget, 2> axes;

    int target = 0; // its serial
    float aimTimeLeft = 0;
    Vector2 aim{1, 0};
    Vector2 movingDirection{1, 0};

    int followed = 0; // its serial
    bool hasLookedForFollowed = false;
    Vector2 followedPlace;
    float circleAngle = 0;
    Vector2 circleOffset;
};

const RegisterTask<MoveTask, MoveSettings> move("move");
}
}
