#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Singleton.h"

namespace Tavrel
{
// The player's cloud account, with a record for each slot. Requests return at once; the caller checks their state in
// later frames.
class ICloudSave
{
public:
    enum class Transfer
    {
        Idle,
        Running,
        Failed,
        Finished
    };
    static constexpr int AccountUnavailable = 36; // error code

    static ICloudSave& GetInstance(); // see PlayersCloud
    virtual ~ICloudSave() = default;

    virtual void SignIn() = 0; // asks who the player is
    virtual bool IsSigningIn() const { return false; }
    virtual const AsciiString& GetAccountName() const = 0; // empty while nobody is signed in

    virtual void ReadRecord(const AsciiString& name) = 0;
    virtual Transfer GetReadState() const = 0;
    virtual const FileBytes* GetReadData() const = 0; // null without such a record
    virtual void WriteRecord(const AsciiString& name, FileBytes bytes) = 0;
    virtual Transfer GetWriteState() const = 0;
    // The last write failed because another device has written in the meantime. Read and merge the record again before
    // the next write, so that nothing is lost.
    virtual bool IsRecordOutdated() const { return false; }
    virtual void ResetTransfers() = 0; // drops running requests and their answers

    virtual int GetLastError() const { return 0; } // of the last request; 0: none

    // A copy for support. There is no answer.
    virtual void WriteSupportRecord(const AsciiString& /*name*/, FileBytes /*bytes*/) {}
};

// The account that the game uses: in the folder from the settings, or, without one, an account in memory.
struct PlayersCloud : Singleton<PlayersCloud>
{
    PlayersCloud();
    explicit PlayersCloud(std::unique_ptr<ICloudSave> account) : account(std::move(account)) {}

    const std::unique_ptr<ICloudSave> account;
};
}
