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
    bool hasStrayQuote = false; // a quotation mark that is never closed, or stands inside of a cell
};

// Cells are separated by commas; one in quotation marks may hold commas, line ends and doubled quotation marks. Empty
// lines are left out.
std::vector<CsvRow> ParseCsv(std::string_view text);
}
