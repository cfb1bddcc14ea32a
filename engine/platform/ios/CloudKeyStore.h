#pragma once

#include "engine/core/Event.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "platform/services/CloudRecords.h"

#include <map>

namespace Tavrel
{
// Named texts that follow the player from device to device, such as the names by which the makers' services know him.
// They are kept in his cloud account. Without an account they are kept in files here, and uploaded once there is one.
class CloudKeyStore final : public IService
{
public:
    enum class Account
    {
        SignedOut,
        SignedIn,
        Changed
    };

    explicit CloudKeyStore(const std::filesystem::path& cloudFolder); // empty: there is no account
    ~CloudKeyStore() override;

    static const char* GetServiceName() { return "ICloudKeyStore"; }
    const char* GetName() const override { return GetServiceName(); }
    void Update(float) override; // writes what has changed

    void SetValue(const AsciiString& key, const std::string& value);
    std::string GetValue(const AsciiString& key) const; // empty when there is none
    bool HasAccount() const;

    Event<Account>& GetAccountChanged(); // since the program ran last

private:
    struct State;
    void Fetch();

    const std::shared_ptr<State> state; // answers may come after the end
    std::unique_ptr<Services::CloudRecords> cloud;
};
}
