/*
 * Writes log lines to the error output and an optional sink, one at a time under a single lock,
 * which is also held while the sink runs. Lines logged through LogTextOnce are remembered in a set
 * that is never emptied.
 */
#include "engine/core/Log.h"

#include <cstdio>
#include <mutex>
#include <set>
#include <string>
#include <utility>

namespace Tavrel
{
namespace
{
struct Output
{
    // Recursive, because LogTextOnce calls LogText while it holds the lock.
    std::recursive_mutex mutex;
    std::set<std::string, std::less<>> once;
    LogSink sink = nullptr;
};

Output& GetOutput()
{
    static Output* const output = new Output; // never destroyed: static destructors may still log
    return *output;
}
}

void LogText(std::string_view line)
{
    Output& output = GetOutput();
    std::lock_guard lock(output.mutex);
    std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
    if (output.sink)
        output.sink(line);
}

void LogTextOnce(std::string_view line)
{
    Output& output = GetOutput();
    std::lock_guard lock(output.mutex);
    if (output.once.find(line) == output.once.end())
    {
        output.once.emplace(line);
        LogText(line);
    }
}

LogSink SetLogSink(LogSink sink)
{
    Output& output = GetOutput();
    std::lock_guard lock(output.mutex);
    return std::exchange(output.sink, sink);
}
}
