#include "game/gameplay/behavior/BehaviorTask.h"

#include "engine/core/Format.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
BehaviorTask::BehaviorTask(const TaskStart& start)
    : controller(start.controller), task(&start.task), starter(start.starter), number(start.number)
{
}

void BehaviorTask::Finish(bool runsOnFinished)
{
    if (IsFinished())
        return;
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
    if (trigger && GetWorld().recordsBehaviors)
        fired.push_back(trigger);
    return controller.Fire(trigger);
}

AsciiString BehaviorTask::Describe() const
{
    AsciiString text = Format("{0}: [{1}] {2}", number, NamesOf<TaskKind>.texts[size_t(task->kind)], task->GetId());
    if (state == State::Paused)
        text += ", paused";
    for (const DefRef<DefTrigger>& trigger : fired)
        text += Format(" -> {0}", trigger->GetId());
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
    if (starter && starter->type == ActionType::StartTask)
        for (const StartTaskAction::Parameter& parameter : starter->Get<StartTaskAction>().parameters)
            if (fits(parameter.name, parameter.value))
                return &parameter.value;
    for (const DefParameter& parameter : task->parameters)
        if (fits(parameter.GetId(), parameter.value))
            return &parameter.value;
    return nullptr;
}
}
