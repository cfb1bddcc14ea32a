#pragma once

#include <functional>

namespace Tavrel
{
// Asks whether the game's content, or the game itself, is out of date.
class PatchQuery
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
    using Server = std::function<Answer()>; // asked once a frame until it has an answer

    static PatchQuery& GetInstance();

    // Without a server nothing newer is ever known.
    void SetServer(Server newServer) { server = std::move(newServer); }

    void Restart() { answer = Answer::None; }
    void Update();
    Answer GetAnswer() const { return answer; }

private:
    Server server;
    Answer answer = Answer::None;
};
}
