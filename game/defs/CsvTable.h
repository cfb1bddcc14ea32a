#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel
{
// A cell of a table: the row after the header has number 0.
struct CsvCell
{
    int column = 0;
    int row = 0;
};

// A comma-separated table whose header holds keywords, each above a section of its own. Commas between quotes don't
// part cells; the quotes stay. Cells that aren't there read as empty.
class CsvTable
{
public:
    CsvTable() = default;
    explicit CsvTable(std::string_view text, char headerSeparator = ',');

    int GetRowCount() const { return int(rows.size()); }
    int GetColumnCount() const { return int(header.size()); }
    const AsciiString& GetText(CsvCell cell) const;
    int GetInt(CsvCell cell) const { return GetText(cell).ToInt(); }
    float GetFloat(CsvCell cell) const { return GetText(cell).ToFloat(); }

    int FindColumn(std::string_view keyword) const; // -1 when the header lacks it
    int CountColumns(CsvCell cell) const;           // cells with text, from this one to the right
    int CountRows(CsvCell cell) const;              // and down

private:
    using Row = std::vector<AsciiString>;

    Row header;
    std::vector<Row> rows;
};
}
