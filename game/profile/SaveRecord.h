#pragma once

#include "engine/core/WorkerPool.h"
#include "game/defs/DefAppCommand.h"
#include "game/defs/JsonFiles.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
class DefProfile;

// What every saved game has: its owner, the checkpoints of the story and the settings. Saves the game to the disk and
// keeps it in step with the player's cloud account.
class SaveRecord : public ProfileContext
{
public:
    static constexpr int Version = 65; // version of the file format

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

    virtual void Reset(); // creates an empty, new game
    virtual void Bind(JsonSerializer& json);
    void ListFields(ProfileFields<SaveRecord>& fields);

    // Once a frame, with the seconds since 1970. The cloud's copy is merged only in the menu, never during a run.
    void Update(float seconds, int64_t newNow, bool isInMenu = true);

    bool IsSaved() const { return !isSaveRequested && !IsWriting() && !*hasWriteFailed; }
    void FinishSaving(); // waits for requested saves; call it before the program ends or another game is loaded
    void FinishUpload(); // as FinishSaving, but the cloud gets the game, too, if it answers soon
    void SetSaveAllowed(bool isAllowed) { isSaveAllowed = isAllowed; }
    int GetSlot() const { return slot; } // the slot that it was loaded from

    // Story checkpoints
    const DefSeqTrigger* GetCheckpoint() const { return checkpoint.Get(); }
    void SetCheckpoint(const DefSeqTrigger* trigger) { checkpoint = trigger; }
    bool HasAchievedCheckpoint(const DefSeqTrigger* trigger) const;
    void AddAchievedCheckpoint(const DefSeqTrigger* trigger);

    // The player's cloud account
    CloudState GetCloudState() const { return cloudState; }
    bool IsCloudFinished() const; // the fetch after loading, successful or not
    // Switches to the account's own game. The other one waits until its player is back; if it can't be written, nothing
    // changes until it can.
    void FollowCloudAccount();
    enum class CloudAnswer
    {
        Pending, // ask again in the next frame
        Damaged,
        Same,
        Differs // this game has something that the cloud hasn't
    };
    CloudAnswer MergeCloudAnswer(); // merges the copy that was last read from the cloud
    void ReplaceCloudCopy();        // puts this game into the account, replacing any other
    void SendToSupport();           // puts a copy into the account, for support
    bool HasCloudUserChanged() const { return hasCloudUserChanged; }
    bool HasCloudVersionConflict() const { return hasCloudVersionConflict; } // the cloud's game is from a newer version
    const AsciiString& GetUserId() const { return userId; }

    const Guid& GetSaveGuid() const { return saveGuid; }   // new with each save
    const Guid& GetLocalGuid() const { return localGuid; } // stays the same until a new game begins
    int GetClearCounter() const { return clearCounter; }   // how often the slot was started over
    int GetSaveVersion() const { return saveVersion; }
    double GetTotalTimePlayed() const { return totalTimePlayed; }
    int64_t GetSaveTime() const { return localTime; } // seconds since 1970

    // Settings
    bool isMusicOn = true;
    bool isSfxOn = true;
    bool hasScanlines = true; // only kept in the file
    bool has3DLayers = true;

    bool isFirstSession = true; // for all slots; see SaveCommonProperties

protected:
    virtual void StartAnew() = 0; // creates a game for a new player
    void Start(const DefProfile& definition);
    bool Read(const AsciiString& file); // or its backup, if it is damaged or missing; false if neither can be used
    void StartCloudFetch();
    bool IsKept() const { return isKept; }
    void SetKept(bool isGameKept);                    // false: the game is saved neither here nor in the cloud
    virtual bool MergeCopy(JsonSerializer& copy) = 0; // true when the cloud needs the merged game
    void Merge(const SaveRecord& other, const MergeTerms& terms);

    int slot = 0;
    int clearCounter = 0;
    bool hasCloudVersionConflict = false;

private:
    void WriteRequested();
    JsonPtr MakeFile();
    bool IsWriting() const;
    bool IsAboutToWrite() const { return isSaveRequested && retrySeconds <= 0; }
    void StartWriting();

    // The cloud (SaveRecordCloud.cpp)
    void UpdateCloud(float seconds, bool isInMenu);
    void UpdateFetch(float seconds);
    void UpdateUpload();
    void RequestCloudCopy();

    DefRef<DefSeqTrigger> checkpoint;
    std::vector<DefRef<DefSeqTrigger>> achievedCheckpoints;
    bool isSaveAllowed = false;
    bool isKept = true;
    SmartPtr<PoolTask> writing; // the save in progress
    std::shared_ptr<std::atomic<bool>> hasWriteFailed = std::make_shared<std::atomic<bool>>(false);
    float retrySeconds = 0;            // until something that couldn't be written is tried again
    SmartPtr<PoolTask> sparing;        // the backup of the game that was loaded
    bool isUploadDue = false;          // the next save is for the cloud, too
    std::shared_ptr<FileBytes> upload; // the data for the cloud, until it is sent
    Guid saveGuid = Guid::Generate();
    Guid localGuid = Guid::Generate();
    int saveVersion = Version;
    int64_t localTime = 0;      // seconds since 1970, of the last save
    double totalTimePlayed = 0; // seconds
    AsciiString userId;         // the cloud account that owns the game; empty while unknown
    bool isOwnerAway = false;   // another account has signed in, but the owner's game can't be put aside yet
    CloudState cloudState = CloudState::NotStarted;
    bool hasCloudAnswered = false; // before the current fetch
    float cloudSeconds = 0;        // since the fetch began
    SmartPtr<PoolTask> copyReader;
    std::shared_ptr<JsonPtr> copy; // the cloud's copy, once the reader is done; null if it is damaged
    bool isCopyRequested = false;
    bool hasCloudMissedSave = false; // a save was made during an upload
    bool hasCloudUserChanged = false;
};
}
