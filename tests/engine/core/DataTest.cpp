/*
 * Checks the small data helpers one by one: Base64, binary reading and writing, UTF-8, paths, the
 * block cipher and RSA signatures. Several tests also give cut or damaged input and pin down what
 * comes back then. The RSA test lets OpenSSL make the key and the signature, so RsaPublicKey only
 * has to verify.
 */
#include "engine/core/Base64.h"
#include "engine/core/BinaryReader.h"
#include "engine/core/BinaryWriter.h"
#include "engine/core/BlockCipher.h"
#include "engine/core/Digest.h"
#include "engine/core/Path.h"
#include "engine/core/RsaPublicKey.h"
#include "engine/core/Utf8.h"

#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/rsa.h>

using namespace Tavrel;

namespace
{
FileBytes Bytes(std::string_view text)
{
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}
}

TEST(Base64, DecodesWhatItEncodesAndSkipsLineBreaks)
{
    for (auto [plain, coded] :
         {std::pair{"", ""}, {"M", "TQ=="}, {"Ma", "TWE="}, {"Man", "TWFu"}, {"Mann", "TWFubg=="}})
    {
        EXPECT_EQ(Base64Encode(Bytes(plain)), coded);
        EXPECT_EQ(Base64Decode(coded), Bytes(plain));
    }
    EXPECT_EQ(Base64Decode("TW\n Fu bg"), Bytes("Mann"));
    // Decoding ends at the padding, so the letters after it are dropped.
    EXPECT_EQ(Base64Decode("TWFu=AAAA"), Bytes("Man"));
    // A letter after the padding inside a group spoils the group, which then gives no bytes.
    EXPECT_EQ(Base64Decode("QQ=Q"), Bytes(""));
}

TEST(BinaryReader, NeverReadsPastTheEnd)
{
    BinaryWriter writer;
    writer.WriteU32(5);
    writer.WriteString("menu");
    writer.WriteFloat(0.5f);
    const FileBytes bytes = writer.TakeBytes();
    // Tries each cut from 0 bytes to the whole. The reader has to remember a failure, because a
    // later, smaller read could still fit into the rest.
    for (size_t size = 0; size <= bytes.size(); ++size)
    {
        BinaryReader reader(std::span<const std::byte>(bytes).first(size));
        reader.ReadU32();
        reader.ReadString();
        reader.ReadFloat();
        EXPECT_EQ(reader.HasFailed(), size < bytes.size()) << size;
    }
    BinaryReader swapped(bytes, 0x01020304);
    // The 5 comes back with its four bytes in reverse order.
    EXPECT_EQ(swapped.ReadU32(), 0x05000000u);
    BinaryReader counting(bytes);
    EXPECT_EQ(counting.ReadCount(4), 0u); // there aren't enough bytes for five items of four bytes
    EXPECT_TRUE(counting.HasFailed());
}

TEST(Utf8, DecodesDamagedText)
{
    EXPECT_EQ(ToUtf8(ToCodePoints("aé漢😀")), "aé漢😀");
    EXPECT_EQ(ToCodePoints("aé漢😀").size(), 4u);
    // In order: a byte that UTF-8 never uses, two characters that are cut short, an overlong zero
    // and a surrogate.
    for (const char* damaged : {"\xff", "\xc3", "\xe6\xbc", "\xc0\x80", "\xed\xa0\x80"})
        EXPECT_EQ(ToCodePoints(damaged).front(), ReplacementCharacter);
}

TEST(Path, NormalisesAndSplits)
{
    for (auto [path, normal] :
         {std::pair{"a\\b/../c/./d", "a/c/d"}, {"../../x", "../../x"}, {"/usr/./lib/", "usr/lib"}})
        EXPECT_EQ(PathNormalize(path), normal);
    EXPECT_EQ(PathGetParent("a/b/c.txt"), "a/b");
    // These are positions. The dot in dir.d belongs to the folder, so the name has no extension
    // and its position is the end of the text, 10.
    EXPECT_EQ(PathGetElements("dir.d/name").name, 6u);
    EXPECT_EQ(PathGetElements("dir.d/name").extension, 10u);
    EXPECT_EQ(PathGetElements("dir/name.ext").extension, 8u);
    const AsciiString slash[] = {"/"};
    // With empty parts, the four slashes separate five parts, of which only a and b have text.
    EXPECT_EQ(Tokenize("/a//b/", slash, true).size(), 5u);
    EXPECT_EQ(Tokenize("/a//b/", slash, false).size(), 2u);
}

TEST(BlockCipher, FillsTheLastBlockWithZeros)
{
    BlockCipher cipher;
    cipher.SetKeyAndIv({std::byte(1)}, {std::byte(2)});
    const FileBytes secret = cipher.Encrypt(Bytes("hello"));
    ASSERT_EQ(secret.size(), 16u);
    // The length isn't stored with the data: 5 bytes come back as 16, and the last 11 are zero.
    FileBytes plain = Bytes("hello");
    plain.resize(16);
    EXPECT_EQ(cipher.Decrypt(secret), plain);
}

TEST(RsaPublicKey, AcceptsOnlyTheSignatureOfTheData)
{
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> pair(EVP_RSA_gen(1024), EVP_PKEY_free);
    const auto number = [&](const char* name)
    {
        BIGNUM* value = nullptr;
        // Allocates the number because value is null, so it has to be freed below.
        EVP_PKEY_get_bn_param(pair.get(), name, &value);
        FileBytes bytes(size_t(BN_num_bytes(value)));
        BN_bn2bin(value, reinterpret_cast<unsigned char*>(bytes.data()));
        BN_free(value);
        return bytes;
    };
    const FileBytes data = Bytes("config");
    // A key of 1024 bits gives signatures of 128 bytes.
    FileBytes signature(128);
    size_t size = signature.size();
    EVP_MD_CTX* context = EVP_MD_CTX_new();
    EVP_DigestSignInit(context, nullptr, EVP_sha512(), nullptr, pair.get());
    EVP_DigestSign(context, reinterpret_cast<unsigned char*>(signature.data()), &size,
                   reinterpret_cast<const unsigned char*>(data.data()), data.size());
    EVP_MD_CTX_free(context);

    const RsaPublicKey key(number("n"), number("e"));
    EXPECT_TRUE(key.Verifies(data, signature));
    EXPECT_FALSE(key.Verifies(Bytes("Config"), signature));
    signature[5] ^= std::byte(1);
    EXPECT_FALSE(key.Verifies(data, signature));
}
