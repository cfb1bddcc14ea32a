#pragma once

#include "engine/platform/ios/ServiceRegistry.h"
#include "platform/services/CloudRecords.h"

#include <memory>

namespace Tavrel
{
// Named texts that the player has on all his devices, such as his names at the makers' services. They are kept in his
// cloud account. As long as he has none they are in local files, and are uploaded later.
class CloudKeyStore final : public IService
{
public:
    enum class AccountChange
    {
        None,
        SignedOut,
        SignedIn,
        OtherPlayer
    };

    explicit CloudKeyStore(const std::filesystem::path& cloudFolder); // empty if there is no account
    ~CloudKeyStore() override;

    static const char* GetServiceName() { return "ICloudKeyStore"; }
    const char* GetName() const override { return GetServiceName(); }
    void Update(float) override; // writes what has changed

    void SetValue(const AsciiString& key, const std::string& value);
    std::string GetValue(const AsciiString& key) const; // empty if there is none
    bool HasAccount() const;
    AccountChange GetAccountChange() const; // since the last start
    static std::string GetLastAccount();    // also when nobody is signed in now; empty before the first one

private:
    struct State;
    void Fetch();

    const std::shared_ptr<State> state; // answers may come after the store was destroyed
    std::unique_ptr<Services::CloudRecords> cloud;
};
}
