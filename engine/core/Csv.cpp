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

    const auto endRow = [&]
    {
        row.cells.push_back(std::move(cell));
        if (row.cells.size() > 1 || !row.cells[0].empty())
            rows.push_back(std::move(row));
        row = {{}, line};
        cell.clear();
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
                isQuoted = !isQuoted;
        }
        else if (isQuoted)
            cell += c;
        else if (c == ',')
        {
            row.cells.push_back(std::move(cell));
            cell.clear();
        }
        else if (c == '\n')
            endRow();
        else if (c != '\r')
            cell += c;
    }
    endRow();
    return rows;
}
}
