/*
 * Reads version texts by cutting recognised pieces off the front of a view. Each helper shortens
 * the view only if it succeeds.
 */
#include "engine/core/VersionNumber.h"

#include <charconv>
#include <iterator>

namespace Tavrel
{
namespace
{
void SkipBlanks(std::string_view& text)
{
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t'))
        text.remove_prefix(1);
}

bool Take(std::string_view& text, char c)
{
    if (text.empty() || text.front() != c)
        return false;
    text.remove_prefix(1);
    return true;
}

bool TakeNumber(std::string_view& text, int& number)
{
    // from_chars skips no leading blanks and reports numbers too large for an int as errors. It
    // does accept a minus sign, hence the second check.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || number < 0)
        return false;
    text.remove_prefix(size_t(end - text.data()));
    SkipBlanks(text);
    return true;
}
}

std::optional<VersionNumber> VersionNumber::Parse(std::string_view text)
{
    VersionNumber version;
    int* const parts[] = {&version.major, &version.minor, &version.revision, &version.build};
    size_t count = 0;
    do
    {
        // Blanks are skipped after a number only: "1 .2" is accepted, "1. 2" isn't.
        if (!TakeNumber(text, *parts[count++]))
            return {};
    } while (count < std::size(parts) && Take(text, '.'));

    if (count == 3 && Take(text, '(') && !(TakeNumber(text, version.build) && Take(text, ')')))
        return {};
    if (count < std::size(parts) && !text.empty())
        return {};
    return version;
}
}
