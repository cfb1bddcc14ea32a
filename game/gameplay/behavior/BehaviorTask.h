#pragma once

#include "game/gameplay/behavior/BehaviorController.h"

namespace Tavrel
{
// What a task is started with.
struct TaskStart
{
    BehaviorController& controller;
    const DefTask& task;
    const DefAction* starter; // may be none
    int number = 0;           // of the controller's tasks, in the order in which they started
};

// One thing that an entity does for a while, as its content describes it: moves, waits, shoots, watches for a
// collision. Each kind derives from this and registers beside its code:
//
//     const RegisterTask<TimerTask> registration(TaskKind::Timer);
class BehaviorTask
{
public:
    explicit BehaviorTask(const TaskStart& start);
    virtual ~BehaviorTask() = default;
    BehaviorTask(const BehaviorTask&) = delete;
    BehaviorTask& operator=(const BehaviorTask&) = delete;

    virtual void Start() {}                                            // before it joins the others
    virtual void Update(float seconds) = 0;                            // once a step while it runs
    virtual bool Replaces(const BehaviorTask&) const { return false; } // the other ends when this one starts
    virtual void OnEnd() {}                                            // it is finished or stopped
    virtual void OnCustomEvent(const DefCustomEvent&) {}
    virtual void OnEventSent(const DefCustomEvent& event, GameEntity&, EventAudience) { OnCustomEvent(event); }
    virtual void OnEventHeard(const DefCustomEvent&) {} // that this one has sent
    virtual void OnDamage(const DamageReport&) {}
    virtual void OnWallBroken() {}
    virtual void OnAnimationEvent(const AsciiString&) {}

    const DefTask& GetTask() const { return *task; }
    bool IsRunning() const { return state == State::Running; }
    bool IsFinished() const { return state == State::Finished; }
    void Finish(bool runsOnFinished = true); // once
    void Pause();                            // its state stays until somebody resumes it
    void Resume();                           // a finished one stays finished
    AsciiString Describe() const;            // for the log

protected:
    GameEntity& GetEntity() const { return controller.GetEntity(); }
    GameplayWorld& GetWorld() const { return controller.GetWorld(); }
    BehaviorController& GetController() const { return controller; }
    template <typename Settings>
    const Settings& Get() const
    {
        return task->Get<Settings>();
    }
    bool Fire(const DefRef<DefTrigger>& trigger);

    // The value of a setting: a constant, a parameter of the task, or a variable of the behaviour. Chance is asked once
    // a task.
    template <typename T>
    T Read(const TaskParam<T>& param)
    {
        return cache.Read(param, FindValue(param.source, param.variable));
    }

private:
    enum class State
    {
        Running,
        Finished,
        Paused
    };
    const VariableValue* FindValue(ParamSource source, const DefRef<DefVariable>& variable) const;

    BehaviorController& controller;
    DefRef<DefTask> task;
    DefRef<DefAction> starter;
    ParamCache cache;
    State state = State::Running;
    const int number;
    std::vector<DefRef<DefTrigger>> fired; // see GameplayWorld::recordsBehaviors
};

using TaskMaker = std::unique_ptr<BehaviorTask> (*)(const TaskStart& start);
void AddTaskKind(TaskKind kind, TaskMaker maker);

// What is done at once: the task is over with its first update.
class InstantTask : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float) final { Finish(); }
};

template <typename T>
struct RegisterTask
{
    explicit RegisterTask(TaskKind kind)
    {
        AddTaskKind(kind,
                    [](const TaskStart& start) -> std::unique_ptr<BehaviorTask> { return std::make_unique<T>(start); });
    }
};
}
