/*
 * Plays one sequence at a time. Other files fill a table of functions by command type through
 * RegisterCommand; Update calls the function of the current command until it returns true, then
 * moves on. When the commands run out, or on Skip, Finish records the checkpoint and tries to
 * start the trigger that follows.
 */
#include "game/screens/scripts/GameCommandRunner.h"

#include "engine/core/Log.h"
#include "game/screens/scripts/CommandSequenceStarter.h"

#include <map>

namespace Tavrel
{
namespace
{
struct Entry
{
    GameCommandRunner::Action action;
    RegisterCommand::Kind kind;
};

std::map<DefAppCommand::Type, Entry>& GetActions()
{
    // Created on first use, since RegisterCommand objects in other files may be constructed
    // earlier than anything here, and never deleted.
    static auto& actions = *new std::map<DefAppCommand::Type, Entry>;
    return actions;
}
}

RegisterCommand::RegisterCommand(DefAppCommand::Type type, GameCommandRunner::Action action, Kind kind)
{
    GetActions()[type] = {action, kind};
}

void GameCommandRunner::Start(const DefAppCommandSeq& newSequence, const DefSeqTrigger* newTrigger)
{
    sequence = &newSequence;
    trigger = newTrigger;
    current = 0;
    time = 0;
    isFirstFrame = true;
    const RunControl* run = RunControl::GetInstance();
    belongsToRun = run && run->IsRunning();
}

bool GameCommandRunner::IsAboutToShow() const
{
    using Type = DefAppCommand::Type;
    if (!IsRunning())
        return false;
    // With Wait, Wait, ShowHint and current at 0, next stops at 2 and the answer is true. Any
    // other command in between ends the search with false.
    size_t next = current;
    while (next < sequence->commands.GetCount() && sequence->commands[next].type == Type::Wait)
        ++next;
    if (next >= sequence->commands.GetCount())
        return false;
    const Type type = sequence->commands[next].type;
    return type == Type::PlayDialogue || type == Type::ShowHint || type == Type::GiveReward;
}

void GameCommandRunner::StartScript(const DefSeqTrigger& newTrigger) { CommandSequenceStarter::TryStart(newTrigger); }

void GameCommandRunner::Update(float seconds)
{
    if (!IsRunning())
        return;
    if (current >= sequence->commands.GetCount())
        return Finish();

    const DefAppCommand& command = sequence->commands[current];
    belongsToRun |= command.type == DefAppCommand::Type::StartRun;
    const auto action = GetActions().find(command.type);
    if (action == GetActions().end())
        Log("Sequence \"{0}\": nothing in the game carries out its command \"{1}\"", sequence->GetId(),
            command.GetId());
    // The function gets the time before this frame is added. At 0.1 seconds a frame, a wait of
    // 0.25 sees 0, 0.1, 0.2 and 0.3, and finishes on the fourth call.
    if (action == GetActions().end() || action->second.action({command, isFirstFrame, time}))
    {
        ++current;
        time = 0;
        isFirstFrame = true;
        return;
    }
    time += seconds;
    isFirstFrame = false;
}

void GameCommandRunner::Skip()
{
    if (!IsRunning())
        return;
    for (; current < sequence->commands.GetCount(); ++current)
    {
        const DefAppCommand& command = sequence->commands[current];
        // The result is ignored: each lasting command gets one call, posing as its first frame,
        // and none can hold up the skip.
        if (const auto action = GetActions().find(command.type);
            action != GetActions().end() && action->second.kind == RegisterCommand::Kind::Lasting)
            action->second.action({command, true, 0});
    }
    Finish();
}

void GameCommandRunner::Finish()
{
    const DefRef<DefSeqTrigger> finished = trigger;
    // Cleared before the next trigger is tried, because TryStart refuses while IsRunning is true.
    sequence = nullptr;
    trigger = nullptr;
    if (!finished)
        return;
    if (finished->checkpointType == DefSeqTrigger::CheckpointType::AtEnd)
        CommandSequenceStarter::RecordCheckpoint(*finished);
    // What the player has already had, such as a present, is left out.
    if (const DefSeqTrigger* next = finished->next.Get();
        next && !CommandSequenceStarter::TryStart(*next) && next->next)
        CommandSequenceStarter::TryStart(*next->next);
}
}
