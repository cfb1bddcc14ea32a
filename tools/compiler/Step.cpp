/*
 * Keeps the list of steps that RegisterStep objects fill while the program starts, and has small
 * helpers for versions and paths.
 */
#include "tools/compiler/Step.h"

#include <algorithm>
#include <chrono>
#include <cstdint>

namespace Tavrel::ContentCompiler
{
namespace
{
// Created on first use, since the order in which different files' static objects are constructed
// isn't defined.
std::vector<Step>& Steps()
{
    static std::vector<Step> steps;
    return steps;
}
}

RegisterStep::RegisterStep(Step step) { Steps().push_back(std::move(step)); }

const std::vector<Step>& GetSteps() { return Steps(); }

int GetProgramVersion()
{
    std::error_code ignored;
    const auto time = std::filesystem::last_write_time("/proc/self/exe", ignored).time_since_epoch();
    // The mask keeps the low 31 bits, so the version is never negative.
    return int(std::chrono::duration_cast<std::chrono::seconds>(time).count() & INT32_MAX);
}

std::function<std::string(const std::string&)> ByExtension(std::vector<std::string_view> extensions,
                                                           std::string_view folder)
{
    // Copies the views but not their characters, so callers should pass literals. Case matters in
    // the folder but not in the extension.
    return [=](const std::string& path)
    {
        const auto hasExtension = [name = AsciiString(path)](std::string_view extension)
        { return name.EndsWithNoCase(extension); };
        return path.starts_with(folder) && std::ranges::any_of(extensions, hasExtension) ? path : std::string();
    };
}

std::string WithExtension(const std::string& path, std::string_view extension)
{
    return std::filesystem::path(path).replace_extension(extension).generic_string();
}
}
