/*
 * Runs an entity's behaviour. Update fires the start trigger once, animates, steps the tasks and
 * then checks whether the entity has come into view, while game events arrive through the Handles
 * and On methods. Triggers go from Fire through Carry to Execute, which calls the handler
 * registered for the action's kind. Handlers call back into StartTask, StopTask or SetState, so
 * the task list can grow while a loop is walking it. Loops that may fire triggers therefore go by
 * index, and tasks leave the list only at the end of UpdateTasks.
 */
#include "game/gameplay/behavior/BehaviorController.h"

#include "engine/core/Log.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
// Constructing one enters it among the task kinds. StartTask casts a task's kind back to
// TaskRegistration, so nothing else may be added to that list.
TaskRegistration::TaskRegistration(std::string_view name, SettingsMaker makeSettings, TaskMaker makeTask)
    : BehaviorKind{name, makeSettings}, makeTask(makeTask)
{
    GetTaskKinds().Add(*this);
}

// Execute relies on this in the same way: it casts an action's kind back to RegisterAction to
// reach the handler.
RegisterAction::RegisterAction(std::string_view name, SettingsMaker makeSettings, Handler handler)
    : BehaviorKind{name, makeSettings}, handler(handler)
{
    GetActionKinds().Add(*this);
}

BehaviorController::BehaviorController(GameEntity& entity) : EntityController(entity)
{
    // Room for the first tasks without reallocation, not a limit.
    constexpr size_t UsualTasks = 8;
    tasks.reserve(UsualTasks);
    if (const DefBehavior* behavior = GetBehavior())
        entity.SetPositionMode(behavior->positionMode);
}

BehaviorController::~BehaviorController() = default;

// Null if the entity has no definition or the definition has no behaviour, so callers test the
// result before they use it.
const DefBehavior* BehaviorController::GetBehavior() const
{
    const DefEntity* definition = GetEntity().GetDefinition();
    return definition ? definition->behavior.Get() : nullptr;
}

GameplayWorld& BehaviorController::GetWorld() const { return GetEntity().GetWorld(); }

void BehaviorController::Update(float seconds)
{
    const DefBehavior* behavior = GetBehavior();
    if (!behavior)
        return;
    // The flag is set before the trigger fires. Tasks that the trigger starts are in the list
    // before UpdateTasks counts it, so they get their first update in this same step.
    if (!std::exchange(hasStarted, true))
        Fire(behavior->onStart);
    if (behavior->autoAnim.isEnabled)
        movementAnimator.Update(*this, MovementAnimator::GetUsualNames(), behavior->autoAnim.usesInertia,
                                behavior->autoAnim.hasShootAnim);
    UpdateTasks(seconds);
    CheckEntersView();
    // Added after the tasks have run: a shot during this step sets the time to 0, and it leaves
    // the step as `seconds`.
    idleTime += seconds;
}

void BehaviorController::UpdateTasks(float seconds)
{
    const size_t count = tasks.size(); // tasks that start now wait for the next step
    // An update may start tasks and make the vector reallocate, which would break iterators but
    // not indices. The state is tested just before each update, so a task that an earlier one has
    // paused or finished is skipped.
    for (size_t i = 0; i < count; ++i)
        if (tasks[i]->IsRunning())
            tasks[i]->Update(seconds);
    // Moving a finished task out leaves a null pointer in the list, which is why the erasure below
    // tests for null before it asks the task anything.
    if (GetWorld().recordsBehaviors)
        for (auto& task : tasks)
            if (task->IsFinished())
                finishedTasks.push_back(std::move(task));
    std::erase_if(tasks, [](const auto& task) { return !task || task->IsFinished(); });
}

// Fires at most once in the controller's life. Only x counts, and both edges belong to the view.
// Update has already made sure that there is a behaviour, which the last line needs.
void BehaviorController::CheckEntersView()
{
    const WorldView& view = GetWorld().GetView();
    const float x = GetEntity().GetPosition().x;
    if (hasEnteredView || x < view.GetLeftEdge() || x > view.GetRightEdge())
        return;
    hasEnteredView = true;
    Fire(GetBehavior()->onEnterInView);
}

// Events

bool BehaviorController::Fire(const DefRef<DefTrigger>& trigger)
{
    // True means that the trigger is set, not that an action had an effect: a trigger with an
    // empty list counts too. The Handles methods pass this answer on.
    if (!trigger)
        return false;
    Carry(trigger->actions);
    return true;
}

