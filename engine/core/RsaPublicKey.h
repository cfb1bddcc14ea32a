#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// The public half of an RSA key, for signatures over the program's own data.
class RsaPublicKey
{
public:
    RsaPublicKey(std::span<const std::byte> modulus, std::span<const std::byte> exponent); // highest byte first

    FileBytes Apply(std::span<const std::byte> input) const; // input ^ exponent mod modulus, without leading zeros
    // The signature is one over the data's SHA-512 digest, with the standard padding.
    bool Verifies(std::span<const std::byte> data, std::span<const std::byte> signature) const;

private:
    FileBytes modulus;
    FileBytes exponent;
};
}
