/*
 * Gives a component a place, a size and a colour, and derives from them what drawing and input
 * need. Property changes mark state dirty or invalidate layouts; UpdateDerivedState later computes
 * colour, world transform and outline from the parent's results, so the parent has to be up to
 * date first. The outline step decides whether the component is on screen and builds the clip
 * region for its children, which RenderShape and GetTouchBounds rely on. The setters go the other
 * way, from a wanted place back to position and size. Update handles touches, then layout, then
 * the move animation.
 */
#include "engine/ui/components/ComponentVisual.h"

#include "engine/core/Format.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/components/MoveTo.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentDefinition.h"

#include <algorithm>
#include <array>

namespace Tavrel
{
namespace
{
constexpr float Tolerance = 1e-4f;

const RegisterComponentType<ComponentVisual, Component> registration("ComponentVisual",
                                                                     {.isDrawn = TakesPart::No, .flags = 2});

// Treats both bytes as fractions of 255 and rounds down: 128 and 128 give 64, and 255 leaves the
// other value as it is.
uint8_t Multiply(int a, int b) { return uint8_t(a * b / 255); }
}

ComponentVisual::ComponentVisual() = default;

ComponentVisual::~ComponentVisual() = default;

// Geometry

Vector2 ComponentVisual::GetOriginOffset() const
{
    const Vector2 offset = origin->XY();
    // With a width of 200, an origin of 10 from the centre lies 110 from the left edge.
    return originFromCenter ? offset + Vector2{width, height} / 2 : offset;
}

Rectangle ComponentVisual::GetLocalRect() const
{
    const Vector2 offset = GetOriginOffset();
    // The origin is at 0, 0 in local coordinates: a width of 100 with an offset of 30 reaches from
    // -30 to 70.
    return {-offset.x, -offset.y, width - offset.x, height - offset.y};
}

Rectangle ComponentVisual::GetLayoutMargins() const
{
    return {layoutMarginsLeft, layoutMarginsTop, layoutMarginsRight, layoutMarginsBottom};
}

void ComponentVisual::SetLayoutMargins(float left, float top, float right, float bottom)
{
    layoutMarginsLeft = left;
    layoutMarginsTop = top;
    layoutMarginsRight = right;
    layoutMarginsBottom = bottom;
}

// Docked and anchored components can only be rotated by multiples of 90 degrees.
float ComponentVisual::GetAngle() const
{
    const float angle = -rotation->z;
    if (dockType == UIDock::None && anchorFlags == AnchorFlags::None)
        return angle;
    const float turned = WrapFloat(angle, 360);
    const auto distance = [turned](float quarter)
    {
        // Measures around the circle, so 350 is 10 away from 0 and not 350. At an equal distance
        // the first quarter wins: 45 becomes 0.
        const float difference = std::abs(turned - quarter);
        return std::min(difference, 360 - difference);
    };
    constexpr std::array<float, 4> Quarters = {0, 90, 180, 270};
    return *std::min_element(Quarters.begin(), Quarters.end(),
                             [&](float a, float b) { return distance(a) < distance(b); });
}

TaggedMatrix ComponentVisual::GetLocalTransform() const
{
    return TaggedMatrix::Compose(position, {scale->x, scale->y, 1}, GetAngle());
}

const TaggedMatrix& ComponentVisual::GetWorldTransform() const
{
    // While loading, the transform is refreshed on demand. Once loaded, the stored matrix is
    // returned even if it is dirty, so a change shows after the next UpdateDerivedState.
    if (!IsLoaded() && (GetDirt() & TransformDirty))
        const_cast<ComponentVisual*>(this)->RefreshDerivedState();
    return worldTransform;
}

const TaggedMatrix* ComponentVisual::GetInverseWorldTransform() const
{
    // The inverse is computed on first use and kept until the world transform is derived again. A
    // matrix without an inverse, such as one with a scale of 0, gives null, which callers have to
    // check.
    if (isInverseDirty)
    {
        if (!inverseWorldTransform)
            inverseWorldTransform = std::make_unique<TaggedMatrix>();
        hasInverse = GetWorldTransform().Invert(*inverseWorldTransform);
        // Cleared last, because GetWorldTransform may refresh the state and set the flag again.
        isInverseDirty = false;
    }
    return hasInverse ? inverseWorldTransform.get() : nullptr;
}

// If the parent is stretched in one direction, the component can follow it along one axis, or not at all.
TaggedMatrix ComponentVisual::CombineWithParentTransform(const TaggedMatrix& parentWorld) const
{
    const TaggedMatrix local = GetLocalTransform();
    TaggedMatrix world = local * parentWorld;
    if (allowStretchX && allowStretchY)
        return world;

    const Vector3 parentScale = parentWorld.GetScale();
    const Vector3 localScale = local.GetScale();
    const ComponentScreen* screen = FindParentScreen();
    // Without a screen that keeps its height or width, the smaller parent scale counts, so the
    // component doesn't outgrow the less stretched direction.
    float uniform = std::min(parentScale.x, parentScale.y);
    if (screen && screen->maintainViewportHeight)
        uniform = parentScale.y;
    else if (screen && screen->maintainViewportWidth)
        uniform = parentScale.x;
    const bool isFlat = std::abs(uniform) < Tolerance;
    // The uniform part cancels out along an axis that may stretch. With a parent scale of 2, 1 and
    // only allowStretchX, uniform is 1 and the factors are 2 and 1; with neither axis allowed they
    // are 1 and 1. A flat parent gives 0 instead of a division by almost zero.
    const float stretchX = allowStretchX ? (isFlat ? 0 : parentScale.x / uniform) : 1;
    const float stretchY = allowStretchY ? (isFlat ? 0 : parentScale.y / uniform) : 1;

    const Vector3 wanted = localScale * Vector3{uniform * stretchX, uniform * stretchY, uniform};
    if (!NearlyEqual(wanted, world.GetScale(), Tolerance))
        world.SetScale(wanted);
    return world;
}

Rectangle ComponentVisual::GetScreenRect() const { return GetWorldTransform().TransformRect(GetLocalRect()); }

Rectangle ComponentVisual::GetRectInParent() const { return GetLocalTransform().TransformRect(GetLocalRect()); }

Rectangle ComponentVisual::GetRestingRectInParent() const
{
    // The rectangle is built from the current position, so the difference to the live value is
    // taken off again: at 130 with a live value of 100, it moves by -30.
    const Vector3 away = *position - position.GetLiveValue();
    return GetRectInParent().Moved({-away.x, -away.y});
}

void ComponentVisual::SetRectInParent(const Rectangle& rectangle)
{
    constexpr float Smallest = 0.1f; // smaller differences are ignored

    TaggedMatrix inverse;
    // Without an inverse, no size could be computed for the rectangle, so the component stays as
    // it is.
    if (!GetLocalTransform().Invert(inverse))
        return;
    // Converts the size to local units: a rectangle 200 wide needs a width of 100 at a scale of 2.
    const Vector2 size = inverse.TransformRect(rectangle).Size();
    if (!NearlyEqual(size, {width, height}, Smallest))
    {
        width = size.x;
        height = size.y;
    }
    // Measured after the size has been set, because a new size moves the corner if the origin
    // counts from the centre.
    const Vector2 by = rectangle.Position() - GetRestingRectInParent().Position();
    // The distance was measured from the live position, so it has to be added to that one.
    if (!NearlyEqual(by, Vector2::Zero, Smallest))
        position = position.GetLiveValue() + Vector3{by.x, by.y, 0};
}

Vector3 ComponentVisual::GetAbsolutePosition() const
{
    const Vector2 offset = GetOriginOffset();
    return GetWorldTransform().TransformPoint(Vector3{-offset.x, -offset.y, -origin->z});
}

void ComponentVisual::SetCornerPosition(Vector3 point)
{
    const Vector2 offset = GetOriginOffset();
    // Adds the offset from corner to origin, scaled and rotated but not moved. For a corner at 50,
    // an offset of 10 and a scale of 2, the position is 70.
    position = point + GetLocalTransform().TransformDirection({offset.x, offset.y, origin->z});
}

void ComponentVisual::SetAbsolutePosition(Vector3 point)
{
    // Without a parent, or if its transform has no inverse, the point is used unchanged.
    const TaggedMatrix* toParent = GetUIParent() ? GetUIParent()->GetInverseWorldTransform() : nullptr;
    SetCornerPosition(toParent ? toParent->TransformPoint(point) : point);
}

void ComponentVisual::SetScreenPosition(Vector3 point)
{
    const TaggedMatrix* toParent = GetUIParent() ? GetUIParent()->GetInverseWorldTransform() : nullptr;
    // Puts the origin at the point, whereas SetAbsolutePosition puts the top left corner there.
    position = toParent ? toParent->TransformPoint(point) : point;
}

const ClipRegion& ComponentVisual::GetClipRegion() const
{
    return clipsChildren ? ownClip : Component::GetClipRegion();
}

bool ComponentVisual::IsStrictSortChildren() const { return strictSortChildren && Component::IsStrictSortChildren(); }

// Derived state

void ComponentVisual::UpdateDerivedState()
{
    if (GetDirt() & ColourDirty)
        UpdateDerivedColour();
    // MoveOutline needs the matrix from before this update to find out how far the component has
    // moved.
    const TaggedMatrix former = worldTransform;
    if (GetDirt() & TransformDirty)
    {
        worldTransform =
            GetUIParent() ? CombineWithParentTransform(GetUIParent()->GetWorldTransform()) : GetLocalTransform();
        isInverseDirty = true;
    }
    // If the component has just been moved, shifting its clip region saves a rebuild. LooksDirty
    // rules the shortcut out, and so does a refusal by MoveOutline.
    if ((GetDirt() & (TransformDirty | ClipDirty)) && ((GetDirt() & LooksDirty) || !MoveOutline(former)))
        UpdateOutline();
}

bool ComponentVisual::MoveOutline(const TaggedMatrix& formerTransform)
{
    const float* before = formerTransform.GetMatrix().m;
    const float* after = worldTransform.GetMatrix().m;
    // Equal values before index 12 mean that rotation and scale are unchanged. The outline must
    // also be whole, as moving can't bring back parts that have been clipped away.
    if (!isOutlineWhole || !std::equal(after, after + 12, before))
        return false;
    ownClip.Move({after[12] - before[12], after[13] - before[13]});
    // The region has already moved at this point. Returning false is still fine, because
    // UpdateOutline clears it and starts again.
    if (!ownClip.IsWithin(Component::GetClipRegion()))
        return false;
    OnOutlineChanged();
    return true;
}

void ComponentVisual::UpdateDerivedColour()
{
    const Colour own = colour;
    const Colour above = GetUIParent() ? GetUIParent()->GetDerivedColour() : ColourWhite;
    const uint8_t alpha = Multiply(own.Alpha(), above.Alpha());
    // Alpha is inherited even without inheritColour, so a fading parent fades its children while
    // they keep their own colours.
    const Colour derived =
        inheritColour ? Colour::FromBytes(Multiply(own.Red(), above.Red()), Multiply(own.Green(), above.Green()),
                                          Multiply(own.Blue(), above.Blue()), alpha)
                      : Colour::FromBytes(own.Red(), own.Green(), own.Blue(), alpha);
    if (derived == derivedColour)
        return;
    derivedColour = derived;
    OnDerivedColourChanged();
}

void ComponentVisual::UpdateOutline()
{
    const Rectangle rect = worldTransform.TransformRect(GetLocalRect());
    const Rectangle& screen = UserInterfaceManager::GetInstance().GetScreenRegion().GetBounds();
    // Anything less than 1 wide or high counts as off screen, and RenderShape then skips it.
    isOnScreen = rect.Width() >= 1 && rect.Height() >= 1 && rect.Intersects(screen);

    ownClip.Clear();
    // Stays false for components that are hidden, off screen or don't clip, so their next move
    // goes through here again.
    isOutlineWhole = false;
    if (isOnScreen && IsVisible() && clipsChildren)
    {
        static std::vector<Vertex> corners; // only used on the main thread
        corners.clear();
        BuildQuadVertices(corners);
        ownClip.SetOutline(corners, worldTransform);
        // Tested before ClipTo, which would cut off the parts that reach outside and hide that the
        // outline was not whole.
        isOutlineWhole = ownClip.IsWithin(Component::GetClipRegion());
        if (!isOutlineWhole)
            ownClip.ClipTo(Component::GetClipRegion());
    }
    OnOutlineChanged();
}

void ComponentVisual::BuildQuadVertices(std::vector<Vertex>& corners) const
{
    const Rectangle rect = GetLocalRect();
    // The vector is left untouched for an empty rectangle, so callers have to clear it first.
    if (rect.IsEmpty())
        return;
    const auto quad = MakeQuad(rect, GetTexCoordRect());
    corners.assign(quad.begin(), quad.end());
}

void ComponentVisual::Tint(std::span<Vertex> vertices) const
{
    // The tint is scaled from 0..255 to 0..1, while vertex colours stay in 0..255: 200 with a tint
    // of 128 becomes about 100.
    const Vector4 tint = derivedColour.ToFloats() * (1 / 255.0f);
    for (Vertex& vertex : vertices)
        vertex.colour = {vertex.colour.x * tint.x, vertex.colour.y * tint.y, vertex.colour.z * tint.z,
                         vertex.colour.w * tint.w};
}

void ComponentVisual::RenderOutline(DrawList& list, const DrawStyle& style) const
{
    static std::vector<Vertex> corners;
    corners.clear();
    BuildQuadVertices(corners);
    RenderShape(list, corners, style);
}

void ComponentVisual::RenderShape(DrawList& list, std::span<const Vertex> shape, const DrawStyle& style) const
{
    if (!isOnScreen || derivedColour.Alpha() == 0)
        return;
    static ClipRegion visible;
    visible.SetOutline(shape, worldTransform);
    // Uses the region from Component and not the component's own, which is meant for its children.
    visible.ClipTo(Component::GetClipRegion());
    static std::vector<Vertex> vertices;
    vertices.assign(visible.GetCorners().begin(), visible.GetCorners().end());
    Tint(vertices);
    if (style.blend == BlendMode::Opaque) // alpha would only darken the colours
        for (Vertex& vertex : vertices)
            vertex.colour.w = 255;
    list.AddFan(vertices, style);
}

Rectangle ComponentVisual::GetTouchBounds() const
{
    constexpr float Smallest = 0.1f;

    if (!isOnScreen || !IsVisible())
        return {};
    // The component's own region is already limited by the one above it and follows a rotated
    // outline. The other components use the box around their rectangle.
    if (clipsChildren)
        return ownClip.GetBounds();
    const Rectangle rect = GetScreenRect();
    if (rect.Width() <= Smallest || rect.Height() <= Smallest)
        return {};
    return rect.Intersection(Component::GetClipRegion().GetBounds());
}

// Changes

void ComponentVisual::OnLoaded()
{
    Component::OnLoaded();
    MarkClipDirty();
    // Its children need a first layout, and the parent may have to make room for the new
    // component.
    InvalidateLayout();
    InvalidateParentLayout();
}

// A type's definition may say that a property affects layout or transform.
void ComponentVisual::ApplyDefinedEffects(const UIPropertyMapEntryGeneric& property)
{
    if (!GetDefinition())
        return;
    for (const PropertyDefinitionGeneric* defined : GetDefinition()->GetPlacingProperties())
    {
        if (defined->name != property.GetName())
            continue;
        if (defined->affectsLayout)
            InvalidateLayout();
        if (defined->affectsParentLayout)
            InvalidateParentLayout();
        if (defined->affectsTransform)
            MarkTransformDirty();
    }
}

void ComponentVisual::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    // These effects come on top of the built-in ones below and don't replace them.
    ApplyDefinedEffects(property);

