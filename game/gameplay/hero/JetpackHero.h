#pragma once

#include "game/defs/DefPowerup.h"
#include "game/defs/DefSkin.h"
#include "game/defs/HeroSettings.h"
#include "game/gameplay/entity/EntityController.h"
#include "game/gameplay/hero/HeroAnimator.h"
#include "game/gameplay/hero/HeroSteering.h"
#include "game/gameplay/hero/JetpackFlight.h"
#include "game/gameplay/hero/PowerupBar.h"
#include "game/gameplay/skeleton/SkeletonTrackPlayer.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
class HeroAttachments;
class HeroUpgrades;
class HeroWeapon;
class JetpackExhaust;

// The player's hero: flies while a finger is held, falls when it is released, gets hurt, dies, revives, and takes off
// for good at the end.
class JetpackHero final : public EntityController, public SpineEventListener
{
public:
    enum class State
    {
        Intro,
        Flying,
        Riding,
        Frozen,
        Dying,
        Dead, // waiting for a revive
        Reviving,
        FinalPrepare,
        FinalBoost
    };

    explicit JetpackHero(GameEntity& entity);
    ~JetpackHero() override;

    void Update(float seconds) override;
    void UpdateVisual() override;
    void OnDamage(const DamageReport& report) override;
    float GetDamageReduction(DamageElement element) override;
    bool IsInvulnerable() const override;
    const DefSprite* GetSprite() const override;
    bool GetPoint(const AsciiString& bone, Vector2& point) const override;
    void OnSpineEvent(const AsciiString& name) override;

    // State
    State GetState() const { return state; }
    bool HasStarted() const { return state != State::Intro || hasStarted; }
    bool IsAirborne() const { return !IsOnGround(); }
    bool IsDying() const { return state == State::Dying; }
    bool IsDead() const { return state == State::Dead; }
    bool HasWon() const;                                    // the last boss is beaten, so nothing can hurt him any more
    bool IsThrusting() const;                               // the flame is visible
    bool AcceptsWaves() const;                              // flying or riding
    Vector2 GetVelocity() const { return flight.velocity; } // in units per sixtieth of a second
    float GetSpin() const { return tumble.spin; }           // radians per sixtieth of a second, while he falls
    int GetReviveCount() const { return revival.count; }
    bool IsAboveMotionSicknessSpeed() const;
    bool IsFinalBoostRunning() const; // long enough for him to have left the screen
    bool CanStartWowMoment() const;
    bool GetRunEnd(RunOutcome& outcome, FinishReason& reason) const; // by the rules of the game mode

    // Requests, which take effect in the next step
    void RequestFlying() { requestedState = State::Flying; }
    void RequestRevive();
    void Freeze();
    void StartAgainSafely();                     // after a break, when the player needs a moment to look around
    void OnWaveCompleted(bool isFinal);          // speeds him up; after the final wave he takes off
    void MountVehicle(const DefEntity* vehicle); // null: he gets off
    GameEntity* GetVehicle() const;
    void SetVelocity(float speed) { targetSpeed = speed; } // for scripts

    // Equipment. Random skins and jetpacks are chosen once per run.
    const DefJetpackSkin* GetJetpackSkin() const { return jetpackSkin.Get(); }
    const DefHeroSkin* GetSkin() const { return skin.Get(); }
    const DefControlScheme* GetControlScheme() const; // depends on the present wave
    const HeroSettings& GetSettings() const { return settings; }
    HeroWeapon& GetWeapon() { return *weapon; }
    HeroUpgrades& GetUpgrades() { return *upgrades; }
    HeroAttachments& GetAttachments() { return *attachments; }
    GameplayWorld& GetWorld() const;

    // Animations, also played on the jetpack
    void PlayAnimation(const AsciiString& name, bool isLooping, int track = 0);
    void SetAnimationSpeed(float speed); // speed of the current one

    // Effects
    int FireEvent(HeroEvent event);                                 // returns its effect's number
    void PlayEffectThrottled(const EntityEffectAttachment& effect); // at most twice per second

    HeroSteering steering{*this};

private:
    void ChangeState(State next);
    void Enter(State next, State from);
    void Leave(State from);
    void UpdateState(float seconds);

