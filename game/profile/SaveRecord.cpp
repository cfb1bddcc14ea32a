/*
 * Resets, loads, binds, merges and writes one saved game. Saves are asked for with flags; Update
 * then moves the clocks, follows the cloud account, does the cloud's step and, last, starts a
 * write if one is due. The JSON is built on the calling thread, and a SaveTask in the worker pool
 * checksums and writes it, so the task never reads the record itself. The two share only an atomic
 * failure flag and the bytes for the cloud. MakeFile and Read both go through Bind, so one list of
 * fields serves both directions.
 */
#include "game/profile/SaveRecord.h"

#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/UrlEncode.h"
#include "game/defs/DefProfile.h"
#include "game/profile/CloudData.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/SaveTrouble.h"

#include <zlib.h>

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr float RetryPause = 5; // seconds, while the disk is full

// A player's game waits here while another account plays in its slot.
AsciiString GetWaitingFileName(int slot, const AsciiString& account)
{
    // Encoding keeps characters such as a slash out of the file name.
    return Format("{0}.{1}", GetProfileFileName(slot), UrlEncode(account.View()));
}

// The last game that loaded without problems. It is the backup when the file is damaged or missing.
AsciiString GetSpareName(const AsciiString& file) { return file + ".last"; }

// Covers only the "user_profile" object, written anew from the parsed JSON, so the layout of the
// file doesn't matter. Saving and loading have to produce the same text: with another second
// argument here, existing games would count as damaged.
json_int_t GetChecksum(const json_t* profile)
{
    const AsciiString text = WriteJson(profile, 0);
    return json_int_t(crc32(0, reinterpret_cast<const Bytef*>(text.CString()), uInt(text.GetLength())));
}

// Nothing when the file is damaged. Old games have no checksum and are trusted.
JsonPtr LoadGame(const AsciiString& name)
{
    JsonPtr file = LoadSaveJson(name);
    const json_t* profile = json_object_get(file.get(), "user_profile");
    const json_t* checksum = json_object_get(file.get(), "checksum");
    // The profile is tested first, so a missing file ends here and GetChecksum never gets null. A
    // checksum that isn't an integer reads as 0.
    if (!json_is_object(profile) || (checksum && json_integer_value(checksum) != GetChecksum(profile)))
        return nullptr;
    return file;
}

// For a save that is damaged or missing. Nothing when there is no backup that can be read.
JsonPtr LoadSpare(const AsciiString& name)
{
    // LoadGame returns nothing for a damaged file and for a missing one, so this tells them apart.
    // Only a damaged file is put aside and reported. A missing one is just logged, and only if
    // there is a backup; with neither, it looks like a first start and stays silent.
    const bool isDamaged = FileSystem::GetInstance().Exists(name, HashName("save"));
    const AsciiString keptAs = isDamaged ? KeepSave(name, Keeping::Damaged) : AsciiString();
    JsonPtr spare = LoadGame(GetSpareName(name));
    if (isDamaged)
        ReportSaveTrouble(spare ? SaveTrouble::Kind::GoesOn : SaveTrouble::Kind::BeginsAnew,
                          keptAs.IsEmpty() ? name : keptAs);
    if (isDamaged || spare)
        Log(spare ? "{0}: the game goes on from its last start" : "{0}: a new game begins", name);
    return spare;
}

bool SaveFile(const AsciiString& name, json_t* file)
{
    // Has to come after the last change to the profile. A loaded game without a checksum gets one
    // here when it is written as the backup.
    json_object_set_new(file, "checksum", json_integer(GetChecksum(json_object_get(file, "user_profile"))));
    if (MayReplaceSave(name) && SaveJson(name, file))
        return true;
    Log("{0}: the game can't be saved; is the disk full?", name);
    ReportSaveTrouble(SaveTrouble::Kind::NotSaved);
    return false;
}

