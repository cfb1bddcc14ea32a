#pragma once

#include "game/profile/ICloudSave.h"
#include "platform/services/CloudRecords.h"

#include <map>

namespace Tavrel
{
// Keeps a cloud account's records in a folder that other devices may use at the same time.
class CloudSave final : public ICloudSave
{
public:
    CloudSave(const std::filesystem::path& folder, Services::CloudRecords::Conditions conditions);
    ~CloudSave() override;

    void SetConditions(Services::CloudRecords::Conditions conditions) { records.SetConditions(conditions); }

    void SignIn() override;
    bool IsSigningIn() const override;
    const AsciiString& GetAccountName() const override;
    void ReadRecord(const AsciiString& name) override;
    Transfer GetReadState() const override;
    const FileBytes* GetReadData() const override;
    void WriteRecord(const AsciiString& name, FileBytes bytes) override;
    Transfer GetWriteState() const override;
    bool IsRecordOutdated() const override;
    void ReplaceRecord(const AsciiString& name, FileBytes bytes) override;
    void ResetTransfers() override;
    int GetLastError() const override;
    void WriteSupportRecord(const AsciiString& name, FileBytes bytes) override;

private:
    struct State;
    // Answers arrive on another thread, even after this object is gone. The main thread picks them up.
    const std::shared_ptr<State> state;
    Services::CloudRecords records;
};
}
