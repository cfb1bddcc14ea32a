/*
 * Drives a laboratory worker as a state machine. Update first handles the current state, then sets
 * him on the floor unless he tumbles, and last checks for a high five and for obstacles ahead.
 * States that wait for an animation move on when the entity reports its end, while walking, idling
 * and running use the timer timeLeft. Damage, death and tripping lead to KnockOver, after which
 * UpdateTumble moves him by velocity until he is slow enough for GetUp. Speeds are per step of a
 * sixtieth of a second.
 */
#include "game/gameplay/entity/WorkerController.h"

#include "game/defs/DefBehavior.h"
#include "game/defs/DefTag.h"
#include "game/defs/WorkerSettings.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/WorldSprite.h"

#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
constexpr float Pi = std::numbers::pi_v<float>;
// Sixty such steps make one full turn, so this is about one turn a second.
constexpr float Spin = 0.10472f; // radians per step

float Draw(float lowest, float highest) { return Random::GetGlobal().NextBetween(lowest, highest); }
bool Chance(float share) { return Draw(0, 1) < share; }
}

// The entity needs a definition whose behavior has worker settings, and these are held by
// reference. The random draws keep workers made together from moving in unison.
WorkerController::WorkerController(GameEntity& entity)
    : EntityController(entity), settings(*entity.GetDefinition()->behavior->worker)
{
    isForward = Chance(0.5f);
    phase = Draw(0, 2 * Pi);
    speed = Draw(0.5f, 1.5f);
    timeLeft = Draw(1, 3);
    // Drawn once for his whole life: a cowardPercent of 25 makes one worker in four notice the
    // hero. One made while the hero rides a vehicle is sure to notice.
    noticesHero = IsHeroRiding() || Chance(float(settings.cowardPercent) / 100);
    if (!settings.animsIdle.empty() && Chance(0.1f))
        LookAbout();
}

bool WorkerController::IsHeroRiding() const
{
    const JetpackHero* hero = GetEntity().GetWorld().GetHeroController();
    return hero && hero->GetVehicle();
}

// Each worker has his own depth on the floor, which changes slowly.
float WorkerController::GetFloor() const
{
    const GameEntity& entity = GetEntity();
    return entity.GetWorld().GetView().GetFloorAt(entity.GetPosition()) -
           entity.GetDefinition()->collision.groundCeilingSize + settings.groundOffset +
           settings.groundAmplitude * std::cos(phase);
}

void WorkerController::Play(const AsciiString& animation, bool isLooping)
{
    GetEntity().PlayAnimation(animation, isLooping);
}

void WorkerController::Update(float seconds)
{
    // Read before the switch, so the answer concerns the animation he came in with and not one
    // that a state starts below.
    const bool isDone = GetEntity().HasAnimationEnded();
    // A frame of 1/30 second counts as 2 steps.
    const float steps = seconds * 60;
    timeLeft -= seconds;
    // This runs in every state, because the turn may still be fading after he has begun to get up.
    LieDown(seconds);
    switch (state)
    {
    case State::Walk: Stroll(steps); break;
    case State::Flee: Run(steps); break;
    case State::Tumble: UpdateTumble(seconds); break;
    case State::Idle:
        if (timeLeft < 0)
            Walk();
        break;
    // Nothing leads out of this state: KnockOver and OnDamage both return early in it.
    case State::Trembling: break;
    case State::Frightened:
    case State::Burned:
        if (isDone)
            Flee();
        break;
    case State::Electrified:
        if (isDone)
            KnockOver(settings.stumbleAmount);
        break;
    case State::GettingUp:
        if (isDone)
            Walk();
        break;
    case State::Turn:
        if (isDone)
        {
            // He changes direction after the warning animation, then goes on with what he was
            // doing.
            isForward = !isForward;
            state = stateAfterTurn;
        }
        break;
    }
    // A tumbling worker sets his own height. His phase rests meanwhile, so the floor does not
    // shift under him through it; otherwise one swing takes 2 * Pi, about 6.3 seconds.
    if (state != State::Tumble)
    {
        phase += seconds;
        GetEntity().SetPosition({GetEntity().GetPosition().x, GetFloor()});
    }
    MeetHero();
    if (state == State::Walk || state == State::Flee)
        AvoidObstacles();
}