    // Flying (JetpackHeroFlight.cpp)
    void EnterIntro();
    void UpdateIntro(float seconds);
    void UpdateModeIntro(float seconds);
    void Start();
    void LeaveIntro();
    void StartJetpack();
    void UpdateFlying(float seconds);
    void UpdateRiding(float seconds);
    void EnterRiding();
    void LeaveRiding();
    void Fly(float seconds);
    void Animate(bool wantsThrust);
    const VelocityRamp* GetVelocityRamp() const; // the game mode's; null: the hero's own speeds apply
    bool WantsThrust() const;
    bool IsOnGround() const;
    float GetHalfHeight() const;
    JetpackFlight::Settings GetFlightSettings(float seconds);
    float GetMinimumSpeed() const;
    GameEntity* FindForce(std::string_view tag) const; // an entity that pulls or turns him; null if there is none
    void FeelForces(JetpackFlight::Settings& flying, float seconds);
    void CheckDeath();
    bool IsInFreeChallenge() const; // one without the usual floor and ceiling; he hangs in the air there

    // Hurt, dead and alive again (JetpackHeroDeath.cpp)
    void EnterFrozen();
    void UpdateFrozen(float seconds);
    void LeaveFrozen();
    void EnterDying();
    void UpdateDying(float seconds);
    void Bounce(float seconds);
    void PlayBounce();
    void EnterDead();
    void EnterReviving();
    void UpdateReviving(float seconds);
    void LeaveReviving();
    void MoveFreely(float seconds); // when he isn't flying
    void ShowDamage();
    void TakeLastChance(float healthBefore);
    void ProtectFor(float seconds);
    void FlashWhileSafe(float seconds);

    // The end (JetpackHeroBoost.cpp)
    void EnterFinalPrepare();
    void UpdateFinalPrepare(float seconds);
    void PullBack(float seconds);
    void EnterFinalBoost();
    void UpdateFinalBoost(float seconds);

    // Sounds and effects (JetpackHeroEffects.cpp)
    const DefSoundCue* GetFootstep(DefRef<DefSoundCue> Footsteps::*foot) const;
    void Cheer(float seconds);

    // Power-ups (JetpackHeroPowerup.cpp)
    void UpdatePowerup();
    void ChangePowerup(const DefPowerup* next);

    const HeroSettings& settings;
    State state = State::Intro;
    State requestedState = State::Intro;
    bool hasStarted = false;
    float stateTime = 0;

    JetpackFlight flight;
    float targetSpeed = 1;
    bool isThrusting = false;
    float flightTime = 0;
    HeroAnimator animator;

    std::optional<DamageElement> hurtBy; // since the last step
    bool isDeathShown = false;
    bool isFreezingHit = false;
    float timeWithoutDamage = 0;
    float safeTime = 0;
    float untilFlash = 0;
    bool isVehicleLost = false;

    // What only some states need
    struct
    {
        float timeLeft = 0;
        int touchesLeft = 0;
        int effect = 0;
    } frozen;
    struct // from his death until he gets up
    {
        float spin = 0; // radians per sixtieth of a second
        int bounce = 0; // which of the animations he played last
        bool isSliding = false;
        bool isFaceDown = false;
        int slideSound = 0;
    } tumble;
    struct
    {
        int count = 0;
        bool isGettingUp = false;
        bool keepsSpeed = false;
        float speedBeforeDeath = 0;
        float speedAtDeath = 0;
    } revival;
    struct // after the last boss
    {
        bool isRequested = false;
        float timeLeft = 0; // until he pulls back, then until he leaves
        bool isPullingBack = false;
        float cheerDelay = -1; // until he cheers; negative: never
        bool isLetGo = false;  // by the camera
        float cameraOffset = 0;
        float cameraSmoothing = 0;
    } takeOff;

    int eventEffect = 0;
    float effectPause = 0;
    int jetpackEffect = 0; // while he flies

    DefRef<DefPowerup> powerup; // the power-up in the last step
    int powerupEffect = 0;
    PowerupBar powerupBar{*this};
    int vehicle = 0; // its serial
    DefRef<DefJetpackSkin> jetpackSkin;
    DefRef<DefHeroSkin> skin;
    std::unique_ptr<HeroAttachments> attachments;
    std::unique_ptr<JetpackExhaust> exhaust;
    std::unique_ptr<HeroWeapon> weapon;
    std::unique_ptr<HeroUpgrades> upgrades;
};
}
