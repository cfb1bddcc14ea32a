#pragma once

#include "tools/compiler/Job.h"

#include <functional>

namespace Tavrel::ContentCompiler
{
// Compiles one kind of source. One line registers it:
//
//     const RegisterStep step({.name = "sounds", .groupOf = ByExtension({".wav"}), .compile = CompileSound});
struct Step
{
    std::string name;
    int version = 1; // increase it when the step writes something different for the same source
    int stage = 0;   // runs after all steps with lower stages

    // Sources with the same group are compiled together: the file's own path, or that of a folder that becomes one
    // file. Empty if the step doesn't compile the file.
    std::function<std::string(const std::string& path)> groupOf;
    // For output that depends on the program itself: one job with all sources, in every run
    bool runsAlways = false;
    std::function<void(Job&)> compile; // on any thread, in parallel with other jobs
};

struct RegisterStep
{
    explicit RegisterStep(Step step);
};

const std::vector<Step>& GetSteps();

// Differs after each build: the version of steps that check sources with the game's own classes.
int GetProgramVersion();

// A groupOf for files with one of these extensions, each by itself; in a folder, or anywhere
std::function<std::string(const std::string&)> ByExtension(std::vector<std::string_view> extensions,
                                                           std::string_view folder = "");
std::string WithExtension(const std::string& path, std::string_view extension); // "a/b.svg" becomes "a/b.tex"
}
