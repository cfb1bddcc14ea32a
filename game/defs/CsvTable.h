#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel
{
// A cell of a table. Row 0 is the one below the header.
struct CsvCell
{
    int column = 0;
    int row = 0;
};

// A comma-separated table. Each keyword in its header begins a section of columns. Commas within quotes don't separate
// cells, and the quotes are kept. Missing cells are empty.
class CsvTable
{
public:
    CsvTable() = default;
    explicit CsvTable(std::string_view text, char headerSeparator = ',');

    int GetRowCount() const { return int(rows.size()); }
    int GetColumnCount() const { return int(header.size()); }
    const AsciiString& GetText(CsvCell cell) const;

    int FindColumn(std::string_view keyword) const; // -1 when it isn't in the header
    int CountColumns(CsvCell cell) const;           // cells with text, from this one to the right
    int CountRows(CsvCell cell) const;              // cells with text, from this one down

private:
    using Row = std::vector<AsciiString>;

    Row header;
    std::vector<Row> rows;
};

// The content compiler adds a checksum of the rows to the header, so that the game notices a table that is cut off.
std::string AddChecksum(std::string table);
bool HasWrongChecksum(std::string_view table); // false without one
}
