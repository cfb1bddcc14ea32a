#pragma once

#include "engine/core/BinaryReader.h"
#include "engine/core/FileSystem.h"

#include <bit>

namespace Tavrel
{
// Writes what BinaryReader reads, in either byte order.
class BinaryWriter
{
public:
    explicit BinaryWriter(uint32_t byteOrder = BinaryReader::NativeOrder)
        : isSwapped(byteOrder != BinaryReader::NativeOrder)
    {
    }

    void WriteU8(uint8_t value) { Write(&value, sizeof value); }
    void WriteU16(uint16_t value) { Write(isSwapped ? __builtin_bswap16(value) : value); }
    void WriteU32(uint32_t value) { Write(isSwapped ? __builtin_bswap32(value) : value); }
    void WriteS32(int32_t value) { WriteU32(uint32_t(value)); }
    void WriteFloat(float value) { WriteU32(std::bit_cast<uint32_t>(value)); }
    void WriteString(std::string_view text)
    {
        WriteU32(uint32_t(text.size()));
        Write(text.data(), text.size());
    }
    void WriteBytes(std::span<const std::byte> data) { Write(data.data(), data.size()); }

    size_t GetSize() const { return bytes.size(); }
    const FileBytes& GetBytes() const { return bytes; }
    FileBytes TakeBytes() { return std::move(bytes); }

private:
    template <typename T>
    void Write(T value)
    {
        Write(&value, sizeof value);
    }
    void Write(const void* data, size_t size)
    {
        const auto* first = static_cast<const std::byte*>(data);
        bytes.insert(bytes.end(), first, first + size);
    }

    FileBytes bytes;
    bool isSwapped;
};
}
