#pragma once

#include "engine/core/BlockCipher.h"
#include "engine/core/RsaPublicKey.h"
#include "engine/core/WorkerPool.h"

#include <json/value.h>

namespace Tavrel
{
// What belongs to the makers' signatures: the public half of their key, and the cipher of configurations.
struct MakersKeys
{
    RsaPublicKey signature;
    BlockCipher configuration;

    static const MakersKeys& Get();
    static void Set(const MakersKeys* keys); // for tests, whose makers are others; null: the built-in ones
};

// A configuration as it comes from outside or from the disk: encrypted, with the makers' signature over it.
struct SignedConfiguration
{
    static constexpr size_t SignatureSize = 128;

    FileBytes payload;
    FileBytes signature;

    bool HasForm() const { return !payload.empty() && signature.size() == SignatureSize; }
    static SignedConfiguration FromBase64(std::string_view payload, std::string_view signature);
    static SignedConfiguration FromDocument(const Json::Value& document); // with the members "data" and "signature"
};

// Checks a signature and reads what it stands for, on a worker thread.
class ConfigurationReader final : public PoolTask
{
public:
    static SmartPtr<ConfigurationReader> Start(SignedConfiguration source);
    ~ConfigurationReader() override { Finish(); }

    bool IsDone() const { return GetState() >= State::Done; }
    const Json::Value& GetConfiguration() const { return configuration; } // null when anything is wrong with it
    const SignedConfiguration& GetSource() const { return source; }

private:
    explicit ConfigurationReader(SignedConfiguration source) : source(std::move(source)), keys(MakersKeys::Get()) {}
    void Run() override;

    const SignedConfiguration source;
    const MakersKeys keys;
    Json::Value configuration;
};
}
