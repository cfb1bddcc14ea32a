/*
 * Holds the cloud save that the game uses. Until SetInstance installs another, an EmptyCloudSave
 * answers, which signs in as "local" and has no data for any record. Its answers are posted to the
 * main thread's queue, so callers have to wait for them by checking the state.
 */
#include "game/app/ICloudSave.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel
{
namespace
{
// An account without any records, on this device alone.
class EmptyCloudSave final : public ICloudSave
{
public:
    void SignIn() override
    {
        MainThreadQueue::GetInstance().Post([state = state] { state->account = "local"; });
    }
    const AsciiString& GetAccountName() const override { return state->account; }

    void ReadRecord(const AsciiString&) override
    {
        state->reading = Transfer::Running;
        // Each read has a number, and its answer counts only while that is the latest. After reads
        // 1 and 2, answer 1 changes nothing and answer 2 finishes.
        MainThreadQueue::GetInstance().Post(
            [state = state, request = ++state->requests]
            {
                if (request == state->requests)
                    state->reading = Transfer::Finished;
            });
    }
    Transfer GetReadState() const override { return state->reading; }
    const FileBytes* GetReadData() const override { return nullptr; }
    void ResetTransfers() override
    {
        // Outdates the answers still in the queue; otherwise one of them could turn Idle into
        // Finished.
        ++state->requests;
        state->reading = Transfer::Idle;
    }

private:
    struct State
    {
        AsciiString account;
        Transfer reading = Transfer::Idle;
        int requests = 0;
    };
    const std::shared_ptr<State> state = std::make_shared<State>(); // answers may come after the end
};

std::unique_ptr<ICloudSave>& GetCloud()
{
    static std::unique_ptr<ICloudSave> cloud = std::make_unique<EmptyCloudSave>();
    return cloud;
}
}

ICloudSave& ICloudSave::GetInstance() { return *GetCloud(); }

void ICloudSave::SetInstance(std::unique_ptr<ICloudSave> cloud)
{
    // Null brings the empty one back, so GetInstance has something to dereference. References
    // taken earlier become invalid here.
    GetCloud() = cloud ? std::move(cloud) : std::make_unique<EmptyCloudSave>();
}
}
