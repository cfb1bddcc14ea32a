#include "game/gameplay/behavior/BehaviorTask.h"

#include <algorithm>

namespace Tavrel
{
BehaviorTask::BehaviorTask(const TaskStart& start)
    : controller(start.controller), task(&start.task), starter(start.starter)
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
