/*
 * Fades a component by means of a child modifier, which FindOrAdd creates on demand if the player
 * could see the change. The static functions and OnTargetChanged set what is wanted; Update then
 * moves three fractions towards their ends: part for showing and hiding, colourPart for a new
 * colour, exchangePart for a change made while the component is faded out. ApplyToTarget turns
 * them into the fading and the frame overrides and keeps the modifier awake until they have
 * arrived. When a fade begins before the first update, isUnderWay must be set, or
 * OnModifierStarted resets it.
 */
#include "engine/ui/components/UIModifierFade.h"

#include "engine/ui/components/ComponentFlow.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<UIModifierFade, UIModifier> registration("UIModifierFade");

constexpr int FaintestAlpha = 64;

// Cards shrink or turn over before they change.
bool IsTiny(const Component& component, const ComponentScreen& screen)
{
    constexpr float SmallestPart = 0.2f;
    const auto getSize = [](const Component& measured)
    {
        const auto scale = measured.GetWorldTransform().GetScale();
        return std::min(std::abs(scale.x), std::abs(scale.y));
    };
    // The smaller axis counts, so a card seen edge-on is tiny although its height is unchanged: at
    // a screen scale of 2, a card scaled 0.3 by 2 is below the limit of 0.4.
    return getSize(component) < SmallestPart * getSize(screen);
}

// Derived colours only follow in the next frame.
bool IsFaint(const Component& component)
{
    const auto* visual = GameCore::Cast<ComponentVisual>(&component);
    return visual && visual->GetFading() * 255 < FaintestAlpha;
}

// Nothing is seen on a screen or a card that begins to appear, nor on a page that has just been added to a list.
bool IsSeen(const Component& component)
{
    const Component* parent = component.GetUIParent();
    const ComponentScreen* screen = component.FindParentScreen();
    if (!parent || !parent->IsShown() || parent->GetDerivedColour().Alpha() < FaintestAlpha || !screen ||
        IsTiny(component, *screen))
        return false;
    const Component* above = parent;
    while (above != screen && !above->IsAboutToAppear() && !IsFaint(*above))
        above = above->GetUIParent();
    return !above->IsAboutToAppear() && !IsFaint(*above);
}

// Parts of a screen also fade and leave by themselves.
bool HasGone(const Component& component)
{
    const auto* visual = GameCore::Cast<ComponentVisual>(&component);
    return visual && (visual->GetDerivedColour().Alpha() < FaintestAlpha || !visual->IsOnScreen());
}

UIModifierFade* Find(const Component& component)
{
    for (Component* child = component.GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* fade = GameCore::Cast<UIModifierFade>(child))
            return fade;
    return nullptr;
}
}

UIModifierFade* UIModifierFade::FindOrAdd(Component& component)
{
    UIModifierFade* fade = Find(component);
    auto* visual = GameCore::Cast<ComponentVisual>(&component);
    if (fade || !visual || !IsSeen(component))
        return fade;
    fade = GameCore::Cast<UIModifierFade>(
        UserInterfaceManager::GetInstance().CreateComponentOfType(&component, "UIModifierFade", "fade"));
    if (fade)
    {
        fade->Begin(*visual);
        fade->isAdded = fade->isUnderWay = true;
    }
    return fade;
}

// Has to be called before the change: OnTargetChanged uses up the request with the next change of
// either property.
void UIModifierFade::FadeNextChange(Component& component)
{
    if (UIModifierFade* fade = FindOrAdd(component))
        fade->fadesNextChange = true;
}

void UIModifierFade::Enable(Component& component, bool isEnabled)
{
    if (GameCore::Cast<ComponentFlow>(component.GetUIParent()))
        return component.SetEnabled(isEnabled); // the others take its place at once
    // During a fade-out enabled is still true, so Enable(true) must find the existing fade to call
    // it off. It needs no new one.
    UIModifierFade* fade = component.enabled == isEnabled ? Find(component) : FindOrAdd(component);
    if (!fade || !IsSeen(component) || (!isEnabled && HasGone(component)))
    {
        if (fade)
            fade->isDisabling = false;
        return component.SetEnabled(isEnabled);
    }
    fade->isDisabling = !isEnabled && component.enabled;
    if (isEnabled && !component.enabled)
    {
        // With isUnderWay unset, the start that follows would call Begin, which sets part to 1 for
        // a visible parent, and it would appear at once.
        fade->part = 0;
        fade->isUnderWay = true;
        component.SetEnabled(true);
    }
    fade->ApplyToTarget(component);
}

void UIModifierFade::ShowAndFadeOut(ComponentVisual& component)
{
    // Begin reads visible, so it has to be true while the fade is created; part then starts at 1.
    component.visible = true;
    UIModifierFade* fade = FindOrAdd(component);
    component.visible = false;
    if (!fade || !IsSeen(component))
        return;
    fade->part = 1; // although a new component has no place on the screen yet
    fade->ApplyToTarget(component);
}

bool UIModifierFade::IsAboutToFadeOut(const Component& component)
{
    const UIModifierFade* fade = Find(component);
    return fade && fade->part == 1 && !fade->IsComing(component);
}

