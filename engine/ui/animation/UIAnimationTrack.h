#pragma once

#include "engine/core/RefCountedBase.h"
#include "engine/entity/UIPropertyMap.h"

namespace Tavrel
{
// The value of an animated property at one time, and how it changes until the next keyframe.
template <typename T>
struct UIAnimationKeyframe
{
    uint32_t time = 0;     // milliseconds from the animation's start
    int interpolation = 0; // one of LerpModes
    T value{};
    bool usesStartValue = false; // uses the property's value at the animation's start instead of this one
};

// The keyframes of one property, shared by all components that play the animation.
template <typename T>
struct UIAnimationKeyframes : RefCountedBase
{
    PropertyId name;
    int ghostInterpolation = 0;                    // from the start value to the first keyframe
    std::vector<UIAnimationKeyframe<T>> keyframes; // in the file's order; not sorted
};

// Animates one property of one component.
class UIAnimationTrack
{
public:
    virtual ~UIAnimationTrack() = default;

    virtual PropertyId GetName() const = 0;
    virtual UIPropertyType GetValueType() const = 0;
    virtual size_t GetKeyframeCount() const = 0;
    bool IsEmpty() const { return GetKeyframeCount() == 0; }

    // Sets the property to its value at that time. Does nothing if the component has no such property of this type.
    virtual void Update(UIPropertyMap& properties, uint32_t milliseconds, bool hasGhostFrame) = 0;
    virtual std::unique_ptr<UIAnimationTrack> Clone() const = 0; // to animate another component
    virtual AsciiString GetDebugText() const = 0;
};

template <typename T>
class UIAnimationTrackTyped final : public UIAnimationTrack
{
public:
    explicit UIAnimationTrackTyped(SmartPtr<UIAnimationKeyframes<T>> keyframes) : track(std::move(keyframes)) {}

    UIAnimationKeyframes<T>& GetKeyframes() { return *track; }

    PropertyId GetName() const override { return track->name; }
    UIPropertyType GetValueType() const override { return PropertyTypeOf<T>; }
    size_t GetKeyframeCount() const override { return track->keyframes.size(); }
    void Update(UIPropertyMap& properties, uint32_t milliseconds, bool hasGhostFrame) override;
    std::unique_ptr<UIAnimationTrack> Clone() const override { return std::make_unique<UIAnimationTrackTyped>(track); }
    AsciiString GetDebugText() const override;

private:
    const T& ValueOf(const UIAnimationKeyframe<T>& keyframe) const
    {
        return keyframe.usesStartValue ? startValue : keyframe.value;
    }

    SmartPtr<UIAnimationKeyframes<T>> track;
    UIPropertyMapEntry<T>* property = nullptr; // null until it is found
    T startValue{};
};
}
