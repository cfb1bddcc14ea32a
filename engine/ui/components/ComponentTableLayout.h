#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Lays out the ComponentTableRow below it as a table: the rows one below the other, what is in them in columns.
//
// A column is as wide as its cell in the first row that has one. Cells may have two further properties, which bound the
// width of their column and the height of their row: "tableColumnMinimumSize" and "tableColumnMaximumSize".
class ComponentTableLayout : public ComponentVisual
{
public:
    Property<bool> autoSizeColumnsToFit{this, "autoSizeColumnsToFit", false};     // the columns fill the table
    Property<bool> autoSizeContainerWidth{this, "autoSizeContainerWidth", false}; // the table fits them instead
    Property<bool> autoSizeContainerHeight{this, "autoSizeContainerHeight", false};

    void PerformLayout() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    int GetAvailableWidth() const;
};
}
