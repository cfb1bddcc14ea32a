/*
 * Plays the ending as a timed sequence over two states. In FinalPrepare he flies and shoots for
 * 1.6 seconds, then spends 0.9 seconds slowing down and drifting towards height 0. FinalBoost then
 * moves him at a fixed speed while the camera offset falls behind, and after half a second the
 * camera lets go. The takeOff fields carry the timers and camera values between the steps.
 */
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunControl.h"

#include <algorithm>
#include <cmath>

// How the hero leaves after beating the boss: he pulls back in the air, then takes off.
namespace Tavrel
{
void JetpackHero::EnterFinalPrepare()
{
    constexpr float Flight = 1.6f; // time for the boss's loot to reach him
    takeOff.timeLeft = Flight;
    takeOff.isPullingBack = false;
    steering.Stop();
    takeOff.cheerDelay = WaveDirector::PlayEndMusic();
    if (HudControl* hud = HudControl::GetInstance())
        hud->ShowEnd();
}

void JetpackHero::UpdateFinalPrepare(float seconds)
{
    constexpr float PullBackTime = 0.9f;
    // Both phases share this timer, so it runs down before the phase is chosen. It is set again
    // when the pull-back begins.
    takeOff.timeLeft -= seconds;
    if (takeOff.isPullingBack)
        return PullBack(seconds);
    Fly(seconds);
    // The weapon is updated only in this first phase; afterwards it is put away and gets no more
    // updates from here.
    if (takeOff.timeLeft > 0)
        return weapon->Update(seconds);

    takeOff.timeLeft = PullBackTime;
    takeOff.isPullingBack = true;
    weapon->PutAway();
    animator.Play(HeroAnim::FinalPrepare, false);
    FireEvent(HeroEvent::FinalPrepare);
    GetWorld().GetView().SetHeroOffset(0); // moves him to the middle
}

void JetpackHero::PullBack(float seconds)
{
    constexpr float SpeedLeft = 0.96f; // per sixtieth of a second
    constexpr float HeightLeft = 0.97f;
    const float steps = seconds * 60;
    flight.velocity.x *= std::pow(SpeedLeft, steps);
    const Vector2 position = GetEntity().GetPosition();
    // Places the entity directly, without JetpackFlight::Step, so neither gravity nor the bounds
    // act on him. The powers make the decay independent of the step length: after 0.9 seconds, or
    // 54 sixtieths, a height of 100 has shrunk to about 19 and the speed to about 11 percent.
    GetEntity().SetPosition({position.x + flight.velocity.x * steps, position.y * std::pow(HeightLeft, steps)});
    if (takeOff.timeLeft <= 0)
        requestedState = State::FinalBoost;
}

void JetpackHero::EnterFinalBoost()
{
    takeOff.isPullingBack = false;
    takeOff.isLetGo = false;
    takeOff.cameraOffset = -220;
    takeOff.cameraSmoothing = 0.9f;
    animator.Play(HeroAnim::FinalBoost, true);
    FireEvent(HeroEvent::FinalBoost);
    upgrades->DismissCompanions();
}

// He gets ahead of the camera, which then lets him go.
void JetpackHero::UpdateFinalBoost(float seconds)
{
    constexpr float LetGo = 0.5f;
    if (!takeOff.isLetGo && stateTime > LetGo)
    {
        takeOff.isLetGo = true;
        GetEntity().attachments.Stop(std::exchange(eventEffect, 0));
        FireEvent(HeroEvent::FinalBoostEnd);
    }
    if (takeOff.isLetGo)
        takeOff.cameraOffset -= 45;
    // The smoothing shrinks from 0.9 until he is let go. From then on the lower limit holds it at
    // 0.9, since 0.9 * 0.99 would fall below it.
    takeOff.cameraSmoothing = std::max(takeOff.cameraSmoothing * 0.99f, takeOff.isLetGo ? 0.9f : 0.0f);
    WorldView& view = GetWorld().GetView();
    view.SetHeroOffset(takeOff.cameraOffset);
    view.smoothing = takeOff.cameraSmoothing;
    const float speed = takeOff.isLetGo ? 3000 : 2400;
    GetEntity().SetPosition(GetEntity().GetPosition() + Vector2{speed * seconds, 0});
}

bool JetpackHero::IsFinalBoostRunning() const
{
    // Must stay above LetGo in UpdateFinalBoost. By this time he has covered about 0.5 * 2400 +
    // 0.4 * 3000 = 2400 units.
    constexpr float GoneAfter = 0.9f;
    return state == State::FinalBoost && stateTime > GoneAfter;
}
}
