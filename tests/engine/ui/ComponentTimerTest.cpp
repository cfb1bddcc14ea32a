/*
 * Checks how a ComponentTimer writes its remaining seconds and how it counts them down. ShowTimer
 * turns a short list of properties into a screen with one timer. Timers with selfCountdown off
 * show what they are given; the last test lets the timer run by itself and counts its events.
 */
#include "engine/ui/components/ComponentTimer.h"

#include "engine/core/Format.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
class Timer : public InterfaceFixture
{
protected:
    // Pairs are separated by single spaces, so a value can't contain one. A timer returned earlier
    // must not be used after the next call, which removes its screen.
    ComponentTimer& ShowTimer(std::string_view properties) // "seconds=5 maxDisplayItem=Days"
    {
        std::string xml;
        while (!properties.empty())
        {
            const size_t end = std::min(properties.find(' '), properties.size());
            const size_t equals = properties.find('=');
            xml += "<property name='" + std::string(properties.substr(0, equals)) + "' value='" +
                   std::string(properties.substr(equals + 1, end - equals - 1)) + "'/>";
            // The last pair has no space after it, so the length is limited to what is left.
            properties.remove_prefix(std::min(end + 1, properties.size()));
        }
        manager.RemoveScreenByName("shown");
        return *ShowContents("<component type='ComponentTimer' Id='timer'>" + xml + "</component>")
                    .FindComponent<ComponentTimer>("timer");
    }
};

TEST_F(Timer, WritesTheTimeThatIsLeft)
{
    struct Case
    {
        const char* properties;
        const char* shown;
    };
    // 90061 s are 1 day, 1 hour, 1 minute and 1 second; if hours are the largest unit, the day
    // becomes 24 of them. 3605 s have no minutes, which the form with suffixes leaves out but the
    // one with colons writes as 00.
    for (const Case& test :
         {Case{"seconds=90061 maxDisplayItem=Days", "1:01:01:01"},
          Case{"seconds=90061 maxDisplayItem=Hours", "25:01:01"},
          Case{"seconds=3725 displayTimeSuffix=true", " 1H 02M 05S"},
          Case{"seconds=3605 displayTimeSuffix=true", " 1H 05S"}, Case{"seconds=3605", "1:00:05"},
          Case{"seconds=3725 displayedItemsMax=2", "1:02"}, Case{"seconds=59 minDisplayItem=Minutes", ""},
          Case{"seconds=5 alwaysPadSeconds=true", "05"}, Case{"seconds=5 text={0}left", "5left"},
          Case{"seconds=183909 timeFormat=Medium alwaysPadHours=true", "2:03:5:9"}})
        EXPECT_EQ(ShowTimer(std::string("selfCountdown=false ") + test.properties).text, AsciiString(test.shown))
            << test.properties;
}

TEST_F(Timer, ShowsWhatTheGameCounts)
{
    ComponentTimer& timer = ShowTimer("selfCountdown=false");
    for (const auto& [seconds, shown] : {std::pair{3725, "1:02:05"}, {3724, "1:02:04"}, {9, "9"}})
    {
        timer.seconds = seconds;
        // No frame runs in between: setting the seconds writes the text at once.
        EXPECT_EQ(timer.text, AsciiString(shown));
    }
}

TEST_F(Timer, CountsDownOnce)
{
    ComponentTimer& timer = ShowTimer("millisecondDigitsToDisplay=2");
    int started = 0;
    int finished = 0;
    timer.countdownStarted.Add([&](Component&) { ++started; });
    timer.countdownFinished.Add([&](Component&) { ++finished; });
    timer.seconds = 3;
    timer.Update(0.25f);
    // 3 - 0.25 leaves 2.75 s, shown with two digits of the fraction.
    EXPECT_EQ(timer.text, AsciiString("2:75"));
    EXPECT_EQ(finished, 0);
    // 180 frames are 3 s, more than the 2.75 s left, so the timer also runs on at zero without
    // finishing twice.
    RunFrames(180);
    EXPECT_EQ(timer.text, AsciiString("0:00"));
    EXPECT_EQ(started, 1);
    EXPECT_EQ(finished, 1);
}
}
