/*
 * Chooses the hero's animation with a small state machine. Each Update either begins a move, which
 * starts its animation, or continues it, which looks at the situation and queues the move to
 * follow. Since queued is compared with move before that choice, a move chosen by Continue begins
 * in the next Update. Damage is handled first and so overrides whatever was queued.
 */
#include "game/gameplay/hero/HeroAnimator.h"

#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"

#include <algorithm>

namespace Tavrel
{
HeroAnimator::HeroAnimator(JetpackHero& hero) : hero(hero), settings(hero.GetSettings().anims) {}

void HeroAnimator::Restart(Move next)
{
    // Setting both leaves no pending change; the flag makes even the same move begin again.
    move = queued = next;
    isBeginning = true;
}

void HeroAnimator::Play(HeroAnim anim, bool isLooping)
{
    current = anim;
    if (!isLooping)
        hero.GetEntity().ClearAnimation(0);
    // The names must follow the order of HeroAnim and have an entry for each value.
    hero.PlayAnimation(settings.names[size_t(anim)], isLooping);
}

void HeroAnimator::Update(const Situation& situation)
{
    if (hurt)
    {
        // While a hurt animation plays, the same element starts it again and a different one is
        // dropped.
        if (hurt == lastHurt || move != Move::Hurt)
            Queue(Move::Hurt);
        else
            hurt.reset();
    }
    // The second part restarts Hurt from within Hurt, where the moves alone show no change.
    if (queued != move || (hurt && queued == Move::Hurt))
    {
        move = queued;
        isBeginning = true;
    }
    if (std::exchange(isBeginning, false))
        Begin(situation);
    else
        Continue(situation);
}

void HeroAnimator::Begin(const Situation& situation)
{
    switch (move)
    {
    case Move::Run: return Play(HeroAnim::RunBasic, true);
    case Move::Land:
        // The highest threshold goes first: with 0.3 and 0.7, a share of 0.5 plays the middle one.
        return Play(situation.fallShare >= settings.floorTransitionHighShare  ? HeroAnim::FloorTransitionHigh
                    : situation.fallShare >= settings.floorTransitionMidShare ? HeroAnim::FloorTransitionMid
                                                                              : HeroAnim::FloorTransitionLow,
                    false);
    case Move::JumpUp: return Play(HeroAnim::JumpUp, true);
    case Move::JumpUpOff: return Play(HeroAnim::JumpUpOff, true);
    case Move::JumpTransition: return Play(HeroAnim::JumpTransition, false);
    case Move::JumpDown: return Play(HeroAnim::JumpDown, true);
    case Move::Hurt:
        // Taking the value out makes each hit start only one animation. lastHurt stays for
        // Update's comparison.
        lastHurt = std::exchange(hurt, std::nullopt);
        // Needs the hurt animations in the same order as DamageElement, beginning with Basic.
        return Play(HeroAnim(int(HeroAnim::HurtBasic) + int(lastHurt.value_or(DamageElement::Basic))), false);
    }
}

// Matches the steps to the floor's speed.
void HeroAnimator::MatchSteps(float speed)
{
    const float range = settings.runSpeedMaxSpeed - settings.runSpeedMinSpeed;
    // Speeds 200 to 600 with factors 1 to 2 give 1.25 at speed 300. An empty range uses the lowest
    // factor.
    const float share = range > 0 ? std::clamp((speed - settings.runSpeedMinSpeed) / range, 0.0f, 1.0f) : 0;
    hero.SetAnimationSpeed(std::lerp(settings.runSpeedMinFactor, settings.runSpeedMaxFactor, share));
}

void HeroAnimator::Continue(const Situation& situation)
{
    const bool isOver = hero.GetEntity().IsAnimationComplete();
    switch (move)
    {
    case Move::Run:
        MatchSteps(situation.speed);
        if (!situation.isOnGround)
            Queue(Move::JumpUp);
        break;
    case Move::Land:
        if (!situation.isOnGround)
            Queue(Move::JumpUp);
        else if (isOver)
            Queue(Move::Run);
        break;
    case Move::JumpUp:
        if (!situation.isThrusting)
            Queue(Move::JumpUpOff);
        break;
    case Move::JumpUpOff:
        // Thrust is tested first. On the ground, a hero who still wants thrust doesn't land.
        if (situation.isThrusting)
            Queue(Move::JumpUp);
        else if (situation.isOnGround && !situation.wantsThrust)
            Queue(Move::Land);
        else if (!situation.isGoingUp)
            Queue(Move::JumpTransition);
        break;
    case Move::JumpTransition:
    case Move::JumpDown:
        if (situation.isGoingUp)
            Queue(Move::JumpUp);
        else if (situation.isOnGround)
            Queue(Move::Land);
        else if (move == Move::JumpTransition && isOver)
            Queue(Move::JumpDown);
        break;
    case Move::Hurt:
        // Plays to its end whatever the hero does, then resumes by the situation, going to Run
        // without Land.
        if (isOver)
            Queue(situation.isGoingUp ? Move::JumpUp : situation.isOnGround ? Move::Run : Move::JumpDown);
        break;
    }
}
}
