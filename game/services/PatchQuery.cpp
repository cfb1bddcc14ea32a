/*
 * Finds out, one step per frame, whether there is something newer than the installed content.
 * Update waits for the remote configuration and lets Ask send the question; Receive passes the
 * response to a reader that checks its signature, and once that is done, Read and ReadGroup judge
 * the contents. Each path ends by setting answer, directly or through Fail, after which Update
 * does nothing until Restart.
 */
#include "game/services/PatchQuery.h"

#include "engine/core/Base64.h"
#include "engine/core/Log.h"
#include "engine/core/UrlEncode.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "game/services/PatchMemory.h"

#include <utility>

namespace Tavrel
{
namespace
{
constexpr int Patience = 5;                  // seconds
// 512 << 20 is 536870912 bytes, which fits the 32 bits of a patch's size.
constexpr uint32_t LargestPatch = 512 << 20; // it is kept in memory while it is checked

std::string GetText(const Json::Value& object, const char* key)
{
    return object[key].isString() ? object[key].asString() : std::string();
}

// Gives 0 for a missing, negative or too large number and for other types, so callers need only
// one check.
uint32_t GetNumber(const Json::Value& object, const char* key)
{
    return object[key].isUInt() ? object[key].asUInt() : 0;
}

// After the program's start, the menu may be faster than the server.
bool IsConfigurationComing()
{
    const ServiceConfiguration* configuration = ServiceRegistry::GetInstance().GetConfiguration();
    // Once the configuration is no longer busy, this is false even if nothing has arrived. Ask
    // then runs and reports what is missing, instead of Update waiting for ever.
    return configuration && configuration->Get().isNull() && configuration->IsBusy();
}

// The configuration may assign this player to a test group.
const Json::Value& FindGroup(const Json::Value& groups)
{
    const AsciiString chosen = GetRemoteConfigString("ota_group");
    // A group that the answer doesn't list falls back to the default. If that is missing too, the
    // result is a null value, which Read reports as NoGroup.
    return groups.isMember(chosen.CString()) ? groups[chosen.CString()] : groups["_default_"];
}
}

// Needed before asking again, for example after a failure, because Update stops at the first
// answer. A request or signature check that is still under way is given up.
void PatchQuery::Restart()
{
    http.CancelAll();
    reader = nullptr;
    answer = Answer::None;
    error = 0;
    patch = {};
    isAsked = false;
    question.Clear();
}

void PatchQuery::Update()
{
    if (answer != Answer::None)
        return;
    if (reader && reader->IsDone())
        Read(std::exchange(reader, nullptr)->GetConfiguration());
    else if (isAsked)
        http.Update();
    else if (GetServiceSetting("patch_server").IsEmpty())
        answer = Answer::UpToDate;
    else if (!IsConfigurationComing())
        Ask();
}

void PatchQuery::Fail(Error number)
{
    answer = Answer::Failed;
    error = int(number);
    // The question is added only if there is one; failures before Ask has built it are logged with
    // the number alone.
    LogOnce("Patches: {0} (error {1}{2})", Describe(number), error, question.IsEmpty() ? question : ", " + question);
}

const char* PatchQuery::Describe(Error number)
{
    // There is no default case, so that a compiler can warn when a new error has no text here.
    switch (number)
    {
    case Error::BadConfiguration: return "\"ota\" in the remote configuration isn't a JSON object";
    case Error::NoDatabase: return "\"ota\" in the remote configuration has no \"db\", the name of the database";
    case Error::NoConfiguration:
        return "no remote configuration names the database (\"ota\"); the setting \"patch_server\" needs one";
    case Error::NoAnswer: return "the server doesn't have the database's answer";
    case Error::NoGroups: return "the database's answer has no \"groups\"";
    case Error::NoApp: return "the database's answer has no \"app\"";
    case Error::BadApp: return "\"app\" in the database's answer isn't an identifier";
    case Error::BadPatch: return "\"patch\" in the database's answer isn't an identifier";
    case Error::BadSize: return "\"size\" in the database's answer is missing, or too large";
    case Error::BadCrc: return "\"crc\" in the database's answer is missing";
    case Error::NoGroup: return "the database's answer has no group for this player, and no \"_default_\"";
    case Error::BadSignature: return "the database's answer isn't signed with the makers' key";
    case Error::OtherContent: return "the database's answer is for other content";
    case Error::OldAnswer: return "the database's answer is older than the last one";
    case Error::Timeout: return "the server doesn't answer";
    }
    return "";
}

void PatchQuery::Ask()
{
    // From now on Update drives the request instead of asking again in each frame.
    isAsked = true;
    const AsciiString configured = GetRemoteConfigString("ota");
    if (configured.IsEmpty())
        return Fail(Error::NoConfiguration);
    Json::Value ota;
    if (!ParseJsonText(configured.View(), ota) || !ota.isObject())
        return Fail(Error::BadConfiguration);
    const std::string database = GetText(ota, "db");
    if (database.empty())
        return Fail(Error::NoDatabase);

    const InstalledContent& installed = InstalledContent::Get();
    // The server has a file for each combination: "B.json" for bundle B alone, "B_P.json" if patch
    // P is mounted on it. The answer can therefore depend on both.
    AsciiString key = installed.GetBundle().ToString();
    if (installed.GetPatch().IsValid())
        key += "_" + installed.GetPatch().ToString();
    // The database's name comes from the configuration and may contain characters that mean
    // something in a URL, so it is encoded.
    question = AsciiString(UrlEncode(database)) + "/" + key + ".json";
    Net::HttpRequest request{std::string((GetServiceUrl("patch_server") + question).View())};
    request.timeoutSeconds = Patience;
    http.Send(std::move(request),
              [this](const Net::HttpRequest&, const Net::HttpResponse& response) { Receive(response); });
}

void PatchQuery::Receive(const Net::HttpResponse& response)
{
    // Negative, so it can't be confused with a status that a server sends.
    constexpr int TimedOut = -28;
    Json::Value document;
    if (response.status != 200 || !ParseJsonText(response.body, document))
        return Fail(response.status == TimedOut ? Error::Timeout : Error::NoAnswer);
    SignedConfiguration signedAnswer = SignedConfiguration::FromDocument(document);
    // Only the form is checked here. The signature itself is the reader's work, and answer stays
    // None until Update sees that it is done.
    if (!signedAnswer.HasForm())
        return Fail(Error::BadSignature);
    reader = ConfigurationReader::Start(std::move(signedAnswer));
}

void PatchQuery::Read(const Json::Value& root)
{
    // The reader gives null if the signature doesn't fit, so nothing below deals with unsigned
    // data.
    if (root.isNull())
        return Fail(Error::BadSignature);
    const Guid& bundle = InstalledContent::Get().GetBundle();
    // A signed answer for another bundle is genuine too, so the signature alone doesn't show that
    // it is meant for this one.
    if (Guid::FromString(GetText(root, "content")) != bundle)
        return Fail(Error::OtherContent);
    // Must follow the checks above, because IsCurrentAnswer stores the date: one from a wrong
    // answer could make later, correct ones look old. A missing date counts as old.
    if (!root["date"].isInt64() || !IsCurrentAnswer(bundle, root["date"].asInt64()))
        return Fail(Error::OldAnswer);
    if (!root["groups"].isObject())
        return Fail(Error::NoGroups);
    const Json::Value& group = FindGroup(root["groups"]);
    if (!group.isObject())
        return Fail(Error::NoGroup);
    ReadGroup(group);
}

void PatchQuery::ReadGroup(const Json::Value& group)
{
    const std::string app = GetText(group, "app"), wanted = GetText(group, "patch");
    if (app.empty())
        return Fail(Error::NoApp);
    patch.bundle = Guid::FromString(app);
    if (app != "none" && !patch.bundle.IsValid())
        return Fail(Error::BadApp);
    const InstalledContent& installed = InstalledContent::Get();
    // Judged before the patch: if the makers name another bundle, the patch entry doesn't matter
    // and isn't read. With "none", the bundle isn't compared at all.
    if (app != "none" && patch.bundle != installed.GetBundle())
    {
        answer = Answer::NewVersion;
        return;
    }
    if (wanted == "none")
    {
        // GetPatch is the mounted patch, so only a player who has one is told to remove it.
        answer = installed.GetPatch().IsValid() ? Answer::PatchWithdrawn : Answer::UpToDate;
        return;
    }
    patch.id = Guid::FromString(wanted);
    patch.size = GetNumber(group, "size");
    patch.crc = GetNumber(group, "crc");
    patch.signature = Base64Decode(GetText(group, "signature"));
    if (!patch.id.IsValid())
        return Fail(Error::BadPatch);
    if (patch.size == 0 || patch.size > LargestPatch)
        return Fail(Error::BadSize);
    // GetNumber gives 0 for a missing crc, so an archive whose crc really is 0 can't be offered.
    if (patch.crc == 0)
        return Fail(Error::BadCrc);
    if (patch.signature.empty())
        return Fail(Error::BadSignature);
    // A patch that is already mounted, was set aside as faulty or was postponed within the last
    // day isn't offered; the player simply goes on with what is installed.
    const bool isWanted = patch.id != installed.GetPatch() && !IsPatchRefused(patch.id);
    answer = isWanted ? Answer::PatchReady : Answer::UpToDate;
}
}
