/*
 * Starts, stops and tests animations on behalf of scripts. The play functions fill an
 * AnimationRequest and hand it to Play, which resolves the target from the calling component,
 * attaches the optional trigger and starts the animation; the target "root" takes another way,
 * through the manager. The ScriptResult tells the script whether to go on, so IsAnimFinished can
 * stand as a condition in front of other statements. Optional parameters are arguments that a
 * script may leave out.
 */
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

// Starts an animation. If the script names a trigger, it fires when the animation has ended on all components.
ScriptResult Play(Component* self, const char* function, const AsciiString& targetPath, AnimationRequest request,
                  const OptionalText& triggerPath)
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    Component* target = manager.ResolvePath(*self, targetPath);
    // A missing target is logged and the script goes on, but a missing trigger below aborts it
    // before the animation has started.
    if (!target)
    {
        LogScript(self, "{0}> Component not found. \"{1}\"", function, targetPath);
        return ScriptResult::Continue;
    }
    if (triggerPath)
    {
        auto* trigger = GameCore::Cast<ComponentTrigger>(manager.ResolvePath(*self, *triggerPath));
        if (!trigger)
        {
            LogScript(self, "{0}> Could not find onFinished trigger. {1}", function, *triggerPath);
            return ScriptResult::Abort;
        }
        // The animation can outlive both components, so the callback holds weak pointers and looks
        // them up when it runs. It fires the trigger once neither the target nor its descendants
        // still play that name; while one of them does, the call does nothing. If the target is
        // gone, nothing can be playing on it and the trigger fires at once.
        request.onFinished = [weakTrigger = GameCore::GameCoreEntityWeakPtr<ComponentTrigger>(trigger),
                              weakTarget = GameCore::GameCoreEntityWeakPtr<Component>(target)](const AsciiString& name)
        {
            ComponentTrigger* living = weakTrigger.Get();
            const Component* played = weakTarget.Get();
            if (living && !(played && played->IsAnimationPlaying(name, true)))
                living->Fire();
        };
    }
    // Starting nothing isn't reported by itself. The log is for a name that the target, or its
    // children if they were asked for, doesn't have.
    if (target->PlayAnimation(request) == 0 && !target->HasAnimation(request.name, request.withChildren))
        LogScript(self, "{0}> Animation not found. \"{1}\" Component: {2}", function, request.name,
                  target->GetFullPath());
    return ScriptResult::Continue;
}

ScriptResult PlayAnimation(Component* self, AsciiString target, AsciiString name, OptionalBool withChildren,
                           OptionalText onFinished)
{
    // "root" means the screens and not a component's path. The manager gets the name alone, so
    // withChildren and onFinished have no effect there.
    if (target != "root")
        return Play(self, "PlayAnimation", target, {name, withChildren.value_or(true), 0, {}, {}}, onFinished);
    UserInterfaceManager::GetInstance().PlayAnimationOnScreens(name);
    return ScriptResult::Continue;
}

ScriptResult PlayAnimationDelayed(Component* self, AsciiString target, AsciiString name, int delay,
                                  OptionalBool withChildren, OptionalText onFinished)
{
    // A negative delay becomes 0 before the cast; otherwise -1 would turn into 4294967295
    // milliseconds, about 49 days. "root" has no special meaning here and is resolved like other
    // paths.
    return Play(self, "UICallback_PlayAnimationDelayed", target,
                {name, withChildren.value_or(true), uint32_t(std::max(delay, 0)), {}, {}}, onFinished);
}

ScriptResult PlayAnimationLoop(Component* self, AsciiString target, AsciiString name, int loopCount,
                               OptionalBool withChildren, OptionalText onFinished)
{
    // Fills in the request's loop count, which the other play functions leave empty so that the
    // animation's own count applies.
    return Play(self, "PlayAnimationLoop", target, {name, withChildren.value_or(true), 0, loopCount, {}}, onFinished);
}

// withChildren arrives as text and is converted here; leaving it out means true. A target that
// can't be resolved doesn't stop the script.
ScriptResult StopAnimation(Component* self, AsciiString targetPath, AnimationId name, OptionalText withChildren)
{
    if (Component* target = UICallback::ResolveComponent(self, targetPath))
        target->StopAnimation(name.Get(), !withChildren || StringToBool(*withChildren));
    return ScriptResult::Continue;
}

ScriptResult StopAllAnimations(Component*, Component* target, OptionalBool withChildren)
{
    // Unlike in StopAnimation, the target arrives as a component and not as a path, and a null one
    // aborts the script.
    if (!target)
        return ScriptResult::Abort;
    target->StopAllAnimations(withChildren.value_or(true));
    return ScriptResult::Continue;
}

// Lets the script go on if the target's finished animation has this name, and ends it otherwise,
// also for a missing target. An empty name is turned away first, because it would equal the empty
// finished name of a component that has none.
ScriptResult IsAnimFinished(Component* self, AsciiString targetPath, AnimationId name)
{
    const Component* target = UICallback::ResolveComponent(self, targetPath);
    const bool hasFinished = target && !name.IsEmpty() && target->GetFinishedAnimationName() == name.Get();
    return hasFinished ? ScriptResult::Continue : ScriptResult::End;
}

// The defaults in the help texts, such as "subChildren=true", repeat the value_or calls above and
// have to change with them. Neighbouring literals join into one string, so the blank at the end of
// a line separates two words.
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
