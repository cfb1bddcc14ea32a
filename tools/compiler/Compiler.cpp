/*
 * Compiles a content folder incrementally. Plan matches files with steps and groups them into
 * jobs, RunStage runs the jobs of a stage on several threads, and Finish then collects their
 * results on the calling thread. The records of the last run, in "before", decide which jobs can
 * be skipped; those for the next run gather in "after". Finish also fills "writers", which
 * RemoveLeftovers needs complete, so the order of the calls in Run matters. An object is meant for
 * one run, as these members aren't emptied in between.
 */
#include "tools/compiler/Compiler.h"

#include "engine/core/Digest.h"
#include "engine/core/Format.h"
#include "engine/core/Guid.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <fstream>
#include <set>
#include <thread>

namespace Tavrel::ContentCompiler
{
namespace
{
// READMEs are in the same folders as the content.
bool IsNote(const std::filesystem::path& file)
{
    return file.filename().string().starts_with('.') || file.extension() == ".md";
}

// Paths are relative and use forward slashes on every platform, so steps can compare them with
// prefixes like "bundles/". Folders are listed in no fixed order; sorting keeps the jobs, their
// sources and the errors in the same order in each run. A folder that can't be opened gives an
// empty list.
std::vector<std::string> ListFiles(const std::filesystem::path& folder)
{
    std::vector<std::string> files;
    std::error_code error;
    for (auto at = std::filesystem::recursive_directory_iterator(folder, error);
         !error && at != std::filesystem::recursive_directory_iterator(); at.increment(error))
        if (at->is_regular_file(error) && !IsNote(at->path()))
            files.push_back(at->path().lexically_relative(folder).generic_string());
    std::sort(files.begin(), files.end());
    return files;
}

// The records file has a line for each state: a letter, numbers, and the path up to the end of the line.
void WriteStates(std::ostream& stream, char letter, const std::map<std::string, FileState>& states)
{
    // The path comes last because it may contain spaces: LoadRecords takes the rest of the line
    // for it.
    for (const auto& [path, state] : states)
        stream << letter << ' ' << state.size << ' ' << state.time << ' ' << state.hash << ' ' << path << '\n';
}
}

// Adding "." and taking the parent drops a trailing slash: both "out" and "out/" give
// "out.records", beside the folder and not in it. This reads the member, as the parameter has been
// moved from, so outputFolder must stay declared before recordsFile.
Compiler::Compiler(std::filesystem::path source, std::filesystem::path output)
    : sourceFolder(std::move(source)), outputFolder(std::move(output)),
      recordsFile((outputFolder / ".").parent_path().string() + ".records")
{
}

bool Compiler::Run(const std::vector<Step>& steps)
{
    before = LoadRecords();
    std::vector<PlannedJob> jobs = Plan(steps);

    // The stages point into the jobs, so that vector mustn't grow or shrink from here on. The map
    // runs stages by ascending number, and each ends before the next begins, so a job can read
    // what earlier stages have built.
    std::map<int, std::vector<PlannedJob*>> stages;
    for (PlannedJob& job : jobs)
        stages[job.step->stage].push_back(&job);
    for (auto& [stage, stageJobs] : stages)
        RunStage(stageJobs);

    // Going through the jobs in planned order, not in the order they ended, makes it predictable
    // which of two jobs gets the blame for writing the same file.
    for (PlannedJob& job : jobs)
        Finish(job);
    RemoveLeftovers();
    if (errors.empty())
        WriteGuid();
    // Records are saved after errors too, so that the jobs that succeeded needn't run again.
    SaveRecords();
    return errors.empty();
}

std::vector<Compiler::PlannedJob> Compiler::Plan(const std::vector<Step>& steps)
{
    const std::vector<std::string> files = ListFiles(sourceFolder);
    std::set<std::string> taken;
    std::vector<PlannedJob> jobs;
    for (const Step& step : steps)
    {
        std::map<std::string, std::vector<std::string>> groups;
        // A step that always runs gets one job with an empty group, even if it matches no files.
        // All files that it does match become sources of that job.
        if (step.runsAlways)
            groups[""];
        for (const std::string& file : files)
            if (const std::string group = step.groupOf(file); !group.empty())
            {
                groups[step.runsAlways ? "" : group].push_back(file);
                taken.insert(file);
            }
        // The key finds the job's record in the next run, so it has to be unique and stay the
        // same: step "bundles" and group "x" give "bundles x".
        for (const auto& [group, sources] : groups)
            jobs.push_back({&step, step.name + ' ' + group, Job(sourceFolder, outputFolder, group, sources)});
    }
    for (const std::string& file : files)
        if (!taken.contains(file))
            errors.push_back((sourceFolder / file).string() + ": no step compiles files of this kind");
    return jobs;
}

void Compiler::RunStage(const std::vector<PlannedJob*>& jobs)
{
    // Each thread takes the next free index until none is left, so long jobs don't hold up the
    // others.
    std::atomic<size_t> next = 0;
    const auto work = [&]
    {
        for (size_t i = next++; i < jobs.size(); i = next++)
            RunJob(*jobs[i]);
    };
    std::vector<std::jthread> threads;
    // Counting starts at 1 because the calling thread works too: 3 jobs on 8 processors start 2
    // threads. If the number of processors is unknown, it is 0 and the calling thread does
    // everything. The threads are joined when the vector is destroyed, before "work" and "next"
    // are.
    for (unsigned i = 1; i < std::thread::hardware_concurrency() && i < jobs.size(); ++i)
        threads.emplace_back(work);
    work();
}

void Compiler::RunJob(PlannedJob& planned)
{
    if (IsUpToDate(planned))
        return;
    Job& job = planned.job;
    planned.step->compile(job);
    // IsUpToDate wants every source in readSources; one that was missing there would make the job
    // run each time.
    for (const std::string& source : job.sources) // jobs depend on all their sources, even unread ones
        if (!job.readSources.contains(source))
            job.Read(source);
    planned.hasRun = true;
    compiledCount += !planned.step->runsAlways;
}

bool Compiler::IsUpToDate(const PlannedJob& planned)
{
    const auto found = before.find(planned.key);
    if (found == before.end() || found->second.version != planned.step->version || planned.step->runsAlways)
        return false;
    // Several threads get here at once, but keys are unique, so each touches only the states of
    // its own record.
    Record& record = found->second;

    const auto areStillTrue = [](const std::filesystem::path& folder, std::map<std::string, FileState>& states)
    {
        return std::all_of(states.begin(), states.end(),
                           [&](auto& state) { return state.second.IsStillTrue(folder / state.first); });
    };
    const bool hasSameSources = std::all_of(planned.job.sources.begin(), planned.job.sources.end(),
                                            [&](const std::string& path) { return record.readSources.contains(path); });
    // Files that were looked for in vain count as well: if a job went by the absence of a file, it
    // has to run again once that file exists.
    const bool finds = std::all_of(record.lookedFor.begin(), record.lookedFor.end(),
                                   [&](const auto& file)
                                   { return std::filesystem::exists(sourceFolder / file.first) == file.second; });
    // Checking the written files too means that output which was deleted or changed gets built
    // again.
    return hasSameSources && finds && areStillTrue(sourceFolder, record.readSources) &&
           areStillTrue(outputFolder, record.readBuilt) && areStillTrue(outputFolder, record.written);
}

void Compiler::Finish(PlannedJob& planned)
{
    Job& job = planned.job;
    // A skipped job has no results of its own, so its old record is carried over. It exists, or
    // IsUpToDate would have returned false.
    Record record = planned.hasRun
                        ? Record{planned.step->version, job.readSources, job.readBuilt, job.written, job.lookedFor}
                        : before[planned.key];
    // The first job to claim a path keeps it, and a later one gets the error. This must come
    // before the test for errors below, so that the later job's record isn't kept as a success.
    for (const auto& [path, state] : record.written)
        if (const auto [writer, isFirst] = writers.emplace(path, planned.key); !isFirst)
            job.Error(job.sources.empty() ? path : job.GetSource(), 0,
                      Format("it becomes {0}, as \"{1}\" does", path, writer->second));
    if (job.HasErrors())
        KeepFilesOf(planned.key);
    else
        after[planned.key] = std::move(record);
    errors.insert(errors.end(), job.errors.begin(), job.errors.end());
}

// The game goes on with what a job wrote before it found an error. The job runs again next time.
void Compiler::KeepFilesOf(const std::string& key)
{
    const auto old = before.find(key);
    if (old == before.end())
        return;
    for (const auto& [path, state] : old->second.written)
        writers.emplace(path, key);
    // Only the written files are kept. As readSources stays empty, IsUpToDate fails for a job that
    // has sources.
    after[key].written = old->second.written;
}

// Deletes files that are no longer written by any job.
void Compiler::RemoveLeftovers()
{
    // This goes by the old records and not by what is in the folder, so files that no job wrote,
    // such as "guid", stay.
    for (const auto& [key, record] : before)
        for (const auto& [path, state] : record.written)
            if (!writers.contains(path))
            {
                std::error_code ignored;
                std::filesystem::remove(outputFolder / path, ignored);
            }
}

// The guid identifies this exact content; a patch names the one it was made for.
void Compiler::WriteGuid() const
{
    // The maps are sorted, so the text depends only on the keys, paths and hashes, not on which
    // thread was faster.
    std::string contents;
    for (const auto& [key, record] : after)
        for (const auto& [path, state] : record.written)
            contents += Format("{0} {1}\n", path, state.hash).View();
    const Sha256Digest::Value digest = Sha256Digest::Of(std::as_bytes(std::span(contents)));
    std::string guid;
    // The first 16 bytes of the digest give the 32 digits of a guid. Padding matters: a byte of 10
    // has to become "0a", not "a".
    for (size_t i = 0; i < 16; ++i)
    {
        char digits[3];
        std::snprintf(digits, sizeof digits, "%02x", int(digest[i]));
        guid += digits;
    }
    std::ofstream(outputFolder / "guid") << Guid::FromString(guid).ToString();
}

// Without a records file the result is empty and every job runs. A "j" line opens a record, and
// the lines after it belong to that record until the next "j". The letters must match those in
// SaveRecords; "w" is what remains after "s" and "b".
Compiler::Records Compiler::LoadRecords() const
{
    Records records;
    Record* record = nullptr;
    std::ifstream stream(recordsFile);
    for (char kind = 0; stream >> kind;)
    {
        std::string text;
        if (kind == 'j')
        {
            int version = 0;
            stream >> version;
            std::getline(stream >> std::ws, text);
            record = &records[text];
            record->version = version;
            continue;
        }
        if (kind == 'l')
        {
            bool isThere = false;
            stream >> isThere;
            std::getline(stream >> std::ws, text);
            if (record)
                record->lookedFor[text] = isThere;
            continue;
        }
        FileState state;
        stream >> state.size >> state.time >> state.hash;
        std::getline(stream >> std::ws, text);
        if (record)
            (kind == 's' ? record->readSources : kind == 'b' ? record->readBuilt : record->written)[text] = state;
    }
    return records;
}

void Compiler::SaveRecords() const
{
    std::ofstream stream(recordsFile);
    for (const auto& [key, record] : after)
    {
        stream << "j " << record.version << ' ' << key << '\n';
        WriteStates(stream, 's', record.readSources);
        WriteStates(stream, 'b', record.readBuilt);
        WriteStates(stream, 'w', record.written);
        for (const auto& [path, isThere] : record.lookedFor)
            stream << "l " << isThere << ' ' << path << '\n';
    }
}
}