// Owns all that it needs, so the game can change or be replaced while the task runs.
class SaveTask final : public PoolTask
{
public:
    // With an upload, the save is encoded for the cloud, too. Backups need neither that nor hasFailed.
    SaveTask(AsciiString name, JsonPtr file, std::shared_ptr<std::atomic<bool>> hasFailed = nullptr,
             std::shared_ptr<FileBytes> upload = nullptr)
        : name(std::move(name)), file(std::move(file)), hasFailed(std::move(hasFailed)), upload(std::move(upload))
    {
    }
    // Called here and not left to the base class: Run uses the members below, and they are gone
    // before the base destructor starts.
    ~SaveTask() override { Finish(); }

private:
    void Run() override
    {
        const bool isSaved = SaveFile(name, file.get());
        if (!hasFailed) // a backup
            return;
        *hasFailed = !isSaved;
        if (SaveTroubles* troubles = SaveTroubles::GetInstance(); troubles && isSaved)
            troubles->EndNotSaved();
        // Comes after SaveFile, so the cloud's copy contains the checksum, and is done even if the
        // disk refused the save. UpdateUpload takes the bytes only once the task is over.
        if (upload)
            *upload = EncodeCloudData(WriteJson(file.get()).View());
    }

    const AsciiString name;
    const JsonPtr file;
    const std::shared_ptr<std::atomic<bool>> hasFailed;
    const std::shared_ptr<FileBytes> upload;
};

// For seconds. A damaged save can contain anything.
double ToSeconds(const json_t* number) { return std::clamp(json_number_value(number), 0.0, 1e15); }

// A missing key leaves the value alone. Going through ToSeconds limits the number before the cast,
// which would be undefined for a huge one: -5 becomes 0, 12.9 becomes 12, and text becomes 0. Up
// to 1e15 a double holds whole numbers exactly.
void BindPlainInteger(JsonSerializer& json, const char* key, int64_t& value)
{
    if (!json.IsReading())
        json.Add(key, json_integer(value));
    else if (const json_t* found = json.Find(key))
        value = int64_t(ToSeconds(found));
}

void BindReal(JsonSerializer& json, const char* key, double& value)
{
    if (!json.IsReading())
        json.Add(key, json_real(value));
    else if (const json_t* found = json.Find(key))
        value = ToSeconds(found);
}
}

// Leaves slot, clearCounter, isKept and the cloud state alone; callers change those themselves.
// With isSaveAllowed false, only forced saves are written until Start or Bind sets it.
void SaveRecord::Reset()
{
    steadyClock = SteadyClock(now);
    checkpoint = nullptr;
    achievedCheckpoints.clear();
    isSaveAllowed = false;
    isMusicOn = isSfxOn = hasScanlines = has3DLayers = true;
    isOnboardingFinished = false;
    localTime = 0;
    totalTimePlayed = 0;
    userId.Clear();
    saveVersion = Version;
    saveGuid = Guid::Generate();
    localGuid = Guid::Generate();
    *hasWriteFailed = false; // it was the old game that couldn't be saved
}

void SaveRecord::Start(const DefProfile& definition)
{
    isSaveAllowed = definition.isSaveAllowed;
    checkpoint = definition.checkpoint;
    achievedCheckpoints = definition.achievedCheckpoints;
}

void SaveRecord::Bind(JsonSerializer& json)
{
    if (json.IsReading())
        saveVersion = 0; // the oldest games have no version
    BindFields(*this, json);
}

