#pragma once

#include "engine/core/RefCountedBase.h"
#include "engine/entity/UIPropertyMap.h"

namespace Tavrel
{
// What an animated property is at one time, and how it goes on from there to the next keyframe.
template <typename T>
struct UIAnimationKeyframe
{
    uint32_t time = 0;     // milliseconds from the animation's start
    int interpolation = 0; // a number of LerpModes
    T value{};
    bool usesStartValue = false; // the value that the property has when the animation starts, in place of this one
};

// The keyframes of one property, shared by all who play the animation.
template <typename T>
struct UIAnimationKeyframes : RefCountedBase
{
    PropertyId name;
    int ghostInterpolation = 0;                    // from the start value to the first keyframe
    std::vector<UIAnimationKeyframe<T>> keyframes; // as the file has them; not sorted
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

    // Gives the property its value at that time. A component without such a property of this type is left alone.
    virtual void Update(UIPropertyMap& properties, uint32_t milliseconds, bool hasGhostFrame) = 0;
    virtual std::unique_ptr<UIAnimationTrack> Clone() const = 0; // for another component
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
    UIPropertyMapEntry<T>* property = nullptr; // once it was found
    T startValue{};
};
}