void UIModifierFade::Exchange(Component& component, Delegate<void(Component&)> change)
{
    UIModifierFade* fade = component.IsShown() ? FindOrAdd(component) : Find(component);
    if (!fade || !component.IsShown() || !IsSeen(component) || HasGone(component) || IsFaint(component))
    {
        // Earlier changes go first, so that the order of the calls is kept.
        if (fade)
            fade->MakeChanges(component);
        return change(component);
    }
    fade->changes.push_back(std::move(change));
    // Turns back to the fade-out at the same opacity: 0.7 becomes 0.3, and both show 0.4. Below
    // 0.5 it is still fading out and the change just joins the others.
    if (fade->exchangePart >= 0.5f)
        fade->exchangePart = 1 - fade->exchangePart;
    fade->ApplyToTarget(component);
}

bool UIModifierFade::IsExchanging(const Component& component)
{
    const UIModifierFade* fade = Find(component);
    return fade && !fade->changes.empty();
}

void UIModifierFade::MakeChanges(Component& target)
{
    // The list is emptied before the calls, so a change that asks for another Exchange adds to a
    // new list and not to the one being walked.
    for (const Delegate<void(Component&)>& change : std::exchange(changes, {}))
        change(target);
}

void UIModifierFade::OnModifierStarted()
{
    UIModifier::OnModifierStarted();
    auto* target = GameCore::Cast<ComponentVisual>(GetTarget());
    if (!target || std::exchange(isUnderWay, false))
        return;
    if (std::exchange(isDisabling, false)) // the screen was left before it had faded out
        target->SetEnabled(false);
    MakeChanges(*target);
    exchangePart = 1;
    Begin(*target);
}

void UIModifierFade::Begin(ComponentVisual& target)
{
    isVisible = target.visible.GetLiveValue();
    part = isVisible ? 1 : 0;
    formerColour = colour = target.colour.GetLiveValue();
    colourPart = 1;
    target.SetFading(part);
    // Removed first, so that a restart doesn't register it twice.
    target.propertyChangedEvent.Remove(&UIModifierFade::OnTargetChanged);
    target.propertyChangedEvent.Add(&UIModifierFade::OnTargetChanged);
}

// At once, because the frame may be drawn before the next update.
void UIModifierFade::OnTargetChanged(Component& target, UIPropertyMapEntryGeneric& property)
{
    auto& visual = static_cast<ComponentVisual&>(target);
    UIModifierFade* fade = &property == &visual.visible || &property == &visual.colour ? Find(target) : nullptr;
    if (!fade || fade->isApplying)
        return;
    const bool wasVisible = std::exchange(fade->isVisible, visual.visible.GetLiveValue());
    if (&property == &visual.visible && wasVisible == fade->isVisible)
        return; // only what was shown while it faded has ended
    const bool isAsked = std::exchange(fade->fadesNextChange, false);
    // A new visibility skips the fade, with part going straight to its end, if the modifier was
    // added by FindOrAdd and no fade was asked for, or if the player wouldn't see it.
    if (&property == &visual.colour)
        fade->OnColourChanged(visual, isAsked && IsSeen(target));
    else if ((fade->isAdded && !isAsked) || !IsSeen(target) || (!fade->IsComing(target) && HasGone(target)))
        fade->part = fade->IsComing(target) ? 1 : 0;
    fade->ApplyToTarget(target);
}

void UIModifierFade::OnColourChanged(const ComponentVisual& target, bool fades)
{
    if (target.colour.GetLiveValue() == colour)
        return; // a modifier changes what is shown
    // Starts from the mix shown at this moment, so a change half-way through a fade causes no
    // jump.
    formerColour = colour.BlendedWith(formerColour, colourPart);
    colour = target.colour.GetLiveValue();
    colourPart = fades && part > 0 ? 0 : 1;
}

// Sleeps while nothing fades.
void UIModifierFade::Update(float seconds)
{
    Component* target = GetTarget();
    if (!target)
        return;
    // A fadeTime of 0.15 and a time step of 0.03 s give 0.2, so a fade takes five updates; 0 or
    // less finishes it in one.
    const float step = fadeTime > 0 ? GetTimeStep(seconds) / fadeTime : 1;
    part = std::clamp(IsComing(*target) ? part + step : part - step, 0.0f, 1.0f);
    colourPart = std::min(colourPart + step, 1.0f);
    exchangePart = std::min(exchangePart + step, 1.0f);
    if (exchangePart >= 0.5f)
        MakeChanges(*target);
    if (part == 0 && std::exchange(isDisabling, false))
    {
        MakeChanges(*target);
        target->SetEnabled(false);
    }
    else
        ApplyToTarget(*target);
}

void UIModifierFade::ApplyToTarget(Component& target)
{
    auto* visual = GameCore::Cast<ComponentVisual>(&target);
    if (!visual || isApplying)
        return;
    isApplying = true;
    const bool isComing = IsComing(target);
    // The parent's own visible may already be false, so each frame has to show it anew until part
    // is 0.
    if (!isComing && part > 0)
    {
        visual->visible.SetFrameOverride(true);
        visual->inputEnabled.SetFrameOverride(false);
    }
    if (colourPart < 1)
        visual->colour.SetFrameOverride(colour.BlendedWith(formerColour, colourPart));
    // An exchange dips to 0 and comes back: exchangePart 0.25 gives 0.5, 0.5 gives 0, 1 gives 1.
    visual->SetFading(part * std::abs(1 - 2 * exchangePart));
    if (part != (isComing ? 1.0f : 0.0f) || colourPart < 1 || exchangePart < 1 || isDisabling)
        Wake();
    isApplying = false;
}
}
