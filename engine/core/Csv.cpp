#include "engine/core/Csv.h"

namespace Tavrel
{
std::vector<CsvRow> ParseCsv(std::string_view text)
{
    std::vector<CsvRow> rows;
    CsvRow row;
    std::string cell;
    int line = row.line = 1;
    bool isQuoted = false;
    bool wasQuoted = false; // the cell had quotation marks

    const auto endCell = [&]
    {
        row.cells.push_back(std::move(cell));
        cell.clear();
        wasQuoted = false;
    };
    const auto endRow = [&]
    {
        endCell();
        if (row.cells.size() > 1 || !row.cells[0].empty())
            rows.push_back(std::move(row));
        row = {{}, line};
    };
    for (size_t i = 0; i < text.size(); ++i)
    {
        const char c = text[i];
        line += c == '\n';
        if (c == '"')
        {
            const bool isDoubled = isQuoted && i + 1 < text.size() && text[i + 1] == '"';
            if (isDoubled)
                cell += text[++i];
            else
            {
                row.hasStrayQuote |= !isQuoted && (wasQuoted || !cell.empty());
                isQuoted = !isQuoted;
                wasQuoted = true;
            }
        }
        else if (isQuoted)
            cell += c;
        else if (c == ',')
            endCell();
        else if (c == '\n')
            endRow();
        else if (c != '\r')
        {
            row.hasStrayQuote |= wasQuoted;
            cell += c;
        }
    }
    row.hasStrayQuote |= isQuoted;
    endRow();
    return rows;
}
}
