#pragma once

#include "engine/core/AsciiString.h"

#include <concepts>
#include <span>
#include <string>

namespace Tavrel
{
class FormatArgument;

// Appends the format to the output, with the arguments in place of "{0}", "{1}"... A number may have a format
// after a colon: "x" or "X" for hexadecimal, and for floats the flags, width and precision of printf ("{0:.2}").
// A number without an argument stays as it is, so texts from content can't do any harm.
void FormatList(AsciiString& output, std::string_view format, std::span<const FormatArgument> arguments);
void FormatList(std::string& output, std::string_view format, std::span<const FormatArgument> arguments);

// Parts of the formatter that are useful on their own
void FormatInteger(AsciiString& output, int64_t value, std::string_view spec = "");
void FormatUnsigned(AsciiString& output, uint64_t value, std::string_view spec = "");
void FormatDouble(AsciiString& output, double value, std::string_view spec = "");

class FormatArgument
{
public:
    FormatArgument(const char* text) : kind(Kind::Text), text(text ? text : "<NULL>") {}
    FormatArgument(std::string_view text) : kind(Kind::Text), text(text) {}
    FormatArgument(const AsciiString& text) : kind(Kind::Text), text(text.View()) {}
    FormatArgument(const std::string& text) : kind(Kind::Text), text(text) {}
    FormatArgument(bool value) : FormatArgument(value ? "true" : "false") {}
    FormatArgument(std::signed_integral auto value) : kind(Kind::Signed), bits(sizeof value * 8), number(value) {}
    FormatArgument(std::unsigned_integral auto value)
        : kind(Kind::Unsigned), bits(sizeof value * 8), number(int64_t(value))
    {
    }
    FormatArgument(float value) : kind(Kind::Real), real(double(value)) {}
    FormatArgument(double value) : kind(Kind::Real), real(value) {}
    FormatArgument(const void* address) : kind(Kind::Pointer), number(int64_t(reinterpret_cast<uintptr_t>(address))) {}
    FormatArgument(std::span<const float> values) : kind(Kind::Floats), floats(values) {}

    void AppendTo(AsciiString& output, std::string_view spec) const;

private:
    enum class Kind
    {
        Text,
        Signed,
        Unsigned,
        Real,
        Pointer,
        Floats
    };

    Kind kind;
    int bits = 64;
    std::string_view text;
    std::span<const float> floats;
    int64_t number = 0;
    double real = 0;
};

template <typename Output, typename... Arguments>
Output& FormatPlaceholders(Output& output, std::string_view format, const Arguments&... arguments)
{
    if constexpr (sizeof...(arguments) == 0)
        FormatList(output, format, {});
    else
    {
        const FormatArgument list[] = {FormatArgument(arguments)...};
        FormatList(output, format, list);
    }
    return output;
}

// The same, returned as a new string.
template <typename... Arguments>
AsciiString Format(std::string_view format, const Arguments&... arguments)
{
    AsciiString output;
    return FormatPlaceholders(output, format, arguments...);
}
}
