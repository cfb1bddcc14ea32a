#pragma once

#include "engine/core/Singleton.h"
#include "game/defs/DefAppCommand.h"
#include "game/gameplay/world/RunRequest.h"

namespace Tavrel
{
// Interfaces for scripts and runs to reach parts of the game that don't always exist. GetInstance of a class below
// returns the object while there is one.

// Scripts, for the run's entities
class ScriptControl : public OptionalSingleton<ScriptControl>
{
public:
    virtual void StartScript(const DefSeqTrigger& trigger) = 0; // if its conditions hold, and no other one runs
    virtual void ResumeScript() = 0;                            // continues a script that waits for an event of the run

protected:
    ~ScriptControl() = default;
};

// The GameplayController, for scripts and screens.
class RunControl : public OptionalSingleton<RunControl>
{
public:
    virtual void StartRun(const RunRequest& request) = 0;
    virtual bool IsStarting() const = 0;
    virtual bool IsRunning() const = 0;

    // While it runs
    virtual void End(DefAppCommand::EndReason reason) = 0;
    virtual void QueueWave(const DefWave& wave, WavesType section, bool replacesOthers) = 0;
    virtual void ResetWaves() = 0;
    virtual void SetKudosIgnored(bool areIgnored) = 0;
    virtual void SetShootMode(DefAppCommand::ShootMode mode) = 0;
    virtual void SetHeroVelocity(float velocity) = 0;
    virtual void ForceUpgrades(const std::array<DefRef<DefUpgrade>, 3>& upgrades) = 0; // at the next choice

protected:
    ~RunControl() = default;
};

// The screen of a run
class HudControl : public OptionalSingleton<HudControl>
{
public:
    // For scripts
    virtual void ShowMessage(const AsciiString& text, bool hasCounter, int counterEnd) = 0;
    virtual void AddMessageProgress(int amount) = 0; // increases the message's counter
    virtual void HideMessage() = 0;
    virtual void ShowPauseButton(bool isShown) = 0;
    virtual void SetReviveFree(bool isFree) = 0;
    virtual void ShowEffect(const AsciiString& /*trigger*/) {} // for effects of the world that include the display

    // For the run
    virtual void ShowStart() = 0;     // the hero has started
    virtual void ShowEnd() = 0;       // the hero takes off for good
    virtual void Blink() = 0;         // before a wave
    virtual void StartRoulette() = 0; // a power-up was drawn
    virtual void AskForPowerup() = 0; // one of RunPowerups::GetChoices
    virtual void AskForUpgrade() = 0; // one of HeroUpgrades::GetChoice
    virtual void ShowDialogue(const DefDialogue&) {}
    virtual bool IsDialogueShown() const { return false; }
    virtual bool HasPanel() const { return false; } // true while it shows buttons that the player has to answer

protected:
    ~HudControl() = default;
};

// The results screen
class ResultsControl : public OptionalSingleton<ResultsControl>
{
public:
    virtual void Continue() = 0;
    virtual void StopAdvancing() = 0;    // wait after each step
    virtual bool TakeFinishedStep() = 0; // true once after each step

protected:
    ~ResultsControl() = default;
};

// The missions and their panel
class MissionControl : public OptionalSingleton<MissionControl>
{
public:
    virtual void PauseRecap(bool isPaused) = 0;
    virtual void ForceMission(int slot, const DefMission* mission) = 0;

protected:
    ~MissionControl() = default;
};
}