void WorkerController::UpdateVisual()
{
    if (WorldSprite* sprite = GetEntity().GetSprite())
        sprite->figure.flipX = !isForward;
}

// On his feet

void WorkerController::Walk()
{
    state = State::Walk;
    speed = Draw(0.5f, 1.5f);
    timeLeft = Draw(3, 8);
}

void WorkerController::LookAbout()
{
    state = State::Idle;
    timeLeft = Draw(1, 3);
    // The list must not be empty; both callers check this first.
    Play(settings.animsIdle[Random::GetGlobal().NextBelow(uint32_t(settings.animsIdle.size()))], true);
}

void WorkerController::Move(float steps)
{
    GameEntity& entity = GetEntity();
    entity.SetPosition(entity.GetPosition() + Vector2{isForward ? speed * steps : -speed * steps, 0});
}

void WorkerController::Stroll(float steps)
{
    constexpr float LeftEnd = 100; // left end of the laboratory
    // Left of this end he is made to face right, so he cannot stroll further out.
    isForward |= GetEntity().GetPosition().x < LeftEnd;
    Move(steps);
    Play(settings.animWalk, true);
    const GameEntity* hero = GetEntity().GetWorld().GetHero();
    // The 0 for a missing hero has no effect, since the condition below also asks for one.
    const float distance = hero ? std::abs(hero->GetPosition().x - GetEntity().GetPosition().x) : 0;
    // A hero in a vehicle frightens him at any distance. Without idle animations he just walks on
    // when his time is up.
    if (noticesHero && hero && (distance < settings.heroNearDistance || IsHeroRiding()))
        TakeFright();
    else if (timeLeft < 0 && !settings.animsIdle.empty())
        LookAbout();
}

void WorkerController::TakeFright()
{
    // One draw decides among three: below 0.33 he is startled and runs afterwards, below 0.66 he
    // runs at once, and otherwise he trembles for good.
    const float chance = Draw(0, 1);
    if (chance < 0.33f)
    {
        state = State::Frightened;
        Play(settings.animReact, false);
    }
    else if (chance < 0.66f)
        Flee();
    else
    {
        state = State::Trembling;
        Play(settings.animFrightened, true);
    }
}

void WorkerController::Flee()
{
    // The direction is left alone, so he runs the way he already faces.
    state = State::Flee;
    speed = Draw(2.5f, 3.5f);
    timeLeft = Draw(settings.runTimeMin, settings.runTimeMax);
}

void WorkerController::Run(float steps)
{
    Play(settings.animRun, true);
    Move(steps);
    if (timeLeft >= 0)
        return;
    // When the time is up, 30 percent run on for another spell, 30 percent fall with strength 1
    // and the rest with the stumble's strength.
    const float chance = Draw(0, 1);
    if (chance < 0.3f)
        timeLeft = Draw(settings.runTimeMin, settings.runTimeMax);
    else
        KnockOver(chance < 0.6f ? 1 : settings.stumbleAmount); // trips
}

// Turns round before obstacles.
void WorkerController::AvoidObstacles()
{
    if (settings.obstaclesDistance <= 0)
        return;
    const GameEntity& entity = GetEntity();
    for (const auto& tag : settings.obstaclesTags)
        for (const GameEntity* other : entity.GetWorld().GetEntitiesWithTag(tag.Get()))
        {
            // Measured along the way he faces, so what lies behind is negative. For centres 100
            // apart and widths of 40 and 30 the gap is 100 - 35 = 65. A negative gap, where the
            // two overlap, still counts as an obstacle.
            const float distance = (other->GetPosition().x - entity.GetPosition().x) * (isForward ? 1.0f : -1.0f);
            const float gap = distance - (other->GetSize().x + entity.GetSize().x) * 0.5f;
            if (other == &entity || distance < 0 || gap > settings.obstaclesDistance)
                continue;
            // Either Walk or Flee, as Update calls this in no other state. The first match is
            // enough, hence the return.
            stateAfterTurn = state;
            state = State::Turn;
            return Play(settings.animWarned, false);
        }
}

