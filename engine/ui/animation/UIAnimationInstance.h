#pragma once

#include "engine/ui/animation/UIAnimation.h"

#include <optional>

namespace Tavrel
{
class Component;

// Plays an animation on one component.
class UIAnimationInstance
{
public:
    UIAnimationInstance(Component& owner, SmartPtr<const UIAnimation> animation);

    const AsciiString& GetName() const { return animation->name.Get(); }
    const UIAnimation& GetAnimation() const { return *animation; }
    void SetAnimation(SmartPtr<const UIAnimation> newAnimation); // stops the current one

    // Plays from one time to another, in seconds. Without a loop count the animation's own is used.
    void Play(uint32_t delayMilliseconds = 0, std::optional<int> loopCount = {}, float from = 0,
              std::optional<float> to = {});
    void Update(float seconds);
    void Seek(float seconds, bool runEvents); // clamped to the animation's end
    void Finish();                            // jumps to the end and notifies the owner
    void Stop() { isPlaying = false; }        // stays at the current frame

    bool IsPlaying() const { return isPlaying; }
    bool IsFinished() const { return !isPlaying && milliseconds >= GetEnd(); }
    float GetTime() const { return time; }
    float GetEndTime() const { return float(GetEnd()) * 0.001f; }
    AsciiString DumpToString() const;

private:
    uint32_t GetEnd() const; // milliseconds
    void SetTime(float seconds);
    void ApplyTracks();
    void RunEvents(uint32_t until);

    Component& owner;
    SmartPtr<const UIAnimation> animation;
    std::vector<std::unique_ptr<UIAnimationTrack>> tracks;
    float time = 0;
    uint32_t milliseconds = 0; // current time in milliseconds
    float delayLeft = 0;
    std::optional<uint32_t> endLimit;
    int loopsLeft = 0;
    bool isPlaying = false;
};
}
