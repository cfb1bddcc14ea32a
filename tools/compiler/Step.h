#pragma once

#include "tools/compiler/Job.h"

#include <functional>

namespace Tavrel::ContentCompiler
{
// How one kind of source becomes a part of the bundle. One line registers it:
//
//     const RegisterStep step({.name = "sounds", .groupOf = ByExtension(".wav"), .compile = CompileSound});
struct Step
{
    std::string name;
    int version = 1; // raise it when the same source gives another result than before
    int stage = 0;   // runs when the steps of all lower stages are done

    // The group in which a source is compiled: its own path when it stands alone, a folder's when the folder becomes
    // one file, and nothing when it is none of this step's.
    std::function<std::string(const std::string& path)> groupOf;
    // For what comes from the program itself: one job each time, with all sources of the step, if there are any.
    bool runsAlways = false;
    std::function<void(Job&)> compile; // on any thread, beside other jobs
};

struct RegisterStep
{
    explicit RegisterStep(Step step);
};

const std::vector<Step>& GetSteps();

// Files with this extension, each alone; in a folder, or anywhere.
std::function<std::string(const std::string&)> ByExtension(std::string extension, std::string folder = "");
std::string WithExtension(const std::string& path, std::string_view extension); // "a/b.svg" becomes "a/b.tex"
}
