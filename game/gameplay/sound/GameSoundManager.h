#pragma once

#include "engine/core/Singleton.h"
#include "game/gameplay/sound/MusicPlayer.h"
#include "game/gameplay/sound/SoundCueInstance.h"

#include <memory>

namespace Tavrel
{
// All sound of the game: plays cues by name or definition, and music. A playing cue is identified by a handle; 0 is
// none.
class GameSoundManager : public OptionalSingleton<GameSoundManager>
{
public:
    GameSoundManager();
    ~GameSoundManager();

    void Update(Vector2 listener, float seconds); // once per frame

    // Cues
    int PlaySound(const AsciiString& name);
    int PlaySoundDef(const DefSoundCue* cue, Vector2 position = {});
    SoundCueInstance* FindSound(int handle);
    void StopSound(int handle);
    void StopAllSounds(bool keepPausable = false); // keepPausable spares those that play while the gameplay is paused
    void PlayEngineSound(const AsciiString& name); // a single sound of the bank
    void FlushSoundCache();

    // Music; MusicPlayer.h says when it changes
    void PlayMusic(const AsciiString& name) { music.Play(name); }
    void PlayMusicDef(const DefMusicTrack* track, float position = 0) { music.Play(track, position); }
    void ContinueMusic(const AsciiString& name) { music.Continue(name); }
    void ContinueMusicDef(const DefMusicTrack* track) { music.Continue(track); }
    void StopMusic() { music.Play(nullptr); }
    void PauseMusic() { music.SetPaused(true); }
    void ResumeMusic() { music.SetPaused(false); }
    float GetMusicPosition() const { return music.GetPosition(); }

    // Set by the rest of the game
    void SetMusicOn(bool isOn) { conditions.isMusicOn = isOn; } // the player's switches
    void SetEffectsOn(bool isOn) { conditions.isEffectsOn = isOn; }
    void SetMusicVolume(float volume) { conditions.musicVolume = volume; } // from 0 to 1
    void SetEffectsVolume(float volume) { conditions.effectsVolume = volume; }
    void SetInRun(bool isIn) { conditions.isInRun = isIn; }
    void SetDialogueOpen(bool isOpen) { conditions.isDialogueOpen = isOpen; }
    void SetGameplayPaused(bool isPaused) { conditions.isGameplayPaused = isPaused; }
    void SetGameplayFrozen(bool isFrozen) { conditions.isGameplayFrozen = isFrozen; }

    // What is heard: 0 while the switch is off, which leaves the volume as it was
    float GetMusicVolume() const { return conditions.isMusicOn ? conditions.musicVolume : 0.0f; }
    float GetEffectsVolume() const { return conditions.isEffectsOn ? conditions.effectsVolume : 0.0f; }
    float GetDuckingLevel() const { return conditions.duckingLevel; }

private:
    bool MayPlay(const DefSoundCue& cue, Vector2 position);
    void UpdateDucking(float seconds);

    std::vector<std::unique_ptr<SoundCueInstance>> cues;
    SoundConditions conditions;
    SoundCueInstance::LastVariations lastVariations;
    std::unordered_map<Guid, double> lastPlays; // of cues, on this clock
    double clock = 0;

    int duckingHandle = 0;
    float duckingPeak = 0; // the level it fades out from

    MusicPlayer music;
};
}
