#pragma once

#include "engine/core/AsciiString.h"

#include <ctime>

namespace Tavrel
{
// Amounts and times for small spaces
AsciiString FormatShortNumber(int number);   // the first three digits, up to a zero: 1.23K, 12.3K, 5M
AsciiString FormatThousands(int number);     // all digits, in groups: 12,480
AsciiString FormatTenths(float number);      // one decimal: 8.5
AsciiString FormatDuration(int64_t seconds); // the two largest units: 2d 4h, 3m 20s
AsciiString FormatDurationInEnglish(int64_t seconds);
AsciiString FormatTwoDigits(int number);     // for clocks: 07
AsciiString FormatDate(const std::tm& date); // 02 January 2027
}
