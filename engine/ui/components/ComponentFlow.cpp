/*
 * Places children one after another in a row or column, each centred across it, and aligns the
 * whole line within the content. The base class lays out first, because the sizes are read from
 * the children's resulting rectangles. A table row also passes layout changes on to its parent.
 */
#include "engine/ui/components/ComponentFlow.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/components/Docking.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentFlow, ComponentVisual> registration("ComponentFlow", {.isDrawn = TakesPart::No});
const RegisterComponentType<ComponentTableRow, ComponentVisual> rowRegistration("ComponentTableRow",
                                                                                {.isDrawn = TakesPart::No});
}

void ComponentFlow::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (&property == &contentAlignment)
        contentAlignment = Clamp(contentAlignment, Vector2::Zero, Vector2::One);
    if (&property == &contentAlignment || &property == &orientation)
        InvalidateLayout();
}

void ComponentFlow::PerformLayout()
{
    ComponentVisual::PerformLayout();
    std::vector<ComponentVisual*> children;
    CollectLaidOut(*this, children);

    // Any other value means horizontal.
    const bool isVertical = orientation->EqualsNoCase(std::string_view("Vertical"));
    Vector2 line; // total size of the children
    for (const ComponentVisual* child : children)
    {
        const Vector2 size = child->GetRectInParent().Size();
        // Sizes add up along the line; across it the largest counts. Side by side, 100 x 20 and 50
        // x 40 make 150 x 40.
        line = isVertical ? Vector2{std::max(line.x, size.x), line.y + size.y}
                          : Vector2{line.x + size.x, std::max(line.y, size.y)};
    }

    const Rectangle content = GetContentRect();
    // Alignment 0.5 in a content of 400 x 100 puts that line at 125, 30. A line larger than the
    // content sticks out.
    Vector2 start = content.Position() + *contentAlignment * (content.Size() - line);
    for (ComponentVisual* child : children)
    {
        const Rectangle rect = child->GetRectInParent();
        const Vector2 centred = (line - rect.Size()) / 2;
        const Vector2 target =
            isVertical ? Vector2{start.x + centred.x, start.y} : Vector2{start.x, start.y + centred.y};
        const Vector2 by = target - rect.Position();
        // Moves by the difference, so position needn't be the rectangle's corner.
        child->position = *child->position + Vector3{by.x, by.y, 0};
        (isVertical ? start.y : start.x) += isVertical ? rect.Height() : rect.Width();
    }
}

void ComponentTableRow::InvalidateLayout()
{
    ComponentVisual::InvalidateLayout();
    InvalidateParentLayout();
}
}
