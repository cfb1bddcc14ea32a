/*
 * Writes numbers for display, with grouped digits and a chosen number of decimals.
 * FormatNumberText picks the rules by the value type and converts the text to a number and back.
 * FormatNumericString_CommaSeparated then works on the characters alone, so it cuts decimals
 * without rounding.
 */
#include "engine/ui/text/NumberText.h"

#include "engine/entity/PropertyText.h"

#include <algorithm>

namespace Tavrel
{
std::string FormatNumericString_CommaSeparated(std::string_view number, int decimals)
{
    std::string text;
    if (number.starts_with('+') || number.starts_with('-'))
    {
        if (number[0] == '-')
            text += '-';
        number.remove_prefix(1);
    }

    const std::string_view whole = number.substr(0, number.find('.'));
    for (size_t i = 0; i < whole.size(); ++i)
    {
        // "1234567" gets commas before the characters 1 and 4, where 6 and 3 digits are left:
        // "1,234,567".
        if (i > 0 && (whole.size() - i) % 3 == 0)
            text += ',';
        text += whole[i];
    }
    if (whole.empty())
        text += '0';

    const std::string_view fraction = number.substr(whole.size());
    if (decimals < 0)
        return text.append(fraction);
    if (decimals == 0)
        return text;
    constexpr int MaxDecimals = 64;
    const auto count = size_t(std::min(decimals, MaxDecimals));
    // Skips the point. With 2 decimals, ".567" gives "56", and ".5" gives "5" and one added zero.
    const std::string_view digits = fraction.substr(fraction.empty() ? 0 : 1, count);
    return text.append(".").append(digits).append(count - digits.size(), '0');
}

std::string FormatNumberText(const std::string& text, std::string_view valueType, int decimals)
{
    if (EqualsNoCase(valueType, "Integer"))
        return FormatNumericString_CommaSeparated(AsciiString().AppendInt(StringToInt(text)), 0);
    if (EqualsNoCase(valueType, "Decimal"))
        return FormatNumericString_CommaSeparated(AsciiString().AppendFloat(PropertyValueFromString<float>(text)),
                                                  decimals);
    return text;
}
}
