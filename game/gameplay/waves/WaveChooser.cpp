/*
 * Decides what to queue when the director asks for a wave, and returns without queueing when
 * nothing fits, so that a later step asks again. QueueNext goes to one of three plans: the ride,
 * the game mode or the laboratory. The laboratory's plan is a chain of attempts by rank, where
 * true from one of them means that the later ones must not run in this step. Countdowns measured
 * in waves bring wow moments, power-ups and selections; they are set in Begin and lowered as waves
 * are chosen or begin.
 */
#include "game/gameplay/waves/WaveChooser.h"

#include "game/defs/DefGameMode.h"
#include "game/defs/GameProperties.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/EndlessRotation.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

namespace Tavrel
{
// The director resets its laboratory and the difficulty before this call, because the countdowns
// depend on the difficulty step and the bags on the laboratory.
void WaveChooser::Begin()
{
    isFirst = true;
    isCinematicPlayed = isPreBossStarted = isMinibossDone = false;
    const DefLab* lab = director.GetLab();
    minibossPercent =
        lab ? Random::GetGlobal().NextBetween(lab->minibossKudosPercentMin, lab->minibossKudosPercentMax) : 100;
    untilSelection = WavesBetweenSelections;
    DrawCountdowns();
    BuildBags();
}

void WaveChooser::DrawCountdowns()
{
    const DifficultyStep* step = director.GetDifficulty().GetStep();
    untilWowMoment = step ? step->wowMoment.Pick() : -1;
    untilPowerup = step ? step->powerup.Pick() : -1;
}

void WaveChooser::BuildBags()
{
    // Only game modes weight their sections; a laboratory's families all get the same weight.
    if (const DefGameMode* gameMode = world.GetGameMode())
        bags.Build(gameMode->waves.sections, true);
    else
        bags.Build(director.GetLab() ? director.GetLab()->waveSections : std::vector<DefLabWaveSection>(), false);
}

const DefWave* WaveChooser::DrawWave(const DefWaveFamily& family)
{
    return bags.DrawWave(family, director.GetDifficulty().GetTier());
}

WaveChooser::Exclusions WaveChooser::FindExclusions() const
{
    Exclusions found;
    for (const auto& entity : world.GetEntities())
        if (const DefEntity* definition = entity->GetDefinition())
        {
            found.boss |= definition->world.excludesBoss;
            found.miniboss |= definition->world.excludesMiniboss;
            found.wowMoment |= definition->world.excludesWowMoment;
        }
    return found;
}

void WaveChooser::QueueNext()
{
    if (director.GetWowMoment())
        QueueForRide();
    else if (world.GetGameMode())
        QueueForGameMode();
    else if (director.GetLab())
        QueueForLab();
}

// Game modes: start waves, then either their own list once, or endless families

void WaveChooser::QueueForGameMode()
{
    if (!director.IsIdle())
        return;
    const DefGameMode& gameMode = *world.GetGameMode();
    const GameModeWaves& waves = gameMode.waves;
    const bool isBoss = gameMode.IsChallenge() && gameMode.showsBossHealth;
    // The first call queues everything that is fixed, start waves in front, and later calls skip
    // this block.
    if (std::exchange(isFirst, false))
    {
        for (const DefRef<DefWave>& wave : waves.startWaves)
            director.Queue({.wave = wave, .kind = waves.startWavesType});
        for (const DefRef<DefWave>& wave : waves.waves)
            director.Queue({.wave = wave, .kind = waves.wavesType, .isBoss = isBoss});
    }
    // A fixed list is not followed by random waves. Without one, the draw waits until the director
    // is idle again.
    if (!waves.waves.empty() || !director.IsIdle())
        return;
    const std::optional<WavesType> section = bags.DrawSection({});
    const DefWaveFamily* family = section ? bags.DrawFamily(*section) : nullptr;
    if (const DefWave* wave = family ? DrawWave(*family) : nullptr)
        director.Queue({.wave = wave, .kind = section, .isBoss = isBoss});
}

void WaveChooser::QueueForRide()
{
    if (!director.IsIdle() || FindExclusions().wowMoment)
        return;
    const DefWaveFamily* family = director.GetRide().DrawFamily();
    if (const DefWave* wave = family ? DrawWave(*family) : nullptr)
        director.Queue({.wave = wave});
}

// A laboratory

void WaveChooser::QueueForLab()
{
    // The follow-up is tried before the idle test, because it may queue its wave while another is
    // still playing.
    if (director.IsBossFight() || QueueFollowUp(world.GetPowerups().GetActive()) || !director.IsIdle())
        return;
    const Exclusions exclusions = FindExclusions();
    const bool isEndless = world.GetKind() == RunKind::Endless;
    // In endless runs the upgrades come before the special waves, in the others the story comes
    // before the upgrades. Each pair stops at the first that succeeds.
    if (isEndless ? QueueUpgrades() || director.GetEndless().QueueSpecial(exclusions.boss)
                  : QueueForStory(exclusions) || QueueUpgrades())
        return;
    if (!QueueWowMoment(exclusions))
        QueueRegular(exclusions);
}

// Some power-ups end with their own wave, which interrupts others, and a short rest.
bool WaveChooser::QueueFollowUp(const DefPowerup* powerup)
{
    RunPowerups& powerups = world.GetPowerups();
    using Phase = RunPowerups::WavePhase;
    if (!powerup || !powerup->waveFamilyAfter || powerups.GetTime() < powerup->timeWaveFamilyAfter)
        return false;
    // The phases go from During to After to Done, one change per call. The phase changes even if
    // no wave was found, so that a family without one does not hold up the run.
    if (powerups.wavePhase == Phase::During)
    {
        powerups.wavePhase = Phase::After;
        if (const DefWave* wave = DrawWave(*powerup->waveFamilyAfter))
            director.Queue({.wave = wave});
        return true;
    }
    if (powerups.wavePhase == Phase::After && director.IsIdle())
    {
        powerups.wavePhase = Phase::Done;
        director.HoldFor(powerup->timeAfterFinish);
        return true;
    }
    // True while the follow-up wave is still playing, which keeps the rest of the plan from
    // queueing behind it.
    return powerups.wavePhase == Phase::After;
}

bool WaveChooser::QueueForStory(const Exclusions& exclusions)
{
    const DefLab& lab = *director.GetLab();
    const RunScore& score = world.GetScore();
    if (lab.cinematicWave && !isCinematicPlayed && score.GetLabProgress() >= lab.cinematicWaveKudosPercent)
    {
        isCinematicPlayed = true;
        director.Queue({.wave = lab.cinematicWave, .kind = WavesType::Cinematic});
        return true;
    }
    // The boss needs enough points and a miniboss that has had his turn, and waits for entities
    // that exclude him.
    if (score.GetPoints() < lab.bossKudos || !isMinibossDone || exclusions.boss || !lab.bossWave)
        return false;
    if (RunPowerups& powerups = world.GetPowerups(); powerups.GetActive())
    {
        // He fights without one. Its time may stand still between fights, which would keep the boss away for long.
        powerups.End();
        return true;
    }
    // The first time this brings the wave before the boss, the next time the boss himself. Without
    // such a wave he comes at once.
    if (lab.preBossWave && !std::exchange(isPreBossStarted, true))
    {
        GameSoundManager::GetInstance()->PlayMusicDef(lab.preBossMusic.Get());
        director.Queue({.wave = lab.preBossWave, .kind = WavesType::Preboss, .isPreBoss = true});
    }
    else
        director.Queue({.wave = lab.bossWave, .kind = WavesType::Shoot, .isBoss = true});
    return true;
}

bool WaveChooser::QueueUpgrades()
{
    const DefUpgradesList& upgrades = GetDefs<DefUpgrade>();
    JetpackHero* hero = world.GetHeroController();
    if (!upgrades.isEnabled || !upgrades.wave || !hero || !hero->GetUpgrades().IsDue())
        return false;
    director.Queue({.wave = upgrades.wave, .kind = WavesType::Coins});
    return true;
}

bool WaveChooser::QueueWowMoment(const Exclusions& exclusions)
{
    const DifficultyStep* step = director.GetDifficulty().GetStep();
    const DefRef<DefWave>& wave = GetDefs<DefLab>().wowMomentWave;
    // The counter has to be exactly 0, since -1 stands for never. If something else is in the way,
    // it stays at 0 and the moment comes as soon as it can.
    if (!wave || untilWowMoment != 0 || !step || !step->wowMoment.isEnabled || exclusions.wowMoment ||
        world.GetPowerups().GetActive() || !director.GetRide().HasAny())
        return false;
    untilWowMoment = step->wowMoment.Pick();
    director.Queue({.wave = wave, .kind = WavesType::Coins, .opensWowMoment = true});
    return true;
}

// A power-up with its own family skips the draw and leaves the section empty. Otherwise a miniboss
// that is due comes first, then a random section among those the power-up allows; an empty list
// allows all.
void WaveChooser::QueueRegular(const Exclusions& exclusions)
{
    const DefPowerup* powerup = world.GetPowerups().GetActive();
    const std::vector<WavesType> allowed = powerup ? powerup->sectionTypes : std::vector<WavesType>();
    const auto isAllowed = [&](WavesType type)
    { return allowed.empty() || std::find(allowed.begin(), allowed.end(), type) != allowed.end(); };

    std::optional<WavesType> section;
    const DefWaveFamily* family = powerup ? powerup->waveFamily.Get() : nullptr;
    const bool isMinibossDue = !family && !isMinibossDone && world.GetKind() != RunKind::Endless &&
                               world.GetScore().GetLabProgress() >= minibossPercent && !exclusions.miniboss;
    if (isMinibossDue && isAllowed(WavesType::Miniboss))
    {
        isMinibossDone = true; // also if the laboratory has none
        family = bags.DrawFamily(WavesType::Miniboss);
        section = WavesType::Miniboss;
    }
    // Also reached when a miniboss was due but the laboratory has none, so that the turn is not
    // lost.
    if (!family)
    {
        std::vector<WavesType> excluded;
        const bool isOpening = std::exchange(isFirst, false); // there are coins already
        for (const WavesType type : {WavesType::Dodge, WavesType::Shoot, WavesType::Coins})
            if (!isAllowed(type) || (isOpening && type == WavesType::Coins))
                excluded.push_back(type);
        section = bags.DrawSection(excluded);
        family = section ? bags.DrawFamily(*section) : nullptr;
    }
    // The selection comes after the draw because it replaces only shooting sections. This call
    // also lowers its counter, so it must run once for each regular wave.
    if (!family || QueuePowerupSelection(section))
        return;
    if (const DefWave* wave = DrawWave(*family))
        director.Queue({.wave = wave, .kind = section});
}

// Replaces a fight now and then by a choice of power-ups to fly through, if the game is set up that way.
bool WaveChooser::QueuePowerupSelection(std::optional<WavesType> section)
{
    const DefPowerup* powerup = world.GetPowerups().GetActive();
    const DefRef<DefWave>& wave = GetDefs<DefLab>().powerupSelectionWave;
    const bool isDue = section == WavesType::Shoot && untilSelection == 0 && wave && !powerup &&
                       GameProperties::Get().powerupSelectionMode == PowerupSelectionMode::InGame;
    if (!isDue)
    {
        // Starting from 2, two regular waves lower it to 1 and 0, and the next shooting section
        // gives way. Other sections that come in between leave it at 0.
        if (untilSelection > 0 && (!powerup || powerup->countsAsCompletedWaves))
            --untilSelection;
        return false;
    }
    untilSelection = WavesBetweenSelections;
    director.Queue({.wave = wave, .kind = WavesType::Coins});
    return true;
}

void WaveChooser::OnWaveBegins(const WaveInstance& wave)
{
    const DefPowerup* powerup = world.GetPowerups().GetActive();
    // Waves of game modes, boss fights and rides leave the countdowns alone, as do power-ups whose
    // waves do not count.
    if (!director.GetLab() || world.GetGameMode() || director.IsBossFight() || director.GetWowMoment() ||
        (powerup && !powerup->countsAsCompletedWaves))
        return;
    // Subtracts 1 above zero and nothing otherwise, so 0 keeps waiting and -1 stays never.
    untilWowMoment -= untilWowMoment > 0;
    director.GetEndless().CountDownToSpecial();

    const DifficultyStep* step = director.GetDifficulty().GetStep();
    const bool isUsual = !wave.opensWowMoment && !wave.isPreBoss && wave.kind != WavesType::Miniboss &&
                         (world.GetKind() == RunKind::Endless || world.GetScore().GetLabProgress() < 100);
    if (!isUsual || !step || !step->powerup.isEnabled || !world.GetPowerups().HasCandidate() ||
        GameProperties::Get().powerupSelectionMode == PowerupSelectionMode::InGame)
        return;
    // A countdown of 2 passes over two waves and acts on the third. With a power-up active it
    // waits at 0.
    if (untilPowerup > 0)
        --untilPowerup;
    else if (untilPowerup == 0 && !powerup)
    {
        untilPowerup = step->powerup.Pick();
        if (const DefEntity* pickup = GetDefs<DefLab>().powerupEntity.Get())
            world.Spawn(pickup, EntityKind::Run, {world.GetView().GetRightEdge() + pickup->sprite.bboxSize.x, 0});
    }
}
}
