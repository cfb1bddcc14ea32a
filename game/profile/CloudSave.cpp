/*
 * Passes requests for saved games on to a record store and turns its callbacks into states that
 * the game can poll. A request marks its transfer as running. The store's callback then posts the
 * result to the main thread, where it is written into the shared State. Change tags connect the
 * calls: a read or a successful write remembers the record's tag, and the next write sends it
 * along, so a change by another device is noticed. ResetTransfers makes the answers to earlier
 * reads and writes stale by raising a counter.
 */
#include "game/profile/CloudSave.h"

#include "engine/core/Log.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/CloudKeyStore.h"

namespace Tavrel
{
using Services::CloudRecords;
using Error = CloudRecords::Error;

namespace
{
const char* Describe(Error error)
{
    switch (error)
    {
    case Error::NetworkUnavailable: return "the connection failed";
    case Error::RecordChanged: return "another device has changed it";
    case Error::AccountUnavailable: return "its folder (\"cloud_folder\") can't be used, or is full";
    default: return "unknown error";
    }
}
}

// Main thread only
struct CloudSave::State
{
    AsciiString account;
    bool isSigningIn = false;
    Transfer reading = Transfer::Idle;
    Transfer writing = Transfer::Idle;
    std::optional<FileBytes> data;
    bool isOutdated = false;
    int lastError = -1;
    int resets = 0;                                // answers from before the last reset are dropped
    std::map<AsciiString, std::string> changeTags; // by record, from the last read or write

