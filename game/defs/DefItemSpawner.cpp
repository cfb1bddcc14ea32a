/*
 * Maps an item spawner to and from JSON: the tables pair the enumerators with the words in the
 * files, and Bind ties each field to its key.
 */
#include "game/defs/DefItemSpawner.h"

namespace Tavrel
{
// The words stand in the order of the enumerators, here and in the tables below, so a new
// enumerator needs its word at the same position: "time" is second, as is RateType::Time.
template <>
inline constexpr auto NamesOf<DefItemSpawner::GameMode> = MakeNames("story", "endless");
template <>
inline constexpr auto NamesOf<DefItemSpawner::RateType> = MakeNames("waves_finished", "time",
                                                                    "lab_progresssion"); // files spell it so
template <>
inline constexpr auto NamesOf<DefItemSpawner::MaxPerRunType> = MakeNames("none", "range", "infinite");

void DefItemSpawner::Bind(JsonSerializer& json)
{
    json.List("entities", entities, "value");
    json.Field("game_mode", gameMode);
    json.Field("spawn_rate_type", rateType);
    json.Field("spawn_num_waves_min", numWavesMin, NotNegative);
    json.Field("spawn_num_waves_max", numWavesMax, NotNegative);
    json.Field("spawn_time_min", timeMin, NotNegative);
    json.Field("spawn_time_max", timeMax, NotNegative);
    json.Field("spawn_lab_perc_min", labPercentMin, Percentage);
    json.Field("spawn_lab_perc_max", labPercentMax, Percentage);
    json.Field("max_per_run_type", maxPerRunType);
    json.Field("max_per_run_min", maxPerRunMin);
    json.Field("max_per_run_max", maxPerRunMax);
}
}