void BehaviorController::FireFor(const Contact& newContact, const DefRef<DefTrigger>& trigger)
{
    // The earlier contact is put back afterwards, so a collision handled inside another one's
    // actions doesn't make the outer actions lose theirs. Outside such a call the contact is
    // empty.
    const Contact before = std::exchange(contact, newContact);
    Fire(trigger);
    contact = before;
}

void BehaviorController::Carry(const DefList<DefAction>& actions)
{
    // Stops triggers that fire each other in a circle before they exhaust the stack. With 50 calls
    // nested, the next one returns before it raises `depth`, so raising and lowering stay paired.
    constexpr int MaxDepth = 50;
    if (depth >= MaxDepth)
        return LogOnce("Behaviour \"{0}\": its triggers set off each other without end", GetBehavior()->GetId());
    ++depth;
    for (const DefAction& action : actions)
        Execute(action);
    --depth;
}

void BehaviorController::Execute(const DefAction& action)
{
    // An action without a kind does nothing.
    if (const BehaviorKind* kind = action.GetKind())
        static_cast<const RegisterAction&>(*kind).handler(*this, action);
}

bool BehaviorController::UpdatesWhileDying() const
{
    const DefBehavior* behavior = GetBehavior();
    return behavior && behavior->updatesWhileDying;
}

// For these three, the trigger's actions have already run when the caller gets true. False means
// that there is no behaviour or that its trigger is unset.
bool BehaviorController::HandlesDeath() { return GetBehavior() && Fire(GetBehavior()->onDie); }
bool BehaviorController::HandlesShatter() { return GetBehavior() && Fire(GetBehavior()->onFrozenDie); }
bool BehaviorController::HandlesDeactivation() { return GetBehavior() && Fire(GetBehavior()->onDeactivate); }

void BehaviorController::OnHeroDied()
{
    if (GetBehavior())
        Fire(GetBehavior()->onHeroDie);
}

void BehaviorController::OnPowerupEnded()
{
    if (GetBehavior())
        Fire(GetBehavior()->onPowerupFinish);
}

// Calls one event method on the tasks present at the start, including paused ones and finished
// ones not yet removed. The arguments are passed on without std::forward because several tasks
// receive the same ones, and the first must not move from them.
template <typename... Parameters, typename... Arguments>
void BehaviorController::NotifyTasks(void (BehaviorTask::*event)(Parameters...), Arguments&&... arguments)
{
    const size_t count = tasks.size(); // not the tasks that the event starts
    for (size_t i = 0; i < count; ++i)
        (tasks[i].get()->*event)(arguments...);
}

void BehaviorController::OnWallBroken() { NotifyTasks(&BehaviorTask::OnWallBroken); }

void BehaviorController::OnAnimationEvent(const AsciiString& event)
{
    NotifyTasks(&BehaviorTask::OnAnimationEvent, event);
}

void BehaviorController::OnDamage(const DamageReport& report)
{
    // Tasks hear of the damage before the trigger fires, so a task started by the trigger isn't
    // told of the hit that started it.
    NotifyTasks(&BehaviorTask::OnDamage, report);
    if (GetBehavior())
        Fire(GetBehavior()->onDamageReceived);
}

void BehaviorController::OnEventSent(const DefCustomEvent& event, GameEntity& sender, EventAudience audience)
{
    NotifyTasks(&BehaviorTask::OnEventSent, event, sender, audience);
}

void BehaviorController::OnEventHeard(const DefCustomEvent& event) { NotifyTasks(&BehaviorTask::OnEventHeard, event); }

// Tasks

void BehaviorController::StartTask(const DefTask& definition, const DefAction* starter)
{
    const auto* kind = static_cast<const TaskRegistration*>(definition.GetKind());
    if (!kind)
        return LogOnce("Behaviour \"{0}\": its task \"{1}\" has no type", GetBehavior()->GetId(), definition.GetId());
    // Numbers start at 1 and aren't reused, so they tell apart several runs of one definition in
    // the log.
    std::unique_ptr<BehaviorTask> made = kind->makeTask({*this, definition, starter, ++startedTasks});
    // Taken before the move below, which empties `made`. The task itself stays where it is, even
    // if the list reallocates.
    BehaviorTask& task = *made;
    task.Start(); // the task mustn't receive an event that it sends itself
    tasks.push_back(std::move(made));
    // Replaced tasks still get OnEnd, but their onFinished trigger doesn't fire. They stay in the
    // list, finished, until the next UpdateTasks.
    for (size_t i = 0; i < tasks.size(); ++i)
        if (tasks[i].get() != &task && task.Replaces(*tasks[i]))
            tasks[i]->Finish(false);
    // A task started by another task's update lies beyond the count in UpdateTasks and would
    // otherwise wait a step. An InstantTask with this flag ends right here.
    if (definition.updatesOnInit)
        task.Update(0);
}

