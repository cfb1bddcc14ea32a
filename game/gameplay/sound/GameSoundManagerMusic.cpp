/*
 * Moves the game from one music track to another through SoundBank, in stages. A request is only
 * stored at first; UpdateMusicRequest lets its delay run out and passes it to SwitchMusic, which
 * starts the track at once or lets the present one fade out before it. UpdateMusicFade shifts the
 * level and starts the next track when an outgoing one reaches zero. The position of a replaced
 * track is kept by guid, so that ContinueMusic can pick it up there.
 */
#include "engine/audio/SoundBank.h"
#include "engine/core/Log.h"
#include "game/gameplay/sound/GameSoundManager.h"

#include <algorithm>

namespace Tavrel
{
void GameSoundManager::PlayMusic(const AsciiString& name)
{
    if (const DefMusicTrack* track = GetDefs<DefMusicTrack>().FindById(name))
        PlayMusicDef(track);
    else
        LogOnce("json/musictracks.json: no track \"{0}\", which the game plays", name);
}

void GameSoundManager::ContinueMusic(const AsciiString& name)
{
    const DefMusicTrack* track = GetDefs<DefMusicTrack>().FindById(name);
    // A track that was never replaced has no entry and goes through PlayMusic from its beginning;
    // so does an unknown name, which gets logged there.
    const auto left = track ? leftAt.find(track->GetGuid()) : leftAt.end();
    if (left != leftAt.end())
        PlayMusicDef(track, left->second);
    else
        PlayMusic(name);
}

void GameSoundManager::PlayMusicDef(const DefMusicTrack* track, float position)
{
    // Compares with where the music is heading, not with what is heard. Repeating a waiting
    // request therefore doesn't restart its delay, while asking for the track that is fading out
    // is a real change.
    if (track == GetRequestedMusic())
        return;
    isMusicRequested = true;
    requestedMusic = track;
    requestAge = 0;
    startPosition = position;
}

// The music after all pending changes
const DefMusicTrack* GameSoundManager::GetRequestedMusic() const
{
    return isMusicRequested ? requestedMusic.Get() : musicFade == MusicFade::Out ? nextMusic.Get() : music.Get();
}

float GameSoundManager::GetMusicPosition() const
{
    const SoundBank& bank = SoundBank::GetInstance();
    return bank.IsMusicPlaying() ? bank.GetMusicPosition() : 0;
}

void GameSoundManager::UpdateMusicRequest(float seconds)
{
    if (!isMusicRequested)
        return;
    // A request for silence has no delay. The age is tested before it grows: with a delay of 0.5
    // and steps of 0.2, the fourth call switches.
    if (requestedMusic && requestAge < requestedMusic->delay)
    {
        requestAge += seconds;
        return;
    }
    isMusicRequested = false;
    SwitchMusic();
}

void GameSoundManager::SwitchMusic()
{
    nextMusic = requestedMusic;
    requestedMusic = nullptr;
    if (nextMusic == music) // it was about to fade out, and continues now
    {
        // The fade turns round at the level it has reached and keeps its rate, so there is no jump
        // in volume.
        musicFade = musicFade == MusicFade::Out ? MusicFade::In : musicFade;
        return;
    }
    if (!music || music->fadeOutDuration <= 0)
        return StartNextMusic();
    musicFade = MusicFade::Out;
    // Dividing the present level, not 1, makes the fade last its full duration from anywhere:
    // level 0.5 over 2 seconds falls by 0.25 per second.
    musicFadeRate = musicLevel / music->fadeOutDuration;
}

void GameSoundManager::StartNextMusic()
{
    SoundBank& bank = SoundBank::GetInstance();
    // Has to come before StopMusic, because the position reads as 0 when nothing plays.
    if (music)
        leftAt[music->GetGuid()] = GetMusicPosition();
    bank.StopMusic();
    music = nextMusic;
    nextMusic = nullptr;
    musicFade = MusicFade::Steady;
    musicLevel = 1;
    if (!music)
        return;
    if (music->fadeInDuration > 0)
    {
        musicFade = MusicFade::In;
        musicFadeRate = 1 / music->fadeInDuration;
        musicLevel = 0;
    }
    bank.PlayMusic(AsciiString("music/") + music->music, {.position = startPosition, .volume = 0});
    startPosition = 0;
    ApplyMusicVolume(); // starts from silence, never too loud
    ApplyMusicPause();
}

void GameSoundManager::UpdateMusicFade(float seconds)
{
    if (musicFade == MusicFade::Steady)
        return;
    const float step = musicFadeRate * seconds;
    musicLevel = std::clamp(musicLevel + (musicFade == MusicFade::In ? step : -step), 0.0f, 1.0f);
    if (musicFade == MusicFade::In && musicLevel >= 1)
        musicFade = MusicFade::Steady;
    else if (musicFade == MusicFade::Out && musicLevel <= 0)
        StartNextMusic();
}

void GameSoundManager::ApplyMusicVolume()
{
    float volume = conditions.isMusicOn ? musicLevel * conditions.musicVolume : 0;
    if (music)
        volume *= music->volume;
    if (music && music->category)
        volume *= music->category->GetVolume(conditions.duckingCue.Get(), conditions.duckingLevel);
    const DefMusicTracksList& tracks = GetDefs<DefMusicTrack>();
    // A run takes precedence over an open dialogue. The clamp below means that these percentages
    // can lower the music but never raise it.
    const int percent = isInRun ? tracks.runVolumePercent : isDialogueOpen ? tracks.dialogueVolumePercent : 100;
    SoundBank::GetInstance().SetMusicVolume(volume * std::clamp(float(percent) / 100, 0.0f, 1.0f));
}

void GameSoundManager::ApplyMusicPause()
{
    if (isMusicPauseRequested)
        SoundBank::GetInstance().PauseMusic();
    else
        SoundBank::GetInstance().ResumeMusic();
}
}
