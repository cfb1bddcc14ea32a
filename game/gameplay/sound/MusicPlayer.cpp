/*
 * Drives the music as a small state machine with one waiting request, one current track and one
 * that follows it. Play and Continue only fill the waiting slot; the change itself happens in
 * Update, which handles request, fade, volume and pause in that order. Fades act on a level
 * between 0 and 1, and ApplyVolume multiplies it with the settings, the track's own volume and
 * ducking.
 */
#include "game/gameplay/sound/MusicPlayer.h"

#include "engine/audio/SoundBank.h"
#include "engine/core/Log.h"
#include "game/gameplay/sound/SoundCueInstance.h"

#include <algorithm>

namespace Tavrel
{
void MusicPlayer::Play(const AsciiString& name)
{
    if (const DefMusicTrack* track = GetDefs<DefMusicTrack>().FindById(name))
        Play(track);
    else
        LogOnce("json/musictracks.json: no track \"{0}\", which the game plays", name);
}

void MusicPlayer::Continue(const AsciiString& name)
{
    if (const DefMusicTrack* track = GetDefs<DefMusicTrack>().FindById(name))
        Continue(track);
    else
        Play(name);
}

void MusicPlayer::Continue(const DefMusicTrack* track)
{
    // Null means silence and has no stored position. A track without an entry starts from 0.
    const auto left = track ? leftAt.find(track->GetGuid()) : leftAt.end();
    Play(track, left == leftAt.end() ? 0 : left->second);
}

void MusicPlayer::Play(const DefMusicTrack* track, float position)
{
    if (track == GetLastRequest())
        return;
    waiting = track;
    waitingTime = 0;
    startPosition = position;
}

// The music after all pending changes
const DefMusicTrack* MusicPlayer::GetLastRequest() const
{
    // The optional tells two cases apart: empty means no request, while a null reference inside it
    // is a request for silence. During a fade-out the answer is the track that follows, which may
    // also be null.
    return waiting ? waiting->Get() : fade == Fade::Out ? next.Get() : current.Get();
}

float MusicPlayer::GetPosition() const
{
    const SoundBank& bank = SoundBank::GetInstance();
    return bank.IsMusicPlaying() ? bank.GetMusicPosition() : 0;
}

void MusicPlayer::Update(const SoundConditions& conditions, float seconds)
{
    // The order matters: a track started by the request or the fade begins at volume 0 and gets
    // its real volume and pause state within the same update.
    UpdateRequest(seconds);
    UpdateFade(seconds);
    ApplyVolume(conditions);
    ApplyPause();
}

void MusicPlayer::UpdateRequest(float seconds)
{
    if (!waiting)
        return;
    // Time counts only while a track with a delay is waiting. Silence, or a delay of 0, switches
    // in the first update after the request.
    if (const DefMusicTrack* track = waiting->Get(); track && waitingTime < track->delay)
        waitingTime += seconds;
    else
        Switch();
}

void MusicPlayer::Switch()
{
    // Needs a filled slot, which UpdateRequest has checked. The value is copied before the reset
    // empties it.
    next = *waiting;
    waiting.reset();
    if (next == current) // it was about to fade out, and continues now
    {
        fade = fade == Fade::Out ? Fade::In : fade;
        return;
    }
    if (!current || current->fadeOutDuration <= 0)
        return StartNext();
    fade = Fade::Out;
    // Reaches zero after the whole fade-out time even if a fade-in was cut short: from level 0.6
    // over 3 seconds the rate is 0.2.
    fadeRate = level / current->fadeOutDuration;
}

void MusicPlayer::StartNext()
{
    SoundBank& bank = SoundBank::GetInstance();
    if (current)
        leftAt[current->GetGuid()] = GetPosition();
    bank.StopMusic();
    // With nothing to follow, the player ends up silent, steady and at level 1, so a later request
    // finds no fade in progress.
    current = next;
    next = nullptr;
    fade = Fade::Steady;
    level = 1;
    if (!current)
        return;
    if (current->fadeInDuration > 0)
    {
        fade = Fade::In;
        fadeRate = 1 / current->fadeInDuration;
        level = 0;
    }
    // Silent until this update sets the volume
    bank.PlayMusic(AsciiString("music/") + current->music, {.position = startPosition, .volume = 0});
    startPosition = 0;
}

void MusicPlayer::UpdateFade(float seconds)
{
    if (fade == Fade::Steady)
        return;
    const float step = fadeRate * seconds;
    // The clamp makes the level land exactly on 0 or 1, where the tests below end the fade.
    level = std::clamp(level + (fade == Fade::In ? step : -step), 0.0f, 1.0f);
    if (fade == Fade::In && level >= 1)
        fade = Fade::Steady;
    else if (fade == Fade::Out && level <= 0)
        StartNext();
}

void MusicPlayer::ApplyVolume(const SoundConditions& conditions) const
{
    float volume = conditions.isMusicOn ? level * conditions.musicVolume : 0;
    if (current)
        volume *= current->volume;
    if (current && current->category)
        volume *= current->category->GetVolume(conditions.duckingCue.Get(), conditions.duckingLevel);
    const DefMusicTracksList& tracks = GetDefs<DefMusicTrack>();
    // Being in a run outweighs a dialogue. A value of 40 gives a factor of 0.4, and values above
    // 100 count as 100.
    const int percent = conditions.isInRun          ? tracks.runVolumePercent
                        : conditions.isDialogueOpen ? tracks.dialogueVolumePercent
                                                    : 100;
    SoundBank::GetInstance().SetMusicVolume(volume * std::clamp(float(percent) / 100, 0.0f, 1.0f));
}

void MusicPlayer::ApplyPause() const
{
    if (isPaused)
        SoundBank::GetInstance().PauseMusic();
    else
        SoundBank::GetInstance().ResumeMusic();
}
}
