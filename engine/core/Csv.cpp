#include "engine/core/Csv.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Reads the row at the start of the text. Returns its length with the line end.
size_t ReadRow(std::string_view text, CsvRow& row)
{
    std::string cell;
    bool isQuoted = false;
    bool wasQuoted = false; // the cell had quotation marks
    const auto endCell = [&]
    {
        row.cells.push_back(std::move(cell));
        cell.clear();
        wasQuoted = false;
    };
    size_t i = 0;
    for (; i < text.size() && (isQuoted || text[i] != '\n'); ++i)
    {
        const char c = text[i];
        if (c == '"' && isQuoted && i + 1 < text.size() && text[i + 1] == '"')
            cell += text[++i];
        else if (c == '"')
        {
            row.hasStrayQuote |= !isQuoted && (wasQuoted || !cell.empty());
            isQuoted = !isQuoted;
            wasQuoted = true;
        }
        else if (isQuoted)
            cell += c;
        else if (c == ',')
            endCell();
        else if (c != '\r')
        {
            row.hasStrayQuote |= wasQuoted;
            cell += c;
        }
    }
    row.hasStrayQuote |= isQuoted;
    endCell();
    return std::min(i + 1, text.size());
}
}

std::vector<CsvRow> ParseCsv(std::string_view text)
{
    std::vector<CsvRow> rows;
    for (int line = 1; !text.empty();)
    {
        CsvRow row{{}, line};
        size_t length = ReadRow(text, row);
        if (row.hasStrayQuote) // it may have swallowed the rows below
        {
            row = {{}, line};
            length = ReadRow(text.substr(0, std::min(text.find('\n'), text.size() - 1) + 1), row);
        }
        line += int(std::ranges::count(text.substr(0, length), '\n'));
        text.remove_prefix(length);
        if (row.cells.size() > 1 || !row.cells[0].empty())
            rows.push_back(std::move(row));
    }
    return rows;
}
}
