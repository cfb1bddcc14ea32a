#include "engine/core/Csv.h"
#include "engine/core/Log.h"
#include "engine/ui/files/StringTableWriter.h"
#include "tools/compiler/Step.h"

#include <algorithm>
#include <set>

namespace Tavrel::ContentCompiler
{
namespace
{
// The numbers in the text that the game replaces, such as {0}
std::set<std::string_view> FindPlaceholders(std::string_view text)
{
    std::set<std::string_view> found;
    for (size_t i = text.find('{'); i != text.npos; i = text.find('{', i + 1))
        if (const std::string_view place = text.substr(i, 3); place.size() == 3 && place[1] >= '0' && place[2] == '}')
            found.insert(place);
    return found;
}

// A translation may use other numbers, such as a month's name instead of its number, but not fewer.
void CheckPlaceholders(Job& job, const std::vector<CsvRow>& table)
{
    for (const CsvRow& row : table)
        for (size_t i = 2; i < row.cells.size(); ++i)
            if (const auto wanted = FindPlaceholders(row.cells[1]);
                !row.cells[i].empty() && FindPlaceholders(row.cells[i]).size() < wanted.size())
                job.Error(job.GetSource(), row.line,
                          Format("{0}: \"{1}\" lacks a {2} of the first language's text", row.cells[0], row.cells[i],
                                 *wanted.rbegin()));
}

// The game shows such texts in the first language, so that one can translate them later. This isn't an error.
void TellWhatIsNotTranslated(const Job& job, const std::vector<CsvRow>& table)
{
    for (size_t language = 2; !table.empty() && language < table[0].cells.size(); ++language)
    {
        const auto lacks = [language](const CsvRow& row)
        { return row.cells.size() > 1 && (row.cells.size() <= language || row.cells[language].empty()); };
        if (const auto first = std::ranges::find_if(table, lacks); first != table.end())
        {
            const auto others = std::ranges::count_if(table, lacks) - 1;
            Log("{0}:{1}: {2} isn't translated into \"{3}\"{4}", job.GetSource(), first->line, first->cells[0],
                table[0].cells[language], others > 0 ? Format(", nor are {0} other texts", others) : AsciiString());
        }
    }
}

// "stringtables/NAME.csv" becomes "stringtables/NAME_header.str" and a file for each language.
void CompileTexts(Job& job)
{
    const std::string text = job.ReadText(job.GetSource());
    const std::vector<CsvRow> rows = ParseCsv(text);
    CheckPlaceholders(job, rows);
    TellWhatIsNotTranslated(job, rows);
    const StringTableFiles table = WriteStringTable(text);
    for (const AsciiString& problem : table.problems)
    {
        const std::string_view line = problem.View();
        job.Error(job.GetSource(), std::atoi(problem.CString()), line.substr(line.find(' ') + 1));
    }
    for (const StringTableFiles::File& file : table.files)
        job.Write(WithExtension(job.GetSource(), "") + '_' + file.suffix.CString() + ".str", file.bytes);
}

const RegisterStep
    step({.name = "texts", .version = 3, .groupOf = ByExtension({".csv"}, "stringtables/"), .compile = CompileTexts});
}
}
