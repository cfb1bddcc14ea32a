#pragma once

#include "engine/audio/MixerChannel.h"
#include "engine/audio/SoundAttenuation.h"
#include "engine/audio/SoundSource.h"

namespace Tavrel
{
// Plays one sound of the sound bank, and keeps hold of it: it can be stopped, faded, and moved about. Letting go of the
// player stops its sound. Used by the main thread.
class SoundPlayer : public RefCountedBase
{
public:
    ~SoundPlayer() override;

    bool Load(const AsciiString& name); // instead of the sound it had; false when there is none
    bool Play();                        // from the start; false when too many sounds play already
    bool Play(const AsciiString& name) { return Load(name) && Play(); }
    void FadeOut(float seconds); // then it stops
    void Stop();                 // and lets go of the sound
    bool IsPlaying() const;

    void SetVolume(float volume);
    void FadeVolume(float from, float to, float seconds);
    void SetPitch(float octaves);
    void SetPaused(bool isWanted);

    // From then on its volume and place follow the position; without an attenuation it plays from everywhere.
    void SetAttenuation(const SmartPtr<SoundAttenuation>& newAttenuation,
                        const SoundAttenuation::Position& newPosition);

private:
    void ApplyAttenuation(SoundAttenuation& source);

    SmartPtr<PannedMixerChannel> voice; // none without a sound
    float volume = 1.0f;
    SmartPtr<SoundAttenuation> attenuation;
    SoundAttenuation::Position position;
};
}
