#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// Amounts and times where there is little room for them.
AsciiString FormatShortNumber(int number);   // its first three digits: 1.23K, 12.3K, 5M
AsciiString FormatThousands(int number);     // all of them in groups of three: 12,480
AsciiString FormatDuration(int64_t seconds); // its two largest units: 2d 4h, 3m 20s
}
