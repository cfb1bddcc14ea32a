/*
 * Checks how amounts, durations and dates are written as short texts. Two tests hand the
 * formatters tables of inputs with the texts they must give, without starting the game. The third
 * plays a run up to the menu, because it changes the device's language there and compares the
 * English and the German texts.
 */
#include "game/screens/base/NumberFormat.h"

#include "engine/core/Format.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(NumberFormat, KeepsThreeDigitsOfAmounts)
{
    // 1234567890 would round to 1235M, so the digits behind are cut off, and no larger unit than M
    // takes over. 1050 reads 1K, without its 0.05.
    for (auto [number, text] : {std::pair{0, "0"},
                                {999, "999"},
                                {1000, "1K"},
                                {1050, "1K"},
                                {1200, "1.2K"},
                                {1234, "1.23K"},
                                {10500, "10.5K"},
                                {123456, "123K"},
                                {1234567, "1.23M"},
                                {1234567890, "1234M"},
                                {-1234, "-1.23K"}})
        EXPECT_EQ(FormatShortNumber(number), text);
}

TEST(NumberFormat, KeepsTwoUnitsOfTimes)
{
    // A negative time counts as zero. A second unit of zero stays (3600 gives 1h 0m), while 59
    // seconds on top of 2 days and 4 hours are dropped.
    for (auto [seconds, text] :
         {std::pair{-5, "0s"}, {59, "59s"}, {61, "1m 1s"}, {3600, "1h 0m"}, {2 * 86400 + 4 * 3600 + 59, "2d 4h"}})
        EXPECT_EQ(FormatDuration(seconds), text) << "also without the game's texts";
}

TEST(NumberFormat, FollowsTheLanguage)
{
    GameRun().Play(FrameOfOpenMenu,
                   [](int frame)
                   {
                       // The callback gets a frame number; the comparison needs one frame only,
                       // the last before the menu.
                       if (frame != FrameOfOpenMenu - 1)
                           return;
                       std::tm date{};
                       date.tm_mday = 2;
                       // tm_year counts from 1900, so 127 means 2027, and the month left at 0 is
                       // January.
                       date.tm_year = 127;
                       for (auto [language, text] : {std::pair{"en", "6,800 6.8K 8.0 2h 5m, 02 January 2027"},
                                                     {"de", "6.800 6,8K 8,0 2 h 5 min, 02. Januar 2027"}})
                       {
                           DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, language);
                           // 7.96 is rounded to 8.0 and keeps its zero; 7500 seconds are 2 hours
                           // and 5 minutes.
                           EXPECT_EQ(Format("{0} {1} {2} {3}, {4}", FormatThousands(6800), FormatShortNumber(6800),
                                            FormatTenths(7.96f), FormatDuration(7500), FormatDate(date)),
                                     text);
                       }
                   });
}
