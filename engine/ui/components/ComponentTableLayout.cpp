#include "engine/ui/components/ComponentTableLayout.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentFlow.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTableLayout, ComponentVisual> registration("ComponentTableLayout",
                                                                                {.isDrawn = TakesPart::No});

const AsciiString MinimumSizeName = "tableColumnMinimumSize";
const AsciiString MaximumSizeName = "tableColumnMaximumSize";

struct Column
{
    int width = 0;
    int minimum = 0;
    int maximum = 0; // 0: unlimited

    int Bound(int wanted) const
    {
        const int atLeast = std::max(wanted, minimum);
        return maximum > 0 ? std::min(atLeast, maximum) : atLeast;
    }
};
using Columns = std::vector<Column>;

struct Row
{
    ComponentVisual* component;
    std::vector<ComponentVisual*> cells;
    Columns columns; // the columns when the row was measured
    int height = 0;
};

int RoundUp(float size)
{
    constexpr float Largest = 1e6f;
    return int(Clamp(size + 0.95f, -Largest, Largest));
}

int GetWidth(const Columns& columns)
{
    int width = 0;
    for (const Column& column : columns)
        width += column.width;
    return width;
}

// Includes the children of components that have no position themselves
void CollectCells(const Component& parent, std::vector<ComponentVisual*>& cells)
{
    for (Component* child = parent.GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* cell = GameCore::Cast<ComponentVisual>(child))
            cells.push_back(cell);
        else
            CollectCells(*child, cells);
}

Row MeasureRow(ComponentVisual& component, Columns& columns)
{
    Row row{&component, {}, {}, RoundUp(component.height)};
    CollectCells(component, row.cells);
    for (size_t i = 0; i < row.cells.size(); ++i)
    {
        const ComponentVisual& cell = *row.cells[i];
        if (i == columns.size())
            columns.push_back({.width = RoundUp(cell.width)});
        Column& column = columns[i];
        if (const auto* minimum = cell.FindProperty<Vector2>(MinimumSizeName))
        {
            const Vector2 size = minimum->GetValue();
            column.minimum = std::max(column.minimum, RoundUp(size.x));
            column.width = std::max(column.width, column.minimum);
            row.height = std::max(row.height, RoundUp(size.y));
        }
        if (const auto* maximum = cell.FindProperty<Vector2>(MaximumSizeName))
        {
            const Vector2 size = maximum->GetValue();
            if (size.x >= 1)
                column.maximum = column.maximum > 0 ? std::min(column.maximum, RoundUp(size.x)) : RoundUp(size.x);
            if (column.maximum > 0)
                column.width = std::min(column.width, column.maximum);
            if (size.y >= 1)
                row.height = std::min(row.height, RoundUp(size.y));
        }
    }
    row.columns = columns;
    return row;
}

// Distributes the remaining units one by one, within the columns' limits.
void HandOut(Columns& columns, int rest)
{
    const int step = rest > 0 ? 1 : -1;
    for (bool hasChanged = true; hasChanged && rest != 0;)
    {
        hasChanged = false;
        for (Column& column : columns)
            if (rest != 0 && column.Bound(column.width + step) == column.width + step)
            {
                column.width += step;
                rest -= step;
                hasChanged = true;
            }
    }
}

// Scales all columns alike. Repeats this, because columns that reach their limit leave space for the others.
void FitColumns(Columns& columns, int available)
{
    constexpr int MaxPasses = 1000;

    int width = GetWidth(columns);
    for (int pass = 0; pass < MaxPasses && width > 0 && width != available; ++pass)
    {
        const int before = width;
        const float scale = float(available) / float(before);
        bool areAllBound = true;
        for (Column& column : columns)
        {
            const int scaled = RoundUp(scale * float(column.width));
            column.width = column.Bound(scaled);
            areAllBound = areAllBound && column.width != scaled;
        }
        if (GetWidth(columns) == before)
            HandOut(columns, available - before);
        width = GetWidth(columns);
        if (areAllBound || width == before)
            return;
    }
}

void Place(ComponentVisual& component, Vector3 corner, int width, int height)
{
    component.dock = DockToText(UIDock::None);
    component.anchor = AnchorFlags::ToText(AnchorFlags::None);
    component.rotation = Rotation{};
    component.scale = Vector3::One;
    component.width = float(width);
    component.height = float(height);
    component.SetCornerPosition(corner);
}

Vector3 GetCorner(const ComponentVisual& component) // in its own coordinates
{
    const Vector2 offset = component.GetOriginOffset();
    return {-offset.x, -offset.y, -component.origin->z};
}
}

void ComponentTableLayout::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (IsLoaded() && (&property == &autoSizeColumnsToFit || &property == &autoSizeContainerWidth ||
                       &property == &autoSizeContainerHeight))
        InvalidateLayout();
}

int ComponentTableLayout::GetAvailableWidth() const { return RoundUp(width - layoutMarginsLeft - layoutMarginsRight); }

void ComponentTableLayout::PerformLayout()
{
    ComponentVisual::PerformLayout();

    std::vector<Row> rows;
    Columns columns;
    int contentHeight = 0;
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* row = GameCore::Cast<ComponentTableRow>(child))
            contentHeight += rows.emplace_back(MeasureRow(*row, columns)).height;

    // The table's size must be set first, because its origin may be the centre.
    if (!columns.empty())
    {
        if (autoSizeContainerHeight)
            height = layoutMarginsTop + float(contentHeight) + layoutMarginsBottom;
        if (autoSizeContainerWidth)
            width = layoutMarginsLeft + float(GetWidth(columns)) + layoutMarginsRight;
        else if (autoSizeColumnsToFit && GetWidth(columns) != GetAvailableWidth())
        {
            FitColumns(columns, GetAvailableWidth());
            for (Row& row : rows)
                row.columns = columns;
        }
    }

    Vector3 rowCorner = GetCorner(*this) + Vector3{layoutMarginsLeft, layoutMarginsTop, 0};
    for (const Row& row : rows)
    {
        Place(*row.component, rowCorner, GetAvailableWidth(), row.height);
        rowCorner.y += float(row.height);
        Vector3 cellCorner = GetCorner(*row.component);
        for (size_t i = 0; i < row.cells.size(); ++i)
        {
            Place(*row.cells[i], cellCorner, row.columns[i].width, row.height);
            cellCorner.x += float(row.columns[i].width);
        }
    }
}
}
