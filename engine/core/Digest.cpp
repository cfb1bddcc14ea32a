/*
 * Runs an OpenSSL digest context that the constructor and Finish both start afresh, so a Digest is
 * ready for Update at all times.
 */
#include "engine/core/Digest.h"

#include <openssl/evp.h>

namespace Tavrel
{
template <size_t Size>
Digest<Size>::Digest() : context(EVP_MD_CTX_new(), EVP_MD_CTX_free)
{
    Begin();
}

template <size_t Size>
void Digest<Size>::Begin()
{
    // Only 32 and 64 are instantiated below, so any size but 32 means SHA-512.
    EVP_DigestInit_ex(context.get(), Size == 32 ? EVP_sha256() : EVP_sha512(), nullptr);
}

template <size_t Size>
void Digest<Size>::Update(std::span<const std::byte> bytes)
{
    EVP_DigestUpdate(context.get(), bytes.data(), bytes.size());
}

template <size_t Size>
typename Digest<Size>::Value Digest<Size>::Finish()
{
    Value value{};
    EVP_DigestFinal_ex(context.get(), reinterpret_cast<unsigned char*>(value.data()), nullptr);
    Begin();
    return value;
}

template class Digest<32>;
template class Digest<64>;
}
