#include "game/defs/DefWave.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<WaveElement::Type> = MakeNames("pos", "time");
template <>
inline constexpr auto NamesOf<WaveRandomElement::SpawnPosition> = MakeNames("random_height", "entity",
                                                                            "random_height_and_right_offset");
template <>
inline constexpr auto NamesOf<DefWave::Type> = MakeNames("custom_visual", "custom", "random");
template <>
inline constexpr auto NamesOf<DefWave::FinishCondition> = MakeNames("spawn_finished", "all_died", "all_shown_in_view");
template <>
inline constexpr auto NamesOf<DefWave::VisualType> = MakeNames("time", "space");

void WaveElement::Bind(JsonSerializer& json)
{
    json.Field("entity", entity);
    json.Field("type", type);
    json.Field("x", x);
    json.Field("y", y);
    json.Field("time", time);
}

void WaveRandomElement::Bind(JsonSerializer& json)
{
    json.Field("spawn_position_type", spawnPosition);
    json.Field("entity", entity);
    json.Field("probability", probability, NotNegative);
    json.Field("offset_x", offsetX);
}

void WaveCustomVisualElement::Bind(JsonSerializer& json)
{
    json.Field("entity", entity);
    json.Field("coin_pattern", coinPattern);
    json.Field("x", x);
    json.Field("y", y);
}

void DefWave::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("finish_condition", finishCondition);
    json.Field("time_after_finish_condition", timeAfterFinishCondition, NotNegative);
    json.Field("time_to_ignore_shoot", timeToIgnoreShoot);
    json.Field("random_elements_min", randomElementsMin, NotNegative);
    json.Field("random_elements_max", randomElementsMax, NotNegative);
    json.Field("time_between_elements_min", timeBetweenElementsMin, NotNegative);
    json.Field("time_between_elements_max", timeBetweenElementsMax, NotNegative);
    json.Unused({"width", "height_snap_size"});
    json.Field("custom_visual_type", customVisualType);
    json.Field("time_stretch", timeStretch, NotNegative);
    json.Field("space_stretch", spaceStretch, NotNegative);
    json.Field("random_flip_y", randomFlipY);
    json.List("elements", elements);
    json.List("elements_random", elementsRandom);
    json.List("elements_custom_visual", elementsCustomVisual);
}

float DefWave::GetTime(const WaveCustomVisualElement& element) const { return element.x / (timeStretch * 100); }

float DefWave::GetOffsetX(const WaveCustomVisualElement& element, Vector2 logicView) const
{
    return element.x * (logicView.x * 0.25f) / (spaceStretch * 100);
}

float DefWave::GetHeight(const WaveCustomVisualElement& element, bool isFlipped, Vector2 logicView)
{
    return (isFlipped ? logicView.y - element.y : element.y) - logicView.y * 0.5f;
}

void DefWavesList::BindSettings(JsonSerializer& json)
{
    struct Share
    {
        void Bind(JsonSerializer& item)
        {
            item.Field("type", type);
            item.Field("time_perc", timePercent, Percentage);
            item.Unused({"kill_perc"}); // the rest
        }
        WavesType type = WavesType(NamesOf<WavesType>.unknown);
        int timePercent = -1;
    };
    std::vector<Share> shares;
    for (size_t i = 0; i < timePercents.size() && !json.IsReading(); ++i)
        shares.push_back({WavesType(i), timePercents[i]});
    json.List("kudos", shares);
    for (const Share& share : shares)
        if (size_t(share.type) < timePercents.size() && share.timePercent >= 0)
            timePercents[size_t(share.type)] = share.timePercent;
}

void WaveFamilyVariation::Bind(JsonSerializer& json)
{
    json.Field("name", name);
    static constexpr const char* TierKeys[] = {"wave_tier_0", "wave_tier_1", "wave_tier_2", "wave_tier_3",
                                               "wave_tier_4"};
    for (size_t i = 0; i < tiers.size(); ++i)
        json.Field(TierKeys[i], tiers[i]);
}

void DefWaveFamily::Bind(JsonSerializer& json) { json.List("variations", variations); }
}
