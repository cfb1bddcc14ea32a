#pragma once

#include "engine/core/Event.h"
#include "game/defs/DefAppCommand.h"
#include "game/gameplay/world/RunControl.h"

namespace Tavrel
{
class GameScreenManager;

// Runs the scripted sequences of the content: the start of the game, the guided first minutes, moments of the story. A
// command is called once a frame until it has finished; the next one starts a frame later.
class GameCommandRunner final : public ScriptControl
{
public:
    // What a command knows about its progress
    struct Step
    {
        const DefAppCommand& command;
        bool isFirstFrame;
        float time; // seconds since it started
    };
    using Action = bool (*)(const Step& step); // true once the command has finished

    static GameCommandRunner* GetInstance() // null if there is no game
    {
        return static_cast<GameCommandRunner*>(ScriptControl::GetInstance());
    }

    bool IsRunning() const { return sequence.IsSet(); }
    bool IsAboutToShow() const; // the current command, or the next one after a wait, talks to the player, gives him
                                // something or points at something
    bool IsBetweenCommands() const { return IsRunning() && isFirstFrame; } // the next one begins in this frame or soon
    bool BelongsToRun() const { return belongsToRun; }                     // it began during a run, or has started one
    void Start(const DefAppCommandSeq& sequence, const DefSeqTrigger* trigger); // replaces a running one
    void Update(float seconds);
    void StartScript(const DefSeqTrigger& newTrigger) override;
    void ResumeScript() override { isResumed = true; }
    bool TakeResumed() { return std::exchange(isResumed, false); } // true once after each Resume
    void Skip(); // jumps to the end, but still gives the player what he would have got

    Event<const AsciiString&> onAnalytics; // an event that a script reports for the statistics

private:
    void Finish();

    DefRef<DefAppCommandSeq> sequence;
    DefRef<DefSeqTrigger> trigger; // what started the sequence
    size_t current = 0;
    float time = 0;
    bool isFirstFrame = true;
    bool isResumed = false;
    bool belongsToRun = false;
};

// Ties a function to a type of command, in the file that the command is about. Types without a function are logged and
// skipped.
struct RegisterCommand
{
    enum class Kind
    {
        Shown,  // left out if the player skips the sequence
        Lasting // runs once, even then
    };
    RegisterCommand(DefAppCommand::Type type, GameCommandRunner::Action action, Kind kind = Kind::Shown);
};
}
