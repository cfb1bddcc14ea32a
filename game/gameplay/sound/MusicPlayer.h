#pragma once

#include "game/defs/DefSoundCue.h"

#include <optional>
#include <unordered_map>

namespace Tavrel
{
struct SoundConditions;

// The game's music. A new track starts after its delay, once the current one has faded out.
class MusicPlayer
{
public:
    // The last request wins; requesting what plays already changes nothing.
    void Play(const AsciiString& name);
    void Play(const DefMusicTrack* track, float position = 0); // null: silence
    void Continue(const AsciiString& name);
    void Continue(const DefMusicTrack* track); // where it was when other music replaced it
    void SetPaused(bool value) { isPaused = value; }

    float GetPosition() const;

    void Update(const SoundConditions& conditions, float seconds); // once per frame

private:
    enum class Fade
    {
        In,
        Out,
        Steady
    };

    const DefMusicTrack* GetLastRequest() const;
    void UpdateRequest(float seconds);
    void Switch();
    void StartNext();
    void UpdateFade(float seconds);
    void ApplyVolume(const SoundConditions& conditions) const;
    void ApplyPause() const;

    DefRef<DefMusicTrack> current;
    DefRef<DefMusicTrack> next;                   // starts when the current one has faded out
    std::optional<DefRef<DefMusicTrack>> waiting; // for its delay
    float waitingTime = 0;
    float startPosition = 0; // of the next track

    Fade fade = Fade::Steady;
    float fadeRate = 0; // per second
    float level = 1;
    bool isPaused = false;
    std::unordered_map<Guid, float> leftAt; // where each track was when another one replaced it
};
}
