/*
 * Maps behaviours and their parts to and from JSON, with the same Bind calls serving both
 * directions. The type is bound first and picks the rest: settings of their own for heroes and
 * workers, or the lists and event triggers that BindCustom handles. Triggers and states hold lists
 * of actions, which bind themselves in turn.
 */
#include "game/defs/DefBehavior.h"

#include "game/defs/HeroSettings.h"
#include "game/defs/WorkerSettings.h"

namespace Tavrel
{
// Names follow the enum's order from Custom = 0. None has no name; its value, -1, is the one given
// to OrElse.
template <>
inline constexpr auto NamesOf<DefBehavior::Type> = MakeNames("custom", "hero", "worker").OrElse(-1);

void DefTrigger::Bind(JsonSerializer& json) { actions.Bind(json, "actions"); }

void DefState::Bind(JsonSerializer& json)
{
    onEnter.Bind(json, "on_enter");
    onExit.Bind(json, "on_exit");
}

void DefCounter::Bind(JsonSerializer& json)
{
    json.Field("cap", isCapped);
    json.Field("min", min);
    json.Field("max", max);
}

// Defined here because the header only declares HeroSettings and WorkerSettings, and the
// unique_ptr members need the complete types to delete them.
DefBehavior::DefBehavior() = default;
DefBehavior::~DefBehavior() = default;

void DefBehavior::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    // Both pointers are replaced on reading, so at most one is set and it matches the type. On
    // writing they stay as they are.
    if (json.IsReading())
    {
        hero = type == Type::Hero ? std::make_unique<HeroSettings>() : nullptr;
        worker = type == Type::Worker ? std::make_unique<WorkerSettings>() : nullptr;
    }
    // A behaviour of type None gets past all three tests and binds nothing but its type.
    if (hero)
        hero->Bind(json);
    else if (worker)
        worker->Bind(json);
    else if (type == Type::Custom)
        BindCustom(json);
}

void DefBehavior::BindCustom(JsonSerializer& json)
{
    // Must come before the fields below and live until the end, so that it also covers the
    // triggers named by "on_start" and the others.
    const DefScope scope(json.GetReading(), {&variables, &tasks, &triggers, &states, &counters});
    json.Field("pos_mode", positionMode);
    json.Field("update_while_dying", updatesWhileDying);
    json.Field("auto_anim", autoAnim);
    variables.Bind(json, "variables");
    tasks.Bind(json, "tasks");
    triggers.Bind(json, "triggers");
    states.Bind(json, "states");
    counters.Bind(json, "counters");
    json.Field("on_start", onStart);
    json.Field("on_deactivate", onDeactivate);
    json.Field("on_hero_die", onHeroDie);
    json.Field("on_powerup_finish", onPowerupFinish);
    json.Field("on_die", onDie);
    json.Field("on_frozen_die", onFrozenDie);
    json.Field("on_damage_received", onDamageReceived);
    json.Field("on_enter_in_view", onEnterInView);
}

void DefBehavior::AutoAnim::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("use_inertia", usesInertia);
    json.Field("shoot_anim", hasShootAnim);
}
}
