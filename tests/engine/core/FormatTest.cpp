/*
 * Checks how placeholders are filled, which text stays as it is, and what happens to formats that
 * don't suit the value.
 */
#include "engine/core/Format.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(Format, ReplacesPlaceholders)
{
    EXPECT_EQ(Format("Value {0} of {1}", "a", 7), "Value a of 7");
    EXPECT_EQ(Format("{0:x} {0:X} {0}", 255), "ff FF 255");
    EXPECT_EQ(Format("{0:x} {0}", -1), "ffffffff -1");
    EXPECT_EQ(Format("{0} {1}", INT64_MIN, UINT64_MAX), "-9223372036854775808 18446744073709551615");
    // 08.3 fills 1.500 with zeros to eight characters, and the minus sign in -8.1 aligns to the
    // left.
    EXPECT_EQ(Format("{0} {0:.2} {0:08.3} {0:-8.1}|", 1.5), "1.500000 1.50 0001.500 1.5     |");
    EXPECT_EQ(Format("{0:#.0} {0:'.0}", 1234567.25), "1234567. 1234567");
    EXPECT_EQ(Format("{:x}", 10), "a");
    EXPECT_EQ(Format("{0}", static_cast<const char*>(nullptr)), "<NULL>");
}

TEST(Format, LeavesOtherTextAlone)
{
    for (const char* text : {"{}", "{a}", "{", "{0", "{0:x", "100%", "}{"})
        EXPECT_EQ(Format(text, 1), text);
    // There is no argument 3, so its placeholder stays but loses the format. An index too large
    // for an int becomes the largest one.
    EXPECT_EQ(Format("{3:x} {1234567} {99999999999999999999}", 1), "{3} {1234567} {2147483647}");
}

TEST(Format, IgnoresDangerousNumberFormats)
{
    EXPECT_EQ(Format("{0:s} {0:n} {0:*}", 5), "5 5 5");
    EXPECT_EQ(Format("{0:s}", 0.5), "0.500000");
    EXPECT_LE(Format("{0:999999999.999999999}", 1e300).GetLength(), 400u);
}
