/*
 * Checks that a GUID is read from 32 hex digits with dashes in any place, that other text gives an
 * invalid one, and that generated ones differ and survive the way through text.
 */
#include "engine/core/Guid.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(Guid, ReadsDigitsInBothCasesAndSkipsDashes)
{
    const Guid guid = Guid::FromString("01234567-89ab-cdef-0123-456789abcdef");
    EXPECT_EQ(guid.ToString(), "01234567-89ab-cdef-0123-456789abcdef");
    EXPECT_EQ(guid.ToString(""), "0123456789abcdef0123456789abcdef");
    for (const char* text : {"0123456789ABCDEF0123456789abcdef", "--0-123456789abcdef0123456789ABC-DEF--"})
        EXPECT_EQ(Guid::FromString(text), guid) << text;
}

TEST(Guid, GivesTheEmptyOneForAnyOtherText)
{
    // In order: nothing, 31 digits, 33 digits, a blank at the end, and braces.
    for (const char* text : {"", "0123456789abcdef0123456789abcde", "0123456789abcdef0123456789abcdef0",
                             "0123456789abcdef0123456789abcdef ", "{123456789abcdef0123456789abcdef}"})
        EXPECT_FALSE(Guid::FromString(text).IsValid()) << text;
}

TEST(Guid, GeneratesDifferentOnes)
{
    const Guid guid = Guid::Generate();
    EXPECT_NE(guid, Guid::Generate());
    EXPECT_EQ(Guid::FromString(guid.ToString()), guid);
}
