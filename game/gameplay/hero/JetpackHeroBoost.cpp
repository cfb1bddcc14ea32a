#include "game/defs/DefSkin.h"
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
    constexpr float Flight = 2.2f; // time for the boss's loot to reach him
    finalTime = Flight;
    isPullingBack = false;
    ReleaseCamera();
    cheerDelay = WaveDirector::PlayEndMusic();
    if (HudControl* hud = HudControl::GetInstance())
        hud->ShowEnd();
}

void JetpackHero::UpdateFinalPrepare(float seconds)
{
    constexpr float PullBackTime = 0.9f;
    finalTime -= seconds;
    if (isPullingBack)
        return PullBack(seconds);
    Fly(seconds);
    if (finalTime > 0)
        return weapon->Update(seconds);

    finalTime = PullBackTime;
    isPullingBack = true;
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
    GetEntity().SetPosition({position.x + flight.velocity.x * steps, position.y * std::pow(HeightLeft, steps)});
    if (finalTime <= 0)
        requestedState = State::FinalBoost;
}

void JetpackHero::EnterFinalBoost()
{
    isPullingBack = false;
    boostPhase = 0;
    boostOffset = -220;
    boostSmoothing = 0.9f;
    boostStep = 0;
    animator.Play(HeroAnim::FinalBoost, true);
    FireEvent(HeroEvent::FinalBoost);
    upgrades->DismissCompanions();
}

// The camera falls behind, catches up, and lets him go.
void JetpackHero::UpdateFinalBoost(float seconds)
{
    constexpr float CatchUp = 0.5f;
    constexpr float LetGo = 1.6f;
    if (boostPhase == 0)
    {
        boostSmoothing *= 0.99f;
        if (stateTime > CatchUp)
        {
            boostPhase = 1;
            boostSmoothing = 0.999f;
        }
    }
    else if (boostPhase == 1)
    {
        boostStep = std::min(boostStep + 0.001f, 0.25f);
        boostOffset = std::max(boostOffset - boostStep, 200.0f);
        boostSmoothing = std::max(boostSmoothing * 0.9999f, 0.996f);
        if (stateTime > LetGo)
        {
            GetEntity().attachments.Stop(std::exchange(eventEffect, 0));
            FireEvent(HeroEvent::FinalBoostEnd);
            boostPhase = 2;
        }
    }
    else
    {
        boostOffset -= 45;
        boostSmoothing = std::max(boostSmoothing * 0.99f, 0.9f);
    }
    WorldView& view = GetWorld().GetView();
    view.SetHeroOffset(boostOffset);
    view.smoothing = boostSmoothing;
    const float speed = boostPhase == 2 ? 3000 : 2400;
    GetEntity().SetPosition(GetEntity().GetPosition() + Vector2{speed * seconds, 0});
}

bool JetpackHero::IsFinalBoostRunning() const
{
    constexpr float GoneAfter = 2;
    return state == State::FinalBoost && boostPhase == 2 && stateTime > GoneAfter;
}
}
