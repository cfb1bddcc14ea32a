#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Arranges its children in a row or a column without gaps. Their sizes don't change.
class ComponentFlow : public ComponentVisual
{
public:
    Property<Vector2> contentAlignment{this, "contentAlignment"};         // 0: left or top; 1: right or bottom
    Property<AsciiString> orientation{this, "orientation", "Horizontal"}; // or "Vertical"

    void PerformLayout() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};

// A table's row. When its content changes, the table updates its layout.
class ComponentTableRow : public ComponentVisual
{
public:
    void InvalidateLayout() override;
};
}
