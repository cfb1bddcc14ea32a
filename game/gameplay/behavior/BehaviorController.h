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

// Runs a behaviour from the content: fires its triggers when something happens to the entity, keeps its state and
// counters, and updates its tasks.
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

    // False if the trigger is unset.
    bool Fire(const DefRef<DefTrigger>& trigger);
    struct Contact // a collision with another entity's box
    {
        GameEntity* other = nullptr;
        const DefBBox* box = nullptr;
    };
    void FireFor(const Contact& newContact, const DefRef<DefTrigger>& trigger);
    const Contact& GetContact() const { return contact; } // the collision that the present actions react to, if any
    void Carry(const DefList<DefAction>& actions);        // executes them in order
    void Execute(const DefAction& action);

    void StartTask(const DefTask& task, const DefAction* starter); // the starter's parameters override the task's
    void StopTask(const DefTask& task, bool runsOnFinished);
    void StopAllTasks(bool runsOnFinished); // except those that ignore it
    bool ResumeTask(const DefTask& task);   // false if no such task is running or paused

    void SetState(const DefState* next); // ignored during a state change
    const DefState* GetState() const { return state.Get(); }
    int GetCounter(const DefCounter* counter) const;
    void SetCounter(const DefCounter* counter, int value);

    // The entity's value for a variable, or else the behaviour's; null if neither has one.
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
    template <typename... Parameters, typename... Arguments>
    void NotifyTasks(void (BehaviorTask::*event)(Parameters...), Arguments&&... arguments);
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
    int depth = 0; // number of nested triggers
};

// A kind of action: its name in files, its settings, and the function that carries it out. Each is registered next to
// its code:
//
//     const RegisterAction spawn("spawn", MakeSettings<SpawnAction>, Spawn);
struct RegisterAction : BehaviorKind
{
    using Handler = void (*)(BehaviorController& controller, const DefAction& action);
    RegisterAction(std::string_view name, SettingsMaker makeSettings, Handler handler);
    RegisterAction(const RegisterAction&) = delete;

    const Handler handler;
};
}
