#pragma once

#include "game/defs/BehaviorKind.h"
#include "game/defs/DefList.h"
#include "game/defs/DefVariable.h"

namespace Tavrel
{
// Something that an entity does for a while: move, wait, play an animation or watch for a collision.
class DefTask : public DefKindRecord
{
public:
    void Bind(JsonSerializer& json) override;

    DefList<DefParameter> parameters;
    bool ignoresStopAllTasks = false;
    bool updatesOnInit = false;
    DefRef<DefTrigger> onFinished;
};
}
