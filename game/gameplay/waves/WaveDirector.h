#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefWave.h"
#include "game/defs/DefWowMoment.h"
#include "game/gameplay/waves/WaveInstance.h"

#include <list>
#include <memory>

namespace Tavrel
{
class BossRush;
class EndlessRotation;
class GameEntity;
class GameplayWorld;
class Population;
class WaveChooser;
class WavePlayer;
class WavePoints;
class WowRide;

// Decides what the player meets: one wave after the other, harder from time to time, a mini boss on the way, the boss
// in the end. The hero, the display and the scenery ask it what goes on. It runs the present wave itself; each of the
// other subjects has a class of its own.
class WaveDirector
{
public:
    explicit WaveDirector(GameplayWorld& world);
    ~WaveDirector();

    void SetLab(const DefLab* newLab);    // begins it anew
    void ChangeLab(const DefLab* newLab); // an endless run goes on there
    void Update(float seconds);           // once a step
    void StartMusic(float position = 0);  // of the laboratory or the game mode
    static float PlayEndMusic();          // gives the seconds until its great moment

    const DefLab* GetLab() const { return lab.Get(); } // null in game modes

    // What goes on
    const WaveInstance* GetCurrent() const { return current.get(); } // null between two waves
    std::optional<WavesType> GetCurrentKind() const { return current ? current->kind : std::nullopt; }
    bool IsIdle() const { return !current && queue.empty(); }
    bool IsFight() const; // there is something to shoot at
    bool IsBossFight() const;
    bool IsMinibossWave() const { return GetCurrentKind() == WavesType::Miniboss; }
    bool IsPreBossWave() const { return current && current->isPreBoss; }
    bool IsBossDue() const;         // the points suffice
    bool IsShootingIgnored() const; // in the first moments of some waves
    bool HasTargetsAhead() const;
    bool HasLivingEnemies() const;  // of the present wave, or that hold it
    GameEntity* GetBoss() const;    // null when there is none
    int GetMinibossPercent() const; // of the way to the boss, where the mini boss waits
    int GetCompletedWaves() const { return completedWaves; }
    int GetTier() const; // of difficulty, 0 to 4
    const DifficultyControl& GetDifficulty() const;
    const DifficultyStep* GetDifficultyStep() const;           // null before the first one
    int GetReviveReduction() const { return reviveReduction; } // percent that enemies are weaker after a revive
    int GetWavesBeyondLimit() const
    {
        return wavesBeyondLimit;
    } // got through since the way was long enough for
      // DifficultyControl::enemiesMultiplierKudosPercent

    WavePoints& GetPoints() { return *points; }

    // What others change
    void QueueWave(const DefWave& wave, std::optional<WavesType> kind, bool replacesOthers);
    void Queue(WaveInstance wave);
    void ClearQueue() { queue.clear(); }
    void AbortWave();                                               // and all that wait
    void HoldFor(float seconds) { hold = seconds; }                 // before the next wave is chosen
    void Track(const GameEntity& entity);                           // the wave lasts as long as it lives
    void Adopt(const GameEntity& entity, const WaveInstance& wave); // that the wave has brought in
    void SpawnCoins(const DefCoinPattern& pattern, Vector2 position, bool belongsToWave);
    void OnHeroDied();
    void OnHeroRevived();
    void OnPowerupChanged(const DefPowerup* ended, const DefPowerup* started);

    // Rides
    const DefWowMoment* GetWowMoment() const;        // null for none
    void StartWowMoment(const DefWowMoment* moment); // none: one that the player owns
    void HurtWowMoment(float seconds);               // takes time off it
    float GetWowMomentTimeLeft() const;
    float GetWowMomentProgress() const;    // 0 to 1
    const DefWaveFamily* DrawRideFamily(); // null without a ride

    // Endless and boss rush
    EndlessRotation& GetEndless() const { return *endless; }
    const BossRush& GetBossRush() const { return *bossRush; }
    int GetHitsLeft() const;
    bool TakeHit(); // of a boss rush; false with the last one
    int GetDefeatedBosses() const;

    void SaveBags(); // so that the next run goes on with what wasn't drawn yet

private:
    void BeginWave();
    void PlayWave(float seconds, bool canGoOn);
    void EndWave();
    void LeaveWave(); // without what it brings
    bool IsFinishConditionMet() const;
    float GetTimeAfterCondition() const;
    void ChangeBackground(bool isForced);
    void UpdateTier(bool hasCounted);
    int GetTargetTier() const;

    GameplayWorld& world;
    DefRef<DefLab> lab;
    std::list<std::unique_ptr<WaveInstance>> queue;
    std::unique_ptr<WaveInstance> current;
    float hold = 0;
    int completedWaves = 0;
    std::vector<int> tracked; // serials of enemies that hold the wave
    int boss = 0;             // its serial
    bool isBossFight = false;
    int wavesSinceBackground = 0;
    int wavesOfBackground = 1;

    // Difficulty goes over to the next tier wave by wave.
    int tier = 0;
    std::optional<int> nextTier;
    int wavesInTransition = 0;
    int reviveReduction = 0;
    int reviveReductionStep = 0;
    int wavesBeyondLimit = 0;

    std::unique_ptr<WavePlayer> player;
    std::unique_ptr<WavePoints> points;
    std::unique_ptr<WaveChooser> chooser;
    std::unique_ptr<Population> population;
    std::unique_ptr<WowRide> ride;
    std::unique_ptr<EndlessRotation> endless;
    std::unique_ptr<BossRush> bossRush;
};
}
