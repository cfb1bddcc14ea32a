#pragma once

#include "game/defs/DefBehavior.h"
#include "game/gameplay/behavior/MovementAnimator.h"
#include "game/gameplay/behavior/ParamCache.h"
#include "game/gameplay/entity/EntityController.h"

namespace Tavrel
{
class BehaviorTask;
class DefBBox;
class GameplayWorld;

// Brings a behaviour of the content to life: fires its triggers when something happens to the entity, changes its
// states, counts its counters and moves its tasks.
class BehaviorController final : public EntityController
{
public:
    explicit BehaviorController(GameEntity& entity);
    ~BehaviorController() override;

    void Update(float seconds) override;
    bool UpdatesWhileDying() const override;
    bool HandlesDeath() override;
    bool HandlesShatter() override;
    bool HandlesDeactivation() override;
    void OnDamage(const DamageReport& report) override;
    void OnHeroDied() override;
    void OnPowerupEnded() override;
    void OnWallBroken() override;
    void OnAnimationEvent(const AsciiString& event) override;
    void OnEventSent(const DefCustomEvent& event, GameEntity& sender, EventAudience audience) override;
    void OnEventHeard(const DefCustomEvent& event) override;
    void LogTasks() const override;

    const DefBehavior* GetBehavior() const; // null when its record is gone
    GameplayWorld& GetWorld() const;

    // True when there was something to fire.
    bool Fire(const DefRef<DefTrigger>& trigger);
    struct Contact // with a box of another entity
    {
        GameEntity* other = nullptr;
        const DefBBox* box = nullptr;
    };
    void FireFor(const Contact& newContact, const DefRef<DefTrigger>& trigger);
    const Contact& GetContact() const { return contact; } // for which actions are carried out; none at other times
    void Carry(const DefList<DefAction>& actions);        // out, in their order
    void Execute(const DefAction& action);

    void StartTask(const DefTask& task, const DefAction* starter); // whose parameters count before the task's own
    void StopTask(const DefTask& task, bool runsOnFinished);
    void StopAllTasks(bool runsOnFinished); // but those that want to go on
    bool ResumeTask(const DefTask& task);   // false when there is none of them

    void SetState(const DefState* next); // nothing while a state is changing
    const DefState* GetState() const { return state.Get(); }
    int GetCounter(const DefCounter* counter) const;
    void SetCounter(const DefCounter* counter, int value);

    // The value that the entity, or else the behaviour, gives a variable; null when neither knows it.
    const VariableValue* FindVariable(const DefVariable& variable) const;

    // Reads a setting outside a task; see BehaviorTask::Read.
    template <typename T>
    T Read(const TaskParam<T>& param)
    {
        const VariableValue* value =
            param.source == ParamSource::Entity && param.variable ? FindVariable(*param.variable) : nullptr;
        return cache.Read(param, value);
    }

    float GetIdleTime() const { return idleTime; } // since its last shot
    void ResetIdleTime() { idleTime = 0; }

private:
    struct Counter
    {
        DefRef<DefCounter> definition;
        int value = 0;
    };
    void UpdateTasks(float seconds);
    void CheckEntersView();

    std::vector<std::unique_ptr<BehaviorTask>> tasks;
    std::vector<std::unique_ptr<BehaviorTask>> finishedTasks; // see GameplayWorld::recordsBehaviors
    int startedTasks = 0;
    DefRef<DefState> state;
    std::vector<Counter> counters;
    ParamCache cache;
    bool hasStarted = false;
    bool isChangingState = false;
    bool hasEnteredView = false;
    float idleTime = 99999;
    MovementAnimator movementAnimator;
    Contact contact;
    int depth = 0; // of triggers that set off each other
};

// What an action does. Each type registers beside its code:
//
//     const RegisterAction spawn(ActionType::Spawn, Spawn);
struct RegisterAction
{
    using Handler = void (*)(BehaviorController& controller, const DefAction& action);
    RegisterAction(ActionType type, Handler handler);
};
}
