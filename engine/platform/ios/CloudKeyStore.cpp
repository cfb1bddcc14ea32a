/*
 * Keeps named texts in one JSON record of the player's cloud account, or in local files while no
 * account is known. The constructor asks for the account and the record; SetValue then marks keys
 * as changed, and Update sends them, with one request for the record at a time. Answers are posted
 * to the main thread and change only the shared State, which therefore needs no lock. A failed
 * save puts its keys back and makes Update fetch the record again before the next attempt.
 */
#include "engine/platform/ios/CloudKeyStore.h"

#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/UserDeviceSettings.h"

#include <json/writer.h>

#include <cstring>
#include <set>
#include <utility>

namespace Tavrel
{
namespace
{
using Services::CloudRecords;
using Error = CloudRecords::Error;

constexpr const char* RecordName = "VellonetCrossDeviceSSO";
constexpr const char* AccountSection = "TessarineCloudKeystoreUbiquityIdentityToken"; // of the last start
constexpr const char* LastAccountSection = "LastCloudAccount";

AsciiString GetFileName(const AsciiString& key) { return Format("LocalKeyStore.{0}.txt", key); }

std::string ReadFile(const AsciiString& key)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(GetFileName(key), HashName("save"));
    const std::string_view text = bytes ? AsText(*bytes) : std::string_view();
    // The text ends at the first NUL, and a file that can't be loaded counts as empty.
    return std::string(text.substr(0, text.find('\0')));
}

void WriteFile(const AsciiString& key, const std::string& value) // with a NUL at the end
{
    FileSystem::GetInstance().Save(GetFileName(key), std::string_view(value.c_str(), value.size() + 1),
                                   HashName("save"));
}

void ForgetFiles(std::initializer_list<const char*> keys)
{
    // Files are emptied, not deleted, which is the same to ReadFile. Those already empty aren't
    // written again.
    for (const char* key : keys)
        if (!ReadFile(key).empty())
            WriteFile(key, "");
}

template <typename Function>
void OnMainThread(Function function)
{
    MainThreadQueue::GetInstance().Post(std::move(function));
}
}

// Only used by the main thread
struct CloudKeyStore::State
{
    std::string account;
    CloudRecords::Record record{RecordName, {}, {}};
    Json::Value values{Json::objectValue};
    std::set<std::string> changed; // keys whose values the account doesn't have yet
    std::set<std::string> sent;    // those in the request that is running
    // False means that the record must be fetched before it may be saved
    bool isLoaded = false;
    bool isBusy = false; // a request is running
    AccountChange accountChange = AccountChange::None;

    void FollowAccount(const std::string& name)
    {
        UserDeviceSettings& settings = UserDeviceSettings::GetInstance();
        const Json::Value& saved = settings.GetSection(AccountSection);
        const std::string former = saved.isString() ? saved.asString() : "";
        account = name;
        if (!name.empty())
            settings.SetSection(LastAccountSection, name);
        if (name == former)
            return;
        // Signing out counts as well. Without a former account the files stay, since they were
        // written while nobody was signed in.
        if (!former.empty())
            ForgetFiles({"LocalUsers", "Users", "Users2"}); // they belonged to the previous player
        settings.SetSection(AccountSection, name.empty() ? Json::Value() : Json::Value(name));
        accountChange = name.empty()     ? AccountChange::SignedOut
                        : former.empty() ? AccountChange::SignedIn
                                         : AccountChange::OtherPlayer;
    }

    void Read(Error error, const CloudRecords::Record& found)
    {
        isBusy = false;
        // After any other error isLoaded stays false, so Update fetches again as soon as there is
        // something to write. An unknown record only means that nothing has been saved yet.
        if (error != Error::None && error != Error::UnknownRecord)
            return;
        isLoaded = true;
        record.changeTag = found.changeTag;
        Json::Value dictionary(Json::objectValue);
        if (error == Error::None && (!ParseJsonText(AsText(found.data), dictionary) || !dictionary.isObject()))
            LogOnce("{0}: this record in the cloud is damaged; the next change replaces it", RecordName);
        if (dictionary.isObject())
            for (const std::string& key : dictionary.getMemberNames())
                if (!changed.contains(key))
                    values[key] = dictionary[key];
        if (error == Error::UnknownRecord)
            TakeOverFiles();
    }

