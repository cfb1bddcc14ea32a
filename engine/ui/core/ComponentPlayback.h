#pragma once

#include "engine/ui/animation/UIAnimationInstance.h"
#include "engine/ui/core/Component.h"

namespace Tavrel
{
// The animations of a component that has any.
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
    AsciiString finishedName; // while its end is announced
};
}
