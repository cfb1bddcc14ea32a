#pragma once

#include "engine/core/FileSystem.h"

#include <array>

namespace Tavrel
{
// AES-128 in CBC mode; the last block is filled with zeros.
class BlockCipher
{
public:
    using Block = std::array<std::byte, 16>;

    void SetKeyAndIv(const Block& newKey, const Block& newIv)
    {
        key = newKey;
        iv = newIv;
    }

    FileBytes Encrypt(std::span<const std::byte> bytes) const { return Run(bytes, true); }
    FileBytes Decrypt(std::span<const std::byte> bytes) const { return Run(bytes, false); } // with the zeros at the end

private:
    FileBytes Run(std::span<const std::byte> bytes, bool isEncrypting) const;

    Block key{};
    Block iv{};
};
}
