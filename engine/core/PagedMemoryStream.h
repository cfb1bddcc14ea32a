#pragma once

#include "engine/core/FileSystem.h"

#include <memory>

namespace Tavrel
{
// A file in memory that grows as it is written. Its bytes never move.
class PagedMemoryStream final : public FileStream
{
public:
    explicit PagedMemoryStream(int pageBits) : pageBits(pageBits) {} // pages of 2 ^ pageBits bytes

    int64_t GetSize() const override { return int64_t(size); }
    bool Close() override;
    size_t Read(std::span<std::byte> to) override;
    size_t Write(std::span<const std::byte> bytes) override;
    bool Seek(SeekOrigin origin, int64_t offset) override { return Seek(origin, offset, false); }
    bool Seek(SeekOrigin origin, int64_t offset, bool staysWithin); // seeking beyond the end makes the file longer
    int64_t Tell() const override { return int64_t(position); }

private:
    void Grow(size_t newSize); // filled with zeros
    template <typename Copy>
    void ForEachPart(size_t count, const Copy& copy);

    int pageBits;
    std::vector<std::unique_ptr<std::byte[]>> pages;
    size_t size = 0;
    size_t position = 0;
};
}
