/*
 * Measures how long the game's record lists take to parse as JSON, and to parse and read into
 * definitions. MakeFiles loads the list of each database entry, enlarges it with copies and writes
 * it back to text. GetFiles keeps that text for the whole program, so both benchmarks work on the
 * same input and don't time its making. LoadRecords repeats the parsing of ParseRecords, so the
 * difference between them is the cost of the database.
 */
#include "engine/core/Format.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/JsonFiles.h"
#include "tests/support/CompiledRecords.h"

#include <benchmark/benchmark.h>

using namespace Tavrel;

namespace
{
constexpr size_t WantedRecords = 10'000;

// The game's own lists, repeated until they have ten thousand records.
struct File
{
    const char* list;
    AsciiString text;
};

std::vector<File> MakeFiles()
{
    const CompiledRecords content;
    const DefDatabase database;
    size_t count = 0;
    std::vector<std::pair<const char*, JsonPtr>> lists;
    for (const DefDatabase::Entry& entry : database.GetEntries())
        if (JsonPtr file = LoadJson(Format("json/{0}.json", entry.name)))
        {
            count += json_array_size(json_object_get(file.get(), entry.name));
            lists.emplace_back(entry.name, std::move(file));
        }

    std::vector<File> files;
    for (const auto& [name, file] : lists)
    {
        json_t* records = json_object_get(file.get(), name);
        const size_t own = json_array_size(records);
        // All lists grow by the same factor, which keeps their proportions. With 3,000 records in
        // total it is 10000 / 3000 + 1 = 4, so a list of 7 gets 21 copies, for i from 7 to 27, and
        // i % own picks only originals. An empty list stays empty.
        for (size_t i = own; i < own * (WantedRecords / count + 1); ++i)
        {
            // The copy must be deep, or the new guid would also replace the one in the original
            // record.
            const JsonPtr copy(json_deep_copy(json_array_get(records, i % own)));
            json_object_set_new(copy.get(), "guid", json_string(Guid::Generate().ToString().CString()));
            json_array_append(records, copy.get());
        }
        files.push_back({name, WriteJson(file.get(), 0)});
    }
    return files;
}

const std::vector<File>& GetFiles()
{
    static const std::vector<File> files = MakeFiles();
    return files;
}

void ParseRecords(benchmark::State& state)
{
    const std::vector<File>& files = GetFiles();
    for (auto _ : state)
        for (const File& file : files)
            benchmark::DoNotOptimize(ParseJson(file.text, file.list));
}
BENCHMARK(ParseRecords)->Unit(benchmark::kMillisecond);

// Should take at most twice as long as ParseRecords.
void LoadRecords(benchmark::State& state)
{
    const std::vector<File>& files = GetFiles();
    for (auto _ : state)
    {
        const DefDatabase database;
        DefReading reading;
        for (const File& file : files)
        {
            const JsonPtr json = ParseJson(file.text, file.list);
            for (const DefDatabase::Entry& entry : database.GetEntries())
                if (std::string_view(entry.name) == file.list)
                    database.Read(entry, json.get(), reading);
        }
        reading.AddUnreadFaults();
        // Records with faults end in an error instead of a time that looks valid.
        if (!reading.GetFaults().empty())
            state.SkipWithError(reading.GetFaults()[0].text.CString());
    }
}
BENCHMARK(LoadRecords)->Unit(benchmark::kMillisecond);
}
