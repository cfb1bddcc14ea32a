/*
 * Starts an animation on a target when fired, and continues the chain when it ends. OnTriggered
 * passes a random delay and a callback to the target; the callback leads to OnAnimationEnded,
 * which sends the finished event and then plays the next animation, fires the next trigger, or
 * both. Paths are resolved anew at each step, so the next animation may go to another component if
 * the path has changed.
 */
#include "engine/ui/components/ComponentTriggerAnimation.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTriggerAnimation, ComponentTrigger>
    registration("ComponentTriggerAnimation", {.isUpdated = TakesPart::No, .isDrawn = TakesPart::No});
}

void ComponentTriggerAnimation::OnLoaded()
{
    ComponentTrigger::OnLoaded();
    // The order of the delays isn't checked during loading. A file that sets just delayMin to 500
    // gets 500 here as its maximum too.
    delayMax = std::max(*delayMin, *delayMax);
}

void ComponentTriggerAnimation::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTrigger::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    // The property that was set gives way: with 100 and 300, setting delayMin to 400 stores 300,
    // and setting delayMax to 50 stores 100.
    if (&property == &delayMin)
        delayMin = std::min(*delayMin, *delayMax);
    else if (&property == &delayMax)
        delayMax = std::max(*delayMin, *delayMax);
}

Component* ComponentTriggerAnimation::FindTarget()
{
    Component* target = UserInterfaceManager::GetInstance().ResolvePath(*this, targetComponent);
    if (!target)
        Log("Could not find target component {0}", *targetComponent);
    return target;
}

void ComponentTriggerAnimation::OnTriggered()
{
    Component* target = FindTarget();
    if (!target)
        return;
    // The values are unsigned, so a minimum above the maximum would wrap to a huge range; std::max
    // makes it 0 instead.
    const uint32_t range = std::max(*delayMin, *delayMax) - delayMin;
    target->PlayAnimation({.name = animationName,
                           .withChildren = true,
                           .delayMilliseconds = delayMin + Random::GetGlobal().NextBelow(range),
                           .loopCount = {},
                           .onFinished = [self = GameCore::GameCoreEntityWeakPtr<ComponentTriggerAnimation>(this)](
                                             const AsciiString& name)
                           {
                               // The trigger may be gone before the animation ends. The weak
                               // pointer then makes the callback do nothing.
                               if (ComponentTriggerAnimation* living = self.Get())
                                   living->OnAnimationEnded(name);
                           }});
}

void ComponentTriggerAnimation::OnAnimationEnded(const AsciiString& name)
{
    Component* target = UserInterfaceManager::GetInstance().ResolvePath(*this, targetComponent);
    if (target && target->IsAnimationPlaying(name, true)) // it has been started again
        return;
    // The event is sent even if animationName has changed since; that change merely stops the
    // steps below.
    targetAnimationFinishedEvent(*this);
    if (!name.EqualsNoCase(*animationName)) // the property has changed since
        return Log("Not my animation {0}", name);
    if (!nextAnimationName->IsEmpty())
        if (Component* next = FindTarget())
            next->PlayAnimation(nextAnimationName);
    if (!onFinishedTrigger->IsEmpty())
        FireNextTrigger();
}

void ComponentTriggerAnimation::FireNextTrigger()
{
    Component* found = UserInterfaceManager::GetInstance().ResolvePath(*this, onFinishedTrigger);
    auto* next = GameCore::Cast<ComponentTrigger>(found);
    // Firing itself would start its own animation again at each end, so this is refused.
    if (next == this)
        Log("Could not self-trigger {0}", *onFinishedTrigger);
    else if (next)
        next->Fire(this);
    else
        Log("Could not find OnFinished trigger {0}", *onFinishedTrigger);
}
}
