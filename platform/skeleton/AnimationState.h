#pragma once

#include "platform/skeleton/Skeleton.h"

#include <array>
#include <functional>

namespace Skeletal
{

// Plays animations on eight tracks. Each track fades from one animation into the next; higher tracks lie over lower
// ones where they move the same bones.
class AnimationState
{
public:
    static constexpr int TrackCount = 8;
    using EventListener = std::function<void(int track, const std::string& name)>;

    explicit AnimationState(const SkeletonData& data); // the data must outlive it

    // Fades in over `mix` seconds, or over the default when that is negative. Events before the start aren't reported.
    void SetAnimation(int track, const Animation& animation, bool loop, float mix = -1, float start = 0);
    void ClearTrack(int track);
    const Animation* GetAnimation(int track) const; // the one that plays or fades in; null when there is none
    void SetTimeScale(int track, float scale);
    void SetDefaultMix(float seconds) { defaultMix = seconds; }
    void SetEventListener(EventListener newListener) { listener = std::move(newListener); }

    // Moves all clocks on and reports the events passed on the way, each once however long the step. The listener may
    // start other animations.
    void Update(float seconds);
    void Apply(Skeleton& skeleton);

private:
    struct Entry
    {
        const Animation* animation = nullptr;
        bool loops = false;
        bool hasStarted = false; // events at its very start still wait until then
        float time = 0;          // runs on over the loops
        float timeScale = 1;
        float mix = 0, mixed = 0; // seconds

        float GetPoseTime() const;
        float GetWeight() const { return mixed >= mix ? 1.0f : mixed / mix; }
    };
    // The last one plays; those before it fade out.
    struct Track
    {
        static constexpr int Capacity = 4;
        std::array<Entry, Capacity> entries;
        int count = 0;
    };

    struct PassedEvent
    {
        int track = 0;
        int event = 0;
    };

    void CollectEvents(int track, const Entry& entry, float from, float to);

    const SkeletonData& data;
    std::array<Track, TrackCount> tracks;
    float defaultMix = 0;
    EventListener listener;
    std::vector<PassedEvent> passedEvents;
};

}
