#pragma once

#include "engine/core/Format.h"

namespace Tavrel
{
// The log is for the person who edits content: a line with the file's name, what was expected and what was found.
// From any thread; a line that was already written with LogOnce isn't repeated.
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

// Where lines go besides the error output; tests listen here. Returns the former sink.
using LogSink = void (*)(std::string_view line);
LogSink SetLogSink(LogSink sink);
}