void WorkerController::MeetHero()
{
    GameEntity& entity = GetEntity();
    GameplayWorld& world = entity.GetWorld();
    const JetpackHero* hero = world.GetHeroController();
    // Each worker does this at most once, and not while he tumbles or trembles.
    if (hasMetHero || state == State::Tumble || state == State::Trembling || !hero || hero->IsDying() || hero->IsDead())
        return;
    // Accepts entities that belong to at least one of the highFiveGroups.
    const auto isMeant = [this](const GameEntity& other)
    {
        const auto& groups = settings.highFiveGroups;
        return other.GetDefinition() && std::any_of(groups.begin(), groups.end(),
                                                    [&](const auto& group)
                                                    {
                                                        const CollisionGroups& own =
                                                            other.GetDefinition()->collision.own;
                                                        return std::find(own.begin(), own.end(), group) != own.end();
                                                    });
    };
    for (GameEntity* other : world.GetLists().Find(&settings, isMeant))
        if (other->IsCollidable() && entity.FindTouchedBox(*other))
        {
            hasMetHero = true;
            ReportToMissions(MissionType::ScientistsHighFive);
            entity.attachments.Play(settings.effectHighFive);
            return;
        }
}

// Knocked about

void WorkerController::OnDamage(const DamageReport& report)
{
    // In these states a further hit changes nothing. A burned or frightened worker can still be
    // hit into another state.
    if (state == State::Tumble || state == State::Trembling || state == State::Electrified)
        return;
    switch (report.element)
    {
    case DamageElement::Electric: state = State::Electrified; return Play(settings.animElectrified, false);
    case DamageElement::Fire: state = State::Burned; return Play(settings.animBurned, false);
    case DamageElement::Ice: state = State::Trembling; return Play(settings.animFrozen, true);
    default: KnockOver(Chance(0.5f) ? settings.knockedAmount : settings.trampledAmount);
    }
}

bool WorkerController::HandlesDeath()
{
    // Death turns into a fall. If he already tumbles or trembles, KnockOver leaves him as he is,
    // and the death still counts as handled.
    KnockOver(1);
    return true;
}

void WorkerController::KnockOver(float strength)
{
    // Keeps a second hit from restarting the fall and from reporting it to the missions again.
    if (state == State::Tumble || state == State::Trembling)
        return;
    state = State::Tumble;
    hasLanded = false;
    // Stops a fade left over from getting up, which would otherwise work against the new spin.
    secondsUntilLying = 0;
    spin = Chance(0.5f) ? Spin : -Spin;
    // Strength 1 gives 3 to 6 units a step to the right and 4.5 to 7.5 upwards. The way he faces
    // affects the animation, not the direction.
    velocity = Vector2{Draw(1, 2), Draw(-2.5f, -1.5f)} * (strength * 3);
    Play(isForward ? settings.animDeadFirstFront : settings.animDeadFirstBack, true);
    ReportToMissions(MissionType::ScientistsKnockDown);
}

