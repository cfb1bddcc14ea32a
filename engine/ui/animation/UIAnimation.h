#pragma once

#include "engine/ui/animation/UIAnimationTrack.h"
#include "engine/ui/animation/UICallbackList.h"

namespace Tavrel
{
// Script statements that run when the animation reaches their time.
struct EventKeyframe
{
    uint32_t time = 0; // milliseconds
    SmartPtr<VelloUI::UICallbackList> commands;
};

// An animation as described in a file, shared by all components that play it.
class UIAnimation : public RefCountedBase
{
public:
    explicit UIAnimation(AnimationId name) : name(name) {}

    AnimationId name;
    AnimationId nextAnimation;  // starts when this one ends
    int loopCount = 0;          // repeats after the first run; negative: endless
    bool hasGhostFrame = false; // properties first move from their current values to the first keyframe

    uint32_t GetLength() const { return length; } // milliseconds
    const std::vector<std::unique_ptr<UIAnimationTrack>>& GetTracks() const { return tracks; }
    const std::vector<EventKeyframe>& GetEventKeyframes() const { return eventKeyframes; }

    template <typename T>
    void AddKeyframe(PropertyId property, const UIAnimationKeyframe<T>& keyframe)
    {
        FindOrCreateTrack<T>(property).GetKeyframes().keyframes.push_back(keyframe);
        length = std::max(length, keyframe.time);
    }
    void AddEventKeyframe(uint32_t milliseconds, const std::vector<VelloUI::EventCommand>& commands);

    template <typename T>
    UIAnimationTrackTyped<T>& FindOrCreateTrack(PropertyId property)
    {
        for (const auto& track : tracks)
            if (track->GetValueType() == PropertyTypeOf<T> && track->GetName().EqualsNoCase(property))
                return static_cast<UIAnimationTrackTyped<T>&>(*track);
        auto keyframes = MakeSmart<UIAnimationKeyframes<T>>();
        keyframes->name = property;
        tracks.push_back(std::make_unique<UIAnimationTrackTyped<T>>(keyframes));
        return static_cast<UIAnimationTrackTyped<T>&>(*tracks.back());
    }

private:
    uint32_t length = 0;
    std::vector<std::unique_ptr<UIAnimationTrack>> tracks;
    std::vector<EventKeyframe> eventKeyframes;
};
}
