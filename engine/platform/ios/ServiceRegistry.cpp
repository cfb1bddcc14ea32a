/*
 * Owns the services and runs them in the order of registration. Each frame the configuration is
 * updated ahead of them, and its event for changes hands the current configuration to the enabled
 * ones. Settings are looked up in that configuration first, then in the built-in defaults.
 */
#include "engine/platform/ios/ServiceRegistry.h"

#include "engine/platform/ios/SettingDefaults.h"

#include <json/writer.h>

namespace Tavrel
{
namespace
{
constexpr size_t LongestText = 511;

std::string ToText(const Json::Value& value)
{
    if (value.isString())
        return value.asString();
    Json::StreamWriterBuilder compact;
    compact["indentation"] = "";
    return Json::writeString(compact, value);
}
}

ServiceRegistry::~ServiceRegistry()
{
    // A vector doesn't promise to destroy its elements from the back, hence the loop. The
    // configuration, a member, outlives them all.
    while (!services.empty())
        services.pop_back(); // later ones may use earlier ones
}

void ServiceRegistry::Register(std::unique_ptr<IService> service) { services.push_back(std::move(service)); }

IService* ServiceRegistry::Find(std::string_view name) const
{
    for (const auto& service : services)
        if (service->GetName() == name)
            return service.get();
    return nullptr;
}

void ServiceRegistry::InstallConfiguration(ServiceConfiguration::Addresses addresses)
{
    GetWorkerPool().EnsureWorkers(1);
    configuration = std::make_unique<ServiceConfiguration>(std::move(addresses));
    configuration->changed.Add([this] { NotifyServices(); });
}

void ServiceRegistry::NotifyServices()
{
    for (const auto& service : services)
        if (service->IsEnabled())
            service->OnConfigurationChanged(configuration->Get());
}

void ServiceRegistry::Update(float seconds, int64_t now)
{
    if (configuration)
        configuration->Update(now);
    for (const auto& service : services)
        if (service->IsEnabled())
            service->Update(seconds);
}

AsciiString GetRemoteConfigString(const char* name)
{
    const ServiceRegistry* registry = ServiceRegistry::FindInstance();
    const ServiceConfiguration* configuration = registry ? registry->GetConfiguration() : nullptr;
    // A missing name has to be ruled out first: the const lookup gives null for it, which would
    // become the text "null" instead of the default.
    if (configuration && configuration->Get().isObject() && configuration->Get().isMember(name))
        return AsciiString(ToText(configuration->Get()[name]).substr(0, LongestText));
    return AsciiString(GetSettingDefault(name));
}
}
