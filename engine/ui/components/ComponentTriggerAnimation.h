#pragma once

#include "engine/ui/components/ComponentTrigger.h"

namespace Tavrel
{
// A trigger that plays an animation on another component, and when that has ended everywhere below the target another
// one, or fires a further trigger. So screens put movements in a row without code.
class ComponentTriggerAnimation : public ComponentTrigger
{
public:
    Property<AsciiString> targetComponent{this, "targetComponent"}; // paths from here
    Property<AsciiString> animationName{this, "animationName"};
    Property<uint32_t> delayMin{this, "delayMin", 0}; // in milliseconds; the delay is a random one between them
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
    Component* FindTarget(); // logs a missing one
};
}
