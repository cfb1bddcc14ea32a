#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Tavrel
{
// One row of a table: its cells, and the line of the file on which it starts.
struct CsvRow
{
    std::vector<std::string> cells;
    int line = 0;
    bool hasStrayQuote = false; // one that is never closed, or in the middle of a cell
};

// Cells are separated by commas; a cell in quotation marks may contain commas, line ends and doubled quotation
// marks. Empty lines are skipped.
std::vector<CsvRow> ParseCsv(std::string_view text);
}
