/*
 * Turns the progress of a run into a tier by way of the content's difficulty steps. The target is
 * looked up again after each wave, and a new tier comes in through a short transition in which new
 * and old waves take turns. Endless runs and game modes bypass the transition: the former take
 * their tier from the rotation, the latter from the run time. A revival sets a reduction that
 * falls again wave by wave.
 */
#include "game/gameplay/waves/WaveDifficulty.h"

#include "game/defs/DefGameMode.h"
#include "game/gameplay/waves/EndlessRotation.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunScore.h"

namespace Tavrel
{
namespace
{
// Each time is the length of its tier, not a moment in the run. With 30 and 60, 40 seconds give
// tier 1 and 95 give tier 2; a length of zero or less ends the list.
int GetTierAt(float time, const DefGameMode& gameMode)
{
    int tier = 0;
    for (const float duration : gameMode.waves.tierTimes)
    {
        if (duration <= 0 || time < duration)
            break;
        time -= duration;
        ++tier;
    }
    return tier;
}
}

void WaveDifficulty::Begin()
{
    nextTier.reset();
    reviveReduction = reviveReductionStep = wavesBeyondLimit = 0;
    tier = GetTargetTier();
}

void WaveDifficulty::OnWaveEnds(bool hasCounted)
{
    constexpr int WavesOfTransition = 2;
    if (nextTier && hasCounted && ++wavesInTransition >= WavesOfTransition)
    {
        tier = *nextTier;
        nextTier.reset();
    }
    if (const int target = GetTargetTier(); !nextTier && target != tier)
    {
        nextTier = target;
        wavesInTransition = 0;
    }
    wavesBeyondLimit += hasCounted && world.GetScore().GetLabProgress() >= GetSettings().enemiesMultiplierKudosPercent;
    reviveReduction = std::max(reviveReduction - reviveReductionStep, 0);
}

void WaveDifficulty::OnHeroRevived()
{
    director.GetEndless().ResetTier();
    if (director.IsBossFight() || director.IsMinibossWave())
        return;
    const DifficultyControl& settings = GetSettings();
    reviveReduction = settings.reviveDecreasePercent;
    // At least 1, so that the reduction reaches zero. 50 percent over 4 waves falls by 12 each
    // time: 38, 26, 14, 2, 0.
    if (settings.reviveDecreaseNumWaves != 0)
        reviveReductionStep = std::max(1, reviveReduction / settings.reviveDecreaseNumWaves);
    if (!nextTier && tier > 1)
        --tier;
}

int WaveDifficulty::GetTier() const
{
    if (world.GetKind() == RunKind::Endless)
        return director.GetEndless().GetTier();
    if (const DefGameMode* gameMode = world.GetGameMode())
        return GetTierAt(world.GetRunTime(), *gameMode);
    // The new tier starts at once: going from 1 to 2, counted waves are of tier 2, then 1, then 2
    // again as the transition ends.
    return nextTier && wavesInTransition % 2 == 0 ? *nextTier : tier;
}

int WaveDifficulty::GetTargetTier() const
{
    if (world.GetKind() == RunKind::Endless)
        return director.GetEndless().GetTier();
    const DifficultyStep* step = GetStep();
    return step ? step->tier : 0;
}

const DifficultyControl& WaveDifficulty::GetSettings() const
{
    const DefLabsList& labs = GetDefs<DefLab>();
    if (world.GetKind() == RunKind::Endless)
        return labs.difficultyEndless;
    // Enemies are stronger until the player has upgraded his jetpack as far as the laboratory requires.
    const DefLab* lab = director.GetLab();
    const Loadout& loadout = world.GetLoadout();
    const bool isReady = !lab || lab->IsEnough(loadout.GetJetpackIndex(), loadout.GetUpgrades());
    return isReady ? labs.difficultyMustLive : labs.difficultyMustDie;
}

const DifficultyStep* WaveDifficulty::GetStep() const
{
    const DifficultyControl& settings = GetSettings();
    // Compares addresses to find out which of the settings was chosen. Only this one wants both
    // waves and points; the others are content with either.
    const bool areBothNeeded = &settings == &GetDefs<DefLab>().difficultyMustLive;
    const DifficultyStep* reached = nullptr;
    for (const DifficultyStep& step : settings.steps)
    {
        const bool hasWaves = director.GetCompletedWaves() >= step.completedWaves;
        const bool hasPoints = world.GetScore().GetLabProgress() >= step.kudosPercent;
        if (areBothNeeded ? hasWaves && hasPoints : hasWaves || hasPoints)
            reached = &step;
    }
    return reached;
}
}
