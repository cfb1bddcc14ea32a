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
class WaveDifficulty;
class WavePlayer;
class WavePoints;
class WowRide;

// Decides what the player meets: wave after wave, with rising difficulty, a mini boss on the way and the boss at the
// end. Other code asks it about the current state. It runs the current wave itself and leaves the rest to the classes
// below.
class WaveDirector
{
public:
    explicit WaveDirector(GameplayWorld& world);
    ~WaveDirector();

    void SetLab(const DefLab* newLab);    // restarts everything
    void ChangeLab(const DefLab* newLab); // continues an endless run there
    void Update(float seconds);           // once per step
    void StartMusic();                    // the laboratory's or the game mode's
    void ContinueMusic();                 // after other music
    static float PlayEndMusic();          // returns the seconds until its climax

    const DefLab* GetLab() const { return lab.Get(); } // null in game modes

    // State
    const WaveInstance* GetCurrent() const { return current.get(); } // null between waves
    std::optional<WavesType> GetCurrentKind() const { return current ? current->kind : std::nullopt; }
    bool IsIdle() const { return !current && queue.empty(); }
    bool HasPlayedAll() const; // of a game mode's waves
    bool IsFight() const;      // there is something to shoot at, or will be in a moment
    bool IsBossFight() const;
    bool IsBossBeaten() const; // the last boss of a story run; he may still be falling apart
    bool IsMinibossWave() const { return GetCurrentKind() == WavesType::Miniboss; }
    bool IsPreBossWave() const { return current && current->isPreBoss; }
    bool IsBossDue() const;         // the player has enough points
    bool IsShootingIgnored() const; // in the first moments of some waves
    bool HasTargetsAhead() const;
    bool HasLivingEnemies() const;  // from the current wave, or keeping it from ending
    GameEntity* GetBoss() const;    // null if there is none
    bool HasBossBar() const;        // the display shows the boss's health, so he needs no bar of his own
    int GetMinibossPercent() const; // the part of the way to the boss after which the mini boss comes
    int GetCompletedWaves() const { return completedWaves; }

    const DefWowMoment* GetWowMoment() const; // the current ride; null for none

    // Its parts
    WavePoints& GetPoints() const { return *points; }
    WaveDifficulty& GetDifficulty() const { return *difficulty; }
    WowRide& GetRide() const { return *ride; }
    EndlessRotation& GetEndless() const { return *endless; }
    BossRush& GetBossRush() const { return *bossRush; }

    // Changes
    void QueueWave(const DefWave& wave, std::optional<WavesType> kind, bool replacesOthers);
    void Queue(WaveInstance wave);
    void AbortWave();                               // also clears the queue. A boss who is still there keeps his wave
    void HoldFor(float seconds) { hold = seconds; } // delays the next wave
    void Track(const GameEntity& entity);           // keeps the wave from ending while it lives
    void Adopt(const GameEntity& entity, const WaveInstance& wave); // spawned by the wave
    void SpawnCoins(const DefCoinPattern& pattern, Vector2 position, bool belongsToWave);
    void ChangeBackground(bool isForced); // otherwise only for a ride, a boss, or after enough waves
    void OnPowerupChanged(const DefPowerup* ended, const DefPowerup* started);

private:
    void BeginWave();
    void PlayWave(float seconds, bool canGoOn);
    void EndWave();
    void LeaveWave(); // without rewards
    bool IsFinishConditionMet() const;
    bool HasLivingTargets() const;
    float GetTimeAfterCondition() const;
    const DefMusicTrack* GetMusic() const;

    GameplayWorld& world;
    DefRef<DefLab> lab;
    std::list<std::unique_ptr<WaveInstance>> queue;
    std::unique_ptr<WaveInstance> current;
    float hold = 0;
    int completedWaves = 0;
    std::vector<int> tracked; // serials of enemies that keep the wave from ending
    int boss = 0;             // its serial
    bool isBossFight = false;
    bool wasFight = false; // during the wave before
    int wavesSinceBackground = 0;
    int wavesOfBackground = 1;

    std::unique_ptr<WavePlayer> player;
    std::unique_ptr<WavePoints> points;
    std::unique_ptr<WaveDifficulty> difficulty;
    std::unique_ptr<WaveChooser> chooser;
    std::unique_ptr<Population> population;
    std::unique_ptr<WowRide> ride;
    std::unique_ptr<EndlessRotation> endless;
    std::unique_ptr<BossRush> bossRush;
};
}