// The keys are the file format: under a new name, the value in existing games would no longer be
// found. The third argument says how a field is merged with another copy of the game.
void SaveRecord::ListFields(ProfileFields<SaveRecord>& fields)
{
    using Checkpoint = DefRef<DefSeqTrigger>;
    constexpr auto HigherPriority = [](Checkpoint& own, const Checkpoint& other, const MergeTerms&)
    {
        // On equal priority the own checkpoint stays: 3 against 5 takes the other, 5 against 5
        // doesn't.
        if (other && (!own || other->mergePriority > own->mergePriority))
            own = other;
    };
    constexpr auto Union = [](std::vector<Checkpoint>& own, const std::vector<Checkpoint>& others, const MergeTerms&)
    {
        // Keeps the own order and appends what is new: A, B merged with B, C gives A, B, C.
        for (const Checkpoint& other : others)
            if (std::find(own.begin(), own.end(), other) == own.end())
                own.push_back(other);
    };
    constexpr auto BindCheckpoints = [](JsonSerializer& json, const char* key, std::vector<Checkpoint>& checkpoints)
    { json.References(key, checkpoints, "checkpoint"); };

    fields.Add("save_guid", &SaveRecord::saveGuid, Merge::Local);
    fields.Add("local_guid", &SaveRecord::localGuid, Merge::Local);
    fields.Add("checkpoint", &SaveRecord::checkpoint, HigherPriority);
    fields.Add("save_allowed", &SaveRecord::isSaveAllowed, Merge::Larger);
    fields.Add("music_enable", &SaveRecord::isMusicOn, Merge::Local);
    fields.Add("sfx_enable", &SaveRecord::isSfxOn, Merge::Local);
    fields.Add("scanlines_enable", &SaveRecord::hasScanlines, Merge::Local);
    fields.Add("3d_layers_enable", &SaveRecord::has3DLayers, Merge::Local);
    fields.Add("clear_counter", &SaveRecord::clearCounter, Merge::Local);
    fields.Add("local_time", &SaveRecord::localTime, Merge::Larger, BindPlainInteger);
    fields.Add("total_time_played", &SaveRecord::totalTimePlayed, Merge::Larger, BindReal);
    fields.Add("user_id", &SaveRecord::userId, Merge::Local);
    fields.Add("save_version", &SaveRecord::saveVersion, Merge::Local);
    fields.Add("achieved_checkpoints", &SaveRecord::achievedCheckpoints, Union, BindCheckpoints);
}

void SaveRecord::Update(float seconds, int64_t newNow, bool isInMenu)
{
    // Set first, since MakeFile stamps saves with it, also those that FollowCloudAccount makes.
    now = newNow;
    steadyClock.Update(seconds, now);
    totalTimePlayed += seconds;
    // Stops at exactly 0: with 0.25 left, a frame of 0.5 seconds takes off only 0.25.
    retrySeconds -= std::min(seconds, retrySeconds);
    FollowCloudAccount();
    UpdateCloud(seconds, isInMenu);
    WriteRequested();
}

// Relies on the order of the states: those up to Running count as unfinished.
bool SaveRecord::IsWriting() const { return writing && writing->GetState() <= PoolTask::State::Running; }

void SaveRecord::StartWriting()
{
    writing = MakeSmart<SaveTask>(GetProfileFileName(slot), MakeFile(), hasWriteFailed, upload);
    GetWorkerPool().Submit(writing);
}

void SaveRecord::WriteRequested()
{
    if (IsWriting())
        return;
    // Takes the failure once and turns it into a new request. It is forced, or it would be dropped
    // below while isSaveAllowed is false. IsAboutToWrite then holds it back for RetryPause.
    if (hasWriteFailed->exchange(false))
    {
        isSaveRequested = isSaveForced = true;
        retrySeconds = RetryPause;
    }
    if (!IsAboutToWrite())
        return;
    const bool isWritten = isKept && (isSaveAllowed || isSaveForced);
    // Cleared even if nothing is written: a request that isn't allowed is dropped, not postponed.
    isSaveRequested = isSaveForced = false;
    if (!isWritten)
        return;
    StartWriting();
    // The upload under way may carry an older save, so UpdateUpload has to start another round
    // afterwards.
    hasCloudMissedSave |= cloudState == CloudState::Uploading;
    // This is how later saves reach the cloud: each round fetches and merges before it uploads. A
    // fetch that is already running needs no restart, as it merges into the current game.
    if (!isOwnerAway && (cloudState == CloudState::Done || cloudState == CloudState::Unavailable))
        StartCloudFetch();
}

void SaveRecord::FinishSaving()
{
    if (sparing)
        sparing->Wait();
    // Only after this wait is the failure flag final.
    if (writing)
        writing->Wait();
    // Has to read the flag before the next line clears it; otherwise the last try wouldn't be
    // forced.
    isSaveForced |= hasWriteFailed->load();
    isSaveRequested |= hasWriteFailed->exchange(false);
    retrySeconds = 0; // it is the last chance
    WriteRequested();
    if (writing)
        writing->Wait();
}

