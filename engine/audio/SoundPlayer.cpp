#include "engine/audio/SoundPlayer.h"

#include "engine/audio/SoundBank.h"

namespace Tavrel
{
SoundPlayer::~SoundPlayer()
{
    SetAttenuation(nullptr, {});
    Stop();
}

bool SoundPlayer::Load(const AsciiString& name)
{
    Stop();
    const SmartPtr<SoundSource> sound = SoundBank::GetInstance().Load(name);
    if (!sound)
        return false;
    voice = MakeSmart<PannedMixerChannel>(sound);
    if (attenuation)
        ApplyAttenuation(*attenuation);
    return true;
}

bool SoundPlayer::Play()
{
    AudioMixer* const mixer = SoundBank::GetInstance().GetEffectsMixer();
    if (!voice || !mixer)
        return false;
    if (!voice->IsPlaying() && mixer->GetInputCount() >= SoundBank::MaxEffects)
        return false;
    voice->SetStopWhenSilent(false);
    voice->SetVolume(volume); // a fade may have changed it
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

bool SoundPlayer::IsPlaying() const { return voice && voice->IsPlaying(); }

void SoundPlayer::SetVolume(float newVolume)
{
    volume = newVolume;
    if (voice)
        voice->SetVolume(volume);
}

void SoundPlayer::FadeVolume(float from, float to, float seconds)
{
    if (voice)
        voice->FadeVolume(from, to, seconds);
}

void SoundPlayer::SetPitch(float octaves)
{
    if (voice)
        voice->SetPitch(octaves);
}

void SoundPlayer::SetPaused(bool isWanted)
{
    if (voice)
        voice->SetPaused(isWanted);
}

void SoundPlayer::SetAttenuation(const SmartPtr<SoundAttenuation>& newAttenuation,
                                 const SoundAttenuation::Position& newPosition)
{
    position = newPosition;
    const Delegate<void(SoundAttenuation&)> listener(this, &SoundPlayer::ApplyAttenuation);
    if (attenuation != newAttenuation)
    {
        if (attenuation)
            attenuation->changed.Remove(listener);
        attenuation = newAttenuation;
        if (attenuation)
            attenuation->changed.Add(listener);
        else if (voice)
            voice->SetPanGain(0.0f, 1.0f);
    }
    if (attenuation)
        ApplyAttenuation(*attenuation);
}

void SoundPlayer::ApplyAttenuation(SoundAttenuation& source)
{
    const SoundAttenuation::Result result = source.Compute(position);
    if (voice)
        voice->SetPanGain(result.pan, result.gain);
}
}
