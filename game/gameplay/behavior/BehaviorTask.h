#pragma once

#include "engine/core/Recycled.h"
#include "game/gameplay/behavior/BehaviorController.h"

namespace Tavrel
{
// What a new task gets.
struct TaskStart
{
    BehaviorController& controller;
    const DefTask& task;
    const DefAction* starter; // may be null
    int number = 0;           // counts the controller's tasks, for the log
};

// Something an entity does for a while, as its content says: it moves, waits, shoots or watches for a collision. Each
// kind derives from this class, and one line registers it with its settings and the name that files use:
//
//     const RegisterTask<TimerTask, TimerSettings> timer("timer");
class BehaviorTask : public Recycled
{
public:
    explicit BehaviorTask(const TaskStart& start);
    virtual ~BehaviorTask() = default;
    BehaviorTask(const BehaviorTask&) = delete;
    BehaviorTask& operator=(const BehaviorTask&) = delete;

    virtual void Start() {}                                            // before it is added to the controller's tasks
    virtual void Update(float seconds) = 0;                            // once per step while it runs
    virtual bool Replaces(const BehaviorTask&) const { return false; } // true: starting this one ends the other
    virtual void OnEnd() {}                                            // also when it is stopped
    virtual void OnCustomEvent(const DefCustomEvent&) {}
    virtual void OnEventSent(const DefCustomEvent& event, GameEntity&, EventAudience) { OnCustomEvent(event); }
    virtual void OnEventHeard(const DefCustomEvent&) {} // another entity has received this task's event
    virtual void OnDamage(const DamageReport&) {}
    virtual void OnWallBroken() {}
    virtual void OnAnimationEvent(const AsciiString&) {}

    const DefTask& GetTask() const { return *task; }
    bool IsRunning() const { return state == State::Running; }
    bool IsFinished() const { return state == State::Finished; }
    void Finish(bool runsOnFinished = true); // once
    void Pause();
    void Resume();                        // not if it has finished
    virtual AsciiString Describe() const; // for the log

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

    // The value of a setting: a constant, a task parameter or a variable. Random values are rolled once per task.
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

struct TaskRegistration : BehaviorKind
{
    TaskRegistration(std::string_view name, SettingsMaker makeSettings, TaskMaker makeTask);
    TaskRegistration(const TaskRegistration&) = delete;

    const TaskMaker makeTask;
};

template <typename Task, typename Settings = void>
struct RegisterTask : TaskRegistration
{
    explicit RegisterTask(std::string_view name)
        : TaskRegistration(name, GetSettingsMaker(),
                           [](const TaskStart& start) -> std::unique_ptr<BehaviorTask>
                           { return std::make_unique<Task>(start); })
    {
    }

private:
    static constexpr SettingsMaker GetSettingsMaker()
    {
        if constexpr (std::is_void_v<Settings>)
            return NoSettings;
        else
            return MakeSettings<Settings>;
    }
};

// Does its work at once, and ends with its first update.
class InstantTask : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float) final { Finish(); }
};
}
