#pragma once

#include "engine/core/Singleton.h"
#include "game/gameplay/sound/SoundCueInstance.h"

#include <memory>

namespace Tavrel
{
// All sound of the game: menus, the run and scripts play cues by name or definition, and ask for music. A cue is known
// by a handle, 0 stands for none.
class GameSoundManager : public OptionalSingleton<GameSoundManager>
{
public:
    GameSoundManager();
    ~GameSoundManager();

    void Update(Vector2 listener, float seconds); // once a frame

    // Cues
    int PlaySound(const AsciiString& name);
    int PlaySoundDef(const DefSoundCue* cue, Vector2 position = {});
    SoundCueInstance* FindSound(int handle);
    void StopSound(int handle);
    void StopAllSounds(bool keepPausable = false); // at once; keeps those that play while the gameplay is paused
    void PlayEngineSound(const AsciiString& name); // a sound of the bank, once
    void PreloadCue(const DefSoundCue* cue);
    void FlushSoundCache();

    // Music. The last request counts; nothing changes when it asks for what plays.
    void PlayMusic(const AsciiString& name);
    void PlayMusicDef(const DefMusicTrack* track, float position = 0); // none: silence
    void StopMusic() { PlayMusicDef(nullptr); }
    void PauseMusic() { isMusicPauseRequested = true; }
    void ResumeMusic() { isMusicPauseRequested = false; }
    float GetMusicPosition() const;

    // What the rest of the game tells
    void SetMusicOn(bool isOn) { conditions.isMusicOn = isOn; } // the player's switches
    void SetEffectsOn(bool isOn) { conditions.isEffectsOn = isOn; }
    void SetMusicVolume(float volume) { conditions.musicVolume = volume; } // from 0 to 1
    void SetEffectsVolume(float volume) { conditions.effectsVolume = volume; }
    void SetInRun(bool isIn) { isInRun = isIn; }
    void SetDialogueOpen(bool isOpen) { isDialogueOpen = isOpen; }
    void SetGameplayPaused(bool isPaused) { conditions.isGameplayPaused = isPaused; }
    void SetGameplayFrozen(bool isFrozen) { conditions.isGameplayFrozen = isFrozen; }
    void SetSilenced(bool isIt) { isSilenced = isIt; }                 // no music and no engine sounds
    void SetLaboratoryActive(bool isIt) { isLaboratoryActive = isIt; } // the 3D scene has the sound for itself

    bool IsMusicOn() const { return conditions.isMusicOn; }
    float GetMusicVolume() const { return conditions.isMusicOn ? conditions.musicVolume : 0.0f; }
    float GetEffectsVolume() const { return conditions.isEffectsOn ? conditions.effectsVolume : 0.0f; }
    float GetDuckingLevel() const { return conditions.duckingLevel; }

private:
    enum class MusicFade
    {
        In,
        Out,
        Steady
    };

    bool MayPlay(const DefSoundCue& cue, Vector2 position);
    void UpdateDucking(float seconds);

    const DefMusicTrack* GetRequestedMusic() const;
    void UpdateMusicRequest(float seconds);
    void SwitchMusic();
    void StartNextMusic();
    void UpdateMusicFade(float seconds);
    void ApplyMusicVolume();
    void ApplyMusicPause();

    std::vector<std::unique_ptr<SoundCueInstance>> cues;
    SoundConditions conditions;
    SoundCueInstance::LastVariations lastVariations;
    std::unordered_map<Guid, double> lastPlays; // of cues, on this clock
    double clock = 0;

    int duckingHandle = 0;
    float duckingPeak = 0; // the level from which it fades out

    DefRef<DefMusicTrack> music;
    DefRef<DefMusicTrack> nextMusic; // starts when the one that plays has faded out
    MusicFade musicFade = MusicFade::Steady;
    float musicFadeRate = 0; // of the level, a second
    float musicLevel = 1;
    bool isMusicRequested = false; // a change waits for its delay
    DefRef<DefMusicTrack> requestedMusic;
    float requestAge = 0;
    float startPosition = 0; // of the next track
    bool isMusicPauseRequested = false;

    bool isInRun = false;
    bool isDialogueOpen = false;
    bool isSilenced = false;
    bool isLaboratoryActive = false;
};
}
