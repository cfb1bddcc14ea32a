/*
 * Moves the cloud state on by small steps, one with each UpdateCloud. Fetching waits for the
 * account and the read, then MergeCloudAnswer decodes the copy in the worker pool and merges it on
 * the calling thread. If the cloud needs the result, Uploading makes one save for both disk and
 * cloud and sends its bytes; otherwise the round is Done. Failure or a timeout leads to
 * Unavailable, and a later save starts a new round. ICloudSave holds the transfers, so they are
 * reset before a round ends or changes its owner.
 */
#include "engine/core/Format.h"
#include "engine/core/InvokeJob.h"
#include "engine/core/Log.h"
#include "engine/core/MainThreadQueue.h"
#include "game/profile/CloudData.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/SaveRecord.h"
#include "game/profile/SaveSlots.h"

#include <chrono>
#include <thread>
#include <utility>

// The game's copy in the player's cloud account. It is fetched and merged first, then replaced by the merged game.
namespace Tavrel
{
namespace
{
constexpr float CloudPatience = 10;                         // seconds
constexpr std::chrono::milliseconds LastCloudPatience(350); // when the program ends
}

bool SaveRecord::IsCloudFinished() const
{
    // hasCloudAnswered keeps this true during later fetches. Uploading counts too, because the
    // merge is over by then.
    return hasCloudAnswered || cloudState == CloudState::Done || cloudState == CloudState::Uploading ||
           cloudState == CloudState::Unavailable;
}

void SaveRecord::StartCloudFetch()
{
    ICloudSave& cloud = ICloudSave::GetInstance();
    // Has to be worked out before the state becomes Fetching: after Done it gives true, after
    // NotStarted false.
    hasCloudAnswered = IsCloudFinished();
    cloudSeconds = 0;
    copyReader = nullptr;
    copy = nullptr; // it may be another account's
    isCopyRequested = false;
    hasCloudMissedSave = false;
    cloud.SignIn(); // the account may have changed, or be back
    // Set before the request, which may change it to Unavailable at once.
    cloudState = CloudState::Fetching;
    RequestCloudCopy();
}

// Waits until the account is known, which takes a moment after the program's start.
void SaveRecord::RequestCloudCopy()
{
    ICloudSave& cloud = ICloudSave::GetInstance();
    if (isCopyRequested)
        return;
    // While the name is empty but the sign-in still runs, the state stays Fetching and UpdateFetch
    // asks again.
    isCopyRequested = !cloud.GetAccountName().IsEmpty();
    if (isCopyRequested)
        cloud.ReadRecord(GetSlotName(slot));
    else if (!cloud.IsSigningIn())
        cloudState = CloudState::Unavailable;
}

void SaveRecord::UpdateCloud(float seconds, bool isInMenu)
{
    // An upload goes on during a run, since it doesn't change the game. A fetch stands still
    // there, and so does its time: cloudSeconds grows only in UpdateFetch.
    if (cloudState == CloudState::Uploading)
        UpdateUpload();
    else if (cloudState == CloudState::Fetching && isInMenu && !IsAboutToWrite() && !IsWriting())
        UpdateFetch(seconds);
}

void SaveRecord::UpdateFetch(float seconds)
{
    using Transfer = ICloudSave::Transfer;
    ICloudSave& cloud = ICloudSave::GetInstance();
    cloudSeconds += seconds;
    RequestCloudCopy();
    // Tested before the timeout, so an answer that has arrived is still used if decoding it goes
    // beyond CloudPatience.
    if (cloud.GetReadState() == Transfer::Finished)
    {
        const CloudAnswer answer = MergeCloudAnswer();
        if (answer == CloudAnswer::Pending)
            return;
        // Damaged uploads as well; MergeCloudAnswer has already asked for the bad copy to be kept
        // under another name.
        isUploadDue = answer != CloudAnswer::Same;
        cloudState = isUploadDue ? CloudState::Uploading : CloudState::Done;
    }
    else if (cloud.GetReadState() == Transfer::Failed || cloudSeconds > CloudPatience)
    {
        cloudState = CloudState::Unavailable;
        cloud.ResetTransfers();
    }
}

void SaveRecord::UpdateUpload()
{
    using Transfer = ICloudSave::Transfer;
    ICloudSave& cloud = ICloudSave::GetInstance();
    // The task fills the upload's bytes, so they may not be touched while it runs. Once they are
    // sent, upload is null and other saves no longer hold up the checks below.
    if ((isUploadDue || upload) && IsWriting())
        return;
    if (std::exchange(isUploadDue, false))
    {
        upload = std::make_shared<FileBytes>(); // the disk and the cloud get the same save
        return StartWriting();
    }
    // Clearing the member also keeps later saves from being encoded for the cloud.
    if (upload)
        cloud.WriteRecord(GetSlotName(slot), std::move(*std::exchange(upload, nullptr)));
    if (cloud.GetWriteState() != Transfer::Finished && cloud.GetWriteState() != Transfer::Failed)
        return;
    // Asked before ResetTransfers, which ends the transfer that it belongs to.
    const bool isOutdated = cloud.IsRecordOutdated();
    cloudState = cloud.GetWriteState() == Transfer::Finished ? CloudState::Done : CloudState::Unavailable;
    cloud.ResetTransfers();
    if (isOutdated || hasCloudMissedSave)
        StartCloudFetch(); // another device has written in the meantime
}

SaveRecord::CloudAnswer SaveRecord::MergeCloudAnswer()
{
    ICloudSave& cloud = ICloudSave::GetInstance();
    const FileBytes* data = cloud.GetReadData();
    // The first call with data starts the reader, and later calls return Pending until it is done.
    // Without data there is no reader, and the result is Differs.
    if (data && !copyReader)
    {
        copy = std::make_shared<JsonPtr>();
        // The job has its own copy of the bytes and shares the result, so StartCloudFetch can drop
        // both members while it runs.
        copyReader = MakeSmart<VelloUI::Async::InvokeJob>(
            [data = *data, name = GetSlotName(slot), copy = copy]
            {
                if (const std::optional<FileBytes> text = DecodeCloudData(data))
                    *copy = ParseJson(AsText(*text), name);
            },
            nullptr);
        GetWorkerPool().Submit(copyReader);
    }
    if (copyReader && copyReader->GetState() <= PoolTask::State::Running)
        return CloudAnswer::Pending;

    copyReader = nullptr;
    const std::shared_ptr<JsonPtr> read = std::exchange(copy, nullptr);
    const bool isDamaged = read && !*read;
    if (isDamaged && data)
    {
        const AsciiString keptAs = GetSlotName(slot) + "_damaged";
        Log("{0}: the copy in the cloud is damaged; it is kept there as {1}", GetSlotName(slot), keptAs);
        // Comes before ResetTransfers, because data points to bytes that the cloud object holds.
        cloud.ReplaceRecord(keptAs, *data);
    }
    cloud.ResetTransfers();
    if (isDamaged)
        return CloudAnswer::Damaged;
    if (!read)
        return CloudAnswer::Differs; // there is none
    json_t* game = json_object_get(read->get(), "user_profile");
    JsonSerializer json(game, JsonSerializer::Mode::Read);
    // Without a profile, MergeCopy isn't called and this game is uploaded.
    return !json_is_object(game) || MergeCopy(json) ? CloudAnswer::Differs : CloudAnswer::Same;
}

// The game usually uploads in the menu. This does it when the program ends elsewhere, since the player may go on with
// another device.
void SaveRecord::FinishUpload()
{
    // Taken before FinishSaving, so the disk uses up the same time: a save of 300 ms leaves 50 ms
    // for the cloud.
    const auto end = std::chrono::steady_clock::now() + LastCloudPatience;
    FinishSaving();
    if (ICloudSave::GetInstance().GetAccountName() == ICloudSave::NoAccount)
        return;
    while ((cloudState == CloudState::Fetching || cloudState == CloudState::Uploading) &&
           std::chrono::steady_clock::now() < end)
    {
        // Passes true to let the merge happen outside the menu, and 0 because the loop has its own
        // time limit.
        UpdateCloud(0, true);
        // No frames run during this loop, so it works off both queues itself.
        MainThreadQueue::GetInstance().RunPending();
        GetWorkerPool().RunQueued();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

void SaveRecord::ReplaceCloudCopy()
{
    ICloudSave& cloud = ICloudSave::GetInstance();
    // Skips fetch and merge, and the state stays as it is. While the owner is away, the account is
    // another player's. The copy has no checksum, as only SaveFile adds one.
    if (!cloud.GetAccountName().IsEmpty() && !isOwnerAway)
        cloud.ReplaceRecord(GetSlotName(slot), EncodeCloudData(WriteJson(MakeFile().get()).View()));
}

void SaveRecord::SendToSupport()
{
    ICloudSave& cloud = ICloudSave::GetInstance();
    // The GUID and the error are part of the name, so copies of different games or errors stay
    // apart.
    cloud.WriteSupportRecord(Format("{0}_{1}_{2}_errorCode_{3}", GetSlotName(slot), cloud.GetAccountName(),
                                    localGuid.ToString(), cloud.GetLastError()),
                             EncodeCloudData(WriteJson(MakeFile().get()).View()));
}
}