void WorkerController::UpdateTumble(float seconds)
{
    constexpr float Gravity = 14.4f;
    constexpr float MinSpeed = 0.0667f;
    GameEntity& entity = GetEntity();
    const float steps = seconds * 60;
    const float floor = GetFloor();
    const bool isOnFloor = entity.GetPosition().y >= floor;
    if (isOnFloor && velocity.y > 0)
        HitFloor();
    // Powers of the step count make the drag fit the length of the frame: two steps keep 0.98 *
    // 0.98 = 0.9604. At one step a frame the fall levels off near 11.8 units a step.
    velocity.y = std::pow(0.98f, steps) * (velocity.y + Gravity * seconds);
    // Sideways speed drops on the floor and not in the air, so he slides to a halt before getting
    // up. From 3 units a step this takes a little under 60 steps, about a second.
    if (isOnFloor)
        velocity.x = velocity.x * std::pow(0.94f, steps) - (velocity.x < 0.2667f ? 0.00208f : 0);
    if (velocity.x <= MinSpeed)
        return GetUp();

    const Vector2 next = entity.GetPosition() + velocity * steps;
    // The upper limit is held at or above the floor, because std::clamp needs its lower bound not
    // to exceed the other.
    entity.SetPosition(
        {next.x, std::clamp(next.y, std::min(entity.GetWorld().GetView().GetCeilingAt(next), floor), floor)});
    // After landing, the rotation is left to LieDown, which fades it out.
    if (!hasLanded)
    {
        spin *= std::pow(0.97f, steps);
        entity.SetRotation(entity.GetRotation() + spin * steps);
    }
}

void WorkerController::HitFloor()
{
    constexpr float SpeedToBounce = 4;
    const bool bounces = velocity.y > SpeedToBounce;
    if (bounces && !settings.animsBounce.empty())
    {
        const size_t count = settings.animsBounce.size();
        // Picks any bounce but the last one: of 3 with the last at 1, the sum is 2 or 3, which
        // gives 2 or 0. With a single animation the result is 0.
        lastBounce = (lastBounce + 1 + Random::GetGlobal().NextBelow(uint32_t(std::max<size_t>(count, 2) - 1))) % count;
        Play(settings.animsBounce[lastBounce], false);
        GetEntity().attachments.Play(settings.effectBounce);
    }
    else if (!std::exchange(hasLanded, true))
    {
        // Brings the angle into -Pi to Pi, so that full turns do not matter: 7 becomes about 0.72,
        // which is face down if he faces right.
        const float angle = std::remainder(GetEntity().GetRotation(), 2 * Pi);
        isFaceDown = (angle > 0) == isForward;
        BeginToLie();
        Play(isFaceDown ? settings.animSlideFaceDown : settings.animSlideFaceUp, true);
    }
    // Has to come before velocity.y is reversed, as it needs the speed of the impact. A speed of 8
    // gives one Spin and leaves -7.92 upwards; from 32 on it stays at four. The direction of the
    // turn is kept.
    spin = std::copysign(std::min(velocity.y * 0.125f, 4.0f) * Spin, spin);
    velocity.y = bounces ? velocity.y * -0.99f : 0;
}

// Animations that lie on the floor do so by themselves. While one begins, the turn of the tumble fades.
void WorkerController::BeginToLie()
{
    constexpr float SecondsBetweenAnimations = 0.08f;
    // Dropping full turns lets the fade take the short way back to zero.
    GetEntity().SetRotation(std::remainder(GetEntity().GetRotation(), 2 * Pi));
    secondsUntilLying = SecondsBetweenAnimations;
}

void WorkerController::LieDown(float seconds)
{
    if (secondsUntilLying <= 0)
        return;
    // Fades evenly: with 0.08 seconds left, a frame of 0.02 keeps 0.75 of the angle, and the next
    // keeps two thirds of that, half of the start. A frame longer than the rest gives 0.
    GetEntity().SetRotation(GetEntity().GetRotation() * std::max(1 - seconds / secondsUntilLying, 0.0f));
    secondsUntilLying -= seconds;
}

void WorkerController::GetUp()
{
    state = State::GettingUp;
    velocity = {};
    // Starts the fade anew for whatever angle remains, as this animation lies on the floor too.
    BeginToLie();
    Play(isFaceDown ? settings.animLieFaceDown : settings.animLieFaceUp, false);
}
}
