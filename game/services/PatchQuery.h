#pragma once

#include "engine/core/Singleton.h"
#include "game/services/InstalledContent.h"
#include "platform/net/HttpRequestManager.h"

namespace Tavrel
{
// Asks the makers' database whether the game's content, or the game itself, is
// out of date. The remote configuration names the database, and the setting
// "patch_server" the server that has it; without that nothing newer is ever
// known.
class PatchQuery : public Singleton<PatchQuery>
{
public:
    enum class Answer
    {
        None, // not yet
        Failed,
        NewVersion, // of the game: its content can't be brought up to date any more
        PatchReady,
        PatchWithdrawn, // the one that is installed
        UpToDate
    };
    struct Patch : InstalledContent::Patch
    {
        FileBytes signature;
    };

    void Restart();
    void Update(); // once a frame until there is an answer
    Answer GetAnswer() const { return answer; }
    int GetError() const { return error; }          // its number; 0 without one
    const Patch& GetPatch() const { return patch; } // that is ready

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
        Timeout = 8024
    };

    void Ask();
    void Read(const Net::HttpResponse& response);
    void Fail(Error number);

    Answer answer = Answer::None;
    int error = 0;
    Patch patch;
    bool isAsked = false;
    Net::HttpRequestManager http;
};
} // namespace Tavrel
