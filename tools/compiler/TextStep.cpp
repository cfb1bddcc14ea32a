#include "engine/ui/files/StringTableWriter.h"
#include "tools/compiler/Step.h"

namespace Tavrel::ContentCompiler
{
namespace
{
// "stringtables/NAME.csv" becomes "stringtables/NAME_header.str" and a file for each language.
void CompileTexts(Job& job)
{
    const StringTableFiles table = WriteStringTable(job.ReadText(job.GetSource()));
    for (const AsciiString& problem : table.problems)
    {
        const std::string_view text = problem.View();
        job.Error(job.GetSource(), std::atoi(problem.CString()), text.substr(text.find(' ') + 1));
    }
    for (const StringTableFiles::File& file : table.files)
        job.Write(WithExtension(job.GetSource(), "") + '_' + file.suffix.CString() + ".str", file.bytes);
}

const RegisterStep
    step({.name = "texts", .version = 2, .groupOf = ByExtension(".csv", "stringtables/"), .compile = CompileTexts});
}
}
