#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Arranges its ComponentTableRow children as a table: rows from top to bottom, their cells in columns.
//
// A column's width is that of its cell in the first row that has one. The cells' extra properties
// "tableColumnMinimumSize" and "tableColumnMaximumSize" limit column widths and row heights.
class ComponentTableLayout : public ComponentVisual
{
public:
    Property<bool> autoSizeColumnsToFit{this, "autoSizeColumnsToFit", false};     // the columns fill the table
    Property<bool> autoSizeContainerWidth{this, "autoSizeContainerWidth", false}; // the table is as wide as its columns
    Property<bool> autoSizeContainerHeight{this, "autoSizeContainerHeight", false};

    void PerformLayout() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    int GetAvailableWidth() const;
};
}
