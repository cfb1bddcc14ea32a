#pragma once

#include "tools/compiler/Step.h"

#include <atomic>
#include <set>

namespace Tavrel::ContentCompiler
{
// Turns a content folder into the bundle that the game loads, and does again only what has changed.
class Compiler
{
public:
    Compiler(std::filesystem::path sourceFolder, std::filesystem::path outputFolder);

    bool Run(const std::vector<Step>& steps = GetSteps()); // false when there were errors
    const std::vector<std::string>& GetErrors() const { return errors; }
    int GetCompiledCount() const { return compiledCount; }

private:
    // What is remembered of a job that has succeeded.
    struct Record
    {
        int version = 0;
        std::map<std::string, FileState> readSources;
        std::map<std::string, FileState> readBuilt;
        std::map<std::string, FileState> written;
    };
    using Records = std::map<std::string, Record>; // by step and group

    struct PlannedJob
    {
        const Step* step;
        std::string key;
        Job job;
        bool hasRun = false;
    };

    std::vector<PlannedJob> Plan(const std::vector<Step>& steps);
    void RunStage(const std::vector<PlannedJob*>& jobs);
    void RunJob(PlannedJob& planned);
    bool IsUpToDate(const PlannedJob& planned);
    void Finish(PlannedJob& planned);
    void RemoveLeftovers();
    void WriteGuid() const;

    Records LoadRecords() const;
    void SaveRecords() const;

    std::filesystem::path sourceFolder;
    std::filesystem::path outputFolder;
    std::filesystem::path recordsFile;
    Records before;
    Records after;
    std::map<std::string, std::string> writers; // of each file in the bundle
    std::vector<std::string> errors;
    std::atomic<int> compiledCount = 0;
};
}
