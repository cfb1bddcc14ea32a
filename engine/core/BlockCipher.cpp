#include "engine/core/BlockCipher.h"

#include <openssl/evp.h>

namespace Tavrel
{
FileBytes BlockCipher::Run(std::span<const std::byte> bytes, bool isEncrypting) const
{
    const size_t size = (bytes.size() + 15) / 16 * 16;
    FileBytes input(bytes.begin(), bytes.end());
    input.resize(size);
    FileBytes output(size);

    const auto raw = [](auto* data) { return reinterpret_cast<const unsigned char*>(data); };
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, raw(key.data()), raw(iv.data()), isEncrypting);
    EVP_CIPHER_CTX_set_padding(context.get(), 0);
    int written = 0;
    EVP_CipherUpdate(context.get(), reinterpret_cast<unsigned char*>(output.data()), &written, raw(input.data()),
                     int(size));
    return output;
}
}