    // Success leaves the last error as it was, so it tells of the latest failure even after later
    // requests went well.
    void Note(Error error, const char* action)
    {
        if (error == Error::None)
            return;
        lastError = int(error);
        // A missing record is normal for a new player, so it is remembered as the last error but
        // not logged.
        if (error != Error::UnknownRecord)
            LogOnce("The cloud can't {0}: {1}", action, Describe(error));
    }
};

namespace
{
// Moves a result from the store's thread to the main thread. As State is used just there, it needs
// no lock.
void Answer(std::function<void()> call) { MainThreadQueue::GetInstance().Post(std::move(call)); }
}

CloudSave::CloudSave(const std::filesystem::path& folder, CloudRecords::Conditions conditions)
    : state(std::make_shared<State>()), records(folder, conditions)
{
}

CloudSave::~CloudSave() = default;

bool CloudSave::IsSigningIn() const { return state->isSigningIn; }
const AsciiString& CloudSave::GetAccountName() const { return state->account; }
ICloudSave::Transfer CloudSave::GetReadState() const { return state->reading; }
ICloudSave::Transfer CloudSave::GetWriteState() const { return state->writing; }
// Also null while a read is running or after it failed, so check GetReadState first. The pointer
// holds until the next ReadRecord or ResetTransfers.
const FileBytes* CloudSave::GetReadData() const { return state->data ? &*state->data : nullptr; }
bool CloudSave::IsRecordOutdated() const { return state->isOutdated; }
int CloudSave::GetLastError() const { return state->lastError; }

void CloudSave::SignIn()
{
    // Sets the flag and tests its old value in one go: a second call during a sign-in does
    // nothing.
    if (std::exchange(state->isSigningIn, true))
        return;
    records.FetchAccount(CloudKeyStore::GetLastAccount(),
                         [state = state](Error error, const std::string& name)
                         {
                             Answer(
                                 [state, error, name]
                                 {
                                     // Resets aren't checked here. A sign-in goes on through
                                     // ResetTransfers, and its flag has to be cleared in any case.
                                     state->isSigningIn = false;
                                     state->Note(error, "sign the player in");
                                     // After a failed attempt the account name from an earlier
                                     // sign-in stays.
                                     if (error == Error::None)
                                         state->account = AsciiString(name);
                                 });
                         });
}

void CloudSave::ReadRecord(const AsciiString& name)
{
    // A second request is dropped, not queued, even if it is for another record. Callers have to
    // wait until the state is no longer Running.
    if (state->reading == Transfer::Running)
        return;
    state->reading = Transfer::Running;
    state->data.reset();
    // The callback takes the reset count as it is at the time of the request, to compare it when
    // the answer is handled.
    records.Fetch(CloudRecords::Database::Private, std::string(name.View()),
                  [state = state, resets = state->resets](Error error, const CloudRecords::Record& record)
                  {
                      Answer(
                          [state, resets, error, record]
                          {
                              // For example, a read starts at count 0 and a reset raises it to 1:
                              // the answer still carries 0 and is dropped. Otherwise it could end
                              // a newer read that is running by now.
                              if (resets != state->resets)
                                  return;
                              state->Note(error, "load the saved game");
                              // A record that doesn't exist is a proper answer too: the read is
                              // Finished, and GetReadData gives null.
                              const bool isAnswer = error == Error::None || error == Error::UnknownRecord;
                              state->reading = isAnswer ? Transfer::Finished : Transfer::Failed;
                              if (isAnswer)
                                  state->changeTags[AsciiString(record.name)] = record.changeTag;
                              if (error == Error::None)
                                  state->data = record.data;
                          });
                  });
}

void CloudSave::WriteRecord(const AsciiString& name, FileBytes bytes)
{
    if (state->writing == Transfer::Running)
        return;
    state->writing = Transfer::Running;
    state->isOutdated = false;
    // The tag says which version of the record this device knows. For a name that was neither read
    // nor written yet, the map adds an empty one.
    records.Save(CloudRecords::Database::Private, {std::string(name.View()), std::move(bytes), state->changeTags[name]},
                 [state = state, resets = state->resets, name](Error error, const std::string& changeTag)
                 {
                     Answer(
                         [state, resets, name, error, changeTag]
                         {
                             // Comes before the check for resets on purpose: the record in the
                             // cloud has changed, whether or not somebody still waits for the
                             // result. With the old tag, the next write would be taken for
                             // outdated.
                             if (error == Error::None)
                                 state->changeTags[name] = changeTag;
                             if (resets != state->resets)
                                 return;
                             // An outdated record is no error to report, so it is neither logged
                             // nor kept as the last error. The state still becomes Failed, and
                             // callers tell the two cases apart with IsRecordOutdated.
                             state->isOutdated = error == Error::RecordChanged;
                             if (!state->isOutdated)
                                 state->Note(error, "save the game");
                             state->writing = error == Error::None ? Transfer::Finished : Transfer::Failed;
                         });
                 });
}

// Runs beside the normal transfers: it doesn't look at the write state or change it, and a reset
// doesn't drop its answers.
void CloudSave::ReplaceRecord(const AsciiString& name, FileBytes bytes)
{
    const std::string record(name.View());
    records.Delete(CloudRecords::Database::Private, record,
                   [state = state](Error error) { Answer([state, error] { state->Note(error, "delete a game"); }); });
    // Goes without the remembered tag, so the save doesn't depend on which version this device saw
    // last.
    records.Save(CloudRecords::Database::Private, {record, std::move(bytes), {}},
                 [state = state, name](Error error, const std::string& changeTag)
                 {
                     Answer(
                         [state, name, error, changeTag]
                         {
                             state->Note(error, "replace the saved game");
                             // Later calls of WriteRecord build on the new record and need its
                             // tag.
                             if (error == Error::None)
                                 state->changeTags[name] = changeTag;
                         });
                 });
}

// Replaces the previous copy.
void CloudSave::WriteSupportRecord(const AsciiString& name, FileBytes bytes)
{
    constexpr auto Public = CloudRecords::Database::Public;
    records.Fetch(Public, std::string(name.View()),
                  [this, bytes = std::move(bytes)](Error, CloudRecords::Record record)
                  {
                      // Just the data is exchanged. The rest of the record stays as it was
                      // fetched, with its change tag.
                      record.data = bytes;
                      records.Save(Public, std::move(record),
                                   [state = state](Error error, const std::string&)
                                   { Answer([state, error] { state->Note(error, "save a copy for support"); }); });
                  });
}

void CloudSave::ResetTransfers()
{
    // The requests themselves aren't stopped. A write can still reach the cloud, and then its
    // change tag is kept, but not its result.
    ++state->resets;
    state->reading = state->writing = Transfer::Idle;
    state->data.reset();
}
}
