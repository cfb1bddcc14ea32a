/*
 * Compiles the game's JSON records and CSV tables as one job: it parses them, passes them to the
 * game's own readers, reports what is wrong and writes scrambled files. Each JSON file goes
 * through CompileList, and one SourceReading collects the results of all of them. Tables come
 * after the records they refer to, and the checks across records run last. A missing or unreadable
 * file clears isWhole, which skips the tables and those checks, as they would mostly report
 * consequences of the gap.
 */
#include "engine/core/Format.h"
#include "game/defs/CsvTable.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/MetaTables.h"
#include "tools/compiler/RecordCheck.h"
#include "tools/compiler/SourceReading.h"
#include "tools/compiler/Step.h"

#include <algorithm>

namespace Tavrel::ContentCompiler
{
namespace
{
// Records refer to each other across files, and the tables refer to records, so all of them are one job.
std::string TakeRecords(const std::string& path)
{
    const bool isRecords =
        (path.starts_with("json/") && path.ends_with(".json")) || (path.starts_with("csv/") && path.ends_with(".csv"));
    return isRecords ? "records" : "";
}

// Takes the bytes by value, because ScrambleData changes them in place.
void WriteScrambled(Job& job, const std::string& path, FileBytes bytes)
{
    ScrambleData(bytes);
    job.Write(path, bytes);
}

std::string GetPath(const DefDatabase::Entry& entry) { return Format("json/{0}.json", entry.name).CString(); }

// False if the file can't be read.
bool CompileList(Job& job, const std::string& path, const DefDatabase& database, SourceReading& reading,
                 const std::set<std::string>& textKeys)
{
    const std::string text = job.ReadText(path);
    json_error_t error;
    // A key that occurs twice in one object is an error here. Without the flag the parser would
    // quietly keep the last value.
    const JsonPtr file(json_loadb(text.data(), text.size(), JSON_REJECT_DUPLICATES, &error));
    if (!file)
    {
        job.Error(path, error.line, error.text);
        return false;
    }
    const auto entry = std::ranges::find(database.GetEntries(), path, GetPath);
    if (entry == database.GetEntries().end())
    {
        job.Error(path, 0, "the game has no records of that name");
        // The file could be parsed and no entry is waiting for it, so true lets the later checks
        // run.
        return true;
    }
    const JsonPlaces& places = reading.BeginFile(text, file.get());
    CheckTextKeys(job, path, places, textKeys);
    CheckPictures(job, path, places);
    database.Read(*entry, file.get(), reading);
    const AsciiString written = WriteJson(file.get(), 0);
    const auto bytes = std::as_bytes(std::span(written.CString(), written.GetLength()));
    WriteScrambled(job, path, {bytes.begin(), bytes.end()});
    return true;
}

// Records in a missing file would be reported wherever another one refers to them.
bool HasAllFiles(Job& job, const DefDatabase& database)
{
    bool hasAll = true;
    for (const DefDatabase::Entry& entry : database.GetEntries())
        if (std::ranges::find(job.GetSources(), GetPath(entry)) == job.GetSources().end())
        {
            job.Error(GetPath(entry), 0, "the game needs this file, and it is missing");
            hasAll = false;
        }
    return hasAll;
}

// The line with a quotation mark that isn't closed, or 0. Cells of these tables end with their line.
int FindOpenQuote(std::string_view text)
{
    for (int line = 1; !text.empty(); ++line)
    {
        const std::string_view row = text.substr(0, text.find('\n'));
        // A doubled mark inside a cell adds two and keeps the count even. With the rows a,"b" and
        // c,"d the counts are 2 and 1, so the result is 2.
        if (std::ranges::count(row, '"') % 2 != 0)
            return line;
        // The last row may have no line break, and then its size plus 1 is more than what is left.
        text.remove_prefix(std::min(row.size() + 1, text.size()));
    }
    return 0;
}

void CompileTables(Job& job, ContentFaults& faults)
{
    MetaTables tables;
    const std::pair<const char*, void (MetaTables::*)(std::string_view, ContentFaults&)> readers[] = {
        {"csv/meta.csv", &MetaTables::ReadMeta},
        {"csv/ads.csv", &MetaTables::ReadAds},
        {"csv/shop.csv", &MetaTables::ReadShop}};
    for (const auto& [path, read] : readers)
    {
        const std::string text = AddChecksum(job.ReadText(path));
        // The reader is skipped for such a table, so the open mark is its only message from here.
        if (const int line = FindOpenQuote(text))
            job.Error(path, line, "a quotation mark isn't closed");
        else
            (tables.*read)(text, faults);
        const auto bytes = std::as_bytes(std::span(text));
        WriteScrambled(job, path, {bytes.begin(), bytes.end()});
    }
}

void CompileRecords(Job& job)
{
    const DefDatabase database;
    SourceReading reading;
    reading.SetStrict(true);
    const std::set<std::string> textKeys = ReadTextKeys(job);
    bool isWhole = HasAllFiles(job, database);
    // The operator &= calls CompileList even when isWhole is already false, so one run reports the
    // mistakes of all files.
    for (const std::string& path : job.GetSources())
        if (path.ends_with(".json"))
            isWhole &= CompileList(job, path, database, reading, textKeys);
    if (isWhole)
        reading.AddUnreadFaults();
    // This is a copy, which CompileTables extends. AddUnreadFaults has to come before it, or its
    // faults wouldn't be among those reported below.
    ContentFaults faults = reading.GetFaults();
    if (isWhole)
        CompileTables(job, faults);
    for (const ContentFault& fault : faults)
        job.Error(std::string(fault.file.View()), fault.line, fault.text);
    // CheckEmitters isn't called here: it needs compiled particles and belongs to the later step
    // for bundles.
    if (isWhole)
    {
        CheckHero(job, reading);
        CheckAlbums(job, reading);
        CheckSounds(job, reading);
        CheckOverlays(job, reading);
        CheckAnimations(job, reading);
    }
}

const RegisterStep
    step({.name = "records", .version = GetProgramVersion(), .groupOf = TakeRecords, .compile = CompileRecords});
}
}
