#include "game/screens/base/NumberFormat.h"

#include "engine/core/Format.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "game/screens/base/ScreenBase.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
// Before the decimals, in the player's language; a point until the texts are loaded
AsciiString GetDecimalMark()
{
    const StringTable* texts =
        UserInterfaceManager::Exists() ? UserInterfaceManager::GetInstance().GetDefaultStringTable() : nullptr;
    const AsciiString* mark = texts ? texts->Find("DECIMAL_MARK") : nullptr;
    return mark ? *mark : AsciiString(".");
}

AsciiString Shorten(int number, bool keepsZeros)
{
    const int64_t amount = std::abs(int64_t(number));
    if (amount < 1000)
        return Format("{0}", number);

    const bool isMillions = amount >= 1'000'000;
    const int64_t unit = isMillions ? 1'000'000 : 1000;
    std::string decimals;
    int64_t rest = amount % unit;
    for (int64_t whole = amount / unit; whole < 100; whole *= 10) // the more digits here, the fewer behind the point
    {
        rest *= 10;
        decimals += char('0' + rest / unit);
        rest %= unit;
    }
    if (!keepsZeros)
        decimals.erase(decimals.find_last_not_of('0') + 1);
    AsciiString text = Format("{0}{1}", number < 0 ? "-" : "", amount / unit);
    if (!decimals.empty())
        text += (GetDecimalMark() + decimals).View();
    return text + (isMillions ? "M" : "K");
}
}

AsciiString FormatShortNumber(int number) { return Shorten(number, false); }
AsciiString FormatShortCount(int number) { return Shorten(number, true); }

AsciiString FormatTenths(float number)
{
    const int64_t tenths = std::llround(number * 10);
    return Format("{0}{1}{2}{3}", tenths < 0 ? "-" : "", std::abs(tenths / 10), GetDecimalMark(),
                  std::abs(tenths % 10));
}

AsciiString FormatThousands(int number)
{
    constexpr size_t Group = 3;
    std::string digits = std::to_string(std::abs(int64_t(number)));
    const AsciiString separator = GetGameText("SEPARATOR");
    for (size_t place = digits.size(); place > Group;)
        digits.insert(place -= Group, separator.View());
    return Format("{0}{1}", number < 0 ? "-" : "", digits);
}

AsciiString FormatDuration(int64_t seconds)
{
    constexpr int64_t Minute = 60;
    constexpr int64_t Hour = 60 * Minute;
    constexpr int64_t Day = 24 * Hour;
    seconds = std::max<int64_t>(seconds, 0);
    if (seconds >= Day)
        return Format(GetGameText("DURATION_DAYS"), seconds / Day, seconds % Day / Hour);
    if (seconds >= Hour)
        return Format(GetGameText("DURATION_HOURS"), seconds / Hour, seconds % Hour / Minute);
    if (seconds >= Minute)
        return Format(GetGameText("DURATION_MINUTES"), seconds / Minute, seconds % Minute);
    return Format(GetGameText("DURATION_SECONDS"), seconds);
}
}
