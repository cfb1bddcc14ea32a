#pragma once

#include "engine/ui/components/ComponentTrigger.h"

namespace Tavrel
{
// A trigger that plays an animation on its target. When the animation has ended on the target and everything below it,
// it plays another animation or fires another trigger. Screens use it to chain animations without code.
class ComponentTriggerAnimation : public ComponentTrigger
{
public:
    Property<AsciiString> targetComponent{this, "targetComponent"}; // paths relative to this component
    Property<AsciiString> animationName{this, "animationName"};
    Property<uint32_t> delayMin{this, "delayMin", 0}; // the delay is random, between these two, in milliseconds
    Property<uint32_t> delayMax{this, "delayMax", 0};
    Property<AsciiString> nextAnimationName{this, "nextAnimationName"};
    Property<AsciiString> onFinishedTrigger{this, "onFinishedTrigger"};

    ComponentEvent<> targetAnimationFinishedEvent{this, "OnTargetAnimationFinished"};

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void OnTriggered() override;

private:
    void OnAnimationEnded(const AsciiString& name);
    void FireNextTrigger();
    Component* FindTarget(); // logs an error if it is missing
};
}
