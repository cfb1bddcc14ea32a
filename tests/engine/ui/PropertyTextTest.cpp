/*
 * Pins down how property values are read from text and written back. Most tests run a table of
 * texts through one conversion and print the text that failed. The tables concentrate on malformed
 * and borderline input, because such text has to give a defined value and not an error.
 */
#include "engine/entity/PropertyText.h"

#include <gtest/gtest.h>

namespace Tavrel
{
TEST(PropertyText, ReadsTruth)
{
    for (const char* text : {"", "0", "-0", "0.000", "00e+5", "false", "FALSE", "f", "no", "N", " no\t", "  "})
        EXPECT_FALSE(StringToBool(text)) << text;
    // Text that is not wholly a decimal zero or a known word for false is true. So "0x0" and "0e",
    // which has no exponent digits, are true although they begin with 0.
    for (const char* text : {"1", "-1", "true", "yes", "0.5", ".0", "0x0", "0e", "fa", "nope", "false x", "-"})
        EXPECT_TRUE(StringToBool(text)) << text;
}

TEST(PropertyText, ReadsWholeNumbers)
{
    // A leading zero does not mean octal, and the prefix 0X is not taken as hexadecimal.
    // 2147483648 is one above the largest signed 32-bit number and wraps to the smallest.
    const std::pair<const char*, int64_t> cases[] = {
        {" 42\t", 42}, {"-0x1F", -31}, {"0X1F", 0}, {"12a", 0},  {"1 2", 0},
        {"+", 0},      {"", 0},        {"0x", 0},   {"010", 10}, {"2147483648", -2147483648},
    };
    for (const auto& [text, number] : cases)
        EXPECT_EQ(StringToInt(text), number) << text;
    EXPECT_EQ(PropertyValueFromString<uint32_t>("4294967295"), 4294967295u);
}

TEST(PropertyText, ReadsColours)
{
    // Channels keep their low 8 bits: in "256,-1,3" they become 00, FF and 03. A missing alpha is
    // FF, other missing channels are 0. Bad digits after 0x give black, an unknown name gives
    // white.
    const std::pair<const char*, uint32_t> cases[] = {
        {"255,0,0,255", 0xFFFF0000}, {"0xFF00FF00", 0xFF00FF00}, {"0x0000FF", 0xFF0000FF}, {"0x12345", 0xFF000000},
        {"0xGG0000", 0xFF000000},    {"RED", 0xFFFF0000},        {"nocolour", 0xFFFFFFFF}, {"0X00FF00", 0xFFFFFFFF},
        {"256,-1,3", 0xFF00FF03},    {"", 0xFFFFFFFF},           {"1,2", 0xFF010200},
    };
    for (const auto& [text, colour] : cases)
        EXPECT_EQ(StringToColour(text).value, colour) << text;
    EXPECT_EQ(ColourToString({0x80FF0000}), "255,0,0,128");
}

TEST(PropertyText, ReadsVectors)
{
    EXPECT_EQ(PropertyValueFromString<Vector3>("  3"), (Vector3{3, 0, 0}));
    EXPECT_EQ(PropertyValueFromString<Vector2>("1,2,3"), (Vector2{1, 2}));
    EXPECT_EQ(PropertyValueFromString<Vector4>("1, +2"), (Vector4{1, 2, 0, 0}));
    // Reading stops at the x, so the 3 behind it is not used.
    EXPECT_EQ(PropertyValueFromString<Vector4>("1,x,3"), (Vector4{1, 0, 0, 0}));
    EXPECT_EQ(PropertyValueToString(Vector3{1, 0, -2.5f}), "1,0,-2.5");
}

TEST(PropertyText, WritesShortNumbers)
{
    // At most five decimals are written and trailing zeros are dropped. A tiny negative number
    // rounds to zero but keeps its sign.
    const std::pair<float, const char*> cases[] = {
        {1.5f, "1.5"}, {2, "2"},       {100, "100"},           {0.1f, "0.1"},
        {1e-6f, "0"},  {-1e-6f, "-0"}, {0.123456f, "0.12346"}, {1e20f, "100000002004087734272"},
    };
    for (const auto& [number, text] : cases)
        EXPECT_EQ(PropertyValueToString(number), text);
}
}
