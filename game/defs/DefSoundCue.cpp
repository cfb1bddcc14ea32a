/*
 * Ties the records for sound cues, their categories, parts and music tracks to JSON fields, and
 * works out the volumes that follow from them. Categories form a chain through their parents.
 * GetVolume multiplies along that chain and asks a ducking cue for a factor at each step, so the
 * chain has to end. BreakCycle sees to that as the last step of a category's Bind.
 */
#include "game/defs/DefSoundCue.h"

namespace Tavrel
{
// Names go by position, so their order must stay that of the enum.
template <>
inline constexpr auto NamesOf<DefSoundCuePart::PlaybackMode> = MakeNames("random", "sequential");
template <>
inline constexpr auto NamesOf<DefSoundCue::Throttle> = MakeNames("none", "dont_play", "replace");
template <>
inline constexpr auto NamesOf<DefSoundCue::Type> = MakeNames("sfx", "music");

void DefSoundCueCategory::Bind(JsonSerializer& json)
{
    json.Field("volume", volume);
    json.Field("play_while_gameplay_paused", playsWhileGameplayPaused);
    json.Field("parent_category", parent);
    // Needs the parent that was bound just before, because it walks up from there.
    BreakCycle();
}

void DefSoundCueCategory::BreakCycle()
{
    // When groups contain each other in a circle, the last one that is read leaves it.
    for (const DefSoundCueCategory* above = parent.Get(); above; above = above->parent.Get())
    {
        // Clearing the parent also ends the loop: above is this record, and its parent is read
        // next. A category that names itself is caught in the first step.
        if (above == this)
            parent = nullptr;
    }
}

// Multiplies the volumes from this category up to the topmost one. The amount blends each ducking
// factor between 1 and the cue's value. With a volume of 0.5, a parent of 0.8 that the cue ducks
// to 0.4, and an amount of 0.5, the parent's factor is 0.7 and the result 0.5 * 0.8 * 0.7 = 0.28.
float DefSoundCueCategory::GetVolume(const DefSoundCue* ducking, float amount) const
{
    float result = 1;
    for (const DefSoundCueCategory* each = this; each; each = each->parent.Get())
        result *= each->volume * (ducking ? 1 - amount + amount * ducking->GetDuckingVolume(each) : 1);
    return result;
}

void DefSoundCueVariation::Bind(JsonSerializer& json)
{
    json.Field("sample", sample);
    json.Field("weight", weight);
}

void DefSoundCuePart::Bind(JsonSerializer& json)
{
    json.Field("volume", volume);
    json.Field("volume_variation", volumeVariation);
    json.Field("pitch", pitch);
    json.Field("pitch_variation", pitchVariation);
    json.Field("delayed_by_part", delayedByPart);
    json.Field("delay", delay);
    json.Field("delay_variation", delayVariation);
    variations.Bind(json, "variations");
    json.Field("playback_mode", playbackMode);
}

void SoundCueDucking::Category::Bind(JsonSerializer& json)
{
    json.Field("volume", volume);
    json.Field("category", category);
}

void SoundCueDucking::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("fade_in_time", fadeInTime);
    json.Field("fade_out_time", fadeOutTime);
    json.List("categories", categories);
}

void DefSoundCue::Bind(JsonSerializer& json)
{
    json.Field("volume", volume);
    json.Field("volume_variation", volumeVariation);
    json.Field("pitch", pitch);
    json.Field("pitch_variation", pitchVariation);
    json.Field("category", category);
    json.Field("throttle_instances", throttleInstances);
    json.Field("throttle", throttle);
    json.Field("min_replay_interval", minReplayInterval);
    json.Field("max_replay_interval", maxReplayInterval);
    json.Field("cuetype", type);
    json.Field("streaming", isStreamed);
    json.Field("soundcue_play_on_stop", playOnStop);
    json.Field("positional", isPositional);
    json.Field("min_distance", minDistance);
    json.Field("max_distance", maxDistance);
    json.Field("fade_in_duration", fadeInDuration);
    json.Field("fade_out_duration", fadeOutDuration);
    json.Field("play_while_gameplay_frozen", playsWhileGameplayFrozen);
    json.Field("play_ignored_when_out_of_view", isIgnoredOutOfView);
    json.Field("is_3d", is3D);
    json.Unused({"parts_editable"});
    // Only a read starts from an empty list; otherwise the parts would be gone before they are
    // bound.
    if (json.IsReading())
        parts.Clear();
    // Opened before the parts are bound, since a part can name another part of this cue in
    // "delayed_by_part".
    const DefScope scope(json.GetReading(), {&parts});
    parts.Bind(json, "parts");
    json.Field("ducking", ducking);
}

// The first entry with the category wins, so a later duplicate has no effect. The result is 1,
// which changes nothing in a product, for a null category, disabled ducking or no match. Parents
// are not searched here; GetVolume asks for each of them.
float DefSoundCue::GetDuckingVolume(const DefSoundCueCategory* wanted) const
{
    if (wanted && ducking.isEnabled)
        for (const SoundCueDucking::Category& entry : ducking.categories)
            if (entry.category == wanted)
                return entry.volume;
    return 1;
}

float DefSoundCue::GetAttenuation(float distance) const
{
    // The line reaches 0 at the minimum distance and 1 at the maximum. With 1000 and 2000 the
    // slope is 0.001, and a distance of 1500 gives 1.5 + 1 - 2 = 0.5. If the maximum isn't larger,
    // a slope of 1 avoids a division by zero and the sound fades over the last unit before the
    // maximum.
    const float slope = maxDistance > minDistance ? 1 / (maxDistance - minDistance) : 1;
    return std::clamp(slope * distance + 1 - slope * maxDistance, 0.0f, 1.0f);
}

void DefMusicTrack::Bind(JsonSerializer& json)
{
    json.Field("music", music);
    json.Field("volume", volume);
    json.Field("fade_in_duration", fadeInDuration);
    json.Field("fade_out_duration", fadeOutDuration);
    json.Field("category", category);
    json.Field("delay", delay);
}

void DefMusicTracksList::BindSettings(JsonSerializer& json)
{
    json.Field("run_volume_perc", runVolumePercent);
    json.Field("dialogue_volume_perc", dialogueVolumePercent);
}
}
