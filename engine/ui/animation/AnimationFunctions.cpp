#include "engine/core/Log.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/core/UserInterfaceManager.h"

// Script functions that play and stop animations.
namespace Tavrel
{
namespace
{
using OptionalText = std::optional<AsciiString>;
using OptionalBool = std::optional<bool>;

// An animation whose end fires a trigger, if a script names one. False: it isn't there.
bool FireWhenFinished(AnimationRequest& request, Component* self, const OptionalText& triggerPath)
{
    if (!triggerPath)
        return true;
    auto* trigger = GameCore::Cast<ComponentTrigger>(UICallback::ResolveComponent(self, *triggerPath));
    if (trigger)
        request.onFinished = [weak = GameCore::GameCoreEntityWeakPtr<ComponentTrigger>(trigger)](const AsciiString&)
        {
            if (ComponentTrigger* living = weak.Get())
                living->Fire();
        };
    return trigger != nullptr;
}

ScriptResult PlayAnimation(Component* self, AsciiString targetPath, AsciiString name, OptionalBool withChildren,
                           OptionalText onFinished)
{
    if (targetPath == "root")
    {
        UserInterfaceManager::GetInstance().PlayAnimationOnScreens(name);
        return ScriptResult::Continue;
    }
    AnimationRequest request{name, withChildren.value_or(true), 0, {}, {}};
    if (!FireWhenFinished(request, self, onFinished))
        return ScriptResult::Abort;
    if (Component* target = UICallback::ResolveComponent(self, targetPath))
        target->PlayAnimation(request);
    return ScriptResult::Continue;
}

ScriptResult PlayAnimationDelayed(Component* self, AsciiString targetPath, AsciiString name, int delay,
                                  OptionalBool withChildren, OptionalText onFinished)
{
    Component* target = UICallback::ResolveComponent(self, targetPath);
    if (!target)
    {
        Log("UICallback_PlayAnimationDelayed> Component not found. \"{0}\"", targetPath);
        return ScriptResult::Continue;
    }
    AnimationRequest request{name, withChildren.value_or(true), uint32_t(std::max(delay, 0)), {}, {}};
    if (!FireWhenFinished(request, self, onFinished))
    {
        Log("Could not find onFinished trigger. {0}", *onFinished);
        return ScriptResult::Abort;
    }
    target->PlayAnimation(request);
    return ScriptResult::Continue;
}

ScriptResult PlayAnimationLoop(Component* self, AsciiString targetPath, AsciiString name, int loopCount,
                               OptionalBool withChildren, OptionalText onFinished)
{
    Component* target = UICallback::ResolveComponent(self, targetPath);
    if (!target)
    {
        Log("PlayAnimationLoop> Component not found. \"{0}\"", targetPath);
        return ScriptResult::Continue;
    }
    AnimationRequest request{name, withChildren.value_or(true), 0, loopCount, {}};
    if (!FireWhenFinished(request, self, onFinished))
    {
        Log("PlayAnimationLoop> Could not find onFinished trigger. {0}", *onFinished);
        return ScriptResult::Abort;
    }
    target->PlayAnimation(request);
    return ScriptResult::Continue;
}

ScriptResult StopAnimation(Component* self, AsciiString targetPath, AnimationId name, OptionalText withChildren)
{
    if (Component* target = UICallback::ResolveComponent(self, targetPath))
        target->StopAnimation(name.Get(), !withChildren || StringToBool(*withChildren));
    return ScriptResult::Continue;
}

ScriptResult StopAllAnimations(Component*, Component* target, OptionalBool withChildren)
{
    if (!target)
        return ScriptResult::Abort;
    target->StopAllAnimations(withChildren.value_or(true));
    return ScriptResult::Continue;
}

ScriptResult IsAnimFinished(Component* self, AsciiString targetPath, AnimationId name)
{
    const Component* target = UICallback::ResolveComponent(self, targetPath);
    return target && !name.IsEmpty() && target->GetFinishedAnimationName() == name.Get() ? ScriptResult::Continue
                                                                                         : ScriptResult::Abort;
}

const ScriptFunction functions[] = {
    {"PlayAnimation", PlayAnimation,
     "@Function: PlayAnimation(Component target, string animName, bool subChildren=true)@Description:  Play an "
     "animation on the specified component.\n  Component has to be Enabled.\n\n@Param 1: target: The target "
     "Component.@Param 2: animName : The animationName.@Param 3: subChildren : Play the animation on all "
     "descendants.@Param 4: onFinished : Invoke the specified Trigger on animation finished."},
    {"PlayAnimationDelayed", PlayAnimationDelayed,
     "Plays the specified animation after the specified delay.@Function: PlayAnimationDelayed(Component target, string "
     "animationName, int delayMillis, bool subChildren=true)@Description:  Play an animation, after the specified "
     "delay.\n\n@Param 1: target: The target component.@Param 2: animationName : The specified animation.@Param 3: "
     "delayMillis : How long to delay, in milliseconds.@Param 4: subChildren : When TRUE, play the same animation on "
     "all descendants also.@Param 5: onFinishedTrigger : Call this trigger when animation finishes."},
    {"PlayAnimationLoop", PlayAnimationLoop,
     "@Function: PlayAnimationLoop(Component target, string animName, int loopCount, bool subChildren=true, "
     "ComponentTrigger onFinished=null)@Description:  Play an animation on the specified component.\n  Override the "
     "animation's loop count.\n  Component has to be Enabled.\n\n@Param 1: target: The target Component.@Param 2: "
     "animName : The animationName.@Param 3: loopCount : The new loop count.@Param 4: subChildren : Play the animation "
     "on all descendants.@Param 5: onFinished : Invoke the specified Trigger on animation finished."},
    {"StopAnimation", StopAnimation,
     "@Function: StopAnimation(Component target, string animName, bool inclueChildren=true)@Description:  Stop the "
     "specified animation on the target component.\n\n@Param 1: target : The target component.@Param 2: "
     "includeChildren : Stop the animation on all descending components also."},
    {"StopAllAnimations", StopAllAnimations,
     "@Function: StopAllAnimations(Component target, bool includeChildren=true)@Description:  Stop all animations on "
     "the target component.\n\n@Param 1: target : The target component.@Param 2: includeChildren : Also stop all "
     "animations on all descending components as well."},
    {"IsAnimFinished", IsAnimFinished,
     "@Function: IsAnimFinished(Component target, string animName)@Description:  Continues execution if specified "
     "animation has finished.\n  Aborts execution otherwise.\n\n@Param 1: target: The target component.@Param 2: "
     "animName : The name of the specified animation."},
};
}
}
