/*
 * Wraps an RSA key of OpenSSL: it is generated or loaded, saved as PEM, and used to sign data.
 * Copies of a PrivateKey share one key, which is freed with the last of them.
 */
#include "tools/signing/PrivateKey.h"

#include <fcntl.h>
#include <openssl/bn.h>
#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>
#include <unistd.h>

#include <cstdio>

namespace Signing
{
using namespace Tavrel;

namespace
{
// 1024 bits make 128 bytes, or 172 characters in Base64. With 2048 bits it would be 344, and a
// text in a record holds 255.
constexpr size_t KeyBits = 1024; // a longer signature doesn't fit into a record of a name server
}

PrivateKey PrivateKey::Generate() { return PrivateKey(Handle(EVP_RSA_gen(KeyBits), EVP_PKEY_free)); }

std::optional<PrivateKey> PrivateKey::Load(const std::filesystem::path& file)
{
    std::FILE* stream = std::fopen(file.c_str(), "r");
    if (!stream)
        return {};
    EVP_PKEY* key = PEM_read_PrivateKey(stream, nullptr, nullptr, nullptr);
    std::fclose(stream);
    return key ? std::optional(PrivateKey(Handle(key, EVP_PKEY_free))) : std::nullopt;
}

bool PrivateKey::Save(const std::filesystem::path& file) const
{
    // O_EXCL makes this fail if the file exists, and the mode applies from its creation, so there
    // is no moment at which others can read it.
    const int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL, 0600);
    if (descriptor < 0)
        return false;
    std::FILE* stream = fdopen(descriptor, "w");
    const bool isWritten = PEM_write_PrivateKey(stream, key.get(), nullptr, nullptr, 0, nullptr, nullptr) == 1;
    // Closing comes first in the condition, so it happens even if writing failed; it also reports
    // errors of the last flush.
    return std::fclose(stream) == 0 && isWritten;
}

FileBytes PrivateKey::Sign(std::span<const std::byte> data) const
{
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    FileBytes signature(KeyBits / 8);
    size_t size = signature.size();
    // No padding is chosen, so RSA's default, PKCS #1 v1.5, applies; whoever verifies must use it
    // with SHA-512 too.
    EVP_DigestSignInit(context.get(), nullptr, EVP_sha512(), nullptr, key.get());
    EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size,
                   reinterpret_cast<const unsigned char*>(data.data()), data.size());
    return signature;
}

FileBytes PrivateKey::GetNumber(const char* name) const
{
    BIGNUM* number = nullptr;
    EVP_PKEY_get_bn_param(key.get(), name, &number);
    // The bytes are big-endian without leading zeros: the exponent 65537 gives 01 00 01.
    FileBytes bytes(size_t(BN_num_bytes(number)));
    BN_bn2bin(number, reinterpret_cast<unsigned char*>(bytes.data()));
    BN_free(number);
    return bytes;
}

FileBytes PrivateKey::GetModulus() const { return GetNumber(OSSL_PKEY_PARAM_RSA_N); }

FileBytes PrivateKey::GetExponent() const { return GetNumber(OSSL_PKEY_PARAM_RSA_E); }
}
