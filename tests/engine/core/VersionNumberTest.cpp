/*
 * Checks that text of up to four numbers is read, with missing ones as 0, and refused as a whole
 * when a part is malformed.
 */
#include "engine/core/VersionNumber.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(VersionNumber, ParsesUpToFourNumbers)
{
    using Version = VersionNumber;
    for (const auto& [text, expected] :
         {std::pair<const char*, std::optional<Version>>{"1.2.3 (45)", Version{1, 2, 3, 45}},
          {"2.0", Version{2, 0, 0, 0}},
          {"1.2.10.4", Version{1, 2, 10, 4}},
          {"1.x", {}},
          {"1.2.3 (45", {}},
          {"-1", {}},
          {"", {}}})
        EXPECT_EQ(Version::Parse(text), expected) << text;
    // Numbers are compared, not text: 3 comes before 10.
    EXPECT_LT((Version{1, 2, 3, 4}), (Version{1, 2, 10, 0}));
}
