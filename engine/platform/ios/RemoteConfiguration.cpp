#include "engine/platform/ios/RemoteConfiguration.h"

#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/ServiceSettings.h"

#include <charconv>

namespace Tavrel
{
namespace
{
constexpr int64_t ShortestLifetime = 60;
constexpr int64_t LongestLifetime = 3600;
constexpr size_t MaxRecords = 255;

int nextServer = 1;

// A negative lifetime never ends, as if it were read as an unsigned number.
int64_t GetExpiry(double lifetime)
{
    const double bounded =
        lifetime < 0 ? LongestLifetime : std::clamp<double>(lifetime, ShortestLifetime, LongestLifetime);
    return Timing::GetWallClockSeconds() + int64_t(bounded);
}
}

void RemoteConfiguration::Request(const std::string& newName, Validate newValidate, Callback newCallback)
{
    name = newName;
    validate = std::move(newValidate);
    callback = std::move(newCallback);
    Begin();
}

void RemoteConfiguration::Update()
{
    if (!reader)
        return UpdateTransfer();
    if (!reader->IsDone())
        return;
    const SmartPtr<ConfigurationReader> done = std::exchange(reader, nullptr);
    if (done->GetConfiguration().isNull())
        return Fail("it isn't signed with the makers' key");
    callback({Result::Status::New, expiry, done->GetConfiguration(), done->GetSource()});
}

void RemoteConfiguration::Receive(SignedConfiguration source, int64_t newExpiry)
{
    expiry = newExpiry;
    if (!source.HasForm())
        return Fail("its data or its signature is damaged");
    if (!validate(source.signature))
        return callback({Result::Status::Unchanged, expiry, {}, {}});
    reader = ConfigurationReader::Start(std::move(source));
}

void RemoteConfiguration::Fail(const AsciiString& reason)
{
    LogOnce("Configuration {0}: {1}", name, reason);
    callback({});
}

void RemoteConfigurationCDN::Begin()
{
    const std::string& chosen =
        servers[size_t(nextServer)].empty() ? servers[size_t(1 - nextServer)] : servers[size_t(nextServer)];
    nextServer = 1 - nextServer;
    http.Send({chosen + name + "json"},
              [this](const Net::HttpRequest&, const Net::HttpResponse& response) { ReadAnswer(response); });
}

void RemoteConfigurationCDN::ReadAnswer(const Net::HttpResponse& response)
{
    if (response.status != 200)
        return Fail(response.problem.empty() ? Format("the server answers with {0}", response.status)
                                             : AsciiString(response.problem));
    Json::Value document;
    if (!ParseJsonText(response.body, document) || !document.isObject() || !document["expire"].isNumeric())
        return Fail("the server's answer isn't a signed document");
    Receive(SignedConfiguration::FromDocument(document), GetExpiry(document["expire"].asDouble()));
}

void RemoteConfigurationDNS::Begin()
{
    dns.Ask(Net::DnsPacket::MakeTextQuery(name), [this](const Net::DnsPacket& answer) { ReadRoot(answer); });
}

void RemoteConfigurationDNS::ReadRoot(const Net::DnsPacket& answer)
{
    const Net::DnsPacket::Record* root = answer.FindText();
    if (!root)
        return Fail("the name server gives no answer");
    lifetimeEnd = Timing::GetWallClockSeconds() + root->secondsToLive;
    std::vector<std::string> fields;
    std::string text = root->GetText();
    while (!text.empty())
    {
        const size_t end = std::min(text.find(';'), text.size());
        if (end > 0)
            fields.push_back(text.substr(0, end));
        text.erase(0, end + 1);
    }
    if (fields.size() != 3)
        return Fail("its first record is damaged");
    const char* const numberEnd = fields[1].data() + fields[1].size();
    if (std::from_chars(fields[1].data(), numberEnd, textCount, 16).ptr != numberEnd || textCount > MaxRecords)
        return Fail("its first record is damaged");
    keyName = fields[0];
    firstText = fields[2];
    missing = textCount + 1;
    Ask(keyName);
    for (size_t i = 0; i < textCount; ++i)
        Ask(std::to_string(i) + "." + keyName);
}

void RemoteConfigurationDNS::Ask(const std::string& record)
{
    dns.Ask(Net::DnsPacket::MakeTextQuery(record),
            [this, record](const Net::DnsPacket& answer) { ReadRecord(record, answer); });
}

void RemoteConfigurationDNS::ReadRecord(const std::string& record, const Net::DnsPacket& answer)
{
    if (const Net::DnsPacket::Record* found = answer.FindText())
        records[record] = found->GetText();
    if (--missing > 0)
        return;
    if (records.size() <= textCount)
        return Fail("some of its records are missing");
    std::string text = firstText;
    for (size_t i = 0; i < textCount; ++i)
        text += records[std::to_string(i) + "." + keyName];
    Receive(SignedConfiguration::FromBase64(text, records[keyName]), lifetimeEnd);
}
}
