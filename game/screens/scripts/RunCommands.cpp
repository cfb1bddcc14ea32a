/*
 * Functions for the commands that steer a run, its HUD, the results and the missions. They reach
 * the game through control objects that may be null, such as RunControl and HudControl, and look
 * them up anew in each call. The table at the end registers them for GameCommandRunner. StartRun
 * and SetResultsAction can take several frames; the others finish in the frame in which they are
 * called.
 */
#include "engine/core/Log.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefMission.h"
#include "game/defs/DefWave.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/RunResults.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/scripts/GameCommandRunner.h"

// Commands for runs, their screens and the missions. If their target doesn't exist, they finish without effect; only
// the results screen is waited for.
namespace Tavrel
{
namespace
{
using Step = GameCommandRunner::Step;
using Type = DefAppCommand::Type;

// Null both when nothing can play a run and when none is in progress, so callers need a single
// check.
RunControl* GetRun()
{
    RunControl* run = RunControl::GetInstance();
    return run && run->IsRunning() ? run : nullptr;
}

// For EndRun and QueueWave, which are pointless without a run. The commands that only adjust a run
// use GetRun and stay silent.
RunControl* GetRunOrTell()
{
    RunControl* run = GetRun();
    if (!run)
        Log("Gameplay is not running");
    return run;
}

// Runs

bool StartRun(const Step& step)
{
    RunControl* runs = RunControl::GetInstance();
    // Later frames only ask whether the start is over. Without this early return, a run that had
    // begun in the meantime would be found by GetRun and logged as already running.
    if (!step.isFirstFrame)
        return !runs || !runs->IsStarting();
    if (GetRun())
        Log("Gameplay is already running");
    else if (!runs)
        Log("Command \"{0}\" starts a run, but nothing in the game plays one", step.command.GetId());
    else
    {
        runs->StartRun({step.command.lab.Get(), step.command.gameMode.Get()});
        // If the run starts at once, the command is finished in its first frame; otherwise the
        // branch above takes over from the next one.
        return !runs->IsStarting();
    }
    return true;
}

bool EndRun(const Step& step)
{
    if (RunControl* run = GetRunOrTell())
        run->End(step.command.endReason);
    return true;
}

bool QueueWave(const Step& step)
{
    RunControl* run = GetRunOrTell();
    // A command without a wave has no effect, even if it asks to clear the queue.
    if (run && step.command.wave)
        run->QueueWave(*step.command.wave, step.command.sectionType, step.command.clearsQueue);
    return true;
}

bool ResetWaves(const Step&)
{
    if (RunControl* run = GetRun())
        run->ResetWaves();
    return true;
}

bool SetHeroShootMode(const Step& step)
{
    if (RunControl* run = GetRun())
        run->SetShootMode(step.command.shootMode);
    return true;
}

bool SetHeroVelocity(const Step& step)
{
    if (RunControl* run = GetRun())
        run->SetHeroVelocity(step.command.velocity);
    return true;
}

bool ForceUpgrades(const Step& step)
{
    if (RunControl* run = GetRun())
        run->ForceUpgrades(step.command.upgrades);
    return true;
}

bool IgnoreKudos(const Step& step)
{
    if (RunControl* run = GetRun())
        run->SetKudosIgnored(step.command.flag);
    return true;
}

// The screen of a run

bool ShowMessageSequence(const Step& step)
{
    HudControl* hud = HudControl::GetInstance();
    if (!hud || !Screens().IsOpenOrPending(HudGame))
        return true;
    if (step.command.messageMode == DefAppCommand::MessageMode::Stop)
        hud->HideMessage();
    else
        hud->ShowMessage(GetGameText(step.command.label), step.command.hasCounter, step.command.maxValue);
    return true;
}

bool SetReviveFree(const Step& step)
{
    if (HudControl* hud = HudControl::GetInstance())
        hud->SetReviveFree(step.command.flag);
    return true;
}

bool HidePauseButton(const Step& step)
{
    // The flag means hidden, while the HUD asks for shown, so it is inverted.
    if (HudControl* hud = HudControl::GetInstance())
        hud->ShowPauseButton(!step.command.flag);
    return true;
}

// Results

bool IgnoreXpMeta(const Step& step)
{
    // RunResults needs no run, so the command also works before one starts. The value is
    // overwritten each time: a later command with the flag false takes it back.
    RunResults::GetInstance().keepsXp = step.command.flag;
    return true;
}

bool IgnoreResultsAd(const Step& step)
{
    RunResults::GetInstance().isAdSkipped = step.command.flag;
    return true;
}

// Returns false until the results screen is there, and so holds the sequence.
bool SetResultsAction(const Step& step)
{
    ResultsControl* results = ResultsControl::GetInstance();
    if (!results || !Screens().IsOpenOrPending(CanvasResults))
    {
        // This branch is reached in every frame of the wait, so only the first one logs.
        if (step.isFirstFrame)
            Log("Canvas Results screen should be opened in order to use this command!");
        return false;
    }
    if (step.command.resultsAction == DefAppCommand::ResultsAction::WaitNextStep)
        return results->TakeFinishedStep();
    if (step.command.resultsAction == DefAppCommand::ResultsAction::Continue)
        results->Continue();
    else
        results->StopAdvancing();
    return true;
}

// Missions

bool PauseMissionRecap(const Step& step)
{
    if (MissionControl* missions = MissionControl::GetInstance())
        missions->PauseRecap(step.command.flag);
    return true;
}

bool ForceMission(const Step& step)
{
    if (MissionControl* missions = MissionControl::GetInstance())
        missions->ForceMission(step.command.missionSlot, step.command.mission.Get());
    return true;
}

constexpr auto Lasting = RegisterCommand::Kind::Lasting; // the sequence itself undoes it at the end
// Lasting commands that change a setting come in pairs. If the player skips between
// HidePauseButton with true and the one with false, the second still runs and the button comes
// back; as Shown, it would be left out and the button would stay hidden.
const RegisterCommand commands[] = {
    {Type::StartRun, StartRun},
    {Type::EndRun, EndRun},
    {Type::QueueWave, QueueWave},
    {Type::ResetWaves, ResetWaves},
    {Type::SetHeroShootMode, SetHeroShootMode, Lasting},
    {Type::SetHeroVelocity, SetHeroVelocity},
    {Type::ForceUpgrades, ForceUpgrades},
    {Type::IgnoreKudos, IgnoreKudos, Lasting},
    {Type::MessageSequence, ShowMessageSequence},
    {Type::SetReviveFree, SetReviveFree, Lasting},
    {Type::HidePauseButton, HidePauseButton, Lasting},
    {Type::IgnoreXpMeta, IgnoreXpMeta, Lasting},
    {Type::IgnoreResultsAd, IgnoreResultsAd, Lasting},
    {Type::SetResultsAction, SetResultsAction},
    {Type::PauseMissionRecap, PauseMissionRecap, Lasting},
    {Type::ForceMission, ForceMission, Lasting},
};
}
}
