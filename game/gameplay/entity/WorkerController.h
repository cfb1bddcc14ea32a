#pragma once

#include "game/defs/DefBlocks.h"
#include "game/gameplay/entity/EntityController.h"

namespace Tavrel
{
struct WorkerSettings;

// One of the staff, who walk about the floor of a laboratory: strolls, looks about, gets frightened of the hero, runs,
// and is knocked over by all that flies about. Nobody gets hurt, neither he nor others.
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
        Trembling,  // until he is out of sight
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
    void HitFloor();
    void GetUp();

    const WorkerSettings& settings;
    State state = State::Walk;
    State stateAfterTurn = State::Walk;
    bool isForward = true; // towards greater x
    bool noticesHero = false;
    bool hasMetHero = false;
    float phase = 0; // of the way between near and far
    float speed = 1; // units for a step
    float timeLeft = 0;
    Vector2 velocity; // of a tumble, for a step
    float spin = 0;
    bool hasLanded = false;
    bool isFaceDown = false;
    size_t lastBounce = 0;
};
}
