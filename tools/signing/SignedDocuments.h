#pragma once

#include "engine/core/BlockCipher.h"
#include "tools/signing/PrivateKey.h"

#include <map>

namespace Signing
{
// A configuration as the game reads it from a web server, or as the override on one device.
std::string MakeDocument(const PrivateKey& key, const Tavrel::BlockCipher& cipher, std::string_view configuration,
                         int lifetimeSeconds);

// The same as TXT records for a name server, by record name. The lifetime is that of the records.
std::map<std::string, std::string> MakeTextRecords(const PrivateKey& key, const Tavrel::BlockCipher& cipher,
                                                   std::string_view configuration, const std::string& name);

// The database's answer to a request for a patch. Both names are guids; appData is "none" for a patch that fits any
// content.
std::string MakePatchAnswer(const PrivateKey& key, std::span<const std::byte> archive, std::string_view patch,
                            std::string_view appData);
}
