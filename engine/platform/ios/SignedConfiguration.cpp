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
    0xc3, 0x6b, 0x6c, 0xad, 0xcb, 0xfa, 0xff, 0xdc, 0x21, 0x46, 0x07, 0xb9, 0x0e, 0x02, 0xac, 0xdb, 0x78, 0xfb, 0x08,
    0xc0, 0xcf, 0xc6, 0x55, 0x58, 0x52, 0x00, 0xf2, 0x23, 0xd1, 0x81, 0x7f, 0x21, 0x94, 0x24, 0xeb, 0xed, 0x14, 0x73,
    0x63, 0x8c, 0xd9, 0x52, 0x4b, 0xe8, 0xe0, 0x6b, 0xa7, 0x19, 0x76, 0xb2, 0xc6, 0x6d, 0x3b, 0x1f, 0xb9, 0xf0, 0xd2,
    0xb5, 0x50, 0x4d, 0x98, 0x12, 0x9e, 0xcc, 0x21, 0x0f, 0x09, 0x68, 0xab, 0xd4, 0x72, 0xaf, 0x87, 0x61, 0x25, 0xfd,
    0x7c, 0x7f, 0xe7, 0xe4, 0xab, 0x3a, 0xd1, 0x6a, 0x52, 0xd3, 0x98, 0x53, 0x49, 0x93, 0x3a, 0x50, 0xf4, 0x2a, 0xc9,
    0xae, 0x56, 0x62, 0x50, 0x5b, 0x1c, 0x05, 0xf6, 0x99, 0xb5, 0x15, 0x41, 0x45, 0xbf, 0xe4, 0xdb, 0x3e, 0x0a, 0xfe,
    0x29, 0xf5, 0xff, 0x5b, 0xc2, 0x6e, 0x88, 0xe4, 0x2d, 0xc9, 0x26, 0xca, 0x56, 0x2d};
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
