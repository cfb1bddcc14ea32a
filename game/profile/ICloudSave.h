#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// The player's cloud account and the saved games in it, a record for each slot. All requests return at once; whoever
// made them looks at the state from frame to frame.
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

    static ICloudSave& GetInstance();
    static void SetInstance(std::unique_ptr<ICloudSave> cloud); // null: the account that this device plays for
    virtual ~ICloudSave() = default;

    virtual void SignIn() = 0;
    virtual const AsciiString& GetAccountName() const = 0; // empty while nobody is signed in

    virtual void ReadRecord(const AsciiString& name) = 0;
    virtual Transfer GetReadState() const = 0;
    virtual const FileBytes* GetReadData() const = 0; // null when there is no such record
    virtual void WriteRecord(const AsciiString& name, FileBytes bytes) = 0;
    virtual Transfer GetWriteState() const = 0;
    virtual void ResetTransfers() = 0; // forgets what is under way, and its answers
};
}
