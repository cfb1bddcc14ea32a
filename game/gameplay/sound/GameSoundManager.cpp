/*
 * Starts, limits and ends the playing cues, and lowers other sound through a ducking level.
 * PlaySoundDef asks MayPlay, then adds an instance to the list, which owns it until it finishes,
 * is replaced or is cleared. Update must run each frame: it advances the clock that replay
 * intervals are measured on and passes the shared conditions to cues and music.
 */
#include "game/gameplay/sound/GameSoundManager.h"

#include "engine/audio/SoundBank.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace Tavrel
{
GameSoundManager::GameSoundManager() { SoundBank::GetInstance().Init(); }

GameSoundManager::~GameSoundManager()
{
    // Members are destroyed only after this body, so the cues are cleared by hand while the bank
    // is still up.
    cues.clear();
    SoundBank::GetInstance().Shutdown();
}

void GameSoundManager::Update(Vector2 listener, float seconds)
{
    clock += seconds;
    conditions.listener = listener;
    // Comes before the cues and music so that they get this frame's level.
    UpdateDucking(seconds);
    for (const std::unique_ptr<SoundCueInstance>& cue : cues)
        cue->Update(conditions, seconds);
    std::erase_if(cues, [](const auto& cue) { return cue->IsFinished(); });
    music.Update(conditions, seconds);
}

int GameSoundManager::PlaySound(const AsciiString& name)
{
    const DefSoundCue* cue = GetDefs<DefSoundCue>().FindById(name);
    if (!cue)
        LogOnce("json/soundcues.json: no cue \"{0}\", which the game plays", name);
    return PlaySoundDef(cue);
}

int GameSoundManager::PlaySoundDef(const DefSoundCue* cue, Vector2 position)
{
    if (!cue || !MayPlay(*cue, position))
        return 0;
    // Noted only for cues that do play, so refused attempts do not prolong the wait.
    lastPlays[cue->GetGuid()] = clock;
    cues.push_back(std::make_unique<SoundCueInstance>(*cue, position, lastVariations));
    SoundCueInstance& started = *cues.back();
    started.Update(conditions, 0);
    if (cue->ducking.isEnabled)
    {
        conditions.duckingCue = cue;
        duckingHandle = started.GetHandle();
    }
    return started.GetHandle();
}

// Call it only when about to play: with Replace it removes the oldest instance to make room.
bool GameSoundManager::MayPlay(const DefSoundCue& cue, Vector2 position)
{
    if (cue.isIgnoredOutOfView && cue.GetAttenuation((position - conditions.listener).Length()) >= 1)
        return false;
    const auto last = lastPlays.find(cue.GetGuid());
    // Keeps the range valid if the maximum is below the minimum: 0.2 and 0 give exactly 0.2.
    const float longest = std::max(cue.minReplayInterval, cue.maxReplayInterval);
    const float interval = SoundCueInstance::GetRandom().NextBetween(cue.minReplayInterval, longest);
    if (last != lastPlays.end() && clock - last->second < interval)
        return false;
    if (cue.throttle == DefSoundCue::Throttle::None)
        return true;

    const auto isSame = [&](const auto& playing) { return playing->GetCue() == &cue && !playing->IsStopping(); };
    if (std::count_if(cues.begin(), cues.end(), isSame) < cue.throttleInstances)
        return true;
    // New cues are appended, so the first match is the oldest. There is none if the limit is 0,
    // and the cue is refused then.
    const auto oldest = std::find_if(cues.begin(), cues.end(), isSame);
    if (cue.throttle != DefSoundCue::Throttle::Replace || oldest == cues.end())
        return false;
    cues.erase(oldest);
    return true;
}

SoundCueInstance* GameSoundManager::FindSound(int handle)
{
    const auto found =
        std::find_if(cues.begin(), cues.end(), [&](const auto& cue) { return cue->GetHandle() == handle; });
    return found == cues.end() ? nullptr : found->get();
}

void GameSoundManager::StopSound(int handle)
{
    SoundCueInstance* const cue = FindSound(handle);
    // A cue that is already stopping is left alone, or its playOnStop cue would start twice.
    if (!cue || cue->IsStopping())
        return;
    cue->Stop();
    if (cue->GetCue())
        PlaySoundDef(cue->GetCue()->playOnStop.Get(), cue->GetPosition());
}

void GameSoundManager::StopAllSounds(bool keepPausable)
{
    // Removes the cues at once, without their playOnStop cues. Those without a category are not
    // spared.
    std::erase_if(cues,
                  [&](const auto& playing)
                  {
                      const DefSoundCue* cue = playing->GetCue();
                      return !(keepPausable && cue && cue->category && cue->category->playsWhileGameplayPaused);
                  });
}

void GameSoundManager::PlayEngineSound(const AsciiString& name)
{
    // The volume only decides whether it plays; it is not passed on.
    if (GetEffectsVolume() > 0)
        SoundBank::GetInstance().PlayOneShot(name);
}

void GameSoundManager::FlushSoundCache() { SoundBank::GetInstance().UnloadUnused(); }

// The ducking level rises to 1 while a ducking cue plays, and falls after it.
void GameSoundManager::UpdateDucking(float seconds)
{
    const DefSoundCue* cue = conditions.duckingCue.Get();
    float& level = conditions.duckingLevel;
    if (!cue)
    {
        level = 0;
        return;
    }
    if (FindSound(duckingHandle))
    {
        const float duration = cue->ducking.fadeInTime;
        level = duration > 0 ? std::min(level + seconds / duration, 1.0f) : 1.0f;
        // Remembered so that the fade-out takes its full time from any level: from 0.4 over 2
        // seconds, a step of 0.5 seconds takes off 0.1.
        duckingPeak = level;
        return;
    }
    const float duration = cue->ducking.fadeOutTime;
    level = duration > 0 ? std::max(level - duckingPeak * seconds / duration, 0.0f) : 0.0f;
    if (level <= 0)
        conditions.duckingCue = nullptr;
}
}
