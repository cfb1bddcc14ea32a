/*
 * Replaces numbered placeholders in a text with formatted arguments. FormatList scans for braces,
 * ReadPlaceholder decides whether one starts a placeholder and splits it into index and spec, and
 * FormatArgument::AppendTo picks the formatter for the argument's kind. The formatters append
 * straight to the output, so an argument's text is never searched for placeholders itself. Width
 * and precision read from the text are limited, which keeps the fixed buffers large enough.
 */
#include "engine/core/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Tavrel
{
namespace
{
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

void AppendHexadecimal(AsciiString& output, uint64_t value, bool isUpperCase)
{
    // Sixteen digits hold any 64-bit value, so to_chars can't fail.
    char digits[16];
    char* end = std::to_chars(digits, std::end(digits), value, 16).ptr;
    if (isUpperCase)
        std::transform(digits, end, digits, [](char c) { return c >= 'a' ? char(c - 'a' + 'A') : c; });
    output.Append(std::string_view(digits, end));
}

// Only flags, width and precision of printf, nothing else: the text may come from content.
struct NumberFormat
{
    explicit NumberFormat(std::string_view spec)
    {
        size_t at = 0;
        const auto number = [&](int limit)
        {
            int value = 0;
            // Limited after each digit, so a long number can't overflow: "999" with a limit of 64
            // goes 9, 64, 64.
            for (; at < spec.size() && IsDigit(spec[at]); ++at)
                value = std::min(value * 10 + (spec[at] - '0'), limit);
            return value;
        };
        for (; at < spec.size() && std::string_view("+- #'0").find(spec[at]) != std::string_view::npos; ++at)
        {
            hasPlus |= spec[at] == '+';
            hasBlank |= spec[at] == ' ';
            hasPoint |= spec[at] == '#';
            isLeft |= spec[at] == '-';
            isZeroFilled |= spec[at] == '0';
        }
        width = number(64);
        if (at < spec.size() && spec[at] == '.')
        {
            // A point without digits means precision 0, as in printf. Whatever follows the
            // precision is ignored.
            ++at;
            precision = number(32);
        }
    }

    bool hasPlus = false;
    bool hasBlank = false;
    bool hasPoint = false; // even without decimals
    bool isLeft = false;
    bool isZeroFilled = false;
    int width = 0;
    int precision = 6;
};

struct Placeholder
{
    size_t index = 0;
    std::string_view spec;
    size_t end = 0; // after the closing brace; 0 if this isn't a placeholder
};

Placeholder ReadPlaceholder(std::string_view format, size_t brace)
{
    constexpr size_t NoArgument = INT32_MAX; // there is none with a larger number either
    Placeholder found;
    size_t at = brace + 1;
    for (; at < format.size() && IsDigit(format[at]); ++at)
        found.index = std::min(found.index * 10 + size_t(format[at] - '0'), NoArgument);
    if (at < format.size() && format[at] == ':')
    {
        const size_t close = format.find('}', at);
        if (close == std::string_view::npos)
            return found;
        found.spec = format.substr(at + 1, close - at - 1);
        at = close;
    }
    // "{}" fails here and stays plain text, while "{:x}" passes with index 0.
    if (at > brace + 1 && at < format.size() && format[at] == '}')
        found.end = at + 1;
    return found;
}
}

void FormatInteger(AsciiString& output, int64_t value, std::string_view spec)
{
    if (spec.find_first_of("xX") != std::string_view::npos)
        return FormatUnsigned(output, uint64_t(value), spec);
    if (value < 0)
        output.AppendChar('-');
    // Negated as unsigned, since the smallest int64_t has no positive counterpart. Its magnitude,
    // 9223372036854775808, still fits.
    FormatUnsigned(output, value < 0 ? 0 - uint64_t(value) : uint64_t(value));
}

void FormatUnsigned(AsciiString& output, uint64_t value, std::string_view spec)
{
    if (spec.find('x') != std::string_view::npos)
        return AppendHexadecimal(output, value, false);
    if (spec.find('X') != std::string_view::npos)
        return AppendHexadecimal(output, value, true);
    char digits[24];
    output.Append(std::string_view(digits, std::to_chars(digits, std::end(digits), value).ptr));
}

void FormatDouble(AsciiString& output, double value, std::string_view spec)
{
    const NumberFormat format(spec);
    // With a point and at most 32 decimals, 342 characters are needed.
    char digits[400]; // the largest double has 309 digits before the decimal point
    // The digits are made without a sign, so that zeros can be put between the two. With "+08.2",
    // 3.14159 gives "3.14", the sign makes it 5 characters, and 3 zeros fill it up to "+0003.14".
    char* end =
        std::to_chars(digits, std::end(digits), std::abs(value), std::chars_format::fixed, format.precision).ptr;
    if (format.hasPoint && format.precision == 0 && std::isfinite(value))
        *end++ = '.';
    const size_t count = size_t(end - digits);

    const char* sign = std::signbit(value) ? "-" : format.hasPlus ? "+" : format.hasBlank ? " " : "";
    const size_t used = count + std::strlen(sign);
    // Compared first, as the difference of two size_t would wrap when the text is longer than the
    // width.
    const size_t fill = size_t(format.width) > used ? size_t(format.width) - used : 0;
    const bool isZeroFilled = format.isZeroFilled && !format.isLeft && std::isfinite(value);

    if (!format.isLeft && !isZeroFilled)
        output.Append(std::string(fill, ' '));
    output.Append(sign);
    if (isZeroFilled)
        output.Append(std::string(fill, '0'));
    output.Append(std::string_view(digits, count));
    if (format.isLeft)
        output.Append(std::string(fill, ' '));
}

void FormatArgument::AppendTo(AsciiString& output, std::string_view spec) const
{
    switch (kind)
    {
    case Kind::Text: output.Append(text); break;
    case Kind::Signed:
    {
        const bool isHexadecimal = spec.find_first_of("xX") != std::string_view::npos;
        // Cuts off the sign bits that were added by widening to 64 bits: an int8_t of -1 gives
        // "ff" rather than sixteen digits. A shift by 64 would be undefined, hence the separate
        // case.
        const uint64_t mask = bits == 64 ? ~uint64_t(0) : (uint64_t(1) << bits) - 1;
        if (isHexadecimal)
            FormatUnsigned(output, uint64_t(number) & mask, spec);
        else
            FormatInteger(output, number, spec);
        break;
    }
    case Kind::Unsigned: FormatUnsigned(output, uint64_t(number), spec); break;
    case Kind::Real: FormatDouble(output, real, spec); break;
    case Kind::Pointer:
        output.Append("0x");
        FormatUnsigned(output, uint64_t(number), "x");
        break;
    case Kind::Floats:
        for (size_t i = 0; i < floats.size(); ++i)
        {
            output.Append(i > 0 ? ", " : "");
            // The spec isn't passed on: floats in a list have six decimals.
            FormatDouble(output, double(floats[i]));
        }
        break;
    }
}

void FormatList(AsciiString& output, std::string_view format, std::span<const FormatArgument> arguments)
{
    size_t copied = 0;
    for (size_t brace = format.find('{'); brace != std::string_view::npos; brace = format.find('{', brace))
    {
        const Placeholder placeholder = ReadPlaceholder(format, brace);
        if (placeholder.end == 0)
        {
            // Moves past this brace only, so that "{{0}" still finds the placeholder at the second
            // one.
            ++brace;
            continue;
        }
        output.Append(format.substr(copied, brace - copied));
        // An index beyond the arguments is written back in braces, and nothing outside the span is
        // read.
        if (placeholder.index < arguments.size())
            arguments[placeholder.index].AppendTo(output, placeholder.spec);
        else
        {
            output.AppendChar('{');
            FormatUnsigned(output, placeholder.index);
            output.AppendChar('}');
        }
        // For "a{0}b" the scan goes on at 4, and "b" is left for the Append after the loop.
        copied = brace = placeholder.end;
    }
    output.Append(format.substr(copied));
}

void FormatList(std::string& output, std::string_view format, std::span<const FormatArgument> arguments)
{
    AsciiString text;
    FormatList(text, format, arguments);
    output.append(text.View());
}
}
