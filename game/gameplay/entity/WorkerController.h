#pragma once

#include "game/defs/DefBlocks.h"
#include "game/gameplay/entity/EntityController.h"

namespace Tavrel
{
struct WorkerSettings;

// A member of the staff, who walks about on the laboratory's floor: strolls, looks around, runs away from the hero, and
// gets knocked over by anything that flies. Nobody is ever hurt.
class WorkerController final : public EntityController
{
public:
    explicit WorkerController(GameEntity& entity);

    void Update(float seconds) override;
    void UpdateVisual() override;
    bool UpdatesWhileDying() const override { return true; }
    bool HandlesDeath() override;
    void OnDamage(const DamageReport& report) override;

private:
    enum class State
    {
        Walk,
        Idle,
        Turn,
        Frightened, // before he runs
        Trembling,  // until off screen
        Flee,
        Electrified, // falls over afterwards
        Burned,      // runs afterwards
        Tumble,
        GettingUp
    };
    float GetFloor() const;
    bool IsHeroRiding() const;
    void Play(const AsciiString& animation, bool isLooping);

    // On his feet
    void Walk();
    void LookAbout();
    void Stroll(float steps);
    void Move(float steps);
    void TakeFright();
    void Flee();
    void Run(float steps);
    void AvoidObstacles();
    void MeetHero();

    // Knocked about
    void KnockOver(float strength);
    void UpdateTumble(float seconds);
    void BeginToLie();
    void LieDown(float seconds);
    void HitFloor();
    void GetUp();

    const WorkerSettings& settings;
    State state = State::Walk;
    State stateAfterTurn = State::Walk;
    bool isForward = true; // facing right
    bool noticesHero = false;
    bool hasMetHero = false;
    float phase = 0; // position between near and far
    float speed = 1; // units for a step
    float timeLeft = 0;
    Vector2 velocity; // while tumbling, per step
    float spin = 0;
    bool hasLanded = false;
    float secondsUntilLying = 0;
    bool isFaceDown = false;
    size_t lastBounce = 0;
};
}
