/*
 * Sets the three locale variables to known values, reads the device facts afresh for each set and
 * compares the preferred language that comes out.
 */
#include "platform/app/Device.h"

#include <gtest/gtest.h>

#include <cstdlib>

TEST(DeviceFacts, KnowsTheUsersLanguage)
{
    struct Case
    {
        const char* lcAll;
        const char* lang;
        const char* language;
        const char* preferred;
    };
    constexpr const char* Variables[] = {"LC_ALL", "LANG", "LANGUAGE"};
    // An unset variable is kept as an empty string, so the loop at the end leaves it set rather
    // than removing it.
    std::string before[3];
    for (int i = 0; i < 3; ++i)
        before[i] = std::getenv(Variables[i]) ? std::getenv(Variables[i]) : "";

    // LC_ALL beats LANG, so es_MX wins over de_DE; the first entry of LANGUAGE also beats LANG, so
    // fr_CA:fr gives fr-CA. With LC_ALL at C.UTF-8 the answer is en, whatever the other two say.
    for (const Case& given : {Case{"", "zh_TW.UTF-8", "", "zh-TW"}, Case{"es_MX.UTF-8", "de_DE.UTF-8", "", "es-MX"},
                              Case{"", "de_DE.UTF-8", "fr_CA:fr", "fr-CA"}, Case{"", "de", "", "de"},
                              Case{"C.UTF-8", "de_DE.UTF-8", "fr", "en"}, Case{"", "", "", "en"}})
    {
        setenv("LC_ALL", given.lcAll, 1);
        setenv("LANG", given.lang, 1);
        setenv("LANGUAGE", given.language, 1);
        EXPECT_EQ(App::DeviceFacts::Read().preferredLanguage, given.preferred) << given.lcAll << given.lang;
    }
    for (int i = 0; i < 3; ++i)
        setenv(Variables[i], before[i].c_str(), 1);
}
