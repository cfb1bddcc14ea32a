#pragma once

#include "game/defs/HeroSettings.h"

#include <optional>

namespace Tavrel
{
class GameEntity;

// Chooses how the hero moves while he flies: he runs, takes off, falls, lands, gets hurt. Nothing jumps: each move ends
// before the next one that fits begins.
class HeroAnimator
{
public:
    enum class Move
    {
        Run,
        Land,
        JumpUp,
        JumpUpOff,
        JumpTransition,
        JumpDown,
        Hurt
    };
    struct Situation
    {
        bool isOnGround = true;
        bool isGoingUp = false;
        bool isThrusting = false; // the flame burns
        bool wantsThrust = false; // the player presses
        float fallShare = 0;      // of the whole height
    };

    HeroAnimator(GameEntity& entity, const HeroSettings& settings) : entity(entity), settings(settings) {}

    void Update(const Situation& situation);
    void Restart(Move move = Move::Run);
    void ShowHurt(DamageElement element) { hurt = element; }

    void Play(HeroAnim anim, bool isLooping);
    HeroAnim GetCurrent() const { return current; }

private:
    void Queue(Move next) { queued = next; }
    void Begin(const Situation& situation);
    void Continue(const Situation& situation);

    GameEntity& entity;
    const HeroSettings& settings;
    Move move = Move::Run;
    Move queued = Move::Run;
    bool isBeginning = true;
    std::optional<DamageElement> hurt;
    std::optional<DamageElement> lastHurt;
    HeroAnim current = HeroAnim::RunBasic;
};
}
