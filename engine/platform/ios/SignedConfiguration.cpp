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
    0xab, 0xa0, 0x1b, 0x3f, 0xdb, 0xf5, 0xf6, 0xa9, 0x95, 0xeb, 0x60, 0xcc, 0x83, 0xe7, 0x6f, 0x7a, 0x49, 0xc8, 0x78,
    0x5c, 0x65, 0xfa, 0x5d, 0x9d, 0x9a, 0xfe, 0x29, 0x17, 0x96, 0x41, 0xdc, 0xfe, 0xca, 0xd7, 0x6a, 0xab, 0xcd, 0xb9,
    0x61, 0xfd, 0x55, 0x53, 0xef, 0xd9, 0x81, 0xdb, 0xe8, 0xf0, 0x1d, 0x8c, 0x65, 0xd6, 0xb8, 0xad, 0xcd, 0x85, 0xd2,
    0x94, 0x7e, 0xb1, 0x2b, 0xb0, 0xb2, 0xdd, 0xa8, 0x21, 0xa3, 0xfd, 0xea, 0x9d, 0x9a, 0x38, 0xcc, 0x2f, 0xf9, 0xb4,
    0x09, 0xeb, 0x3e, 0x40, 0xb4, 0x5c, 0xa0, 0x6e, 0xd4, 0x0d, 0x49, 0xac, 0x87, 0xff, 0x0f, 0x2a, 0xcf, 0x1b, 0xb9,
    0xa8, 0x95, 0xac, 0xbc, 0x31, 0x2e, 0x77, 0x2a, 0x78, 0x9f, 0x48, 0x87, 0x49, 0x4b, 0x9e, 0x1f, 0x8c, 0xf2, 0x56,
    0x5c, 0x11, 0x26, 0x2b, 0x26, 0x79, 0x20, 0x1f, 0xd7, 0x90, 0x95, 0x44, 0xe7, 0xaf};
constexpr uint8_t Exponent[] = {0x01, 0x00, 0x01};

const MakersKeys* chosen = nullptr;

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

void MakersKeys::Set(const MakersKeys* keys) { chosen = keys; }

SignedConfiguration SignedConfiguration::FromBase64(std::string_view payload, std::string_view signature)
{
    return {Base64Decode(payload), Base64Decode(signature)};
}

SignedConfiguration SignedConfiguration::FromDocument(const Json::Value& document)
{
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
    if (!source.HasForm() || !keys.signature.Verifies(source.payload, source.signature))
        return;
    const FileBytes decrypted = keys.configuration.Decrypt(source.payload);
    const std::string_view text = AsText(decrypted);
    Json::Value read;
    if (ParseJsonText(text.substr(0, text.find('\0')), read) && read.isObject())
        configuration = std::move(read);
}
}
