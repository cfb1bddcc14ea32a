#pragma once

#include "engine/core/AsciiString.h"

#include <cstddef>
#include <span>

namespace Tavrel
{
// Reads binary files and blocks in either byte order. It never reads past the end: it returns zeros instead, and
// HasFailed is true from then on. Every reader of a binary format uses it.
class BinaryReader
{
public:
    static constexpr uint32_t NativeOrder = 0x04030201;

    explicit BinaryReader(std::span<const std::byte> bytes, uint32_t byteOrder = NativeOrder)
        : bytes(bytes), isSwapped(byteOrder != NativeOrder)
    {
    }

    void SetByteOrder(uint32_t marker) { isSwapped = marker != NativeOrder; }

    uint8_t ReadU8();
    uint16_t ReadU16();
    uint32_t ReadU32();
    int32_t ReadS32() { return int32_t(ReadU32()); }
    float ReadFloat();
    AsciiString ReadString();                           // a length, then that many bytes
    std::span<const std::byte> ReadBytes(size_t count); // empty if there are fewer
    // The number of items that follow, each of at least this many bytes. 0 and a failure if they can't all be there.
    uint32_t ReadCount(size_t smallestItem = 1);

    size_t GetPosition() const { return position; }
    size_t GetSize() const { return bytes.size(); }
    size_t GetLeft() const { return bytes.size() - position; }
    void Skip(size_t count) { ReadBytes(count); }
    bool HasFailed() const { return hasFailed; }
    void Fail(); // for readers that find wrong contents

private:
    template <typename T>
    T Read();

    std::span<const std::byte> bytes;
    size_t position = 0;
    bool isSwapped;
    bool hasFailed = false;
};
}
