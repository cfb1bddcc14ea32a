/*
 * Plays one sound cue, made of parts with a SoundPlayer each. The constructor settles what is
 * random, such as sample, pitch, delay and volume, so these stay the same for the life of the
 * instance. Update then moves the fade, sets volume, pan and gain for the parts and starts those
 * that are due. Stop only sets a flag: later updates fade the cue out, after which IsFinished
 * reports true.
 */
#include "game/gameplay/sound/SoundCueInstance.h"

#include "engine/audio/SoundBank.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float WidestPan = 1.0f;     // radians
constexpr float WidestDistance = 300; // sideways distance at which a sound is panned fully

int nextHandle = 0;

// The spread is the full width, centred on the value: for 1 and 0.2, a draw of 0 gives 0.9 and a
// draw of 1 gives 1.1.
float Vary(float value, float spread) { return value + spread * (SoundCueInstance::GetRandom().NextFloat() - 0.5f); }

// By weight. Variations without weight are chosen only if there is no other.
size_t DrawVariation(const DefList<DefSoundCueVariation>& variations)
{
    float total = 0;
    for (const DefSoundCueVariation& variation : variations)
        total += std::max(variation.weight, 0.0f);
    // Walks along the weights until the drawn amount is used up. With weights 1 and 3, a draw of
    // 0.5 gives 2; the first takes 1 off, and the remaining 1 falls within the second.
    float rest = total * SoundCueInstance::GetRandom().NextFloat();
    for (size_t i = 0; i < variations.GetCount(); ++i)
    {
        const float weight = std::max(variations[i].weight, 0.0f);
        if (rest <= weight && (weight > 0 || total == 0))
            return i;
        rest -= weight;
    }
    // Reached when rounding leaves a little over after the last weight. The list must not be
    // empty, which AddPart checks beforehand.
    return variations.GetCount() - 1;
}
}

Random& SoundCueInstance::GetRandom()
{
    static Random generator;
    return generator;
}

SoundCueInstance::SoundCueInstance(const DefSoundCue& def, Vector2 place, LastVariations& lastVariations)
    : handle(++nextHandle), cue(&def), position(place), volume(Vary(def.volume, def.volumeVariation)),
      fade(def.fadeInDuration > 0 ? 0.0f : 1.0f)
{
    for (const DefSoundCuePart& part : def.parts)
        AddPart(part, lastVariations);
}

void SoundCueInstance::AddPart(const DefSoundCuePart& part, LastVariations& lastVariations)
{
    // A part without variations still gets a player and a place in the list, since parts refer to
    // each other by their index in the cue.
    const SmartPtr<SoundPlayer> player = MakeSmart<SoundPlayer>();
    if (const size_t count = part.variations.GetCount())
    {
        const auto last = lastVariations.find(part.GetGuid());
        // Sequential parts go round: after index 2 of 3 comes (2 + 1) % 3 = 0. The memory belongs
        // to the caller, so the sequence goes on across instances of the cue.
        const size_t following = last == lastVariations.end() ? 0 : (last->second + 1) % count;
        const bool isRandom = part.playbackMode == DefSoundCuePart::PlaybackMode::Random;
        const size_t variation = isRandom ? DrawVariation(part.variations) : following;
        lastVariations[part.GetGuid()] = variation;

        const AsciiString& sample = part.variations[variation].sample;
        if (cue->isStreamed)
            SoundBank::GetInstance().Preload(sample, true);
        player->Load(sample);
        player->SetPitch(
            std::clamp(Vary(cue->pitch, cue->pitchVariation) + Vary(part.pitch, part.pitchVariation), -2.0f, 2.0f));
    }
    parts.push_back({player, cue->parts.IndexOf(part.delayedByPart.Get()),
                     std::max(Vary(part.delay, part.delayVariation), 0.0f), Vary(part.volume, part.volumeVariation)});
}

void SoundCueInstance::Update(const SoundConditions& conditions, float seconds)
{
    // Once the definition is gone, the cue counts as stopping; UpdateFade then uses no duration
    // and silences it in one step.
    if (!cue)
        isStopping = true;
    const bool isHeld = IsHeld(conditions);
    if (!isHeld)
        UpdateFade(seconds);
    const float common = cue ? GetVolume(conditions) : 0;
    const bool isPlaced = cue && (cue->isPositional || cue->is3D);
    const Vector2 distance = position - conditions.listener;
    // Only the sideways distance pans: 150 to the right of the listener gives half of the widest
    // pan, and 300 or more all of it.
    const float pan = isPlaced ? WidestPan * std::clamp(distance.x / WidestDistance, -1.0f, 1.0f) : 0;
    const float gain = isPlaced ? 1 - cue->GetAttenuation(distance.Length()) : 1;
    for (const Part& part : parts)
    {
        part.player->SetVolume(common * part.volume);
        part.player->SetPanGain(pan, gain);
        part.player->SetPaused(isHeld);
    }
    // A held cue advances neither its fade nor its delays, so it goes on where it was.
    if (!isHeld)
        StartDueParts(seconds);
}

void SoundCueInstance::UpdateFade(float seconds)
{
    const float duration = !cue ? 0 : isStopping ? cue->fadeOutDuration : cue->fadeInDuration;
    const float step = duration > 0 ? seconds / duration : 1;
    fade = std::clamp(fade + (isStopping ? -step : step), 0.0f, 1.0f);
}

void SoundCueInstance::StartDueParts(float seconds)
{
    for (Part& part : parts)
    {
        if (!part.isWaiting || isStopping)
            continue;
        // A part that follows another doesn't count down its delay until that one has started and
        // ended. A reference to itself is ignored, or it would wait forever.
        if (part.follows >= 0 && part.follows < int(parts.size()))
        {
            const Part& before = parts[size_t(part.follows)];
            if (&before != &part && (before.isWaiting || before.player->IsPlaying()))
                continue;
        }
        // Tested before the time is taken off: a delay of 0.25 with steps of 0.1 starts in the
        // fourth update.
        if (part.delay <= 0)
        {
            part.isWaiting = false;
            part.player->Play();
        }
        part.delay -= seconds;
    }
}

float SoundCueInstance::GetVolume(const SoundConditions& conditions) const
{
    const bool isMusic = cue->type == DefSoundCue::Type::Music;
    const bool isOn = isMusic ? conditions.isMusicOn : conditions.isEffectsOn;
    const float wanted = isMusic ? conditions.musicVolume : conditions.effectsVolume;
    const float category =
        cue->category ? cue->category->GetVolume(conditions.duckingCue.Get(), conditions.duckingLevel) : 1;
    return isOn ? wanted * volume * fade * category : 0;
}

// Whether the cue is paused.
bool SoundCueInstance::IsHeld(const SoundConditions& conditions) const
{
    if (!cue)
        return false;
    // A cue without a category counts as part of gameplay and is held with it.
    const bool isOfGameplay = !cue->category || !cue->category->playsWhileGameplayPaused;
    return (conditions.isGameplayPaused && isOfGameplay) ||
           (conditions.isGameplayFrozen && !cue->playsWhileGameplayFrozen);
}

bool SoundCueInstance::IsFinished() const
{
    if (isStopping && fade <= 0)
        return true;
    // Parts still waiting keep a cue alive unless it is stopping, because StartDueParts no longer
    // starts them then.
    return std::none_of(parts.begin(), parts.end(),
                        [&](const Part& part) { return (part.isWaiting && !isStopping) || part.player->IsPlaying(); });
}
}
