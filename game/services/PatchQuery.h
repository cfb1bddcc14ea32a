#pragma once

#include "engine/core/Singleton.h"
#include "engine/platform/ios/SignedConfiguration.h"
#include "game/services/InstalledContent.h"
#include "platform/net/HttpRequestManager.h"

namespace Tavrel
{
// Asks the makers' database for a newer patch or a newer version of the game. The remote configuration contains the
// database's name, the setting "patch_server" its address. Without that setting, everything counts as up to date. The
// answer is signed by the makers, so that nobody else can keep players out or offer them old patches.
class PatchQuery : public Singleton<PatchQuery>
{
public:
    enum class Answer
    {
        None, // not yet
        Failed,
        NewVersion, // there is a new version of the game, and no more patches for this one
        PatchReady,
        PatchWithdrawn, // the installed patch must be removed
        UpToDate        // or the newest patch doesn't work here
    };
    struct Patch : InstalledContent::Patch
    {
        FileBytes signature;
    };

    void Restart();
    void Update(); // call it once per frame until there is an answer
    Answer GetAnswer() const { return answer; }
    int GetError() const { return error; }          // 0: none
    const Patch& GetPatch() const { return patch; } // for PatchReady

private:
    enum class Error
    {
        NoDatabase = 8009,
        BadConfiguration = 8008,
        NoConfiguration = 8011,
        NoAnswer = 8012,
        NoGroups = 8013,
        NoApp = 8014,
        BadApp = 8015,
        BadPatch = 8016,
        BadSize = 8017,
        BadCrc = 8018,
        NoGroup = 8020,
        BadSignature = 8021,
        OtherContent = 8022,
        OldAnswer = 8023,
        Timeout = 8024
    };

    void Ask();
    void Receive(const Net::HttpResponse& response);
    void Read(const Json::Value& root);
    void ReadGroup(const Json::Value& group);
    void Fail(Error number);
    static const char* Describe(Error number);

    Answer answer = Answer::None;
    int error = 0;
    Patch patch;
    bool isAsked = false;
    AsciiString question; // the file that the server is asked for
    Net::HttpRequestManager http;
    SmartPtr<ConfigurationReader> reader; // checks the answer's signature
};
}
