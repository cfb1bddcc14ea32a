#pragma once

#include "game/gameplay/world/RunControl.h"

namespace Tavrel
{
class GameplayWorld;
class PlayerProfile;
struct RunResults;
enum class EarnReason;

// Settles a run that is over: works out what it has brought (see RunResults), gives it to the player's profile, and
// tells the missions. Once for each run.
class RunSettlement
{
public:
    using EndReason = DefAppCommand::EndReason;

    RunSettlement(GameplayWorld& world, const RunRequest& request, EndReason reason);
    void Settle(); // whoever quits gets nothing

private:
    void TellMissions() const;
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
