/*
 * Checks that bytes written to a paged stream come back from places that span its pages, and what
 * seeking past either end does.
 */
#include "engine/core/PagedMemoryStream.h"

#include <gtest/gtest.h>

#include <numeric>

namespace Tavrel
{
TEST(PagedMemoryStream, ReadsAcrossPagesWhatWasWritten)
{
    PagedMemoryStream stream(4);
    std::vector<uint8_t> written(100);
    std::iota(written.begin(), written.end(), uint8_t(0));
    EXPECT_EQ(stream.Write(std::as_bytes(std::span(written))), 100u);

    std::vector<uint8_t> read(10);
    EXPECT_TRUE(stream.Seek(SeekOrigin::Start, 11));
    EXPECT_EQ(stream.Read(std::as_writable_bytes(std::span(read))), 10u);
    EXPECT_EQ(read.front(), 11);
    EXPECT_EQ(read.back(), 20);
    // Counted back from the end: place 95, so a read of ten gets five.
    EXPECT_TRUE(stream.Seek(SeekOrigin::End, 5));
    EXPECT_EQ(stream.Read(std::as_writable_bytes(std::span(read))), 5u);

    EXPECT_FALSE(stream.Seek(SeekOrigin::Start, -1));
    EXPECT_EQ(stream.Tell(), 0);
    EXPECT_FALSE(stream.Seek(SeekOrigin::Start, 101, true));
    EXPECT_EQ(stream.GetSize(), 100);
    // Without the third argument, seeking beyond the end grows the stream.
    EXPECT_TRUE(stream.Seek(SeekOrigin::Start, 120));
    EXPECT_EQ(stream.GetSize(), 120);
}
}