void BehaviorController::StopTask(const DefTask& task, bool runsOnFinished)
{
    const size_t count = tasks.size(); // tasks started by finished ones continue
    // Compares ids, so several running or paused copies of the task all stop. Finish ignores those
    // that have already ended.
    for (size_t i = 0; i < count; ++i)
        if (tasks[i]->GetTask().GetId() == task.GetId())
            tasks[i]->Finish(runsOnFinished);
}

void BehaviorController::StopAllTasks(bool runsOnFinished)
{
    // Counted first, so that tasks started by an onFinished trigger in this loop aren't stopped as
    // well.
    const size_t count = tasks.size();
    for (size_t i = 0; i < count; ++i)
        if (!tasks[i]->GetTask().ignoresStopAllTasks)
            tasks[i]->Finish(runsOnFinished);
}

bool BehaviorController::ResumeTask(const DefTask& task)
{
    bool isThere = false;
    // Resume fires no trigger, so the list can't change here and a plain loop will do.
    for (const auto& each : tasks)
        if (each->GetTask().GetId() == task.GetId() && !each->IsFinished())
        {
            each->Resume();
            isThere = true;
        }
    return isThere;
}

void BehaviorController::LogTasks() const
{
    if (!GetBehavior())
        return;
    Log("{0} {1}, state {2}", GetBehavior()->GetId(), GetEntity().GetSerial(), state ? state->GetId() : "none");
    // Finished tasks come first. They are kept only if the world was recording when UpdateTasks
    // removed them.
    for (const auto* list : {&finishedTasks, &tasks})
        for (const auto& task : *list)
            Log("    {0}{1}", task->Describe(), list == &finishedTasks ? ", finished" : "");
}

// States, counters, variables

void BehaviorController::SetState(const DefState* next)
{
    // A SetState among the onExit or onEnter actions is dropped, not queued. Setting the present
    // state again fires neither list.
    if (isChangingState || state == next)
        return;
    isChangingState = true;
    if (state)
        Carry(state->onExit);
    // Switched between the two lists: going from A to B, A's onExit actions still see A, and B's
    // onEnter actions see B. A null `next` leaves the behaviour without a state.
    state = next;
    if (state)
        Carry(state->onEnter);
    isChangingState = false;
}

int BehaviorController::GetCounter(const DefCounter* counter) const
{
    const auto found =
        std::find_if(counters.begin(), counters.end(), [&](const Counter& each) { return each.definition == counter; });
    // A counter that was never set reads as 0 and takes no entry.
    return found == counters.end() ? 0 : found->value;
}

void BehaviorController::SetCounter(const DefCounter* counter, int value)
{
    if (!counter)
        return;
    // std::clamp is undefined if the upper bound is below the lower one, so the lower one wins:
    // with min 5 and max 3, any value becomes 5.
    if (counter->isCapped)
        value = std::clamp(value, counter->min, std::max(counter->min, counter->max));
    for (Counter& each : counters)
        if (each.definition == counter)
        {
            each.value = value;
            return;
        }
    counters.push_back({counter, value});
}

const VariableValue* BehaviorController::FindVariable(const DefVariable& variable) const
{
    const DefEntity* definition = GetEntity().GetDefinition();
    const DefBehavior* behavior = GetBehavior();
    // Type and id must both match, so a number and a text of the same name are different
    // variables. The result points into the record rather than to a copy, and ParamCache uses that
    // address to remember a random roll.
    for (const DefList<DefVariable>* list :
         {definition ? &definition->behaviorVariables : nullptr, behavior ? &behavior->variables : nullptr})
        if (list)
            for (const DefVariable& each : *list)
                if (each.value.type == variable.value.type && each.GetId() == variable.GetId())
                    return &each.value;
    return nullptr;
}
}
