#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Puts its children side by side without gaps, in a row or a column. They keep their size.
class ComponentFlow : public ComponentVisual
{
public:
    Property<Vector2> contentAlignment{this, "contentAlignment"};         // of the line: 0 left or top, 1 the other end
    Property<AsciiString> orientation{this, "orientation", "Horizontal"}; // or "Vertical"

    void PerformLayout() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};

// A row of a table: what changes in it makes the table lay itself out again.
class ComponentTableRow : public ComponentVisual
{
public:
    void InvalidateLayout() override;
};
}
