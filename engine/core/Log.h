#pragma once

#include "engine/core/Format.h"

namespace Tavrel
{
// The log is for people who edit content: one line with the file's name, what was expected and what was found. LogOnce
// doesn't repeat a line. Any thread.
void LogText(std::string_view line);
void LogTextOnce(std::string_view line);

template <typename... Arguments>
void Log(const char* format, const Arguments&... arguments)
{
    AsciiString line;
    LogText(FormatPlaceholders(line, format, arguments...));
}

template <typename... Arguments>
void LogOnce(const char* format, const Arguments&... arguments)
{
    AsciiString line;
    LogTextOnce(FormatPlaceholders(line, format, arguments...));
}

// Gets every line, in addition to the error output; for tests. Returns the previous sink.
using LogSink = void (*)(std::string_view line);
LogSink SetLogSink(LogSink sink);
}
