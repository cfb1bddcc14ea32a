/*
 * Turns the cells of one section of a table into numbers, lists and texts. The constructor finds
 * the keyword's column, and every later position counts from there. Single numbers pass through
 * one shared check, while lists are parsed part by part. Bad content never stops the reading: it
 * is added to the caller's list of faults, and a usable value is returned.
 */
#include "game/defs/TableSection.h"

#include "engine/core/Path.h"

#include <charconv>

namespace Tavrel
{
namespace
{
template <typename T>
bool ReadNumber(std::string_view text, T& value)
{
    // The whole text has to be a number. "12x" fails but leaves 12 in the value, and text without
    // a number at its start leaves the value as it was.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}
}

TableSection::TableSection(const CsvTable& table, std::string_view file, std::string_view keyword,
                           ContentFaults& faults)
    : table(table), file(file), keyword(keyword), faults(faults), first(table.FindColumn(keyword)), isThere(first >= 0)
{
    if (!isThere)
    {
        AddFault("the keyword is missing in the first line");
        // Relies on AddFault having just appended the entry.
        faults.back().isGrave = true;
        first = table.GetColumnCount(); // all cells are empty there
    }
}

int TableSection::Int(int column, int row) const { return Number<int>(column, row, "isn't a whole number"); }

float TableSection::Float(int column, int row) const { return Number<float>(column, row, "isn't a number"); }

template <typename T>
T TableSection::Number(int column, int row, std::string_view fault) const
{
    T value = 0;
    const AsciiString text = Text(column, row).Trim();
    // An empty cell counts as 0 without a fault.
    if (!text.IsEmpty() && !ReadNumber(text, value))
        AddFault(column, row, fault);
    // NaN, which from_chars accepts for floats, fails this comparison too and so becomes 0.
    if (value >= 0)
        return value;
    AddFault(column, row, "is less than 0"); // such a price would pay the buyer
    return 0;
}

std::vector<AsciiString> TableSection::Texts(int column, int row) const
{
    static const AsciiString Semicolon = ";";
    return Tokenize(Text(column, row), {&Semicolon, 1}, false);
}

std::vector<int> TableSection::Ints(int column, int row) const
{
    std::vector<int> values;
    // The value is added before it is parsed, so a bad part keeps its place: "3;x;5" gives 3, 0,
    // 5.
    for (const AsciiString& text : Texts(column, row))
        if (!ReadNumber(text.Trim(), values.emplace_back()))
            AddFault(column, row, "contains something that isn't a whole number");
    return values;
}

std::vector<int> TableSection::Column(int column, int row) const
{
    std::vector<int> values;
    for (int count = CountRows(column, row), i = 0; i < count; ++i)
        values.push_back(Int(column, row + i));
    return values;
}

void TableSection::AddFault(int column, int row, std::string_view fault) const
{
    AsciiString letters;
    // Spreadsheet letters have no zero, hence the - 1 in both places. For the 28th column, 27 % 26
    // gives B, then 27 / 26 leaves 1, which gives A in front: "AB". Row 0 is the second line of
    // the sheet, hence row + 2.
    for (int number = first + column + 1; number > 0; number = (number - 1) / 26)
        letters = AsciiString(std::string(1, char('A' + (number - 1) % 26))) + letters;
    AddFault(Format("cell {0}{1}: \"{2}\" {3}", letters, row + 2, Text(column, row), fault));
}

void TableSection::AddFault(std::string_view fault) const
{
    faults.push_back({file, 0, Format("{0}, {1}", keyword, fault)});
}
}
