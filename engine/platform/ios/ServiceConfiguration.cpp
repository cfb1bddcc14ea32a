#include "engine/platform/ios/ServiceConfiguration.h"

#include "engine/core/Hash.h"
#include "engine/core/InvokeJob.h"
#include "engine/core/Log.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/UserStore.h"
#include "platform/net/NetworkStatus.h"

namespace Tavrel
{
namespace
{
constexpr int64_t AttemptInterval = 5; // seconds
constexpr int64_t OverrideInterval = 10;
constexpr int AttemptsPerServerKind = 5; // the first to a web server, the others to the name server

void Keep(const AsciiString& name, const SignedConfiguration& source)
{
    FileSystem& files = FileSystem::GetInstance();
    const FileSystem::RootId saves = HashName("save");
    if (!files.Save(name + ".dat", std::span<const std::byte>(source.payload), saves) ||
        !files.Save(name + ".sig", std::span<const std::byte>(source.signature), saves))
        Log("{0}.dat: the configuration can't be saved", name);
}
}

void MergeJson(Json::Value& target, const Json::Value& source)
{
    const auto isMergeable = [](const Json::Value& value) { return value.isObject() || value.isNull(); };
    if (!isMergeable(source) || !isMergeable(target))
        target = source;
    else if (source.isObject())
        for (const std::string& key : source.getMemberNames())
            MergeJson(target[key], source[key]);
}

ServiceConfiguration::Addresses ServiceConfiguration::Addresses::FromSettings()
{
    const auto getUrl = [](const char* name) { return std::string(GetServiceUrl(name).View()); };
    return {GetServiceSetting("configuration_name").CString(),
            {getUrl("configuration_server"), getUrl("configuration_server2")},
            GetServiceSetting("name_server").CString()};
}

bool ServiceConfiguration::Addresses::AreReachable() const
{
    return Net::GetNetworkStatus() != Net::NetworkStatus::NotReachable || Net::IsOnThisMachine(servers[0]) ||
           Net::IsOnThisMachine(servers[1]) || Net::IsOnThisMachine(nameServer);
}

ServiceConfiguration::ServiceConfiguration(Addresses newAddresses) : addresses(std::move(newAddresses))
{
    if (!addresses.name.empty() && !addresses.name.ends_with('.'))
        addresses.name += '.';
    ReadLastGood();
}

void ServiceConfiguration::ReadLastGood()
{
    FileSystem& files = FileSystem::GetInstance();
    const AsciiString name(addresses.name);
    auto payload = files.Load(name + ".dat", HashName("save"));
    auto saved = files.Load(name + ".sig", HashName("save"));
    if (payload && saved)
        lastGood = ConfigurationReader::Start({std::move(*payload), std::move(*saved)});
}

void ServiceConfiguration::FinishReading()
{
    CheckOverride();
    for (const auto& reader : {lastGood, overrideReader})
        if (reader)
            reader->Wait();
    FollowReaders();
}

void ServiceConfiguration::Update(int64_t newNow)
{
    now = newNow;
    FollowReaders();
    if (now > nextOverrideCheck)
    {
        nextOverrideCheck = now + OverrideInterval;
        CheckOverride();
    }
    if (fetcher)
    {
        if (std::exchange(isFetched, false))
            fetcher.reset();
        else
            fetcher->Update();
        return;
    }
    const bool isCurrent = !configuration.isNull() && now <= expiry + AttemptInterval;
    if (isCurrent || lastGood || now <= nextAttempt)
        return;
    nextAttempt = now + AttemptInterval;
    StartFetch();
}

void ServiceConfiguration::FollowReaders()
{
    if (lastGood && lastGood->IsDone())
    {
        const SmartPtr<ConfigurationReader> done = std::exchange(lastGood, nullptr);
        if (!done->GetConfiguration().isNull())
        {
            configuration = done->GetConfiguration();
            signature = done->GetSource().signature;
            Apply();
        }
        else
            Log("{0}dat: the last copy isn't signed with the makers' key, so it isn't used", addresses.name);
    }
    if (overrideReader && overrideReader->IsDone())
    {
        const SmartPtr<ConfigurationReader> done = std::exchange(overrideReader, nullptr);
        if (done->GetConfiguration().isNull())
            return LogOnce("configOverride: it isn't signed with the makers' key");
        overriding = done->GetConfiguration();
        overrideSignature = done->GetSource().signature;
        Apply();
    }
}

void ServiceConfiguration::CheckOverride()
{
    const std::optional<std::string> text = ReadUserStoreValue("configOverride");
    if (!text)
    {
        overriding = Json::Value();
        overrideSignature.clear();
        return;
    }
    Json::Value document;
    ParseJsonText(*text, document);
    SignedConfiguration source = SignedConfiguration::FromDocument(document);
    if (!source.HasForm())
        return LogOnce("configOverride: this should be a signed document, with \"data\" and \"signature\"");
    if (source.signature != overrideSignature && !overrideReader)
        overrideReader = ConfigurationReader::Start(std::move(source));
}

void ServiceConfiguration::StartFetch()
{
    if (!addresses.AreSet())
        return;
    if (!addresses.AreReachable())
        return LogOnce("Configuration {0}: this computer has no network", addresses.name);
    const bool isServersTurn = failureCount % AttemptsPerServerKind == 0;
    if (addresses.nameServer.empty() || (isServersTurn && addresses.HasServers()))
        fetcher = std::make_unique<RemoteConfigurationCDN>(addresses.servers);
    else
        fetcher = std::make_unique<RemoteConfigurationDNS>(addresses.nameServer);
    fetcher->Request(
        addresses.name, [this](const FileBytes& received) { return received != signature; },
        [this](const RemoteConfiguration::Result& result) { TakeResult(result); });
}

void ServiceConfiguration::TakeResult(const RemoteConfiguration::Result& result)
{
    using Status = RemoteConfiguration::Result::Status;
    isFetched = true;
    if (result.status == Status::Failed)
    {
        nextAttempt = now + AttemptInterval;
        ++failureCount;
        return;
    }
    expiry = result.expiry;
    if (result.status == Status::Unchanged)
        return;
    configuration = result.configuration;
    signature = result.source.signature;
    GetWorkerPool().Submit(MakeSmart<VelloUI::Async::InvokeJob>(
        [name = AsciiString(addresses.name), source = result.source] { Keep(name, source); }, nullptr));
    Log("Configuration {0}: updated", addresses.name);
    Apply();
}

void ServiceConfiguration::Apply()
{
    if (configuration.isNull())
        return;
    effective = configuration;
    if (!overriding.isNull())
        MergeJson(effective, overriding);
    changed();
}

int ServiceConfiguration::GetUpdate() const
{
    return effective.isObject() && effective["update"].isInt() ? effective["update"].asInt() : 0;
}
}
