/*
 * Decodes a configuration and reads it in three steps on a worker: check the signature over the
 * encrypted bytes, decrypt, parse. The reader works with the keys it copied when it was created. A
 * failed step leaves its configuration null, which is how callers learn of it.
 */
#include "engine/platform/ios/SignedConfiguration.h"

#include "engine/core/Base64.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/SettingDefaults.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr uint8_t Modulus[SignedConfiguration::SignatureSize] = {
    0xaf, 0x5c, 0x62, 0xf8, 0x42, 0x8b, 0xab, 0x67, 0x6c, 0x24, 0x64, 0x45, 0x2f, 0x2a, 0x38, 0x63, 0x03, 0xa8, 0x0d,
    0x20, 0x20, 0x76, 0xa3, 0x00, 0x39, 0x33, 0xaf, 0x5c, 0x3d, 0xea, 0x1a, 0x1d, 0xc6, 0x58, 0x6b, 0x30, 0xa8, 0x61,
    0xba, 0x15, 0x33, 0x3b, 0x2b, 0x12, 0x43, 0x17, 0xe7, 0xc4, 0x59, 0xe4, 0x70, 0x01, 0xcc, 0x7a, 0x33, 0x14, 0xaf,
    0x83, 0xd6, 0x8a, 0xee, 0xc8, 0x7d, 0xed, 0x27, 0x0b, 0xfe, 0x61, 0xb5, 0x37, 0x8d, 0x17, 0x96, 0xd3, 0x00, 0xdb,
    0xab, 0xa5, 0xf9, 0xff, 0x03, 0xc5, 0xc4, 0xad, 0x92, 0xd7, 0x74, 0xa6, 0xc3, 0x46, 0x78, 0x83, 0xc8, 0x65, 0x87,
    0x6c, 0x6d, 0x73, 0x3e, 0x3d, 0x2e, 0xf7, 0x2c, 0xbc, 0x61, 0xb9, 0x50, 0x7a, 0x35, 0xa4, 0x38, 0x0e, 0xfd, 0x26,
    0x4f, 0xd9, 0x2f, 0x0a, 0x4a, 0x9f, 0xa5, 0x0f, 0x21, 0x04, 0x7c, 0xa1, 0x0e, 0xbd};
constexpr uint8_t Exponent[] = {0x01, 0x00, 0x01};

const MakersKeys* chosen = nullptr;

// Takes the setting's characters themselves as bytes, without reading them as hex digits. What
// exceeds a block is cut off, and a shorter text leaves zeros at the end.
BlockCipher::Block ReadBlock(std::string_view setting)
{
    BlockCipher::Block block{};
    const auto bytes = std::as_bytes(std::span(setting));
    std::copy_n(bytes.begin(), std::min(bytes.size(), block.size()), block.begin());
    return block;
}

MakersKeys MakeBuiltIn()
{
    MakersKeys keys{{std::as_bytes(std::span(Modulus)), std::as_bytes(std::span(Exponent))}, {}};
    keys.configuration.SetKeyAndIv(ReadBlock(GetSettingDefault("configuration_key")),
                                   ReadBlock(GetSettingDefault("configuration_vector")));
    return keys;
}
}

const MakersKeys& MakersKeys::Get()
{
    static const MakersKeys builtIn = MakeBuiltIn();
    return chosen ? *chosen : builtIn;
}

// Keeps just the pointer, so the keys have to live until they are replaced. Readers already
// started go on with their own copy.
void MakersKeys::Set(const MakersKeys* keys) { chosen = keys; }

SignedConfiguration SignedConfiguration::FromBase64(std::string_view payload, std::string_view signature)
{
    return {Base64Decode(payload), Base64Decode(signature)};
}

SignedConfiguration SignedConfiguration::FromDocument(const Json::Value& document)
{
    // The lookups need an object, so that is tested first. A reader rejects the empty result,
    // because it lacks the form.
    if (!document.isObject() || !document["data"].isString() || !document["signature"].isString())
        return {};
    return FromBase64(document["data"].asString(), document["signature"].asString());
}

SmartPtr<ConfigurationReader> ConfigurationReader::Start(SignedConfiguration source)
{
    SmartPtr<ConfigurationReader> reader(new ConfigurationReader(std::move(source)));
    GetWorkerPool().Submit(reader);
    return reader;
}

void ConfigurationReader::Run()
{
    // Nothing is decrypted or parsed unless the signature fits the payload.
    if (!source.HasForm() || !keys.signature.Verifies(source.payload, source.signature))
        return;
    const FileBytes decrypted = keys.configuration.Decrypt(source.payload);
    const std::string_view text = AsText(decrypted);
    Json::Value read;
    // The text ends at the first zero byte, so zeros that fill up the last block don't reach the
    // parser; without one, all of it is parsed. A document such as [1] is valid JSON but no
    // object, and is dropped.
    if (ParseJsonText(text.substr(0, text.find('\0')), read) && read.isObject())
        configuration = std::move(read);
}
}
