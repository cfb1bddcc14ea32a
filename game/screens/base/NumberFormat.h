#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// Amounts and times for small spaces
AsciiString FormatShortNumber(int number);   // the first three digits: 1.23K, 12.3K, 5M
AsciiString FormatShortCount(int number);    // the same while it counts, always as wide: 1.20K
AsciiString FormatThousands(int number);     // all digits, in groups: 12,480
AsciiString FormatTenths(float number);      // one decimal: 8.5
AsciiString FormatDuration(int64_t seconds); // the two largest units: 2d 4h, 3m 20s
}
