/*
 * Checks a signature by raising it to the public exponent and comparing the result with the block
 * that a matching signature must give. Verifies builds that block from the data's digest and the
 * length of the modulus, and Apply does the arithmetic with OpenSSL's big numbers. The signature's
 * contents are not parsed: one comparison covers padding, digest name and digest.
 */
#include "engine/core/RsaPublicKey.h"

#include "engine/core/Digest.h"

#include <openssl/bn.h>

#include <algorithm>

namespace Tavrel
{
namespace
{
using BigNumber = std::unique_ptr<BIGNUM, decltype(&BN_free)>;

BigNumber Read(std::span<const std::byte> bytes)
{
    return {BN_bin2bn(reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()), nullptr), BN_free};
}

// What precedes a SHA-512 digest in a signature, after the padding (RFC 8017, 9.2)
constexpr uint8_t DigestName[] = {0x30, 0x51, 0x30, 0x0d, 0x06, 0x09, 0x60, 0x86, 0x48, 0x01,
                                  0x65, 0x03, 0x04, 0x02, 0x03, 0x05, 0x00, 0x04, 0x40};
}

RsaPublicKey::RsaPublicKey(std::span<const std::byte> modulus, std::span<const std::byte> exponent)
    : modulus(modulus.begin(), modulus.end()), exponent(exponent.begin(), exponent.end())
{
}

FileBytes RsaPublicKey::Apply(std::span<const std::byte> input) const
{
    const std::unique_ptr<BN_CTX, decltype(&BN_CTX_free)> context(BN_CTX_new(), BN_CTX_free);
    const BigNumber result(BN_new(), BN_free);
    // An empty result never equals the expected block, so a failed calculation doesn't verify.
    if (!BN_mod_exp(result.get(), Read(input).get(), Read(exponent).get(), Read(modulus).get(), context.get()))
        return {};
    FileBytes bytes(size_t(BN_num_bytes(result.get())));
    BN_bn2bin(result.get(), reinterpret_cast<unsigned char*>(bytes.data()));
    return bytes;
}

bool RsaPublicKey::Verifies(std::span<const std::byte> data, std::span<const std::byte> signature) const
{
    // Zeros in front of the modulus would make the size, and with it the padding, too long.
    const auto firstDigit = std::find_if(modulus.begin(), modulus.end(), [](std::byte b) { return b != std::byte(0); });
    const size_t size = size_t(modulus.end() - firstDigit);
    const Sha512Digest::Value digest = Sha512Digest::Of(data);
    // The 3 are the bytes 0, 1 and 0 around the padding. With 19 for the name and 64 for the
    // digest that makes 86, so a modulus of 256 bytes gets 170 bytes of 0xff.
    const size_t fixed = 3 + sizeof DigestName + digest.size();
    if (size < fixed + 8)
        return false;

    FileBytes expected = {std::byte(1)}; // numbers have no leading zeros
    expected.insert(expected.end(), size - fixed, std::byte(0xff));
    expected.push_back(std::byte(0));
    const auto name = std::as_bytes(std::span(DigestName));
    expected.insert(expected.end(), name.begin(), name.end());
    expected.insert(expected.end(), digest.begin(), digest.end());
    return Apply(signature) == expected;
}
}
