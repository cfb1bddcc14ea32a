#pragma once

#include "engine/core/Event.h"
#include "game/defs/DefAppCommand.h"
#include "game/gameplay/world/RunControl.h"

namespace Tavrel
{
class GameScreenManager;

// Carries out the scripted sequences of the content: the start of the game, the first minutes of a new player, story
// moments. A command is carried out in each frame until it has finished; the next one begins a frame later.
class GameCommandRunner final : public ScriptControl
{
public:
    // What a command sees of its own progress
    struct Step
    {
        const DefAppCommand& command;
        bool isFirstFrame;
        float time; // seconds since it began
    };
    using Action = bool (*)(const Step& step); // true when the command has finished

    static GameCommandRunner* GetInstance() // null before and after
    {
        return static_cast<GameCommandRunner*>(ScriptControl::GetInstance());
    }

    bool IsRunning() const { return sequence.IsSet(); }
    bool IsAboutToShow() const;                        // it talks, gives or points to something, now or after a wait
    bool BelongsToRun() const { return belongsToRun; } // it began during a run, or has started one
    void Start(const DefAppCommandSeq& sequence, const DefSeqTrigger* trigger); // in place of one that runs
    void Update(float seconds);
    void StartScript(const DefSeqTrigger& newTrigger) override;
    void ResumeScript() override { isResumed = true; }
    bool TakeResumed() { return std::exchange(isResumed, false); } // once after each
    void Skip(); // to the end, with what the player was to get on the way

    Event<const AsciiString&> onAnalytics; // something that scripts want to have counted, for whoever keeps account

private:
    void Finish();

    DefRef<DefAppCommandSeq> sequence;
    DefRef<DefSeqTrigger> trigger; // on whose behalf it runs
    size_t current = 0;
    float time = 0;
    bool isFirstFrame = true;
    bool isResumed = false;
    bool belongsToRun = false;
};

// Enters what a type of command does, beside the code that it concerns. A type that nobody carries out is told in the
// log and passed by.
struct RegisterCommand
{
    enum class Kind
    {
        Shown,  // left out when the player skips the sequence
        Lasting // carried out all the same, once
    };
    RegisterCommand(DefAppCommand::Type type, GameCommandRunner::Action action, Kind kind = Kind::Shown);
};
}
