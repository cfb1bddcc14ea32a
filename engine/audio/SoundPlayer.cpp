/*
 * Wraps one mixer channel: Load builds it around a source from the sound bank, Play adds it to the
 * effects mixer, and the other calls act on it if there is one.
 */
#include "engine/audio/SoundPlayer.h"

#include "engine/audio/SoundBank.h"

namespace Tavrel
{
bool SoundPlayer::Load(const AsciiString& name)
{
    // Even a failed load ends the old sound.
    Stop();
    const SmartPtr<SoundSource> sound = SoundBank::GetInstance().Load(name);
    if (!sound)
        return false;
    voice = MakeSmart<PannedMixerChannel>(sound);
    volume = 1.0f;
    return true;
}

bool SoundPlayer::Play()
{
    AudioMixer* const mixer = SoundBank::GetInstance().GetEffectsMixer();
    if (!voice || !mixer)
        return false;
    // A voice that is still playing may restart even when the mixer already has 32 inputs.
    if (!voice->IsPlaying() && mixer->GetInputCount() >= SoundBank::MaxEffects)
        return false;
    voice->SetStopWhenSilent(false);
    voice->SetVolume(volume); // a fade may have changed the volume
    voice->Rewind();
    mixer->AddInput(voice);
    return true;
}

void SoundPlayer::FadeOut(float seconds)
{
    AudioMixer* const mixer = SoundBank::GetInstance().GetEffectsMixer();
    if (!voice || !mixer)
        return;
    if (seconds > 0.0f)
    {
        // The voice stays loaded, so Play can start it again later.
        voice->SetStopWhenSilent(true);
        voice->FadeTo(0.0f, seconds);
    }
    else
        mixer->RemoveInput(voice);
}

void SoundPlayer::Stop()
{
    FadeOut(0.0f);
    voice.Reset();
}

void SoundPlayer::SetVolume(float newVolume)
{
    volume = newVolume;
    if (voice)
        voice->SetVolume(volume);
}

void SoundPlayer::SetPitch(float octaves)
{
    // Kept in the voice alone, so the next Load drops it.
    if (voice)
        voice->SetPitch(octaves);
}

void SoundPlayer::SetPanGain(float pan, float gain)
{
    if (voice)
        voice->SetPanGain(pan, gain);
}

void SoundPlayer::SetPaused(bool isWanted)
{
    if (voice)
        voice->SetPaused(isWanted);
}
}
