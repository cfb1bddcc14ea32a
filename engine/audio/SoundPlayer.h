#pragma once

#include "engine/audio/MixerChannel.h"
#include "engine/audio/SoundSource.h"

namespace Tavrel
{
// Plays a sound from the sound bank and controls it: stops, fades or moves it. Destroying the player stops the sound.
// Main thread only.
class SoundPlayer : public RefCountedBase
{
public:
    ~SoundPlayer() override { Stop(); }

    bool Load(const AsciiString& name); // replaces the current sound; false if there is no such sound
    bool Play();                        // from the start; false if too many sounds are playing
    bool Play(const AsciiString& name) { return Load(name) && Play(); }
    void FadeOut(float seconds); // stops at the end
    void Stop();                 // also releases the sound
    bool IsPlaying() const { return voice && voice->IsPlaying(); }

    // These apply to the loaded sound.
    void SetVolume(float newVolume);
    void SetPitch(float octaves);
    void SetPanGain(float pan, float gain); // position between the speakers, see PannedMixerChannel
    void SetPaused(bool isWanted);

private:
    SmartPtr<PannedMixerChannel> voice; // null if no sound is loaded
    float volume = 1.0f;
};
}
