#pragma once

#include "engine/core/BlockCipher.h"
#include "engine/core/RsaPublicKey.h"
#include "engine/core/WorkerPool.h"

#include <json/value.h>

namespace Tavrel
{
// What is needed to read the makers' documents: their public key, and the cipher of configurations
struct MakersKeys
{
    RsaPublicKey signature;
    BlockCipher configuration;

    static const MakersKeys& Get();
    static void Set(const MakersKeys* keys); // for tests; null for the built-in ones
};

// A configuration as it is sent and saved: encrypted, and signed by the makers
struct SignedConfiguration
{
    static constexpr size_t SignatureSize = 128;

    FileBytes payload;
    FileBytes signature;

    bool HasForm() const { return !payload.empty() && signature.size() == SignatureSize; }
    static SignedConfiguration FromBase64(std::string_view payload, std::string_view signature);
    static SignedConfiguration FromDocument(const Json::Value& document); // with members "data" and "signature"
};

// Checks the signature and reads the configuration, on a worker thread.
class ConfigurationReader final : public PoolTask
{
public:
    static SmartPtr<ConfigurationReader> Start(SignedConfiguration source);
    ~ConfigurationReader() override { Finish(); }

    bool IsDone() const { return GetState() >= State::Done; }
    const Json::Value& GetConfiguration() const { return configuration; } // null if anything is wrong with it
    const SignedConfiguration& GetSource() const { return source; }

private:
    explicit ConfigurationReader(SignedConfiguration source) : source(std::move(source)), keys(MakersKeys::Get()) {}
    void Run() override;

    const SignedConfiguration source;
    const MakersKeys keys;
    Json::Value configuration;
};
}
