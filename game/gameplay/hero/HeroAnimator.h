#pragma once

#include "game/defs/HeroSettings.h"

#include <optional>

namespace Tavrel
{
class JetpackHero;

// Chooses the hero's animation in flight: running, taking off, falling, landing, getting hurt. Each move ends before
// the next one starts, so nothing jerks.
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
        bool isThrusting = false; // the flame is on
        bool wantsThrust = false; // the player is pressing
        float fallShare = 0;      // height of the fall, as a share of the world's height
        float speed = 0;          // forwards
    };

    explicit HeroAnimator(JetpackHero& hero);

    void Update(const Situation& situation);
    void Restart(Move move = Move::Run);
    void ShowHurt(DamageElement element) { hurt = element; }

    void Play(HeroAnim anim, bool isLooping); // restarts it, unless it is a loop that plays already

private:
    void Queue(Move next) { queued = next; }
    void Begin(const Situation& situation);
    void Continue(const Situation& situation);
    void MatchSteps(float speed);

    JetpackHero& hero;
    const HeroSettings::Anims& settings;
    Move move = Move::Run;
    Move queued = Move::Run;
    bool isBeginning = true;
    std::optional<DamageElement> hurt;
    std::optional<DamageElement> lastHurt;
    HeroAnim current = HeroAnim::RunBasic;
};
}
