/*
 * Checks the engine's string type: its order, its hash that ignores case, its growth beyond the
 * storage inside the object, and its trimming, padding and number parsing.
 */
#include "engine/core/AsciiString.h"

#include "engine/core/Hash.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(AsciiString, OrdersByLengthThenHashThenText)
{
    for (auto [first, second] : {std::pair{"zz", "aaa"}, {"", "a"}, {"abc", "abcd"}})
        EXPECT_LT(AsciiString(first), AsciiString(second)) << first << " / " << second;
    // Both have four characters, so the order has to follow the hashes, whichever is smaller.
    const AsciiString a = "left";
    const AsciiString b = "menu";
    EXPECT_EQ(a < b, HashName("left") < HashName("menu"));
}

TEST(AsciiString, HashIgnoresCaseAndComparisonDecides)
{
    EXPECT_EQ(AsciiString("Button").GetHash(), AsciiString("BUTTON").GetHash());
    // Equal length and equal hash don't make two strings equal. The text has the last word.
    EXPECT_NE(AsciiString("Button"), AsciiString("BUTTON"));
    EXPECT_TRUE(AsciiString("Button").EqualsNoCase(AsciiString("BUTTON")));
    EXPECT_EQ(HashPath("UI\\Menu.XML"), HashPath("ui/menu.xml"));
    EXPECT_EQ(HashName(""), 0u);
}

TEST(AsciiString, GrowsAndShrinksAcrossItsInPlaceStorage)
{
    AsciiString text;
    std::string expected;
    for (int i = 0; i < 100; ++i)
    {
        text.AppendChar(char('a' + i % 26));
        expected += char('a' + i % 26);
        ASSERT_EQ(text, std::string_view(expected));
    }
    // The source lies in the string's own storage, which may move while it grows, so the
    // characters have to be copied before the old storage goes.
    text.Append(text.View().substr(10, 30)); // appends a part of itself
    EXPECT_EQ(text, std::string_view(expected + expected.substr(10, 30)));
    text.SetLength(5);
    EXPECT_EQ(text, "abcde");
    text = text.View().substr(2);
    EXPECT_EQ(text, "cde");
}

TEST(AsciiString, TrimsPadsAndParses)
{
    const AsciiString text = "abcdef";
    EXPECT_EQ(text.Substring(1, 100), "bcdef");
    EXPECT_EQ(text.Substring(4, 2), "");
    // Right alignment keeps the end of the text, so it cuts or fills on the left.
    EXPECT_EQ(text.Pad(4, AsciiString::Align::Right), "cdef");
    EXPECT_EQ(text.Pad(8, AsciiString::Align::Right), "  abcdef");
    EXPECT_EQ(text.Pad(4, AsciiString::Align::Left), "abcd");
    EXPECT_EQ(AsciiString("\t a b\r\n").Trim(), "a b");
    // A leading 0 means octal, so 010 is 8.
    EXPECT_EQ(AsciiString("010").ToInt(), 8);
    EXPECT_EQ(AsciiString("0x1F").ToInt(), 31);
    EXPECT_EQ(AsciiString(" 1.5e1 ").ToFloat(), 15.0f);
}
