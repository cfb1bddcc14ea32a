#pragma once

#include "engine/core/Event.h"
#include "engine/platform/ios/RemoteConfiguration.h"

namespace Tavrel
{
// Keeps the makers' configuration up to date. This device can override parts of it. The last valid one is saved, for
// starts without a network.
class ServiceConfiguration
{
public:
    struct Addresses
    {
        std::string name;                        // name of the configuration, in the form for name servers
        RemoteConfigurationCDN::Servers servers; // URLs of the web servers
        std::string nameServer;

        static Addresses FromSettings();
        bool AreSet() const { return !name.empty() && (HasServers() || !nameServer.empty()); }
        bool HasServers() const { return !servers[0].empty() || !servers[1].empty(); }
        bool AreReachable() const;
    };

    explicit ServiceConfiguration(Addresses newAddresses);

    void Update(int64_t newNow); // once a frame; the time in seconds since 1970
    void FinishReading();        // waits until the last valid configuration is in use, with what this device overrides

    const Json::Value& Get() const { return effective; } // null until there is one
    int GetUpdate() const;                               // its member "update", or 0
    bool IsBusy() const { return fetcher || lastGood || overrideReader; }
    Event<> changed;

private:
    void ReadLastGood();
    void CheckOverride();
    void FollowReaders();
    void StartFetch();
    void TakeResult(const RemoteConfiguration::Result& result);
    void Apply();

    Addresses addresses;
    int64_t now = 0;

    Json::Value configuration;
    FileBytes signature; // signature of the current configuration
    int64_t expiry = 0;
    int64_t nextAttempt = 0;
    int failureCount = 0;
    std::unique_ptr<RemoteConfiguration> fetcher;
    bool isFetched = false;
    SmartPtr<ConfigurationReader> lastGood;

    Json::Value overriding;
    FileBytes overrideSignature;
    int64_t nextOverrideCheck = 0;
    SmartPtr<ConfigurationReader> overrideReader;

    Json::Value effective;
};

// Merges objects member by member. Any other value replaces the target's, except that null leaves objects alone.
void MergeJson(Json::Value& target, const Json::Value& source);
}
