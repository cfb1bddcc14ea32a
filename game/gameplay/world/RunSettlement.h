#pragma once

#include "game/gameplay/world/RunControl.h"

namespace Tavrel
{
class GameplayWorld;
class PlayerProfile;
struct RunResults;
enum class EarnReason;

// Settles a finished run, once: works out its RunResults, adds them to the player's profile, and updates the missions.
class RunSettlement
{
public:
    using EndReason = DefAppCommand::EndReason;

    RunSettlement(GameplayWorld& world, const RunRequest& request, EndReason reason);
    void Settle(); // quitting earns nothing

private:
    void AddTally() const;
    void ReportToMissions() const;
    void ComputeLabRun();
    void UnlockNextLab();
    void ComputeEndlessRun();
    void ComputeGameModeRun(const DefGameMode& gameMode);
    void ComputeArcadeRewards(const DefGameMode& gameMode);
    void AwardMedals(const DefGameMode& gameMode);
    void ComputeBossRush();
    void GiveMaterials(EarnReason earned) const;
    void GiveCurrencies(EarnReason earned);

    GameplayWorld& world;
    const RunRequest& request;
    const bool isWon;
    const bool isQuit;
    PlayerProfile& profile;
    RunResults& results;
};
}
