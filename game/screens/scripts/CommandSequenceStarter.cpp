/*
 * Checks a trigger's start conditions against the profile, hands its sequence to the
 * GameCommandRunner and marks the trigger itself as an achieved checkpoint. TryStart records it
 * right after an AtStart sequence has started; for AtEnd, the runner calls RecordCheckpoint once
 * the sequence is over.
 */
#include "game/screens/scripts/CommandSequenceStarter.h"

#include "game/profile/PlayerProfile.h"
#include "game/screens/scripts/GameCommandRunner.h"

#include <algorithm>

namespace Tavrel
{
bool CommandSequenceStarter::CheckCondition(const DefSeqTrigger::Condition& condition)
{
    if (!condition.checkpoint)
        return true;
    const bool isAchieved = GetProfile()->HasAchievedCheckpoint(condition.checkpoint.Get());
    // The other type demands the opposite: if the checkpoint is achieved, true == false makes the
    // condition fail.
    return isAchieved == (condition.type == DefSeqTrigger::Condition::Type::CheckpointAchieved);
}

bool CommandSequenceStarter::TryStart(const DefSeqTrigger& trigger)
{
    GameCommandRunner* runner = GameCommandRunner::GetInstance();
    if (!trigger.sequence || !runner || runner->IsRunning() ||
        !std::all_of(trigger.startConditions.begin(), trigger.startConditions.end(), CheckCondition))
        return false;
    runner->Start(*trigger.sequence, &trigger);
    if (trigger.checkpointType == DefSeqTrigger::CheckpointType::AtStart)
        RecordCheckpoint(trigger);
    return true;
}

void CommandSequenceStarter::RecordCheckpoint(const DefSeqTrigger& trigger)
{
    PlayerProfile& profile = *GetProfile();
    // A checkpoint achieved earlier can still become the current one again. If nothing changes,
    // nothing is saved.
    const bool becomesCurrent = trigger.isCheckpointStart && profile.GetCheckpoint() != &trigger;
    if (!becomesCurrent && profile.HasAchievedCheckpoint(&trigger))
        return;
    if (becomesCurrent)
        profile.SetCheckpoint(&trigger);
    profile.AddAchievedCheckpoint(&trigger);
    profile.RequestSave(true);
}
}
