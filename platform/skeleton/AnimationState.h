#pragma once

#include "platform/skeleton/Skeleton.h"

#include <array>
#include <functional>

namespace Skeletal
{

// Plays animations on eight tracks. A track fades from one animation to the next. Where several tracks move the same
// bone, the highest wins, unless its animation adds to the others.
class AnimationState
{
public:
    static constexpr int TrackCount = 8;
    using EventListener = std::function<void(int track, const std::string& name)>;

    explicit AnimationState(const SkeletonData& data); // the data must outlive it

    // Fades in over `mix` seconds; a negative value takes the default. Events before the start aren't reported.
    void SetAnimation(int track, const Animation& animation, bool loop, float mix = -1, float start = 0);
    void ClearTrack(int track);
    void SetTimeScale(int track, float scale);
    void SetDefaultMix(float seconds) { defaultMix = seconds; }
    void SetEventListener(EventListener newListener) { listener = std::move(newListener); }

    // Advances all tracks and reports the events on the way, each once however long the step is. The listener may start
    // other animations.
    void Update(float seconds);
    void Apply(Skeleton& skeleton);

private:
    struct Entry
    {
        const Animation* animation = nullptr;
        bool loops = false;
        bool hasStarted = false; // false: events at time 0 are still to be reported
        float time = 0;          // continues to increase when it loops
        float timeScale = 1;
        float mix = 0, mixed = 0; // seconds

        float GetPoseTime() const;
        float GetWeight() const { return mixed >= mix ? 1.0f : mixed / mix; }
    };
    // The last one plays, the others fade out.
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
