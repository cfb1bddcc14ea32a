/*
 * Shows a remaining time as text and can count it down by itself. The total in secondsLeft and
 * fractionLeft is what counts; the unit properties are summed into it when they are set from
 * outside and are rewritten from it on each tick. The text property has two roles: what is loaded
 * or set from outside is kept as templateKey, and BuildText then overwrites the property with the
 * finished text. The flag isWriting tells these internal writes from outside ones, so every write
 * to the units or the text must be enclosed by it.
 */
#include "engine/ui/components/ComponentTimer.h"

#include "engine/core/Duration.h"
#include "engine/core/Format.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTimer, ComponentText> registration("ComponentTimer");

struct TimeUnit
{
    std::string_view name;
    char suffix;
    int64_t seconds;
    Property<int32_t> ComponentTimer::*value;
    Property<bool> ComponentTimer::*isPadded; // null: never padded
};
// Must stay sorted from the largest unit to the smallest: splitting the time passes the remainder
// down the table, and BuildMediumText takes the parts by position.
constexpr TimeUnit units[] = {
    {"Weeks", 'W', 7 * SecondsPerDay, &ComponentTimer::weeks, nullptr},
    {"Days", 'D', SecondsPerDay, &ComponentTimer::days, nullptr},
    {"Hours", 'H', SecondsPerHour, &ComponentTimer::hours, &ComponentTimer::alwaysPadHours},
    {"Minutes", 'M', 60, &ComponentTimer::minutes, &ComponentTimer::alwaysPadMinutes},
    {"Seconds", 'S', 1, &ComponentTimer::seconds, &ComponentTimer::alwaysPadSeconds},
};

// Unknown names mean seconds.
int64_t ParseTimeUnit(const AsciiString& name)
{
    // As a largest unit, an unknown name therefore puts the whole time into seconds; as a smallest
    // unit, it excludes nothing.
    const auto* found = std::ranges::find_if(units, [&](auto& unit) { return name.EqualsNoCase(unit.name); });
    return found == std::end(units) ? 1 : found->seconds;
}

std::string ToDigits(int value, size_t digits)
{
    std::string text = std::to_string(value);
    // 5 with two digits gives "05"; 123 stays "123", as nothing is cut off.
    return text.size() < digits ? std::string(digits - text.size(), '0') + text : text;
}
}

void ComponentTimer::OnLoaded()
{
    // Has to be saved before BuildText replaces the text. Localising is switched off before the
    // base class loads, since the timer looks up the template itself.
    templateKey = text;
    localiseText = false;
    localiseText.SaveLoadedValue();
    ComponentText::OnLoaded();
    ParseTimeFormat();
    ComputeTotalSeconds();
    // Brings the units into their normal form: 90 minutes become 1 hour and 30 minutes if
    // maxDisplayItem allows hours.
    WriteParts();
    BuildText();
    FireStateEvent();
}

SmartPtr<GameCore::GameCoreEntity> ComponentTimer::Clone() const
{
    SmartPtr<GameCoreEntity> copy = ComponentText::Clone();
    if (copy && IsLoaded())
    {
        auto& timer = static_cast<ComponentTimer&>(*copy);
        timer.format = format;
        timer.fractionLeft = fractionLeft;
        // The text of a loaded timer is already the finished one. The copy needs the template
        // back, because its own OnLoaded takes the text for the template.
        timer.text = templateKey;
    }
    return copy;
}

void ComponentTimer::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentText::OnPropertyChanged(property);
    // Without the check for isWriting, the timer's own writes would be summed up again, and the
    // finished text would become the template.
    if (!IsLoaded() || isWriting)
        return;
    const auto isAnyOf = [&property](const auto&... candidates) { return ((&property == &candidates) || ...); };
    if (isAnyOf(weeks, days, hours, minutes, seconds))
    {
        // Each unit set from outside fires the event, so setting minutes and then seconds reports
        // the state twice.
        ComputeTotalSeconds();
        BuildText();
        FireStateEvent();
        return;
    }
    if (&property == &text)
        templateKey = text;
    else if (&property == &maxDisplayItem)
        WriteParts();
    else if (&property == &timeFormat)
        ParseTimeFormat();
    else if (!isAnyOf(minDisplayItem, alwaysPadSeconds, alwaysPadMinutes, alwaysPadHours, displayTimeSuffix,
                      millisecondDigitsToDisplay, displayedItemsMax))
        return;
    BuildText();
}

void ComponentTimer::Update(float frameSeconds)
{
    if (selfCountdown && IsTimeLeft())
    {
        // The text is rebuilt before the event, so that listeners find the final one. With no time
        // left the outer condition fails in the next frame, so the end is reported once.
        Tick(frameSeconds);
        BuildText();
        if (!IsTimeLeft())
            countdownFinished(*this);
        Wake();
    }
    ComponentText::Update(frameSeconds);
}

// Stops when less than a second is left.
void ComponentTimer::Tick(float frameSeconds)
{
    // Whole seconds are taken off the integer and only the rest off the fraction, so one borrowed
    // second is enough. With 10.25 seconds left and a frame of 1.5, 9 and -0.25 become 8 and 0.75.
    const auto whole = int64_t(frameSeconds);
    secondsLeft -= whole;
    fractionLeft -= frameSeconds - float(whole);
    if (fractionLeft < 0)
    {
        --secondsLeft;
        ++fractionLeft;
    }
    if (secondsLeft <= 0)
    {
        secondsLeft = 0;
        fractionLeft = 0;
    }
    WriteParts();
}

