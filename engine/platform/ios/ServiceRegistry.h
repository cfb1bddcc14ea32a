#pragma once

#include "engine/core/Singleton.h"
#include "engine/platform/ios/ServiceConfiguration.h"

#include <vector>

namespace Tavrel
{
// Something that talks to one of the makers' servers, or replaces it.
class IService
{
public:
    virtual ~IService() = default;
    virtual const char* GetName() const = 0;
    virtual bool IsEnabled() const { return true; }
    virtual void OnConfigurationChanged(const Json::Value& /*configuration*/) {}
    virtual void Update(float /*seconds*/) {}
};

// The running services and their common configuration, which exists only if there are addresses for it.
class ServiceRegistry : public Singleton<ServiceRegistry>
{
public:
    ~ServiceRegistry();

    void Register(std::unique_ptr<IService> service);
    template <typename Service> // needs a static GetServiceName
    Service* Find() const
    {
        return static_cast<Service*>(Find(Service::GetServiceName()));
    }

    void InstallConfiguration(ServiceConfiguration::Addresses addresses);
    ServiceConfiguration* GetConfiguration() const { return configuration.get(); }

    void Update(float seconds, int64_t now); // once a frame

private:
    IService* Find(std::string_view name) const;
    void NotifyServices();

    std::unique_ptr<ServiceConfiguration> configuration;
    std::vector<std::unique_ptr<IService>> services;
};

// A setting that the makers can change in their configuration, or else its default. At most 511 characters; empty for
// an unknown name.
AsciiString GetRemoteConfigString(const char* name);
}
