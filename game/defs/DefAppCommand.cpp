/*
 * Binds the steps of scripted sequences, and the triggers that start them, to JSON. A command is
 * one flat record for many types: its type is bound first and then decides which key holds the
 * flag and what "mode" means, while the other fields are bound for any type. Triggers point to a
 * sequence, to a following trigger and to checkpoints, which are triggers themselves, so together
 * they form a graph.
 */
#include "game/defs/DefAppCommand.h"

namespace Tavrel
{
// Words and enumerators pair by position: "wait" is 0 and "open_canvas" is 1. A word put in the
// middle shifts those after it, so the enum has to change in the same place. Type::None is -1 and
// has no word; OrElse(-1) makes it the fallback.
template <>
inline constexpr auto NamesOf<DefAppCommand::Type> =
    MakeNames("wait", "open_canvas", "close_canvas", "wait_canvas_opened", "wait_canvas_closed", "play_dialogue",
              "show_hint", "hide_hint", "onboarding_finished", "unlock_section", "set_jetpack", "fire_trigger",
              "wait_event", "claim_mission", "play_soundcue", "queue_wave", "start_run", "end_run", "open_main_menu",
              "set_hero_shoot_mode", "set_hero_velocity", "reset_waves", "give_reward", "give_gacha", "force_upgrades",
              "message_sequence", "ignore_kudos", "ignore_xp_meta", "ignore_results_ad", "set_revive_free",
              "set_results_action", "hide_pause_button", "send_analytics", "start_factory_event", "refresh_main_menu",
              "unlock_missions", "pause_mission_recap", "force_mission")
        .OrElse(-1);
template <>
inline constexpr auto NamesOf<DefAppCommand::EndReason> = MakeNames("win", "die", "quit");
template <>
inline constexpr auto NamesOf<DefAppCommand::ShootMode> = MakeNames("default", "never", "always");
template <>
inline constexpr auto NamesOf<DefAppCommand::MessageMode> = MakeNames("play", "stop");
template <>
inline constexpr auto NamesOf<DefAppCommand::ResultsAction> = MakeNames("auto_off", "wait_next_step", "continue");
template <>
inline constexpr auto NamesOf<DefSeqTrigger::CheckpointType> = MakeNames("none", "at_start", "at_end");
template <>
inline constexpr auto NamesOf<DefSeqTrigger::Condition::Type> = MakeNames("checkpoint_achieved",
                                                                          "checkpoint_unachieved");

namespace
{
// The key of the flag, for types that have one
const char* FlagKey(DefAppCommand::Type type)
{
    using Type = DefAppCommand::Type;
    // The key is the same word as the type, so such a command reads {"type": "ignore_kudos",
    // "ignore_kudos": true}. Null tells Bind that the type has no flag. A new type with a flag
    // needs a case here, or its flag is never bound.
    switch (type)
    {
    case Type::IgnoreKudos: return "ignore_kudos";
    case Type::IgnoreXpMeta: return "ignore_xp_meta";
    case Type::IgnoreResultsAd: return "ignore_results_ad";
    case Type::SetReviveFree: return "set_revive_free";
    case Type::HidePauseButton: return "hide_pause_button";
    case Type::PauseMissionRecap: return "pause_mission_recap";
    default: return nullptr;
    }
}
}

void DefAppCommand::GachaCard::Bind(JsonSerializer& json)
{
    json.Field("powerup", powerup);
    json.Field("amount", amount);
}

void DefAppCommand::Bind(JsonSerializer& json)
{
    // Has to come first, because the flag and both uses of "mode" below depend on it.
    json.Field("type", type);
    if (const char* key = FlagKey(type))
        json.Field(key, flag);

    json.Field("time", time);
    json.Field("canvas", canvas);
    json.Field("trigger", trigger);
    json.Field("dialogue", dialogue);
    json.Field("hint", hint);
    json.Field("hint_variant", hintVariant);
    json.Field("skip_with_controller", isSkippedWithController);
    json.Field("soundcue", soundCue);
    // The key "mode" has two meanings: "play" or "stop" here, and "default", "never" or "always"
    // for the hero's shooting. Without the two checks, a word such as "never" would also be looked
    // up among the message modes.
    if (type == Type::MessageSequence)
        json.Field("mode", messageMode);
    json.Field("label", label);
    json.Field("counter_enable", hasCounter);
    json.Field("max_value", maxValue);
    json.Field("set_results_action", resultsAction);

    json.Field("wave", wave);
    json.Field("section_type", sectionType);
    json.Field("clear_queue", clearsQueue);
    json.Field("game_mode", gameMode);
    json.Field("lab", lab);
    json.Field("reason", endReason);
    if (type == Type::SetHeroShootMode)
        json.Field("mode", shootMode);
    json.Field("velocity", velocity);
    // The array has a fixed size, so a command can force at most three upgrades.
    json.List("force_upgrades", upgrades, "value");

    json.Field("jetpack", jetpack);
    json.Unused({"jetpack_ignore_price_hc"}); // a jetpack from a script is always free
    json.Field("section_id", section);
    json.Field("mission_slot", missionSlot);
    json.Field("force_mission_def", mission);
    // Shares its field with "mission_slot" above. This key is bound later, so if a file gives 1
    // there and 2 here, the slot ends up as 2.
    json.Field("force_mission_slot", missionSlot);
    json.Field("reward_type", rewardType);
    json.Field("reward_value", rewardValue);
    json.Field("gacha_coins", gachaCoins);
    json.List("gacha_cards", gachaCards);
    json.Field("analytic_name", analyticName);
    json.Field("factory_event", factoryEvent);
}

void DefSeqTrigger::Condition::Bind(JsonSerializer& json)
{
    json.Field("condition", type);
    json.Field("checkpoint", checkpoint);
}

void DefSeqTrigger::Bind(JsonSerializer& json)
{
    json.Field("sequence", sequence);
    // Looked at before "checkpoint_type", so that the explicit key has the last word: with the
    // flag and "at_end" together, the result is AtEnd. With the flag alone, it stays AtStart.
    if (json.HasFlag("checkpoint")) // an older way to say it
        checkpointType = CheckpointType::AtStart;
    json.Field("checkpoint_type", checkpointType);
    json.Field("checkpoint_start", isCheckpointStart);
    json.Field("checkpoint_start_merge_priority", mergePriority);
    json.Field("next_seq_trigger", next);
    json.List("start_conditions", startConditions);
}

// These two references belong to the list as a whole and not to one trigger.
void DefSeqTriggersList::BindSettings(JsonSerializer& json)
{
    json.Field("app_start_trigger", appStart);
    json.Field("test_loop_trigger", testLoop);
}
}
