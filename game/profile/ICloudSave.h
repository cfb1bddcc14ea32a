#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Singleton.h"

namespace Tavrel
{
// The player's cloud account, with a record for the game in each slot. Requests return at once; poll the states for
// their results.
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
    static constexpr int AccountUnavailable = 36; // the error code when the account can't be reached

    static constexpr const char* NoAccount = "local"; // the name where nobody can sign in; no game belongs to it

    static ICloudSave& GetInstance(); // the player's; see PlayersCloud
    virtual ~ICloudSave() = default;

    virtual void SignIn() = 0; // asks who the player is
    virtual bool IsSigningIn() const { return false; }
    virtual const AsciiString& GetAccountName() const = 0; // empty while nobody is signed in

    virtual void ReadRecord(const AsciiString& name) = 0;
    virtual Transfer GetReadState() const = 0;
    virtual const FileBytes* GetReadData() const = 0; // null when there is no such record
    virtual void WriteRecord(const AsciiString& name, FileBytes bytes) = 0;
    virtual Transfer GetWriteState() const = 0;
    // The last write failed because another device has written since the record
    // was read here. Nothing of it is lost when the record is read and merged
    // again before the next write.
    virtual bool IsRecordOutdated() const { return false; }
    // Replaces the record, even if another device has written it. The result isn't reported.
    virtual void ReplaceRecord(const AsciiString& /*name*/, FileBytes /*bytes*/) {}
    virtual void ResetTransfers() = 0; // cancels all requests and ignores their answers

    virtual int GetLastError() const { return -1; } // of the last request that failed; -1: none has

    // For the makers' support, who can read the record. The result isn't reported.
    virtual void WriteSupportRecord(const AsciiString& /*name*/, FileBytes /*bytes*/) {}
};

// Has the account that the game uses: that of the settings' folder, or without one an account that this device forgets
// when the program ends.
struct PlayersCloud : Singleton<PlayersCloud>
{
    PlayersCloud();
    explicit PlayersCloud(std::unique_ptr<ICloudSave> account) : account(std::move(account)) {}

    const std::unique_ptr<ICloudSave> account;
};
}
