#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// A file whose contents are in memory already, as archives return them.
class MemoryStream final : public FileStream
{
public:
    explicit MemoryStream(FileBytes bytes) : bytes(std::move(bytes)) {}

    int64_t GetSize() const override { return int64_t(bytes.size()); }
    bool Close() override;
    size_t Read(std::span<std::byte> to) override;
    size_t Write(std::span<const std::byte>) override { return 0; }
    bool Seek(SeekOrigin origin, int64_t offset) override; // clamped to the last byte; false if the target is outside
    int64_t Tell() const override { return int64_t(position); }

private:
    FileBytes bytes;
    size_t position = 0;
};
}
