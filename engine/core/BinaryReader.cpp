#include "engine/core/BinaryReader.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace Tavrel
{
template <typename T>
T BinaryReader::Read()
{
    if (GetLeft() < sizeof(T))
    {
        Fail();
        return {};
    }
    std::byte raw[sizeof(T)];
    std::memcpy(raw, bytes.data() + position, sizeof(T));
    position += sizeof(T);
    if (isSwapped)
        std::reverse(raw, raw + sizeof(T));
    return std::bit_cast<T>(raw);
}

uint8_t BinaryReader::ReadU8() { return Read<uint8_t>(); }
uint16_t BinaryReader::ReadU16() { return Read<uint16_t>(); }
uint32_t BinaryReader::ReadU32() { return Read<uint32_t>(); }
float BinaryReader::ReadFloat() { return Read<float>(); }

AsciiString BinaryReader::ReadString()
{
    const std::span<const std::byte> text = ReadBytes(ReadU32());
    return {reinterpret_cast<const char*>(text.data()), text.size()};
}

std::span<const std::byte> BinaryReader::ReadBytes(size_t count)
{
    if (count > GetLeft())
    {
        Fail();
        return {};
    }
    position += count;
    return bytes.subspan(position - count, count);
}

uint32_t BinaryReader::ReadCount(size_t smallestItem)
{
    const uint32_t count = ReadU32();
    if (count <= GetLeft() / std::max<size_t>(smallestItem, 1))
        return count;
    Fail();
    return 0;
}

void BinaryReader::Fail()
{
    position = bytes.size();
    hasFailed = true;
}
}
