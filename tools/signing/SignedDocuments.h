#pragma once

#include "engine/core/BlockCipher.h"
#include "tools/signing/PrivateKey.h"

#include <json/value.h>

#include <map>

namespace Signing
{
// A configuration as the game reads it from a web server, or as the override on one device.
std::string MakeDocument(const PrivateKey& key, const Tavrel::BlockCipher& cipher, std::string_view configuration,
                         int lifetimeSeconds);

// The same as TXT records for a name server, by record name. The lifetime is that of the records.
std::map<std::string, std::string> MakeTextRecords(const PrivateKey& key, const Tavrel::BlockCipher& cipher,
                                                   std::string_view configuration, const std::string& name);

// The database's answer that offers a patch to all players. Both names are guids.
Json::Value OfferPatch(const PrivateKey& key, std::span<const std::byte> archive, std::string_view patch,
                       std::string_view content);

// Signs any answer of the database for players with this content. The game ignores answers that are older than the last
// one it has seen; the date is in seconds since 1970.
std::string MakeAnswer(const PrivateKey& key, const Tavrel::BlockCipher& cipher, Json::Value answer,
                       std::string_view content, int64_t date);
}
