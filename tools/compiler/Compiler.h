#pragma once

#include "tools/compiler/Step.h"

#include <atomic>

namespace Tavrel::ContentCompiler
{
// Compiles a content folder into the bundle that the game loads. Only what has changed is compiled again.
class Compiler
{
public:
    Compiler(std::filesystem::path sourceFolder, std::filesystem::path outputFolder);

    bool Run(const std::vector<Step>& steps = GetSteps()); // false if there were errors
    const std::vector<std::string>& GetErrors() const { return errors; }
    int GetCompiledCount() const { return compiledCount; }

private:
    // What the next run needs to know about a job that succeeded.
    struct Record
    {
        int version = 0;
        std::map<std::string, FileState> readSources;
        std::map<std::string, FileState> readBuilt;
        std::map<std::string, FileState> written;
        std::map<std::string, bool> lookedFor;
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
    void KeepFilesOf(const std::string& key);
    void RemoveLeftovers();
    void WriteGuid() const;

    Records LoadRecords() const;
    void SaveRecords() const;

    std::filesystem::path sourceFolder;
    std::filesystem::path outputFolder;
    std::filesystem::path recordsFile;
    Records before;
    Records after;
    std::map<std::string, std::string> writers; // which job has written each file of the bundle
    std::vector<std::string> errors;
    std::atomic<int> compiledCount = 0;
};
}
