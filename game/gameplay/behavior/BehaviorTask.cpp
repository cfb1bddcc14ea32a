/*
 * Holds what the kinds of task have in common: the change between running, paused and finished,
 * the way to the controller's triggers, and the search for a setting's value. Finished is final.
 * Read in the header asks FindValue for a variable's value and leaves constants and random rolls
 * to ParamCache.
 */
#include "game/gameplay/behavior/BehaviorTask.h"

#include "engine/core/Format.h"
#include "game/defs/JsonFiles.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
namespace
{
// The key under which a record refers to a guid, or null.
const char* FindKey(json_t* record, std::string_view guid)
{
    // Searches depth first and returns the innermost key: for {"a": {"b": guid}} that is "b".
    // Jansson treats a value of another type as an empty object or array, so both loops can run on
    // any node. The key belongs to `record` and lives no longer than it.
    const char* key = nullptr;
    json_t* member = nullptr;
    json_object_foreach(record, key, member)
    {
        if (json_is_string(member) && json_string_value(member) == guid)
            return key;
        if (const char* found = FindKey(member, guid))
            return found;
    }
    for (size_t i = 0; i < json_array_size(record); ++i)
        if (const char* found = FindKey(json_array_get(record, i), guid))
            return found;
    return nullptr;
}
}

BehaviorTask::BehaviorTask(const TaskStart& start)
    : controller(start.controller), task(&start.task), starter(start.starter), number(start.number)
{
}

void BehaviorTask::Finish(bool runsOnFinished)
{
    if (IsFinished())
        return;
    // Set before OnEnd and the trigger, since either may lead back to Finish, for instance through
    // an action that stops all tasks. The second call then returns at once.
    state = State::Finished;
    OnEnd();
    if (runsOnFinished && task)
        Fire(task->onFinished);
}

void BehaviorTask::Pause()
{
    if (IsRunning())
        state = State::Paused;
}

void BehaviorTask::Resume()
{
    if (!IsFinished())
        state = State::Running;
}

bool BehaviorTask::Fire(const DefRef<DefTrigger>& trigger)
{
    // Noted before the actions run, so the log keeps the order in which the triggers were fired.
    if (trigger && GetWorld().recordsBehaviors)
        fired.push_back(trigger);
    return controller.Fire(trigger);
}

AsciiString BehaviorTask::Describe() const
{
    AsciiString text = Format("{0}: [{1}] {2}", number, task->GetKind()->name, task->GetId());
    if (state == State::Paused)
        text += ", paused";
    // The triggers don't know which setting refers to them. The task is therefore written to JSON
    // once, and each trigger's guid is looked up there to find its key.
    const JsonPtr written(json_object());
    JsonSerializer json(written.get(), JsonSerializer::Mode::Write);
    const_cast<DefTask&>(*task).Bind(json); // doesn't change the record in write mode
    for (const DefRef<DefTrigger>& trigger : fired)
        text += Format(", {0} -> {1}", FindKey(written.get(), trigger->GetGuid().ToString()), trigger->GetId());
    return text;
}

const VariableValue* BehaviorTask::FindValue(ParamSource source, const DefRef<DefVariable>& variable) const
{
    if (source == ParamSource::Constant || !variable)
        return nullptr;
    if (source == ParamSource::Entity)
        return controller.FindVariable(*variable);

    const auto fits = [&](const AsciiString& name, const VariableValue& value)
    { return value.type == variable->value.type && name == variable->GetId(); };
    // The starter's parameters are searched before the task's own: 300 from the starter beats 200
    // in the task. The type test is needed because a resume action can be the starter too, and it
    // has other settings.
    if (starter && starter->Find<StartTaskAction>())
        for (const StartTaskAction::Parameter& parameter : starter->Get<StartTaskAction>().parameters)
            if (fits(parameter.name, parameter.value))
                return &parameter.value;
    for (const DefParameter& parameter : task->parameters)
        if (fits(parameter.GetId(), parameter.value))
            return &parameter.value;
    return nullptr;
}
}
