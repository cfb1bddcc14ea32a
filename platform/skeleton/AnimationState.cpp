/*
 * Advances animations on tracks and mixes them into a skeleton's pose. Update moves the time of
 * the entries, collects the events passed, drops entries that have been faded over, and then calls
 * the listener. Apply starts again from the setup pose and lays the tracks over it from the lowest
 * to the highest, so it keeps nothing from the last frame. Both work on `tracks`, where the last
 * entry of a track is the current animation.
 */
#include "platform/skeleton/AnimationState.h"

#include <algorithm>
#include <cmath>

namespace Skeletal
{

namespace
{

constexpr int MaxLoopsAtOnce = 100; // after a long pause, nobody wants to hear every footstep

// Moves what only one of the poses shows to the same place in the other, so that it fades there instead of growing out
// of a place where nobody has seen it.
void MatchUnseenBones(const SkeletonData& data, Pose& one, Pose& other)
{
    constexpr uint8_t InOne = 1, InOther = 2;
    static thread_local std::vector<uint8_t> seen; // for each bone: the poses that show it or what hangs on it
    seen.assign(data.bones.size(), 0);
    for (size_t i = 0; i < data.slots.size(); ++i)
        seen[size_t(data.slots[i].bone)] |=
            uint8_t((one.slots[i].look < 0 ? 0 : InOne) | (other.slots[i].look < 0 ? 0 : InOther));
    // Passes the marks on to the parents. It goes backwards and relies on parents having lower
    // indices than their children, so that a bone has its marks from below before it hands them
    // up.
    for (size_t i = seen.size(); i-- > 0;)
        if (const int parent = data.bones[i].parent; parent >= 0)
            seen[size_t(parent)] |= seen[i];
    // A bone that both poses show, or neither, has the value 3 or 0 and is left to the normal
    // blending.
    for (size_t i = 0; i < seen.size(); ++i)
        if (seen[i] == InOne)
            other.bones[i] = one.bones[i];
        else if (seen[i] == InOther)
            one.bones[i] = other.bones[i];
}

}

AnimationState::AnimationState(const SkeletonData& newData) : data(newData)
{
    size_t most = 0;
    for (const Animation& animation : data.animations)
        most = std::max(most, animation.events.size());
    passedEvents.reserve(most * 2);
}

float AnimationState::Entry::GetPoseTime() const
{
    // With a duration of 2, time 5 gives 1 when looping and 2 otherwise. Looping with a duration
    // of 0 must not reach fmod, which would return NaN.
    if (!loops)
        return std::min(time, animation->duration);
    return animation->duration > 0 ? std::fmod(time, animation->duration) : 0;
}

void AnimationState::SetAnimation(int track, const Animation& animation, bool loop, float mix, float start)
{
    Track& changed = tracks[size_t(track)];
    const float seconds = mix < 0 ? defaultMix : mix;
    // Without a fade the older entries would be covered at once, so they go now.
    if (seconds == 0)
        changed.count = 0;
    if (changed.count == Track::Capacity) // the oldest has almost faded out
    {
        std::move(changed.entries.begin() + 1, changed.entries.end(), changed.entries.begin());
        --changed.count;
    }
    Entry& entry = changed.entries[size_t(changed.count++)];
    // The place may hold values of an earlier animation, including its time scale.
    entry = Entry();
    entry.animation = &animation;
    entry.loops = loop;
    entry.mix = seconds;
    entry.time = start;
    entry.hasStarted = start > 0;
}

void AnimationState::ClearTrack(int track) { tracks[size_t(track)].count = 0; }

void AnimationState::SetTimeScale(int track, float scale)
{
    // Affects just the newest entry, and SetAnimation starts with 1 again, so set the scale after
    // it.
    if (Track& changed = tracks[size_t(track)]; changed.count > 0)
        changed.entries[size_t(changed.count - 1)].timeScale = scale;
}

void AnimationState::Update(float seconds)
{
    passedEvents.clear();
    for (int index = 0; index < TrackCount; ++index)
    {
        Track& track = tracks[size_t(index)];
        for (int i = 0; i < track.count; ++i)
        {
            Entry& entry = track.entries[size_t(i)];
            const float before = entry.time;
            entry.time = std::max(0.0f, entry.time + seconds * entry.timeScale);
            // Not scaled, so that a fade also ends when the animation is slowed down or stopped.
            entry.mixed += seconds;
            // Animations that fade out stay silent, and so does one that stands still or runs
            // backwards.
            if (i == track.count - 1 && entry.time > before)
            {
                // The range excludes its start, so -1 lets events at time 0 through.
                CollectEvents(index, entry, entry.hasStarted ? before : -1, entry.time);
                entry.hasStarted = true;
            }
        }
        // At full weight the newest entry replaces the others in Apply, so they can be dropped.
        if (track.count > 1 && track.entries[size_t(track.count - 1)].GetWeight() >= 1)
        {
            track.entries[0] = track.entries[size_t(track.count - 1)];
            track.count = 1;
        }
    }
    // Called after the loop over the tracks, because the listener may change them with
    // SetAnimation.
    if (listener)
        for (size_t i = 0; i < passedEvents.size(); ++i)
            listener(passedEvents[i].track, data.events[size_t(passedEvents[i].event)]);
}

void AnimationState::CollectEvents(int track, const Entry& entry, float from, float to)
{
    const std::vector<EventKey>& events = entry.animation->events;
    if (events.empty())
        return;
    const float duration = entry.animation->duration;
    const bool repeats = entry.loops && duration > 0;
    // The limit keeps the conversion to int in range.
    const auto countLoops = [&](float time) { return repeats ? int(std::clamp(time / duration, 0.0f, 1e6f)) : 0; };
    const int last = countLoops(to);
    const int first = std::max(countLoops(from), last - MaxLoopsAtOnce);
    // With a duration of 2 and a key at 0.5, a step from 1.9 to 4.6 covers loops 0 to 2. The key
    // falls at 0.5, 2.5 and 4.5, and the last two are reported.
    for (int loop = first; loop <= last; ++loop)
        for (const EventKey& key : events)
            if (const float time = key.time + float(loop) * duration; time > from && time <= to)
                passedEvents.push_back({track, key.event});
}

void AnimationState::Apply(Skeleton& skeleton)
{
    static thread_local Pose below, layer; // only used during this call; all figures share their memory
    Pose& pose = skeleton.pose;
    pose = data.setup;
    for (const Track& track : tracks)
    {
        // A shortcut for the usual case without a fade, which needs no copies of the pose.
        if (track.count == 1 && track.entries[0].GetWeight() >= 1)
        {
            track.entries[0].animation->Apply(track.entries[0].GetPoseTime(), data.setup, pose);
            continue;
        }
        if (track.count > 0)
            below = pose;
        for (int i = 0; i < track.count; ++i)
        {
            const Entry& entry = track.entries[size_t(i)];
            // Each entry starts from what the lower tracks show, not from the entry before it, so
            // bones that it doesn't move fade back to there.
            layer = below;
            entry.animation->Apply(entry.GetPoseTime(), data.setup, layer);
            if (const float weight = entry.GetWeight(); weight < 1)
            {
                // This may change `pose` as well as `layer`, but `below` is a separate copy and
                // stays as it was.
                MatchUnseenBones(data, pose, layer);
                pose.Blend(layer, weight);
            }
            else
                pose = layer;
        }
    }
}

}