    const auto isAnyOf = [&property](const auto&... candidates) { return ((&property == &candidates) || ...); };

    if (isAnyOf(position, rotation, scale, origin, originFromCenter, allowStretchX, allowStretchY))
    {
        MarkTransformDirty();
        // The origin shifts the local rectangle, so what has been laid out inside it is out of
        // date.
        if (IsLoaded() && isAnyOf(origin, originFromCenter))
            InvalidateLayout();
        if (IsEnabled())
            InvalidateParentLayout();
    }
    else if (isAnyOf(width, height))
    {
        MarkTransformDirty(); // the origin may be the centre
        if (IsLoaded())
            InvalidateLayout();
        if (IsEnabled())
            InvalidateParentLayout(); // others may be docked or aligned next to it
    }
    else if (isAnyOf(colour, inheritColour))
        MarkColourDirty();
    else if (isAnyOf(clipsChildren, strictSorting, strictSortChildren))
        MarkClipDirty();
    else if (&property == &dock)
        SetDock(ParseDock(dock));
    else if (&property == &anchor)
        SetAnchor(AnchorFlags::Parse(*anchor));
    else if (isAnyOf(layoutMarginsTop, layoutMarginsLeft, layoutMarginsRight, layoutMarginsBottom))
        InvalidateLayout();
    else if (isAnyOf(displaceAtDock, enabled, visible, updating, percentagePositionEnabledX, percentagePositionEnabledY,
                     percentageSizeEnabledX, percentageSizeEnabledY, percentageUseMargins, percentagePosition,
                     percentageSize))
        InvalidateParentLayout();
    else if (isAnyOf(moveToPlay, moveToReset, moveToTimeFraction, moveToSrcHandle, moveToSrcScreen, moveToDstHandle,
                     moveToDstScreen, moveToLerpMode))
        OnMoveToChanged(property);

