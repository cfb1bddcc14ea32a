/*
 * Decides which cloud account the game uses and contains the one for devices without a cloud
 * folder. That local account keeps its records in memory and imitates the timing of a real cloud:
 * requests set a state to Running, and a call posted to the main thread finishes them.
 * PlayersCloud makes the account once, and ICloudSave::GetInstance hands it out.
 */
#include "game/profile/ICloudSave.h"

#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "game/profile/CloudSave.h"

#include <functional>
#include <unordered_map>

namespace Tavrel
{
namespace
{
// An account that only this device knows. It starts empty and is gone when the program ends.
class LocalCloudSave final : public ICloudSave
{
public:
    void SignIn() override
    {
        // A reset before the answer drops the sign-in as well, and the account name then stays
        // empty.
        Answer([](State& state) { state.account = NoAccount; });
    }
    const AsciiString& GetAccountName() const override { return state->account; }

    void ReadRecord(const AsciiString& name) override
    {
        state->reading = Transfer::Running;
        Answer(
            [name](State& state)
            {
                const auto record = state.records.find(name);
                // A missing record leaves no data, but the read still finishes, as with CloudSave.
                state.data = record == state.records.end() ? std::nullopt : std::optional(record->second);
                state.reading = Transfer::Finished;
            });
    }
    Transfer GetReadState() const override { return state->reading; }
    const FileBytes* GetReadData() const override { return state->data ? &*state->data : nullptr; }

    void WriteRecord(const AsciiString& name, FileBytes bytes) override
    {
        // The record is stored at once and just the result waits. A reset in between sets the
        // state back to Idle, but the new bytes stay.
        state->records[name] = std::move(bytes);
        state->writing = Transfer::Running;
        Answer([](State& state) { state.writing = Transfer::Finished; });
    }
    Transfer GetWriteState() const override { return state->writing; }
    void ReplaceRecord(const AsciiString& name, FileBytes bytes) override { state->records[name] = std::move(bytes); }

    void ResetTransfers() override
    {
        ++state->resets;
        state->reading = state->writing = Transfer::Idle;
        state->data.reset();
    }

private:
    struct State
    {
        AsciiString account;
        std::unordered_map<AsciiString, FileBytes> records;
        std::optional<FileBytes> data;
        Transfer reading = Transfer::Idle;
        Transfer writing = Transfer::Idle;
        int resets = 0;
    };

    // Answers in the next frame, like a real cloud, unless the transfers were reset in between.
    void Answer(std::function<void(State&)> answer)
    {
        MainThreadQueue::GetInstance().Post(
            [state = state, resets = state->resets, answer = std::move(answer)]
            {
                // For example, a request made at count 2 is dropped when a reset has raised the
                // count to 3 before the queue runs.
                if (resets == state->resets)
                    answer(*state);
            });
    }

    const std::shared_ptr<State> state = std::make_shared<State>(); // outlives this object, for late answers
};

std::unique_ptr<ICloudSave> MakeAccount()
{
    const AsciiString folder = GetServiceSetting("cloud_folder");
    // The setting alone decides. A folder that is named but can't be used still gives a CloudSave,
    // whose requests then report the errors.
    if (folder.IsEmpty())
        return std::make_unique<LocalCloudSave>();
    return std::make_unique<CloudSave>(
        folder.CString(),
        Services::CloudRecords::Conditions{GetServiceNumber("cloud_delay"), GetServiceNumber("cloud_failures")});
}
}

PlayersCloud::PlayersCloud() : account(MakeAccount()) {}

ICloudSave& ICloudSave::GetInstance() { return *PlayersCloud::GetInstance().account; }
}
