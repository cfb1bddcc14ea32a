/*
 * Scrolls the child "content" and moves components that have left the window back to the other
 * side. Each update first handles a pending reset or layout, then wraps the row, and finally moves
 * the content by speed and time. WrapRow judges direction by how far the content has really moved
 * since wrappedPosition, not by the speed, so it also follows movement that something else causes.
 * Both OnLoad properties are turned into requests that the first update carries out.
 */
#include "engine/ui/components/ComponentMarquee.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <cmath>
#include <optional>

namespace Tavrel
{
namespace
{
constexpr float SmallestStep = 0.0001f;

const RegisterComponentType<ComponentMarquee, ComponentVisual> registration("ComponentMarquee",
                                                                            {.isDrawn = TakesPart::No});

struct Span
{
    float start, end;
};

// How far to move back something that has left the window: by whole rows, to a place where it is invisible.
float FindWayBack(int direction, Span item, Span window, float rowLength)
{
    if (direction == 0 || rowLength <= 0)
        return 0;
    // Example: an item at 210 to 230, a window from 0 to 200 and a row of 300 give -300, which
    // keeps the item's place in the row. With a row of only 60 the item would still be visible
    // after -60, so it moves by -230 and ends exactly at the window's start.
    if (direction > 0)
        return item.start <= window.end
                   ? 0
                   : std::min(-std::ceil((item.start - window.end) / rowLength) * rowLength, window.start - item.end);
    return item.end >= window.start
               ? 0
               : std::max(std::ceil((window.start - item.end) / rowLength) * rowLength, window.end - item.start);
}

template <typename Function>
void ForEachItem(const ComponentVisual& content, Function function)
{
    for (Component* child = content.GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* item = GameCore::Cast<ComponentVisual>(child))
            function(*item);
}
}

void ComponentMarquee::OnLoaded()
{
    ComponentVisual::OnLoaded();
    content = GameCore::Cast<ComponentVisual>(FindChild("content"));
    if (!content)
        content = GameCore::Cast<ComponentVisual>(
            UserInterfaceManager::GetInstance().CreateComponentOfType(this, "ComponentVisual", "content"));
    if (!content)
        return;
    // The row hangs on this child, which is found by its name on loading, so it may be neither
    // deleted nor renamed.
    content->SetDeletable(false);
    content->SetRenamable(false);
    content->clipsChildren = false; // the row is longer than `content`; the marquee itself clips it
    content->clipsChildren.SaveLoadedValue();
    wrappedPosition = content->position->XY();
    // Replaces whatever was loaded for the two requests by the OnLoad settings.
    performAutoLayout = *autoLayoutOnLoad;
    resetMarqueeContent = *resetMarqueeContentOnLoad;
}

void ComponentMarquee::ResetContent()
{
    resetMarqueeContent = false;
    content->position = Vector3{};
    // Moves along with the position, so that WrapRow doesn't take the jump back to zero for
    // scrolling.
    wrappedPosition = {};
    if (autoLayoutOnLoad)
        BuildRow();
}

// Starts at the side to which the row moves, so that the first component appears first.
void ComponentMarquee::BuildRow()
{
    performAutoLayout = false;
    const int directionX = SignWithTolerance(marqueeScrollSpeed->x, SmallestStep);
    const int directionY = SignWithTolerance(marqueeScrollSpeed->y, SmallestStep);
    // A row has a single axis; with a diagonal speed the vertical one wins.
    const int direction = directionY != 0 ? directionY : directionX;
    Vector2 place;
    bool isFirst = true;
    ForEachItem(*content,
                [&](ComponentVisual& item)
                {
                    Vector2 step = item.GetRectInParent().Size() + Vector2{1, 1} * float(marqueeSpacing);
                    (directionY != 0 ? step.x : step.y) = 0;
                    // Example with widths 40 and 30 and a spacing of 5: moving right, the first
                    // item is at 0 and the second at -35, ending 5 before the first. Moving left
                    // or standing still, the second is at 45.
                    if (direction > 0 && !std::exchange(isFirst, false))
                        place = place - step; // ends where the one before it starts
                    item.position = Vector3{place.x, place.y, 0};
                    if (direction <= 0)
                        place = place + step;
                });
}

void ComponentMarquee::WrapRow()
{
    const Vector2 position = content->position->XY();
    const Vector2 moved = position - wrappedPosition;
    const int directionX = SignWithTolerance(moved.x, SmallestStep);
    const int directionY = SignWithTolerance(moved.y, SmallestStep);
    TaggedMatrix toContent;
    // A movement below the tolerance isn't recorded, so that slow scrolling adds up over several
    // updates until it counts. Without an inverse, for instance at a scale of zero, the window
    // can't be expressed in the content's coordinates.
    if ((directionX == 0 && directionY == 0) || !content->GetLocalTransform().Invert(toContent))
        return;
    wrappedPosition = position;

    std::optional<Rectangle> row;
    ForEachItem(*content, [&](const ComponentVisual& item)
                { row = row ? row->Union(item.GetRectInParent()) : item.GetRectInParent(); });
    if (!row)
        return;
    // The period after which the row repeats, including the gap between the last item and the
    // first: widths 40 and 30 with a spacing of 5 give 80.
    const Vector2 length = row->Size() + Vector2{1, 1} * float(marqueeSpacing);
    // Item rectangles are in the content's coordinates, so the window is brought there as well.
    const Rectangle window = toContent.TransformRect(GetLocalRect());
    ForEachItem(*content,
                [&](ComponentVisual& item)
                {
                    const Rectangle rect = item.GetRectInParent();
                    if (rect.Intersects(window))
                        return;
                    const Vector3 back = {
                        FindWayBack(directionX, {rect.left, rect.right}, {window.left, window.right}, length.x),
                        FindWayBack(directionY, {rect.top, rect.bottom}, {window.top, window.bottom}, length.y), 0};
                    if (back.x != 0 || back.y != 0)
                        item.position = *item.position + back;
                });
}

void ComponentMarquee::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    if (!content)
        return;
    if (resetMarqueeContent)
        ResetContent();
    if (performAutoLayout)
        BuildRow();
    // Runs even at a speed of zero, as the content may have been moved in another way.
    WrapRow();
    const Vector2 speed = marqueeScrollSpeed;
    if (speed.x == 0 && speed.y == 0)
        return;
    content->position = *content->position + Vector3{speed.x * seconds, speed.y * seconds, 0};
    Wake();
}
}
