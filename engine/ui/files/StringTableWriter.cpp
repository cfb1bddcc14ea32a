/*
 * Turns a CSV table into a header file and one file of texts per language, all in memory.
 * WriteStringTable checks the whole table first and puts its rows into a map sorted by key.
 * MakeHeader and MakeTexts then walk this same map, so the nth record of each text file belongs to
 * the nth key of the header. The map holds pointers to the rows, so the parsed table must stay
 * alive and unchanged until the files are made.
 */
#include "engine/ui/files/StringTableWriter.h"

#include "engine/core/BinaryWriter.h"
#include "engine/core/Csv.h"
#include "engine/core/Digest.h"
#include "engine/core/Format.h"
#include "engine/core/Utf8.h"

#include <algorithm>
#include <map>

namespace Tavrel
{
namespace
{
constexpr uint32_t Version = 3;

// Collects zero-terminated texts that records refer to by offset. Records go to a writer of their
// own, because the pool is written before them and its size, which comes first, is known only when
// the last text is in.
class TextPool
{
public:
    // Adding "ab" and then "c" returns 0 and 3, as the terminator takes a byte too.
    uint32_t Add(std::string_view text)
    {
        const auto offset = uint32_t(bytes.GetSize());
        bytes.WriteBytes(std::as_bytes(std::span(text)));
        bytes.WriteU8(0);
        return offset;
    }
    // Writes the text's offset and its length in characters and in bytes
    void AddRecord(BinaryWriter& records, std::string_view text)
    {
        records.WriteU32(Add(text));
        records.WriteU32(uint32_t(ToCodePoints(text).size()));
        records.WriteU32(uint32_t(text.size()));
    }
    void WriteTo(BinaryWriter& writer) const
    {
        writer.WriteU32(uint32_t(bytes.GetSize()));
        writer.WriteBytes(bytes.GetBytes());
    }

private:
    BinaryWriter bytes;
};

FileBytes MakeFile(const Sha512Digest::Value& identity, const FileBytes& body)
{
    BinaryWriter file;
    file.WriteU32(Version);
    file.WriteBytes(identity);
    file.WriteU32(uint32_t(body.size()));
    file.WriteBytes(body);
    return file.TakeBytes();
}

struct Language
{
    std::string tag;
    std::string name;
};

Language ReadLanguage(const std::string& title)
{
    const size_t colon = title.find(':');
    if (colon == std::string::npos)
        return {title, title};
    // For "en: English" the search starts at 3 and finds 4. For "en:" it finds nothing, and
    // std::min keeps substr from throwing, so the name is empty.
    const size_t name = title.find_first_not_of(' ', colon + 1);
    return {title.substr(0, colon), title.substr(std::min(name, title.size()))};
}

FileBytes MakeHeader(const Sha512Digest::Value& identity, const std::map<std::string, const CsvRow*>& rows,
                     const std::vector<Language>& languages)
{
    TextPool pool;
    BinaryWriter records;
    uint32_t index = 0;
    for (const auto& [key, row] : rows)
    {
        pool.AddRecord(records, key);
        for (int i = 0; i < 6; ++i)
            records.WriteU32(0); // two more texts, always empty
        records.WriteU32(index++);
    }
    std::vector<uint32_t> tags, names;
    for (const Language& language : languages)
    {
        tags.push_back(pool.Add(language.tag));
        names.push_back(pool.Add(language.name));
    }

    BinaryWriter body;
    pool.WriteTo(body);
    body.WriteU32(index);
    body.WriteBytes(records.GetBytes());
    body.WriteU32(uint32_t(languages.size()));
    // The tags are written twice because each language's file takes its tag as suffix.
    for (const auto* offsets : {&tags, &tags, &names}) // tags, file suffixes, names
        for (const uint32_t offset : *offsets)
            body.WriteU32(offset);
    return MakeFile(identity, body.GetBytes());
}

FileBytes MakeTexts(const Sha512Digest::Value& identity, const std::map<std::string, const CsvRow*>& rows,
                    size_t column)
{
    TextPool pool;
    BinaryWriter records;
    for (const auto& [key, row] : rows)
    {
        // A short row counts as untranslated in the columns it lacks. Cell 1 exists, because
        // WriteStringTable rejects rows with fewer than two cells.
        const bool isTranslated = column < row->cells.size() && !row->cells[column].empty();
        pool.AddRecord(records, isTranslated ? row->cells[column] : row->cells[1]);
    }
    BinaryWriter body;
    body.WriteU32(0);
    pool.WriteTo(body);
    body.WriteU32(uint32_t(rows.size()));
    body.WriteBytes(records.GetBytes());
    return MakeFile(identity, body.GetBytes());
}
}

StringTableFiles WriteStringTable(std::string_view csv)
{
    StringTableFiles result;
    const std::vector<CsvRow> table = ParseCsv(csv);
    if (table.empty() || table[0].cells.size() < 2)
    {
        result.problems.push_back("1: the first row must name the languages");
        return result;
    }

    std::vector<Language> languages;
    for (size_t i = 1; i < table[0].cells.size(); ++i)
        languages.push_back(ReadLanguage(table[0].cells[i]));

    std::map<std::string, const CsvRow*> rows; // sorted by their bytes, because the reader uses a binary search
    for (size_t i = 1; i < table.size(); ++i)
    {
        const CsvRow& row = table[i];
        // A row enters the map only after the other checks, so a rejected row doesn't turn a later
        // one with the same key into a duplicate.
        if (row.hasStrayQuote)
            result.problems.push_back(
                Format("{0}: {1} has a quotation mark that isn't closed, or isn't doubled within a text", row.line,
                       row.cells[0]));
        else if (row.cells.size() < 2 || row.cells.size() > table[0].cells.size())
            result.problems.push_back(Format("{0}: {1} has {2} texts for {3} languages", row.line, row.cells[0],
                                             row.cells.size() - 1, languages.size()));
        else if (!rows.emplace(row.cells[0], &row).second)
            result.problems.push_back(Format("{0}: there is already a text {1}", row.line, row.cells[0]));
    }
    if (!result.problems.empty())
        return result;

    // The hash ties the text files to the keys that they were written with.
    Sha512Digest digest;
    // The terminator is hashed too, so that the keys "ab", "c" and the keys "a", "bc" are
    // different input. Texts aren't hashed: changing a translation keeps the identity.
    for (const auto& [key, row] : rows)
        digest.Update(std::as_bytes(std::span(key.c_str(), key.size() + 1)));
    const Sha512Digest::Value identity = digest.Finish();

    result.files.push_back({"header", MakeHeader(identity, rows, languages)});
    for (size_t i = 0; i < languages.size(); ++i)
        result.files.push_back({AsciiString(languages[i].tag), MakeTexts(identity, rows, i + 1)});
    return result;
}
}
