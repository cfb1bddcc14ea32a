#include "engine/platform/ios/CloudKeyStore.h"

#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/UserDeviceSettings.h"

#include <json/writer.h>

#include <cstring>

namespace Tavrel
{
namespace
{
using Services::CloudRecords;
using Error = CloudRecords::Error;

constexpr const char* RecordName = "VellonetCrossDeviceSSO";
constexpr const char* AccountSection = "TessarineCloudKeystoreUbiquityIdentityToken"; // the last known account

AsciiString GetFileName(const AsciiString& key) { return Format("LocalKeyStore.{0}.txt", key); }

std::string ReadFile(const AsciiString& key)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(GetFileName(key), HashName("save"));
    const std::string_view text = bytes ? AsText(*bytes) : std::string_view();
    return std::string(text.substr(0, text.find('\0')));
}

void WriteFile(const AsciiString& key, const std::string& value) // with a NUL at the end
{
    FileSystem::GetInstance().Save(GetFileName(key), std::string_view(value.c_str(), value.size() + 1),
                                   HashName("save"));
}

void ForgetFiles(std::initializer_list<const char*> keys)
{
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
    std::map<AsciiString, std::string> values;
    bool isLoaded = false;
    bool isDirty = false;
    bool isBusy = false; // a request is running
    AccountChange accountChange = AccountChange::None;

    void FollowAccount(const std::string& name)
    {
        UserDeviceSettings& settings = UserDeviceSettings::GetInstance();
        const Json::Value& saved = settings.GetSection(AccountSection);
        const std::string former = saved.isString() ? saved.asString() : "";
        account = name;
        if (name == former)
            return;
        if (!former.empty())
            ForgetFiles({"LocalUsers", "Users", "Users2"}); // they belonged to the previous player
        settings.SetSection(AccountSection, name.empty() ? Json::Value() : Json::Value(name));
        accountChange = name.empty()     ? AccountChange::SignedOut
                        : former.empty() ? AccountChange::SignedIn
                                         : AccountChange::OtherPlayer;
    }

    // Values that were set before the account answered replace those that it has.
    void Read(Error error, const CloudRecords::Record& found)
    {
        isBusy = false;
        if (error != Error::None && error != Error::UnknownRecord)
            return;
        isLoaded = true;
        record.changeTag = found.changeTag;
        Json::Value dictionary;
        ParseJsonText(AsText(found.data), dictionary);
        if (dictionary.isObject())
            for (const std::string& key : dictionary.getMemberNames())
                if (dictionary[key].isString())
                    values.try_emplace(AsciiString(key), dictionary[key].asString());
        if (error == Error::UnknownRecord)
            TakeOverFiles();
    }

    void FinishWriting(Error error, const std::string& changeTag)
    {
        isBusy = false;
        record.changeTag = changeTag;
        isLoaded = error == Error::None;
        isDirty |= !isLoaded;
    }

    void TakeOverFiles()
    {
        for (const char* key : {"User", "User2"})
            if (const std::string value = ReadFile(key); !value.empty())
                isDirty |= values.try_emplace(key, value).second;
        ForgetFiles({"User", "User2"});
    }
};

CloudKeyStore::CloudKeyStore(const std::filesystem::path& cloudFolder) : state(std::make_shared<State>())
{
    if (cloudFolder.empty())
    {
        state->FollowAccount("");
        return;
    }
    cloud = std::make_unique<CloudRecords>(cloudFolder, CloudRecords::Conditions());
    cloud->FetchAccount(
        [state = state](Error error, const std::string& name)
        {
            if (error == Error::None)
                OnMainThread([state, name] { state->FollowAccount(name); });
        });
    Fetch();
}

void CloudKeyStore::Fetch()
{
    state->isLoaded = false;
    state->isBusy = true;
    cloud->Fetch(CloudRecords::Database::Private, RecordName,
                 [state = state](Error error, const CloudRecords::Record& record)
                 { OnMainThread([state, error, record] { state->Read(error, record); }); });
}

CloudKeyStore::~CloudKeyStore() = default;

bool CloudKeyStore::HasAccount() const { return !state->account.empty(); }

CloudKeyStore::AccountChange CloudKeyStore::GetAccountChange() const { return state->accountChange; }

void CloudKeyStore::SetValue(const AsciiString& key, const std::string& value)
{
    if (!HasAccount())
        return WriteFile(key, value);
    state->values[key] = value;
    state->isDirty = true;
}

std::string CloudKeyStore::GetValue(const AsciiString& key) const
{
    const auto found = state->values.find(key);
    return found != state->values.end() ? found->second : HasAccount() ? std::string() : ReadFile(key);
}

void CloudKeyStore::Update(float)
{
    if (!state->isDirty || state->isBusy)
        return;
    if (!state->isLoaded)
        return Fetch(); // another device has written in between
    Json::Value dictionary(Json::objectValue);
    for (const auto& [key, value] : state->values)
        dictionary[key.CString()] = value;
    const std::string text = Json::writeString(Json::StreamWriterBuilder(), dictionary);
    state->record.data.resize(text.size());
    std::memcpy(state->record.data.data(), text.data(), text.size());
    state->isDirty = false;
    state->isBusy = true;
    cloud->Save(CloudRecords::Database::Private, state->record,
                [state = state](Error error, const std::string& changeTag)
                { OnMainThread([state, error, changeTag] { state->FinishWriting(error, changeTag); }); });
}
}
