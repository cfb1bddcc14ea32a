#pragma once

#include "engine/audio/SoundPlayer.h"
#include "engine/core/Random.h"
#include "engine/core/Recycled.h"
#include "engine/core/Vector.h"
#include "game/defs/DefSoundCue.h"

#include <unordered_map>

namespace Tavrel
{
// What affects the volumes of all cues and of the music.
struct SoundConditions
{
    Vector2 listener;
    bool isEffectsOn = true;
    bool isMusicOn = true;
    float effectsVolume = 1; // the player's setting
    float musicVolume = 1;
    bool isGameplayPaused = false;
    bool isGameplayFrozen = false;
    DefRef<DefSoundCue> duckingCue; // lowers other categories
    float duckingLevel = 0;         // by how much, 0 to 1
    bool isInRun = false;           // lowers the music
    bool isDialogueOpen = false;    // lowers the music
};

// A playing sound cue. The variation, delay, volume and pitch of its parts are chosen at random.
class SoundCueInstance : public Recycled
{
public:
    // Which variation each part played last, by the part's guid
    using LastVariations = std::unordered_map<Guid, size_t>;

    SoundCueInstance(const DefSoundCue& cue, Vector2 position, LastVariations& lastVariations);

    // Sounds have their own generator, so that they never change a run.
    static Random& GetRandom();

    int GetHandle() const { return handle; } // never 0
    const DefSoundCue* GetCue() const { return cue.Get(); }
    Vector2 GetPosition() const { return position; }
    void SetPosition(Vector2 newPosition) { position = newPosition; }

    void Update(const SoundConditions& conditions, float seconds);
    void Stop() { isStopping = true; } // fades out over the cue's time
    bool IsStopping() const { return isStopping; }
    bool IsFinished() const;

private:
    struct Part
    {
        SmartPtr<SoundPlayer> player;
        int follows; // the part it waits for, or -1
        float delay;
        float volume;
        bool isWaiting = true;
    };

    void AddPart(const DefSoundCuePart& part, LastVariations& lastVariations);
    void StartDueParts(float seconds);
    void UpdateFade(float seconds);
    float GetVolume(const SoundConditions& conditions) const;
    bool IsHeld(const SoundConditions& conditions) const;

    const int handle;
    const DefRef<DefSoundCue> cue; // unset once the content is gone
    Vector2 position;
    const float volume;
    float fade; // 0 to 1
    bool isStopping = false;
    std::vector<Part> parts;
};
}
