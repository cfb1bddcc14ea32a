#pragma once

#include "engine/core/WorkerPool.h"
#include "game/defs/DefAppCommand.h"
#include "game/defs/JsonFiles.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
class DefProfile;

// What every saved game carries: whose it is, where its player stands in the story, his switches; and its way to the
// disk and to the player's cloud account.
class SaveRecord : public ProfileContext
{
public:
    static constexpr int Version = 65; // of the format

    enum class CloudState
    {
        Fetching,
        Done,
        Uploading,
        Unavailable,
        NotStarted
    };

    explicit SaveRecord(int64_t now) : ProfileContext(now) {}
    virtual ~SaveRecord() = default;

    virtual void Reset(); // to an empty game of its own
    virtual void Bind(JsonSerializer& json);
    void ListFields(ProfileFields<SaveRecord>& fields);

    // Once a frame, with the seconds since 1970. What the cloud has is taken over in the menu alone, never during a
    // run.
    void Update(float seconds, int64_t newNow, bool isInMenu = true);

    bool IsSaved() const { return !isSaveRequested && !IsWriting(); }
    void FinishSaving();    // waits for all that was requested, before the program or the game in this slot ends
    bool Write(int toSlot); // at once
    bool IsSaveAllowed() const { return isSaveAllowed; }
    void SetSaveAllowed(bool isAllowed) { isSaveAllowed = isAllowed; }
    int GetSlot() const { return slot; } // from which it was loaded

    // The points of the story that the player has passed
    const DefSeqTrigger* GetCheckpoint() const { return checkpoint.Get(); }
    void SetCheckpoint(const DefSeqTrigger* trigger) { checkpoint = trigger; }
    bool HasAchievedCheckpoint(const DefSeqTrigger* trigger) const;
    void AddAchievedCheckpoint(const DefSeqTrigger* trigger);

    // The player's cloud account
    CloudState GetCloudState() const { return cloudState; }
    bool IsCloudFinished() const; // whatever came of it
    void FollowCloudAccount();    // another account's game is put aside until its player is back
    enum class CloudAnswer
    {
        Damaged,
        Same,
        Differs // from what this game has become
    };
    CloudAnswer MergeCloudAnswer(); // what was read last from the account, which is the game in this slot
    void SendToSupport();           // a copy, beside the game in the account
    bool HasCloudUserChanged() const { return hasCloudUserChanged; }
    bool HasCloudVersionConflict() const { return hasCloudVersionConflict; } // the game there is of a newer version
    const AsciiString& GetUserId() const { return userId; }

    const Guid& GetSaveGuid() const { return saveGuid; }   // another one with each save
    const Guid& GetLocalGuid() const { return localGuid; } // the same for as long as the game is played
    int GetClearCounter() const { return clearCounter; }   // how often a game was begun in the slot
    int GetSaveVersion() const { return saveVersion; }
    double GetTotalTimePlayed() const { return totalTimePlayed; }
    int64_t GetSaveTime() const { return localTime; } // of the last one

    // Switches of the player
    bool isMusicOn = true;
    bool isSfxOn = true;
    bool hasScanlines = true;
    bool has3DLayers = true;

    bool isFirstSession = true; // of all slots together; see SaveCommonProperties

protected:
    virtual void StartAnew() = 0; // as a new player
    void Start(const DefProfile& definition);
    bool Read(const AsciiString& file); // false when there is none; a damaged one is set aside, and its last start read
    void StartCloudFetch();
    bool IsKept() const { return isKept; }
    void SetKept(bool isGameKept); // false: nothing of the game is saved, neither here nor in the cloud
    virtual bool MergeCopy(JsonSerializer& copy) = 0; // true when the cloud needs what this game has become
    void Merge(const SaveRecord& other, const MergeTerms& terms);

    int slot = 0;
    int clearCounter = 0;
    bool hasCloudVersionConflict = false;

private:
    void WriteRequested();
    JsonPtr MakeFile();
    void UpdateCloud(float seconds, bool isInMenu);
    void RequestCloudCopy();
    void UploadToCloud();
    bool IsWriting() const;
    void StartWriting();

    DefRef<DefSeqTrigger> checkpoint;
    std::vector<DefRef<DefSeqTrigger>> achievedCheckpoints;
    bool isSaveAllowed = false;
    bool isKept = true;
    SmartPtr<PoolTask> writing;        // the save that is under way
    SmartPtr<PoolTask> sparing;        // the copy of the game that was read
    std::shared_ptr<FileBytes> upload; // it, for the cloud; null when it isn't for it, or was sent
    Guid saveGuid = Guid::Generate();
    Guid localGuid = Guid::Generate();
    int saveVersion = Version;
    int64_t localTime = 0;      // of the last save
    double totalTimePlayed = 0; // seconds
    AsciiString userId;         // the cloud account that the game belongs to; empty while none is known
    CloudState cloudState = CloudState::NotStarted;
    float cloudSeconds = 0; // that the fetch has taken
    bool isCopyRequested = false;
    bool hasCloudMissedSave = false; // one was made during an upload
    bool hasCloudUserChanged = false;
};
}
