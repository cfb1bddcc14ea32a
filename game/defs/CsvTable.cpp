/*
 * Splits a text into a header and rows of cells, which are looked up by keyword and position, and
 * protects tables with a checksum in the header. Positions outside the table give an empty text,
 * and the counting methods need this to stop.
 */
#include "game/defs/CsvTable.h"

#include "engine/core/Format.h"
#include "engine/core/Hash.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
std::vector<AsciiString> Split(std::string_view line, char separator, bool hasQuotes)
{
    std::vector<AsciiString> cells;
    bool isQuoted = false;
    size_t start = 0;
    // Goes one step past the last character to finish the last cell, so "a,b" gives two cells and
    // "a," gives "a" and an empty one.
    for (size_t i = 0; i <= line.size(); ++i)
    {
        // With quotes, a,"b,c" has two cells. Without them, as in the header, the flag stays false
        // and each separator counts.
        if (i < line.size() && line[i] == '"')
            isQuoted = hasQuotes && !isQuoted;
        if (i < line.size() && (line[i] != separator || isQuoted))
            continue;
        const std::string_view cell = line.substr(start, i - start);
        // Drops the carriage return of Windows line ends, and in the header the checksum as well.
        cells.emplace_back(cell.substr(0, cell.find('\r')));
        start = i + 1;
    }
    return cells;
}

constexpr std::string_view ChecksumTitle = "\rchecksum "; // cells end at a carriage return

AsciiString MakeChecksum(std::string_view rows) { return Format("{0}{1}", ChecksumTitle, HashName(rows)); }
}

CsvTable::CsvTable(std::string_view text, char headerSeparator)
{
    while (!text.empty())
    {
        const size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        // The last line may lack a line break; then end + 1 would be beyond the text.
        text.remove_prefix(std::min(end + 1, text.size()));
        // Empty lines aren't counted as rows.
        if (line.empty())
            continue;
        if (!header.empty())
            rows.push_back(Split(line, ',', true));
        else if (header = Split(line, headerSeparator, false); line.back() == headerSeparator)
            header.pop_back(); // a trailing separator doesn't start a column
    }
}

const AsciiString& CsvTable::GetText(CsvCell cell) const
{
    // The casts turn a negative index into a huge one, so the -1 from FindColumn gives an empty
    // text.
    const bool isThere = size_t(cell.row) < rows.size() && size_t(cell.column) < rows[size_t(cell.row)].size();
    return isThere ? rows[size_t(cell.row)][size_t(cell.column)] : AsciiString::Empty();
}

int CsvTable::FindColumn(std::string_view keyword) const
{
    const auto found = std::find(header.begin(), header.end(), keyword);
    return found == header.end() ? -1 : int(found - header.begin());
}

int CsvTable::CountColumns(CsvCell cell) const
{
    int count = 0;
    while (cell.column + count < GetColumnCount() && !GetText({cell.column + count, cell.row}).IsEmpty())
        ++count;
    return count;
}

int CsvTable::CountRows(CsvCell cell) const
{
    int count = 0;
    while (!GetText({cell.column, cell.row + count}).IsEmpty())
        ++count;
    return count;
}

std::string AddChecksum(std::string table)
{
    const size_t end = std::min(table.find('\n'), table.size());
    // The hash covers all from the first line break on, so a table that lost its last rows no
    // longer matches.
    return table.insert(end, MakeChecksum(std::string_view(table).substr(end)).View());
}

bool HasWrongChecksum(std::string_view table)
{
    const size_t end = std::min(table.find('\n'), table.size());
    const std::string_view header = table.substr(0, end);
    return header.find(ChecksumTitle) != header.npos && !header.ends_with(MakeChecksum(table.substr(end)).View());
}
}