    void FinishWriting(Error error, const std::string& changeTag)
    {
        isBusy = false;
        record.changeTag = changeTag;
        isLoaded = error == Error::None;
        // Keys set while the request was running are already in changed. If "User" was sent and
        // "User2" was set meanwhile, a failure leaves both to be written.
        if (!isLoaded)
            changed.merge(sent);
        sent.clear();
    }

    void Set(const std::string& key, const std::string& value)
    {
        values[key] = value;
        changed.insert(key);
    }

    void TakeOverFiles()
    {
        // A value that was already set in this run wins over the file. Set also marks the key as
        // changed, so that Update uploads it.
        for (const char* key : {"User", "User2"})
            if (const std::string value = ReadFile(key); !value.empty() && !values.isMember(key))
                Set(key, value);
        ForgetFiles({"User", "User2"});
    }
};

CloudKeyStore::CloudKeyStore(const std::filesystem::path& cloudFolder) : state(std::make_shared<State>())
{
    // Without a folder cloud stays null. Update never gets to use it, because SetValue then writes
    // files and changed stays empty.
    if (cloudFolder.empty())
    {
        state->FollowAccount("");
        return;
    }
    cloud = std::make_unique<CloudRecords>(cloudFolder, CloudRecords::Conditions());
    cloud->FetchAccount(GetLastAccount(),
                        [state = state](Error error, const std::string& name)
                        {
                            // After an error the account stays empty, and the store goes on using
                            // local files.
                            if (error == Error::None)
                                OnMainThread([state, name] { state->FollowAccount(name); });
                        });
    Fetch();
}

void CloudKeyStore::Fetch()
{
    state->isLoaded = false;
    // Set before the request starts, so that Update doesn't begin a second one.
    state->isBusy = true;
    cloud->Fetch(CloudRecords::Database::Private, RecordName,
                 [state = state](Error error, const CloudRecords::Record& record)
                 { OnMainThread([state, error, record] { state->Read(error, record); }); });
}

CloudKeyStore::~CloudKeyStore() = default;

std::string CloudKeyStore::GetLastAccount()
{
    const Json::Value& account = UserDeviceSettings::GetInstance().GetSection(LastAccountSection);
    return account.isString() ? account.asString() : "";
}

bool CloudKeyStore::HasAccount() const { return !state->account.empty(); }

CloudKeyStore::AccountChange CloudKeyStore::GetAccountChange() const { return state->accountChange; }

void CloudKeyStore::SetValue(const AsciiString& key, const std::string& value)
{
    if (!HasAccount())
        return WriteFile(key, value);
    state->Set(key.CString(), value);
}

std::string CloudKeyStore::GetValue(const AsciiString& key) const
{
    // The const operator doesn't add a missing key. The other one would insert a null, which would
    // be uploaded and would make TakeOverFiles skip that key.
    const Json::Value& value = std::as_const(state->values)[key.CString()];
    return value.isString() ? value.asString() : HasAccount() ? std::string() : ReadFile(key);
}

void CloudKeyStore::Update(float)
{
    if (state->changed.empty() || state->isBusy)
        return;
    if (!state->isLoaded)
        return Fetch(); // another device has written in between
    // The record is replaced as a whole, so all values are written and not only the changed ones.
    // That is why it must have been read first.
    const std::string text = Json::writeString(Json::StreamWriterBuilder(), state->values);
    state->record.data.resize(text.size());
    std::memcpy(state->record.data.data(), text.data(), text.size());
    // Emptying changed here lets keys that are set during the request wait for the next one.
    state->sent = std::exchange(state->changed, {});
    state->isBusy = true;
    cloud->Save(CloudRecords::Database::Private, state->record,
                [state = state](Error error, const std::string& changeTag)
                { OnMainThread([state, error, changeTag] { state->FinishWriting(error, changeTag); }); });
}
}
