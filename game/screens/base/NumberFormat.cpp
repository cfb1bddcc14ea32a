/*
 * Turns numbers, durations and dates into short display texts. The arithmetic is done here, while
 * marks, separators, unit forms and month names come from the game's texts. Both duration
 * functions share one table and one helper, and differ only in where the form comes from. Where a
 * minus sign is possible, it is put in front separately, so the digits are made from the absolute
 * value.
 */
#include "game/screens/base/NumberFormat.h"

#include "engine/core/Format.h"
#include "game/screens/base/Element.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
AsciiString GetDecimalMark() { return GetGameText("DECIMAL_MARK", "."); }

constexpr int64_t Minute = 60;
constexpr int64_t Hour = 60 * Minute;
constexpr int64_t Day = 24 * Hour;

// Ordered from the largest unit to the smallest, because FillForm takes the first that fits. The
// row with unit 1 ends its search, and smallerUnit is a divisor, so it can't be 0.
constexpr struct DurationForm
{
    int64_t unit; // seconds
    int64_t smallerUnit;
    const char* key;
    const char* english;
} DurationForms[] = {{Day, Hour, "DURATION_DAYS", "{0}d {1}h"},
                     {Hour, Minute, "DURATION_HOURS", "{0}h {1}m"},
                     {Minute, 1, "DURATION_MINUTES", "{0}m {1}s"},
                     {1, 1, "DURATION_SECONDS", "{0}s"}};

AsciiString FillForm(int64_t seconds, bool isInEnglish)
{
    seconds = std::max<int64_t>(seconds, 0);
    const DurationForm* form = DurationForms;
    // 100000 seconds stop at the first row: 1 day, and the remaining 13600 seconds hold 3 whole
    // hours, so "1d 3h". 0 seconds run on to the last row.
    while (seconds < form->unit && form->unit > 1)
        ++form;
    return Format(isInEnglish ? AsciiString(form->english) : GetGameText(form->key, form->english),
                  seconds / form->unit, seconds % form->unit / form->smallerUnit);
}
}

AsciiString FormatShortNumber(int number)
{
    // Widened first, because the lowest int has no positive counterpart in 32 bits.
    const int64_t amount = std::abs(int64_t(number));
    if (amount < 1000)
        return Format("{0}", number);

    const bool isMillions = amount >= 1'000'000;
    const int64_t unit = isMillions ? 1'000'000 : 1000;
    std::string decimals;
    int64_t rest = amount % unit;
    // 1234 starts with whole = 1 and gets two decimals, 12345 starts with 12 and gets one, 123456
    // gets none.
    for (int64_t whole = amount / unit; whole < 100; whole *= 10) // the more digits here, the fewer behind the point
    {
        rest *= 10;
        decimals += char('0' + rest / unit);
        rest %= unit;
    }
    // Digits are cut, not rounded: 1999 gives 1.99K. 1050 has the decimals "05", which leave
    // nothing before the zero, so it becomes 1K.
    decimals = decimals.substr(0, decimals.find('0'));
    AsciiString text = Format("{0}{1}", number < 0 ? "-" : "", amount / unit);
    if (!decimals.empty())
        text += (GetDecimalMark() + decimals).View();
    return text + (isMillions ? "M" : "K");
}

AsciiString FormatTenths(float number)
{
    // Rounded before it's split, so 9.96 carries over to 10.0. The sign is separate because -5 /
    // 10 is 0, and -0.5 would lose it.
    const int64_t tenths = std::llround(number * 10);
    return Format("{0}{1}{2}{3}", tenths < 0 ? "-" : "", std::abs(tenths / 10), GetDecimalMark(),
                  std::abs(tenths % 10));
}

AsciiString FormatThousands(int number)
{
    constexpr size_t Group = 3;
    std::string digits = std::to_string(std::abs(int64_t(number)));
    const AsciiString separator = GetGameText("SEPARATOR");
    // Goes from right to left, so the places still to come don't shift: 12480 gets its separator
    // at place 2, and then the loop ends.
    for (size_t place = digits.size(); place > Group;)
        digits.insert(place -= Group, separator.View());
    return Format("{0}{1}", number < 0 ? "-" : "", digits);
}

AsciiString FormatDuration(int64_t seconds) { return FillForm(seconds, false); }
AsciiString FormatDurationInEnglish(int64_t seconds) { return FillForm(seconds, true); }

AsciiString FormatTwoDigits(int number) { return Format(number < 10 ? "0{0}" : "{0}", number); }

AsciiString FormatDate(const std::tm& date)
{
    // tm_mon counts from 0 and tm_year from 1900, so January looks up MONTH_1.
    return Format(GetGameText("SAVE_DATE", "{0} {1} {2}"), FormatTwoDigits(date.tm_mday),
                  GetGameText(Format("MONTH_{0}", date.tm_mon + 1)), date.tm_year + 1900);
}
}
