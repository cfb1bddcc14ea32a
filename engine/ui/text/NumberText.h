#pragma once

#include <string>
#include <string_view>

namespace Tavrel
{
// Formats numbers with a comma between groups of three digits.

// Cuts off extra decimals and adds zeros for missing ones. If `decimals` is negative, the number keeps its own.
std::string FormatNumericString_CommaSeparated(std::string_view number, int decimals);

// Formats the text as a number if the type is "Integer" or "Decimal"; otherwise returns it unchanged.
std::string FormatNumberText(const std::string& text, std::string_view valueType, int decimals);
}
