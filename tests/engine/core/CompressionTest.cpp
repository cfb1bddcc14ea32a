/*
 * Packs buffers of several sizes, from empty to 100,000 bytes, and checks that unpacking gives
 * back the same bytes or nothing at all.
 */
#include "engine/core/Compression.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(Compression, RestoresOnlyCompleteData)
{
    for (const size_t size : {0u, 1u, 16384u, 100000u})
    {
        FileBytes bytes(size);
        for (size_t i = 0; i < size; ++i)
            bytes[i] = std::byte(i * i >> 7);
        const FileBytes packed = CompressBuffer(bytes);
        EXPECT_EQ(DecompressBuffer(packed), bytes) << size;
        EXPECT_EQ(DecompressBuffer(packed, size), bytes) << size;
        if (size > 0)
            EXPECT_EQ(DecompressBuffer(packed, size - 1), std::nullopt) << size;
        // The loss of a single byte has to be noticed, even when the packed data was empty.
        EXPECT_EQ(DecompressBuffer(std::span(packed).first(packed.size() - 1)), std::nullopt) << size;
    }
}
