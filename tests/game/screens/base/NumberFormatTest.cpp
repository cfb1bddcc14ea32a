#include "game/screens/base/NumberFormat.h"

#include "engine/core/Format.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(NumberFormat, KeepsThreeDigitsOfAmounts)
{
    for (auto [number, text] : {std::pair{0, "0"},
                                {999, "999"},
                                {1000, "1K"},
                                {1050, "1.05K"},
                                {1200, "1.2K"},
                                {1234, "1.23K"},
                                {10500, "10.5K"},
                                {123456, "123K"},
                                {1234567, "1.23M"},
                                {1234567890, "1234M"},
                                {-1234, "-1.23K"}})
        EXPECT_EQ(FormatShortNumber(number), text);
    EXPECT_EQ(FormatShortCount(1200), "1.20K") << "doesn't change its width while it counts";
}

TEST(NumberFormat, KeepsTwoUnitsOfTimesAndFollowsTheLanguage)
{
    GameRun().Play(
        FrameOfOpenMenu,
        [](int frame)
        {
            if (frame != FrameOfOpenMenu - 1)
                return;
            for (auto [seconds, text] : {std::pair{-5, "0 s"},
                                         {59, "59 s"},
                                         {61, "1 min 1 s"},
                                         {3661, "1 h 1 min"},
                                         {2 * 86400 + 4 * 3600 + 59, "2 d 4 h"}})
                EXPECT_EQ(FormatDuration(seconds), text);
            for (auto [language, text] : {std::pair{"en", "6,800 6.8K 8.0"}, {"de", "6.800 6,8K 8,0"}})
            {
                DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, language);
                EXPECT_EQ(Format("{0} {1} {2}", FormatThousands(6800), FormatShortNumber(6800), FormatTenths(7.96f)),
                          text);
            }
        });
}
