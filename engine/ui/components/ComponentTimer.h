#pragma once

#include "engine/ui/components/ComponentText.h"

#include <array>

namespace Tavrel
{
// Counts down and shows the time left. The text from the file, or the text of its key, is a template with "{0}" for the
// time. Without a template only the time is shown.
class ComponentTimer : public ComponentText
{
public:
    Property<AsciiString> timeFormat{this, "timeFormat", "Short"};         // "Medium": always shows days to seconds
    Property<AsciiString> maxDisplayItem{this, "maxDisplayItem", "Weeks"}; // the largest unit to use
    Property<AsciiString> minDisplayItem{this, "minDisplayItem", "Seconds"};
    Property<bool> alwaysPadSeconds{this, "alwaysPadSeconds", false}; // "05" even if seconds come first
    Property<bool> alwaysPadMinutes{this, "alwaysPadMinutes", false};
    Property<bool> alwaysPadHours{this, "alwaysPadHours", false};
    Property<bool> displayTimeSuffix{this, "displayTimeSuffix", false}; // "1H 05M" instead of "1:05"
    Property<int32_t> millisecondDigitsToDisplay{this, "millisecondDigitsToDisplay", 0};
    Property<int32_t> displayedItemsMax{this, "displayedItemsMax", 6};
    Property<int32_t> weeks{this, "weeks", 0};
    Property<int32_t> days{this, "days", 0};
    Property<int32_t> hours{this, "hours", 0};
    Property<int32_t> minutes{this, "minutes", 0};
    Property<int32_t> seconds{this, "seconds", 0};
    Property<bool> selfCountdown{this, "selfCountdown", true};

    ComponentEvent<> countdownStarted{this, "OnCountdownStarted"};
    ComponentEvent<> countdownFinished{this, "OnCountdownFinished"};

    void Update(float frameSeconds) override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    SmartPtr<GameCoreEntity> Clone() const override;

private:
    enum class TimeFormat
    {
        Short,
        Medium,
        Long
    };

    using TimeParts = std::array<int32_t, 5>; // weeks, days, hours, minutes, seconds

    bool IsTimeLeft() const { return secondsLeft > 0 || fractionLeft > 0; }
    void ParseTimeFormat();
    void ComputeTotalSeconds();
    TimeParts SplitTotalSeconds() const;
    void WriteParts();
    void Tick(float frameSeconds);
    void FireStateEvent();
    void BuildText();
    AsciiString BuildShortTime() const;
    AsciiString BuildMediumText() const;
    const AsciiString* FindTemplate() const;

    TimeFormat format = TimeFormat::Short;
    int64_t secondsLeft = 0;
    float fractionLeft = 0; // fraction of a second, in addition to secondsLeft
    AsciiString templateKey;
    bool isWriting = false; // the timer is setting its own properties
};
}
