#pragma once

#include "engine/ui/animation/UIAnimationInstance.h"
#include "engine/ui/core/Component.h"

namespace Tavrel
{
// A component's animations; only created for components that have any.
struct Component::Playback
{
    struct Waiting
    {
        UIAnimationInstance* animation;
        Delegate<void(const AsciiString&)> onFinished;
    };

    std::vector<std::unique_ptr<UIAnimationInstance>> animations;
    std::vector<UIAnimationInstance*> running;
    std::vector<Waiting> waiting;
    AsciiString finishedName; // only set while listeners are notified of its end
};
}
