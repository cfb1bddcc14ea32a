#pragma once

#include "engine/audio/OpenALMixerOut.h"
#include "engine/audio/SoundCache.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/WorkerPool.h"

#include <optional>

namespace Tavrel
{
// All sound of the program: effects by name, and one piece of music at a time. Main thread only, except for preloading.
class SoundBank
{
public:
    static constexpr size_t MaxEffects = 32; // at the same time; others aren't played

    static SoundBank& GetInstance();

    void Init(uint32_t sampleRate = 44100); // loads the effects listed in "sfx/info.txt"
    void Shutdown();

    // Effects: "sound/NAME.ogg"
    void Preload(const AsciiString& name, bool isStreamed = false);
    void Unload(const AsciiString& name);
    void UnloadUnused(); // those that neither play nor are kept by others
    SmartPtr<SoundSource> Load(const AsciiString& name);
    void PlayOneShot(const AsciiString& name, float pitchOctaves = 0.0f);
    void PauseEffects();
    void ResumeEffects();
    AudioMixer* GetEffectsMixer() const { return effectsMixer.Get(); } // null before Init

    // Effects that screens play and stop by name
    bool PlayUISound(const AsciiString& name);           // false if there is no such sound
    void StopUISound(const AsciiString& name, bool all); // stops the first one of that name, or all of them

    // Music: "NAME.ogg", with its folder
    struct MusicStart
    {
        float crossfade = 0.0f;     // in seconds; 0: no cross-fade
        float position = 0.0f;      // seconds
        bool keepsPosition = false; // starts at the position of the old piece
        float volume = 1.0f;
    };
    void PlayMusic(const AsciiString& name, const MusicStart& start);
    void PlayMusic(const AsciiString& name) { PlayMusic(name, MusicStart()); }
    void StopMusic();
    void PauseMusic();
    void ResumeMusic();
    void SetMusicVolume(float volume); // from 0 to 1
    void SetMusicMasterFactor(float factor);
    float GetMusicPosition() const; // seconds
    bool IsMusicPlaying() const;

    struct Info
    {
        uint32_t sampleRate;
        uint32_t length; // frames
        uint32_t channelCount;
    };
    std::optional<Info> GetSoundInfo(const AsciiString& name) const;
    std::optional<Info> GetMusicInfo(const AsciiString& name) const;

    void PauseOutput();
    void ResumeOutput();

private:
    struct UISound
    {
        AsciiString name;
        SmartPtr<SoundPlayer> player;
    };

    SoundBank() = default;
    ~SoundBank() { Shutdown(); }
    void PreloadListed();
    void ConnectMusic();
    void ApplyMusicVolume();

    SmartPtr<OpenALMixerOut> output;
    std::unique_ptr<SoundCache> cache;
    SmartPtr<PoolTask> preloading; // loads the listed effects into the cache
    SmartPtr<AudioMixer> effectsMixer;
    SmartPtr<MixerChannel> effectsChannel;
    std::vector<UISound> uiSounds;   // reused after they have ended
    SmartPtr<AudioMixer> pieceMixer; // plays the current piece and older ones that are fading out
    SmartPtr<MixerChannel> musicChannel;
    SmartPtr<MixerChannel> piece;
    float musicVolume = 1.0f;
    float musicMasterFactor = 1.0f;
};
}
