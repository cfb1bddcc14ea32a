/*
 * Connects action names in the content with the functions that carry them out, through the table
 * at the end. BehaviorController::Execute finds the entry by the action's kind and calls its
 * function with the controller and the action. A function reads its settings by type, so the type
 * it asks for must be the one that its table entry makes. The functions keep no state: what they
 * change belongs to the controller, the entity or the script control.
 */
#include "engine/core/Log.h"
#include "engine/core/MathHelpers.h"
#include "game/defs/DefAppCommand.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/behavior/BehaviorController.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunControl.h"

#include <cmath>
#include <numbers>

// Actions on the behaviour itself and its entity.
namespace Tavrel
{
namespace
{
using Controller = BehaviorController;

// Tasks, states, counters

void StartTask(Controller& controller, const DefAction& action)
{
    // The action goes along as the starter, so that BehaviorTask::FindValue can prefer its
    // parameters to the task's own.
    if (const DefTask* task = action.Get<StartTaskAction>().task.Get())
        controller.StartTask(*task, &action);
}

void StopTask(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<StopTaskAction>();
    // An unset task stops nothing. The flag decides whether the stopped tasks fire their
    // onFinished triggers.
    if (settings.task)
        controller.StopTask(*settings.task, settings.invokesOnFinished);
}

void StopAllTasks(Controller& controller, const DefAction& action)
{
    controller.StopAllTasks(action.Get<StopAllTasksAction>().invokesOnFinished);
}

void ResumeTask(Controller& controller, const DefAction& action)
{
    const DefTask* task = action.Get<ResumeTaskAction>().task.Get();
    // A task that is already running counts as resumed, so no second copy starts. If a new one is
    // needed, it uses only its own parameters, since this action carries none for it.
    if (task && !controller.ResumeTask(*task))
        controller.StartTask(*task, &action);
}

void SetState(Controller& controller, const DefAction& action)
{
    // With no state given, the present one is left and none is entered.
    controller.SetState(action.Get<SetStateAction>().state.Get());
}

void IncreaseCounter(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<IncreaseCounterAction>();
    // A counter used for the first time starts from 0, and a negative amount counts down.
    // SetCounter applies the cap: 9 plus 5 with a maximum of 10 gives 10. It also ignores an unset
    // counter.
    controller.SetCounter(settings.counter.Get(), controller.GetCounter(settings.counter.Get()) + settings.amount);
}

// Look

void PlayAnim(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<PlayAnimAction>();
    GameEntity& entity = controller.GetEntity();
    const bool isLooping = entity.IsAlive(); // death animations don't loop
    // An empty name keeps the present animation, and a negative speed becomes 0.
    if (!settings.anim.IsEmpty())
        entity.PlayAnimation(settings.anim, isLooping, settings.track, std::max(settings.speed, 0.0f));
}

void SetLayerDepth(Controller& controller, const DefAction& action)
{
    controller.GetEntity().SetRenderDepth(action.Get<SetLayerDepthAction>().depth);
}

void SetRenderLayer(Controller& controller, const DefAction& action)
{
    controller.GetEntity().SetRenderLayer(action.Get<SetSpriteRenderLayerAction>().layer.Get());
}

void SetHealthVisible(Controller& controller, const DefAction& action)
{
    controller.GetEntity().showsHealthBar = action.Get<SetHealthVisibleAction>().isVisible;
}

// Place

void SetPositionMode(Controller& controller, const DefAction& action)
{
    // Overrides the mode that the controller's constructor took from the behaviour.
    controller.GetEntity().SetPositionMode(action.Get<SetPositionModeAction>().mode);
}

void SetRotation(Controller& controller, const DefAction& action)
{
    constexpr float QuarterTurn = std::numbers::pi_v<float> / 2;
    const auto& settings = action.Get<SetRotationAction>();
    GameEntity& entity = controller.GetEntity();
    if (settings.mode == SetRotationAction::Mode::Set)
        entity.SetRotation(float(settings.angle) * RadiansPerDegree);
    else if (settings.mode == SetRotationAction::Mode::Align)
        entity.SetRotation(std::round(entity.GetRotation() / QuarterTurn) * QuarterTurn);
}

void OverwriteOrientation(Controller& controller, const DefAction& action)
{
    controller.GetEntity().orientation = action.Get<OverwriteAutoOrientationAction>().value;
}

// Health and hits

void SetInvulnerability(Controller& controller, const DefAction& action)
{
    controller.GetEntity().isInvulnerable = action.Get<SetInvulnerabilityAction>().isInvulnerable;
}

void RefillHealth(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<RefillHealthAction>();
    GameEntity& entity = controller.GetEntity();
    // A percentage is taken of the maximum health, not of what is left: 25 with a maximum of 200
    // gives 50. It is held between 0 and 100, while a plain value is used as it stands. Another
    // unit changes nothing.
    const float amount = settings.amountType == AmountUnit::Value ? float(settings.amount)
                         : settings.amountType == AmountUnit::Percentage
                             ? entity.GetMaxHealth() * float(std::clamp(settings.amount, 0, 100)) / 100
                             : 0;
    // A type other than Increase takes the amount away.
    entity.AddHealth(settings.type == RefillType::Increase ? amount : -amount, settings.isCapped);
}

void KillEntities(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<KillEntitiesAction>();
    // Only offspring are handled; another choice does nothing.
    if (settings.who != KillEntitiesAction::Who::Offspring)
        return;
    // The tags come from the definition, so a child without one can't be excluded and is killed.
    for (GameEntity* each : controller.GetEntity().GetOffspring())
        if (!each->GetDefinition() || !HasAny(each->GetDefinition()->entityTags, settings.excludedTags))
            each->Kill();
}

void EmitDamage(Controller& controller, const DefAction&)
{
    // There is a contact only while FireFor runs a trigger. From another trigger, such as onStart,
    // this does nothing.
    if (const Controller::Contact& contact = controller.GetContact(); contact.other)
        controller.GetEntity().Hit(*contact.other, contact.box);
}

void OverwriteEmits(Controller& controller, const DefAction& action)
{
    using Value = OverwriteAutoEmitDamageAction::Value;
    const Value value = action.Get<OverwriteAutoEmitDamageAction>().value;
    // Three cases in an optional bool: Default clears the override, Enable stores true and the
    // remaining value stores false.
    controller.GetEntity().emitsDamage = value == Value::Default ? std::nullopt : std::optional(value == Value::Enable);
}

void SetBoxContext(Controller& controller, const DefAction& action)
{
    controller.GetEntity().SetBoxContext(action.Get<SetBBoxContextAction>().context);
}

// Scripts

void StartScript(Controller&, const DefAction& action)
{
    const DefSeqTrigger* trigger = action.Get<StartSequenceTriggerAction>().trigger.Get();
    // There may be no script control at the moment, and the action is then dropped rather than
    // kept for later.
    if (trigger && ScriptControl::GetInstance())
        ScriptControl::GetInstance()->StartScript(*trigger);
}

void ResumeScript(Controller&, const DefAction&)
{
    if (ScriptControl* scripts = ScriptControl::GetInstance())
        scripts->ResumeScript();
}

// Each entry registers itself when it is constructed, so a new action needs only a function and a
// line here. Actions that read no settings use NoSettings. The entries must outlive the
// behaviours, because Execute reaches the handler through them.
const RegisterAction actions[] = {
    {"start_task", MakeSettings<StartTaskAction>, StartTask},
    {"stop_task", MakeSettings<StopTaskAction>, StopTask},
    {"stop_all_tasks", MakeSettings<StopAllTasksAction>, StopAllTasks},
    {"resume_task", MakeSettings<ResumeTaskAction>, ResumeTask},
    {"set_state", MakeSettings<SetStateAction>, SetState},
    {"play_anim", MakeSettings<PlayAnimAction>, PlayAnim},
    {"set_invulnerability", MakeSettings<SetInvulnerabilityAction>, SetInvulnerability},
    {"print_debug", MakeSettings<PrintDebugAction>,
     [](Controller&, const DefAction& action) { LogText(action.Get<PrintDebugAction>().message.View()); }},
    {"set_pos_mode", MakeSettings<SetPositionModeAction>, SetPositionMode},
    {"set_rotation", MakeSettings<SetRotationAction>, SetRotation},
    {"inc_counter", MakeSettings<IncreaseCounterAction>, IncreaseCounter},
    {"refill_health", MakeSettings<RefillHealthAction>, RefillHealth},
    {"kill_entities", MakeSettings<KillEntitiesAction>, KillEntities},
    {"start_blink", NoSettings, [](Controller& controller, const DefAction&) { controller.GetEntity().StartBlink(); }},
    {"start_recoil", NoSettings,
     [](Controller& controller, const DefAction&) { controller.GetEntity().StartRecoil(); }},
    {"set_layer_depth", MakeSettings<SetLayerDepthAction>, SetLayerDepth},
    {"start_sequence_trigger", MakeSettings<StartSequenceTriggerAction>, StartScript},
    {"resume_sequence", NoSettings, ResumeScript},
    {"set_sprite_render_layer", MakeSettings<SetSpriteRenderLayerAction>, SetRenderLayer},
    {"emit_damage", NoSettings, EmitDamage},
    {"overwrite_autoemit_damage", MakeSettings<OverwriteAutoEmitDamageAction>, OverwriteEmits},
    {"overwrite_auto_orientation", MakeSettings<OverwriteAutoOrientationAction>, OverwriteOrientation},
    {"set_bbox_context", MakeSettings<SetBBoxContextAction>, SetBoxContext},
    {"set_health_visible", MakeSettings<SetHealthVisibleAction>, SetHealthVisible},
};
}
}
