#pragma once

#include "engine/core/Delegate.h"
#include "engine/ui/components/UIModifier.h"

#include <vector>

namespace Tavrel
{
class ComponentVisual;
}

namespace Tavrel::VelloUI
{
// Fades its parent in and out whenever the parent's `visible` changes. While it fades out, it takes no touches. What
// the player doesn't see changes at once.
class UIModifierFade : public UIModifier
{
public:
    Property<float> fadeTime{this, "fadeTime", 0.15f}; // in seconds

    // For components that may have no fade yet
    static void FadeNextChange(Component& component); // of `visible` or `colour`
    static void Enable(Component& component, bool isEnabled);
    static void ShowAndFadeOut(ComponentVisual& component);
    static bool IsAboutToFadeOut(const Component& component);
    // Fades it out, changes it, and fades it in. Until then, further changes of the same kind have to wait as well.
    static void Exchange(Component& component, Delegate<void(Component&)> change);
    static bool IsExchanging(const Component& component);

    void Update(float seconds) override;

protected:
    void ApplyToTarget(Component& target) override;
    void OnModifierStarted() override;

private:
    static UIModifierFade* FindOrAdd(Component& component);
    static void OnTargetChanged(Component& target, UIPropertyMapEntryGeneric& property);
    void Begin(ComponentVisual& target);
    void OnColourChanged(const ComponentVisual& target, bool fades);
    void MakeChanges(Component& target);
    bool IsComing(const Component& target) const { return target.visible.GetLiveValue() && !isDisabling; }

    bool isVisible = true; // the parent's own value
    float part = 0;        // of the parent's opacity
    Colour formerColour;
    Colour colour;                                   // the parent's
    float colourPart = 1;                            // of the way between them
    std::vector<Delegate<void(Component&)>> changes; // they wait until the parent has faded out
    float exchangePart = 1;                          // 0.5: the parent has faded out
    bool fadesNextChange = false;
    bool isAdded = false;     // animations of its parent don't expect it
    bool isDisabling = false; // as soon as the parent has faded out
    bool isUnderWay = false;  // has begun to fade before its first update
    bool isApplying = false;
};
}
