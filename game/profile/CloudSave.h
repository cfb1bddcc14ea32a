#pragma once

#include "game/profile/ICloudSave.h"
#include "platform/services/CloudRecords.h"

#include <map>

namespace Tavrel
{
// The cloud account in the records of a folder, which other devices may use at
// the same time.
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
    // Answers come on another thread, perhaps after the end of this object. They
    // are taken on the main thread.
    const std::shared_ptr<State> state;
    Services::CloudRecords records;
};
} // namespace Tavrel
