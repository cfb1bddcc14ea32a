#pragma once

#include <string>
#include <string_view>

namespace Tavrel
{
// Numbers as texts show them: with a comma between groups of three digits.

// Decimals are cut, or filled up with zeros; a negative number keeps those that are there.
std::string FormatNumericString_CommaSeparated(std::string_view number, int decimals);

// "Integer" and "Decimal" read the text as such a number; any other type leaves it as it is.
std::string FormatNumberText(const std::string& text, std::string_view valueType, int decimals);
}
