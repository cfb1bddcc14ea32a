#pragma once

#include "engine/core/Format.h"
#include "game/defs/ContentFaults.h"
#include "game/defs/CsvTable.h"
#include "game/defs/EnumNames.h"

namespace Tavrel
{
// One section of a balancing table. Columns count from its keyword, rows from the line below. Invalid cells are worth
// the number that they begin with, or 0, and are reported with the cell's name in a spreadsheet, such as "B7".
class TableSection
{
public:
    // Without the keyword the section is empty, which is reported, too.
    TableSection(const CsvTable& table, std::string_view file, std::string_view keyword, ContentFaults& faults);

    const AsciiString& Text(int column, int row) const { return table.GetText(At(column, row)); }
    int Int(int column, int row) const;
    float Float(int column, int row) const;
    std::vector<int> Ints(int column, int row) const; // separated by semicolons
    std::vector<AsciiString> Texts(int column, int row) const;
    std::vector<int> Column(int column, int row) const; // all numbers from there on down

    template <typename E>
    E Name(int column, int row, std::string_view what, E otherwise = E(NamesOf<E>.unknown)) const
    {
        const E value = FromName<E>(Text(column, row));
        if (int(value) != NamesOf<E>.unknown)
            return value;
        AddFault(column, row, what);
        return otherwise;
    }

    int CountColumns(int column, int row) const { return table.CountColumns(At(column, row)); }
    int CountRows(int column, int row) const { return isThere ? table.CountRows(At(column, row)) : 0; }

    void AddFault(int column, int row, std::string_view fault) const; // the fault follows the cell's text
    void AddFault(std::string_view fault) const;

private:
    template <typename T>
    T Number(int column, int row, std::string_view fault) const;
    CsvCell At(int column, int row) const { return {first + column, row}; }

    const CsvTable& table;
    AsciiString file;
    AsciiString keyword;
    ContentFaults& faults;
    int first;
    bool isThere;
};
}
