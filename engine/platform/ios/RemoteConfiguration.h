#pragma once

#include "engine/core/Delegate.h"
#include "engine/platform/ios/SignedConfiguration.h"
#include "platform/net/DnsClient.h"
#include "platform/net/HttpRequestManager.h"

#include <array>
#include <map>

namespace Tavrel
{
// A single attempt to fetch the makers' configuration. Update it once a frame until it has called back.
class RemoteConfiguration
{
public:
    struct Result
    {
        enum class Status
        {
            Unchanged,
            New,
            Failed
        };
        Status status = Status::Failed;
        int64_t expiry = 0; // in seconds since 1970
        Json::Value configuration;
        SignedConfiguration source;
    };
    using Validate = Delegate<bool(const FileBytes& signature)>; // false if this one is known already
    using Callback = Delegate<void(const Result&)>;

    virtual ~RemoteConfiguration() = default;

    void Request(const std::string& newName, Validate newValidate, Callback newCallback); // the name ends with a dot
    void Update();

protected:
    virtual void Begin() = 0;
    virtual void UpdateTransfer() = 0;

    void Receive(SignedConfiguration source, int64_t newExpiry);
    void Fail(const AsciiString& reason);

    std::string name;

private:
    Validate validate;
    Callback callback;
    int64_t expiry = 0;
    SmartPtr<ConfigurationReader> reader;
};

// Fetches it from two web servers, in turns.
class RemoteConfigurationCDN final : public RemoteConfiguration
{
public:
    using Servers = std::array<std::string, 2>; // URLs, to which the name is appended; one may be empty
    explicit RemoteConfigurationCDN(const Servers& servers) : servers(servers) {}

private:
    void Begin() override;
    void UpdateTransfer() override { http.Update(); }
    void ReadAnswer(const Net::HttpResponse& response);

    const Servers servers;
    Net::HttpRequestManager http;
};

// Fetches it from the TXT records of a name server. The record with the configuration's name is "key;count;text": the
// name of the record with the signature, the number of further records, and the beginning of the text. The further
// records are called "0.key", "1.key" and so on.
class RemoteConfigurationDNS final : public RemoteConfiguration
{
public:
    explicit RemoteConfigurationDNS(const std::string& server) : dns(server) {}

private:
    void Begin() override;
    void UpdateTransfer() override { dns.Update(); }
    void ReadRoot(const Net::DnsPacket& answer);
    void Ask(const std::string& record);
    void ReadRecord(const std::string& record, const Net::DnsPacket& answer);

    Net::DnsClient dns;
    std::string keyName;
    std::string firstText;
    size_t textCount = 0; // excludes the first one
    std::map<std::string, std::string> records;
    size_t missing = 0; // not answered yet
    int64_t lifetimeEnd = 0;
};
}
