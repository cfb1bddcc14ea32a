#pragma once

#include "engine/core/Event.h"
#include "engine/platform/ios/RemoteConfiguration.h"

namespace Tavrel
{
// Keeps the makers' configuration up to date: what was fetched last, and over it what this one device overrides. The
// last good one is kept on the disk for a start without network.
class ServiceConfiguration
{
public:
    struct Addresses
    {
        std::string name;                        // of the configuration, as name servers write it
        RemoteConfigurationCDN::Servers servers; // web servers' URLs
        std::string nameServer;

        static Addresses FromSettings();
        bool AreSet() const { return !name.empty() && (HasServers() || !nameServer.empty()); }
        bool HasServers() const { return !servers[0].empty() || !servers[1].empty(); }
        bool AreReachable() const;
    };

    explicit ServiceConfiguration(Addresses newAddresses);

    void Update(int64_t newNow); // once a frame, with the seconds since 1970

    const Json::Value& Get() const { return effective; } // null until there is one
    int GetUpdate() const;                               // its member "update"; 0 without one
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
    FileBytes signature; // of the configuration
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

// Members of objects are merged one by one; any other value takes the place of the target's.
void MergeJson(Json::Value& target, const Json::Value& source);
}
