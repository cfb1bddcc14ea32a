/*
 * Places components within their parent and moves them from one component to another. A change of
 * dock or anchor leaves the arranging to the parent's next layout, in which PerformLayout takes
 * the children through percentages, anchors and docking. RecomputeAnchorValues measures the
 * distances that ApplyAnchors turns back into a rectangle, so both have to use the same signs. The
 * move-to methods share the MoveTo state: property changes start, stop or reset it, UpdateMoveTo
 * advances its time and ApplyMoveTo sets the position.
 */
#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/components/Docking.h"
#include "engine/ui/components/Handles.h"
#include "engine/ui/components/MoveTo.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
void ComponentVisual::InvalidateLayout()
{
    isLayoutValid = false;
    Wake();
}

void ComponentVisual::InvalidateParentLayout()
{
    if (IsLoaded() && GetUIParent())
        GetUIParent()->InvalidateLayout();
}

// The order matters: a child anchored at one edge keeps its size, so its percentage size has to be
// set before. Each step finishes for all children before the next begins.
void ComponentVisual::PerformLayout()
{
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->ApplyPercentageLayout();
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->ApplyAnchors();
    DockChildren(*this);
}

void ComponentVisual::ApplyPercentageLayout()
{
    const bool setsSize = percentageSizeEnabledX || percentageSizeEnabledY;
    const bool setsPosition = percentagePositionEnabledX || percentagePositionEnabledY;
    if (!GetUIParent() || !(setsSize || setsPosition))
        return;

    Rectangle area = GetUIParent()->GetContentRect();
    if (percentageUseMargins)
    {
        const Rectangle margins = GetUIParent()->GetLayoutMargins();
        area = {area.left + margins.left, area.top + margins.top, area.right - margins.right,
                area.bottom - margins.bottom};
    }
    constexpr float Percent = 0.01f;
    // With an area 400 wide and a percentage of 25, the width becomes 400 * 25 * 0.01 = 100.
    if (percentageSizeEnabledX)
        width = area.Width() * percentageSize->x * Percent;
    if (percentageSizeEnabledY)
        height = area.Height() * percentageSize->y * Percent;

    // Starts from the live value, so that an axis without a percentage keeps its present
    // coordinate. The result is the place of the origin point, not of the top left corner.
    Vector3 place = position.GetLiveValue();
    if (percentagePositionEnabledX)
        place.x = area.left + area.Width() * percentagePosition->x * Percent;
    if (percentagePositionEnabledY)
        place.y = area.top + area.Height() * percentagePosition->y * Percent;
    position = place;
}

void ComponentVisual::ApplyAnchors()
{
    if (anchorFlags == AnchorFlags::None || !GetUIParent())
        return;
    const Rectangle area = GetUIParent()->GetContentRect();
    const Vector4 distances = anchorValues;
    // The resting rectangle leaves out what an animation adds, which would otherwise become part
    // of the anchored place.
    Rectangle rect = GetRestingRectInParent();

    // The size changes only if both edges are anchored.
    const auto apply =
        [this](float& low, float& high, float wantedLow, float wantedHigh, uint32_t lowFlag, uint32_t highFlag)
    {
        const float size = high - low;
        const bool keepsLow = anchorFlags & lowFlag;
        const bool keepsHigh = anchorFlags & highFlag;
        if (keepsLow || keepsHigh)
        {
            // Distances are signed, so a right edge inside the parent has a negative one. In an
            // area from 0 to 400 with a distance of -10, a component 100 wide and anchored right
            // only gets 290 to 390. Anchored left at 10 as well, it gets 10 to 390. The low edge
            // has to be set first, as the high one may be computed from it.
            low = keepsLow ? wantedLow : wantedHigh - size;
            high = keepsHigh ? wantedHigh : low + size;
        }
    };
    apply(rect.left, rect.right, area.left + distances.x, area.right + distances.z, AnchorFlags::Left,
          AnchorFlags::Right);
    apply(rect.top, rect.bottom, area.top + distances.y, area.bottom + distances.w, AnchorFlags::Top,
          AnchorFlags::Bottom);
    SetRectInParent(rect);
    position.SaveLoadedValue();
    width.SaveLoadedValue();
    height.SaveLoadedValue();
}

void ComponentVisual::SetDock(UIDock newDock)
{
    if (newDock == dockType)
        return;
    // Set before the property is assigned, so that a call coming back here with the same dock ends
    // at the check above.
    dockType = newDock;
    dock = DockToText(newDock);
    PlacementChanged();
}

void ComponentVisual::SetAnchor(uint32_t flags)
{
    if (flags == anchorFlags)
        return;
    anchorFlags = flags;
    anchor = AnchorFlags::ToText(flags);
    // Before loading has finished, anchorValues keeps what it holds instead of being measured from
    // an unfinished placement.
    if (IsLoaded())
        RecomputeAnchorValues();
    PlacementChanged();
}

