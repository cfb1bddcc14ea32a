/*
 * Makes the signed texts that the game downloads. Configurations and answers are encrypted, signed
 * and put into a JSON document or split into TXT records. A patch's archive is signed as it is,
 * and OfferPatch only describes it; MakeAnswer can then wrap that description.
 */
#include "tools/signing/SignedDocuments.h"

#include "engine/core/Base64.h"

#include <json/writer.h>
#include <zlib.h>

#include <cstdio>

namespace Signing
{
using namespace Tavrel;

namespace
{
constexpr size_t LongestText = 255; // in a TXT record

struct SignedText
{
    std::string data;
    std::string signature;
};

std::string Encode(std::span<const std::byte> bytes) { return std::string(Base64Encode(bytes).View()); }

// The signature covers the encrypted bytes, before Base64, so a reader can verify them before
// decrypting.
SignedText Sign(const PrivateKey& key, const BlockCipher& cipher, std::string_view configuration)
{
    const FileBytes encrypted = cipher.Encrypt(std::as_bytes(std::span(configuration)));
    return {Encode(encrypted), Encode(key.Sign(encrypted))};
}
}

std::string MakeDocument(const PrivateKey& key, const BlockCipher& cipher, std::string_view configuration,
                         int lifetimeSeconds)
{
    const SignedText text = Sign(key, cipher, configuration);
    Json::Value document(Json::objectValue);
    document["data"] = text.data;
    document["signature"] = text.signature;
    document["expire"] = lifetimeSeconds;
    return Json::writeString(Json::StreamWriterBuilder(), document);
}

std::map<std::string, std::string> MakeTextRecords(const PrivateKey& key, const BlockCipher& cipher,
                                                   std::string_view configuration, const std::string& name)
{
    const SignedText text = Sign(key, cipher, configuration);
    const std::string keyName = "key." + name;
    // For the name "a.b", "key.a.b" has 7 characters, which leaves 255 - 7 - 4 = 244 for data in
    // the first record.
    const size_t first = LongestText - keyName.size() - 4; // two semicolons and two digits
    std::map<std::string, std::string> records{{keyName, text.signature}};
    size_t count = 0;
    // 600 characters of data are split into 244, 255 and 101; the last two go to "0.key.a.b" and
    // "1.key.a.b". If all fits into the first record, the count stays 0.
    for (size_t start = first; start < text.data.size(); start += LongestText)
        records[std::to_string(count++) + "." + keyName] = text.data.substr(start, LongestText);
    char number[16];
    // The count is hexadecimal, so the two digits reserved above are enough for 255 further
    // records.
    std::snprintf(number, sizeof number, ";%zx;", count);
    records[name] = keyName + number + text.data.substr(0, first);
    return records;
}

Json::Value OfferPatch(const PrivateKey& key, std::span<const std::byte> archive, std::string_view patch,
                       std::string_view content)
{
    Json::Value document(Json::objectValue);
    Json::Value& group = document["groups"]["_default_"];
    group["app"] = std::string(content);
    group["patch"] = std::string(patch);
    group["size"] = Json::UInt64(archive.size());
    // Computed over the same bytes as the size and the signature, so all three describe one
    // archive.
    group["crc"] = Json::UInt64(crc32(0, reinterpret_cast<const Bytef*>(archive.data()), uInt(archive.size())));
    group["signature"] = Encode(key.Sign(archive));
    return document;
}

std::string MakeAnswer(const PrivateKey& key, const BlockCipher& cipher, Json::Value answer, std::string_view content,
                       int64_t date)
{
    // Added before signing, so the signature covers the content and the date as well. The answer
    // is a copy; the caller's document doesn't change.
    answer["content"] = std::string(content);
    answer["date"] = Json::Int64(date);
    return MakeDocument(key, cipher, Json::writeString(Json::StreamWriterBuilder(), answer), 0);
}
}
