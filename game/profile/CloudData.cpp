/*
 * Turns a saved game's text into compressed, encrypted bytes and back. Both directions derive the
 * same cipher from one setting, so bytes written under another value of it don't decode.
 */
#include "game/profile/CloudData.h"

#include "engine/core/BlockCipher.h"
#include "engine/core/Compression.h"
#include "engine/core/Digest.h"
#include "engine/platform/ios/SettingDefaults.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
BlockCipher MakeCipher()
{
    // The digest has 32 bytes: the key takes the first ones and the IV those that follow, so their
    // sizes together mustn't exceed 32.
    const Sha256Digest::Value digest = Sha256Digest::Of(std::as_bytes(std::span(GetSettingDefault("cloud_save_key"))));
    BlockCipher::Block key, iv;
    std::copy_n(digest.begin(), key.size(), key.begin());
    std::copy_n(digest.begin() + key.size(), iv.size(), iv.begin());
    BlockCipher cipher;
    cipher.SetKeyAndIv(key, iv);
    return cipher;
}
}

FileBytes EncodeCloudData(std::string_view text)
{
    // Compression has to come first, as encrypted bytes hardly shrink.
    return MakeCipher().Encrypt(CompressBuffer(std::as_bytes(std::span(text))));
}

std::optional<FileBytes> DecodeCloudData(std::span<const std::byte> bytes)
{
    return DecompressBuffer(MakeCipher().Decrypt(bytes));
}
}
