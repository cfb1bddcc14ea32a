#pragma once

#include <string>
#include <string_view>

namespace Tavrel
{
// Formats numbers with a comma between groups of three digits.

// Extra decimals are cut off, missing ones filled with zeros. A negative count keeps them as they are.
std::string FormatNumericString_CommaSeparated(std::string_view number, int decimals);

// Formats the text as a number if the type is "Integer" or "Decimal"; otherwise returns it unchanged.
std::string FormatNumberText(const std::string& text, std::string_view valueType, int decimals);
}