void ComponentTimer::FireStateEvent()
{
    if (IsTimeLeft())
        countdownStarted(*this);
    else
        countdownFinished(*this);
}

void ComponentTimer::ParseTimeFormat()
{
    // The position in this list is converted to TimeFormat, so both must have the same order. An
    // unknown name keeps the current format.
    constexpr std::string_view Names[] = {"Short", "Medium", "Long"};
    for (size_t i = 0; i < std::size(Names); ++i)
        if (timeFormat->EqualsNoCase(Names[i]))
            format = TimeFormat(i);
}

void ComponentTimer::ComputeTotalSeconds()
{
    secondsLeft = 0;
    // Units may exceed their usual range: 1 hour and 90 minutes give 3600 + 5400 = 9000 seconds.
    for (const TimeUnit& unit : units)
        secondsLeft += int64_t(this->*unit.value) * unit.seconds;
}

ComponentTimer::TimeParts ComponentTimer::SplitTotalSeconds() const
{
    const int64_t largest = ParseTimeUnit(maxDisplayItem);
    TimeParts parts{};
    int64_t left = secondsLeft;
    // Units above the largest one stay 0 and their time goes to the next smaller: 90061 seconds
    // with "Hours" become 25 hours, 1 minute and 1 second.
    for (size_t i = 0; i < std::size(units); ++i)
        if (units[i].seconds <= largest)
        {
            parts[i] = int32_t(left / units[i].seconds);
            left %= units[i].seconds;
        }
    return parts;
}

void ComponentTimer::WriteParts()
{
    isWriting = true;
    const TimeParts parts = SplitTotalSeconds();
    for (size_t i = 0; i < std::size(units); ++i)
        this->*units[i].value = parts[i];
    isWriting = false;
}

// Its text

const AsciiString* ComponentTimer::FindTemplate() const
{
    const StringTable* table = UserInterfaceManager::GetInstance().GetDefaultStringTable();
    // Null if there is no table or it lacks the key.
    return table ? table->Find(templateKey) : nullptr;
}

void ComponentTimer::BuildText()
{
    AsciiString shown;
    if (format == TimeFormat::Medium)
        shown = BuildMediumText();
    else
    {
        if (format == TimeFormat::Short)
            shown = BuildShortTime();
        if (!templateKey.IsEmpty())
        {
            const AsciiString* found = FindTemplate();
            // A key that isn't in the table serves as the template itself: "Ends in {0}" with 65
            // seconds can give "Ends in 1:05".
            shown = Format(found ? found->View() : templateKey.View(), shown);
        }
    }
    isWriting = true;
    text = shown;
    isWriting = false;
}

// Without letters, a unit of 0 must be shown between others: "1:00:05" is an hour and five seconds.
AsciiString ComponentTimer::BuildShortTime() const
{
    std::string shown;
    int count = 0;
    const auto startItem = [&]
    {
        if (displayTimeSuffix)
            shown += ' ';
        else if (count > 0)
            shown += ':';
        ++count;
    };
    const int64_t smallest = ParseTimeUnit(minDisplayItem);
    const TimeParts parts = SplitTotalSeconds();
    for (size_t i = 0; i < std::size(units); ++i)
    {
        const TimeUnit& unit = units[i];
        const int value = parts[i];
        // Seconds count as shown even at 0, so that a finished timer isn't blank. With letters,
        // units of 0 are left out, as the letters make clear what the others mean.
        const bool isShown = value > 0 || unit.seconds == 1 || (count > 0 && !displayTimeSuffix);
        // Since large units come first, displayedItemsMax drops the small ones: 1:02:03 with a
        // maximum of 2 becomes "1:02".
        if (!isShown || unit.seconds < smallest || count >= displayedItemsMax)
            continue;
        // After a first item, hours, minutes and seconds get two digits; the first item does only
        // if its property asks for it.
        const bool isPadded = unit.isPadded && (count > 0 || this->*unit.isPadded);
        if (i == 0)
            ++count;
        else
            startItem();
        shown += ToDigits(value, isPadded ? 2 : 1);
        if (displayTimeSuffix)
            shown += unit.suffix;
    }
    if (const int digits = std::min<int>(millisecondDigitsToDisplay, 3); digits > 0 && count < displayedItemsMax)
    {
        startItem();
        // Filled up to three digits before cutting: 0.0625 seconds give "062" and with two digits
        // "06", where an unfilled "62" would be wrong. The digits are cut, not rounded, and count
        // as one item towards the maximum.
        shown += ToDigits(int(fractionLeft * 1000), 3).substr(0, size_t(digits));
        if (displayTimeSuffix)
            shown += "MS";
    }
    return AsciiString(shown);
}

AsciiString ComponentTimer::BuildMediumText() const
{
    const AsciiString* found = templateKey.IsEmpty() ? nullptr : FindTemplate();
    // Unlike in the short format, a key that isn't in the table gives an empty text. The built-in
    // pattern is used only if there is no key.
    if (!found && !templateKey.IsEmpty())
        return {};
    const auto [unshown, wholeDays, wholeHours, wholeMinutes, rest] = SplitTotalSeconds();
    // Templates get days as {0} up to seconds as {3}. One day, 2 hours, 3 minutes and 4 seconds
    // give "1:2:3:4", or "1:02:03:04" with all three padding properties set.
    return Format(found ? found->View() : "{0}:{1}:{2}:{3}", wholeDays, ToDigits(wholeHours, alwaysPadHours ? 2 : 1),
                  ToDigits(wholeMinutes, alwaysPadMinutes ? 2 : 1), ToDigits(rest, alwaysPadSeconds ? 2 : 1));
}
}