    // Acts on changes that may stop input, and releases touches if the component can no longer
    // receive input or isn't updated. Turning a property on therefore keeps them, as long as
    // nothing else blocks input.
    if (IsLoaded() && trackedTouches && isAnyOf(enabled, inputEnabled, visible, updating) &&
        !(CanReceiveInput() && IsUpdating()))
        ReleaseTouches();
}

bool ComponentVisual::AcceptsStyleProperty(const AsciiString& name) const
{
    constexpr std::string_view Names[] = {"origin",
                                          "originFromCenter",
                                          "colour",
                                          "holdsInput",
                                          "blocksinputfromgame",
                                          "allowStretchX",
                                          "allowStretchY",
                                          "clipsChildren",
                                          "alphaBlendEnabled",
                                          "layoutMarginsTop",
                                          "layoutMarginsLeft",
                                          "layoutMarginsRight",
                                          "layoutMarginsBottom"};
    // Case is ignored. Derived types extend the list by asking this method first, as
    // ComponentTriangleList does.
    return std::any_of(std::begin(Names), std::end(Names),
                       [&](std::string_view accepted) { return name.EqualsNoCase(accepted); });
}

AsciiString ComponentVisual::DumpHead() const
{
    return Format("  AbsolutePosition: {0},\n", PropertyValueToString(GetAbsolutePosition()));
}

void ComponentVisual::Update(float seconds)
{
    Component::Update(seconds);
    if (trackedTouches && multiTouchEnabled && CanReceiveInput())
        UpdateTrackedTouches();
    // A hidden component keeps its layout invalid and catches up in the first Update in which it
    // is visible.
    if (!isLayoutValid && IsVisible())
    {
        PerformLayout();
        // Set after the layout, so an invalidation that PerformLayout causes itself doesn't start
        // another one in the next frame.
        isLayoutValid = true;
    }
    if (moveTo && moveTo->isPlaying)
        UpdateMoveTo(seconds);
}
}