void ComponentVisual::PlacementChanged()
{
    MarkTransformDirty(); // components placed by their parent only rotate by multiples of 90 degrees
    InvalidateParentLayout();
}

void ComponentVisual::RecomputeAnchorValues()
{
    // A component that isn't shown keeps its former distances.
    if (anchorFlags == AnchorFlags::None || !GetUIParent() || !IsShown())
        return;
    const Rectangle rect = GetRectInParent();
    const Rectangle area = GetUIParent()->GetContentRect();
    anchorValues =
        Vector4{rect.left - area.left, rect.top - area.top, rect.right - area.right, rect.bottom - area.bottom};
    anchorValues.SaveLoadedValue();
}

// Move-to

namespace
{
ComponentVisual* FindOnScreen(const AsciiString& screenName, const AsciiString& handles)
{
    Component* screen = UserInterfaceManager::GetInstance().FindScreen(screenName);
    return screen ? GameCore::Cast<ComponentVisual>(FindByHandles(*screen, handles.View())) : nullptr;
}
}

void ComponentVisual::OnMoveToChanged(const UIPropertyMapEntryGeneric& property)
{
    if (!moveTo)
        moveTo = std::make_unique<MoveTo>();
    // Set while this code writes its own properties. Without it, the write of moveToTimeFraction
    // would count as a change from outside and stop the movement that it belongs to.
    if (moveTo->isSetting)
        return;

    const auto setOwn = [this](auto& own, auto value)
    {
        moveTo->isSetting = true;
        own = value;
        moveTo->isSetting = false;
    };
    if (&property == &moveToPlay && moveToPlay)
    {
        moveTo->isPlaying = true;
        moveTo->elapsed = 0;
        setOwn(moveToTimeFraction, 0.0f);
        setOwn(moveToPlay, false);
    }
    else if (&property == &moveToReset)
    {
        moveTo->isPlaying = false;
        setOwn(moveToTimeFraction, 0.0f);
        ApplyMoveTo(0);
        setOwn(moveToReset, false);
    }
    else if (&property == &moveToTimeFraction)
    {
        // A fraction set from outside takes over from the running movement.
        moveTo->isPlaying = false;
        ApplyMoveTo(moveToTimeFraction);
    }
    else if (&property == &moveToLerpMode)
        moveTo->lerpMode = LerpModes::FromName(moveToLerpMode);
    else if (&property != &moveToPlay)
    {
        // Other properties, such as the handles and screens, can change which components are
        // meant, so both ends are dropped and ApplyMoveTo looks them up again.
        moveTo->start = {};
        moveTo->end = {};
        ApplyMoveTo(moveToTimeFraction);
    }
}

void ComponentVisual::UpdateMoveTo(float seconds)
{
    constexpr float ShortestDuration = 0.001f;
    // The time is advanced only after it has been used, so a movement begins exactly at its start.
    // With a duration of 1 and steps of 0.4, the fractions are 0, 0.4, 0.8 and 1, the last from an
    // elapsed time of 1.2. The shortest duration prevents a division by zero.
    const float fraction = Clamp(moveTo->elapsed / std::max(moveToDuration.GetValue(), ShortestDuration), 0, 1);
    moveTo->isSetting = true;
    moveToTimeFraction = fraction;
    moveTo->isSetting = false;
    ApplyMoveTo(fraction);
    if (moveTo->elapsed > moveToDuration)
        moveTo->isPlaying = false;
    moveTo->elapsed += seconds;
    Wake();
}

void ComponentVisual::ApplyMoveTo(float fraction)
{
    if (moveToSrcScreen->IsEmpty() || moveToSrcHandle->IsEmpty())
        return;
    // The ends are looked up once and then kept, but their positions are read on every call, so
    // the path follows them if they move. If either can't be found, the movement stops.
    if (!moveTo->start)
        moveTo->start = FindOnScreen(moveToSrcScreen, moveToSrcHandle);
    if (!moveTo->end)
        moveTo->end = FindOnScreen(moveToDstScreen, moveToDstHandle);
    if (!moveTo->start || !moveTo->end)
    {
        moveTo->isPlaying = false;
        return;
    }
    const Vector3 start = moveTo->start->GetAbsolutePosition();
    const Vector3 offset = moveTo->end->GetAbsolutePosition() - start;
    // From x = 100 to x = 300, a lerp result of 0.25 gives 100 + 200 * 0.25 = 150.
    const Vector3 place = start + offset * LerpModes::Apply(moveTo->lerpMode, Clamp(fraction, 0, 1));
    SetAbsolutePosition({place.x, place.y, 0});
}
}