JsonPtr SaveRecord::MakeFile()
{
    // These three change before Bind writes them, so every call gives the game a new save_guid,
    // even if the file goes only to the cloud.
    saveGuid = Guid::Generate();
    saveVersion = Version;
    localTime = now;
    JsonPtr file(json_object());
    JsonSerializer json(file.get(), JsonSerializer::Mode::Write);
    json.Object("user_profile", [this](JsonSerializer& profile) { Bind(profile); });
    return file;
}

bool SaveRecord::Read(const AsciiString& file)
{
    JsonPtr document = LoadGame(file);
    const bool isSpare = !document;
    if (isSpare)
        document = LoadSpare(file);
    if (!document)
        return false;
    // Borrows the profile from the document, which therefore must not be moved away before Bind is
    // done.
    JsonSerializer json(json_object_get(document.get(), "user_profile"), JsonSerializer::Mode::Read);
    Bind(json);
    if (isSpare)
    {
        localGuid = Guid::Generate(); // the cloud's copy may be newer: it has to be merged, not replaced
        RequestSave(true);
    }
    else
    {
        // The next save would replace the newer game in this file, so it is kept first.
        if (saveVersion > Version)
            ReportSaveTrouble(SaveTrouble::Kind::Newer, KeepSave(file, Keeping::Newer));
        // Two backup tasks could otherwise write at the same time.
        if (sparing)
            sparing->Wait();
        // Only a game from the main file becomes the backup, and it is the document as it was
        // loaded. Without a failure flag, a backup that can't be written isn't tried again.
        sparing = MakeSmart<SaveTask>(GetSpareName(file), std::move(document));
        GetWorkerPool().Submit(sparing);
    }
    return true;
}

bool SaveRecord::HasAchievedCheckpoint(const DefSeqTrigger* trigger) const
{
    return std::find(achievedCheckpoints.begin(), achievedCheckpoints.end(), trigger) != achievedCheckpoints.end();
}

void SaveRecord::AddAchievedCheckpoint(const DefSeqTrigger* trigger)
{
    // Null or a repeated trigger changes nothing.
    if (trigger && !HasAchievedCheckpoint(trigger))
        achievedCheckpoints.emplace_back(trigger);
}

void SaveRecord::FollowCloudAccount()
{
    const AsciiString account = ICloudSave::GetInstance().GetAccountName();
    if (account.IsEmpty() || account == ICloudSave::NoAccount || account == userId)
    {
        isOwnerAway = false;
        return;
    }
    // A game without an owner skips this block and simply goes to the account. With owner A and
    // account B, A's game is put aside and B's is loaded.
    if (!userId.IsEmpty() && userId != ICloudSave::NoAccount)
    {
        if (isOwnerAway && retrySeconds > 0)
            return;
        // Written on this thread, because Reset may erase the game only once it is on the disk.
        isOwnerAway = !SaveFile(GetWaitingFileName(slot, userId), MakeFile().get());
        if (isOwnerAway)
        {
            retrySeconds = RetryPause;
            cloudState = CloudState::Unavailable; // it belongs to another player
            return ICloudSave::GetInstance().ResetTransfers();
        }
        Reset();
        clearCounter = 0; // the counter is only comparable between games of the same account
        if (!Read(GetWaitingFileName(slot, account)))
            StartAnew();
        hasCloudUserChanged = true;
        // The slot's file still holds the other player's game, so this save is forced.
        RequestSave(true);
        // After Done or Unavailable, WriteRequested starts the fetch once it begins the forced
        // save.
        if (cloudState == CloudState::Fetching || cloudState == CloudState::Uploading)
        {
            ICloudSave::GetInstance().ResetTransfers(); // otherwise the old game would be saved in the new account
            upload = nullptr;
            isUploadDue = false;
            StartCloudFetch();
        }
    }
    // Comes last, since both Reset and Read change userId.
    userId = account;
}

void SaveRecord::SetKept(bool isGameKept)
{
    isKept = isGameKept;
    // Done makes IsCloudFinished true, so nobody waits for an answer, and UpdateCloud has nothing
    // to do.
    if (!isKept)
        cloudState = CloudState::Done;
}

void SaveRecord::Merge(const SaveRecord& other, const MergeTerms& terms)
{
    MergeFields(*this, other, terms);
    // It isn't in ListFields, so MergeFields doesn't cover it.
    isOnboardingFinished |= other.isOnboardingFinished;
}
}
