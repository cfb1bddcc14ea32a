#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// A group of sounds with a common volume. Groups can contain groups.
class DefSoundCueCategory : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    // For cues that duck other sounds: how strongly, from 0 to 1.
    float GetVolume(const DefSoundCue* ducking = nullptr, float amount = 0) const;

    float volume = 1;
    bool playsWhileGameplayPaused = false;
    DefRef<DefSoundCueCategory> parent;

private:
    void BreakCycle();
};

class DefSoundCueVariation : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    AsciiString sample;
    float weight = 1;
};

// Plays one of its variations, after a delay or after another part.
class DefSoundCuePart : public DefRecord
{
public:
    enum class PlaybackMode
    {
        Random,
        Sequential
    };

    void Bind(JsonSerializer& json) override;

    float volume = 1;
    float volumeVariation = 0;
    float pitch = 0;
    float pitchVariation = 0;
    DefRef<DefSoundCuePart> delayedByPart; // another part of the same cue
    float delay = 0;
    float delayVariation = 0;
    DefList<DefSoundCueVariation> variations;
    PlaybackMode playbackMode = PlaybackMode::Random;
};

// Makes other sounds softer while a cue plays.
struct SoundCueDucking
{
    struct Category
    {
        void Bind(JsonSerializer& json);

        float volume = 1;
        DefRef<DefSoundCueCategory> category;
    };
    void Bind(JsonSerializer& json);

    bool isEnabled = false;
    float fadeInTime = 0;
    float fadeOutTime = 0;
    std::vector<Category> categories;
};

// A sound as the game asks for it: with variations, delays and volume.
class DefSoundCue : public DefRecord
{
public:
    enum class Throttle // when too many instances play
    {
        None,
        DontPlay,
        Replace
    };
    enum class Type
    {
        Sfx,
        Music
    };

    void Bind(JsonSerializer& json) override;

    float GetDuckingVolume(const DefSoundCueCategory* category) const;
    float GetAttenuation(float distance) const; // 0: full volume, 1: silent

    float volume = 1;
    float volumeVariation = 0;
    float pitch = 0;
    float pitchVariation = 0;
    DefRef<DefSoundCueCategory> category;
    int throttleInstances = 1;
    Throttle throttle = Throttle::None;
    float minReplayInterval = 0;
    float maxReplayInterval = 0;
    Type type = Type::Sfx;
    bool isStreamed = false;
    DefRef<DefSoundCue> playOnStop;
    bool isPositional = false;
    float minDistance = 1000;
    float maxDistance = 2000;
    float fadeInDuration = 0;
    float fadeOutDuration = 0;
    bool playsWhileGameplayFrozen = true;
    bool isIgnoredOutOfView = false;
    bool is3D = false;
    DefList<DefSoundCuePart> parts;
    SoundCueDucking ducking;
};

class DefMusicTrack : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    AsciiString music; // path in the folder "music"
    float volume = 1;
    float fadeInDuration = 0;
    float fadeOutDuration = 0;
    DefRef<DefSoundCueCategory> category;
    float delay = 0;
};

class DefMusicTracksList : public DefList<DefMusicTrack>
{
public:
    int runVolumePercent = 100; // applies to all music during a run
    int dialogueVolumePercent = 50;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefMusicTrack>
{
    using Type = DefMusicTracksList;
};
}
