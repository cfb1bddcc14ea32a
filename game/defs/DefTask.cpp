/*
 * Binds a task in a fixed order: its kind, its parameters, the settings for that kind and then the
 * common fields.
 */
#include "game/defs/DefTask.h"

namespace Tavrel
{
void DefTask::Bind(JsonSerializer& json)
{
    BindKind(json, GetTaskKinds());
    parameters.Bind(json, "parameters");
    // Opened between the parameters and the settings, so that the settings are bound with the
    // parameters in scope.
    const DefScope scope(json.GetReading(), {&parameters});
    BindSettings(json, GetTaskKinds());
    json.Field("ignore_stop_all_tasks", ignoresStopAllTasks);
    json.Field("update_on_init", updatesOnInit);
    json.Field("on_finished", onFinished);
}
}
