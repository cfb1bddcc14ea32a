#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// The public half of an RSA key, to check signatures of the program's own data.
class RsaPublicKey
{
public:
    RsaPublicKey(std::span<const std::byte> modulus, std::span<const std::byte> exponent); // highest byte first

    FileBytes Apply(std::span<const std::byte> input) const; // input ^ exponent mod modulus, without leading zeros
    // Expects a signature of the data's SHA-512 digest with PKCS #1 v1.5 padding.
    bool Verifies(std::span<const std::byte> data, std::span<const std::byte> signature) const;

private:
    FileBytes modulus;
    FileBytes exponent;
};
}
