#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefWave.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/RandomBag.h"

#include <list>

namespace Tavrel
{
class GameEntity;
class GameplayWorld;

// A wave that waits or is played.
struct WaveInstance
{
    DefRef<DefWave> wave;
    std::optional<WavesType> kind; // none for waves that come with something else
    bool isBoss = false;
    bool isPreBoss = false;
    bool isPowerupSelection = false;
    bool opensWowMoment = false;

    // While it is played
    std::vector<WaveElement> elements;          // that are still to come
    std::vector<WaveCustomVisualElement> drawn; // likewise
    std::vector<int> spawned;                   // serials
    bool isFinished = false;
};

// Decides what the player meets: one wave after the other, harder from time to time, a mini boss on the way, the boss
// in the end. The hero, the display and the scenery ask it what goes on.
class WaveDirector
{
public:
    explicit WaveDirector(GameplayWorld& world);
    ~WaveDirector();

    void SetLab(const DefLab* newLab); // begins it anew
    void Update(float seconds);        // once a step
    void StartMusic();                 // of the laboratory, the ride or the game mode

    const DefLab* GetLab() const { return lab.Get(); } // null in game modes

    // What goes on
    const WaveInstance* GetCurrent() const { return current.get(); } // null between two waves
    std::optional<WavesType> GetCurrentKind() const { return current ? current->kind : std::nullopt; }
    bool HasQueuedWaves() const { return !queue.empty(); }
    bool IsFight() const; // there is something to shoot at
    bool IsBossFight() const;
    bool IsMinibossWave() const { return GetCurrentKind() == WavesType::Miniboss; }
    bool IsBossDue() const;         // the points suffice
    bool IsShootingIgnored() const; // in the first moments of some waves
    bool HasTargetsAhead() const;
    GameEntity* GetBoss() const; // null when there is none
    int GetCompletedWaves() const { return completedWaves; }
    int GetTier() const; // of difficulty, 0 to 4
    const DifficultyControl& GetDifficulty() const;
    const DifficultyStep* GetDifficultyStep() const;           // null before the first one
    int GetReviveReduction() const { return reviveReduction; } // percent that enemies are weaker after a revive

    // What others change
    void QueueWave(const DefWave& wave, std::optional<WavesType> kind, bool replacesOthers);
    void AbortWave();                               // and all that wait
    void HoldFor(float seconds) { hold = seconds; } // before the next wave is chosen
    void Track(const GameEntity& entity);           // the wave lasts as long as it lives
    void SpawnCoins(const DefCoinPattern& pattern, Vector2 position, bool belongsToWave);
    void OnHeroDied();
    void OnHeroRevived();
    void OnPowerupChanged(const DefPowerup* ended, const DefPowerup* started);

    // Rides
    const DefWowMoment* GetWowMoment() const { return wowMoment.Get(); } // null for none
    void StartWowMoment(const DefWowMoment* moment);                     // none: one that the player owns
    void HurtWowMoment(float seconds);                                   // takes time off it
    float GetWowMomentTimeLeft() const;

    // Endless and boss rush
    int GetHitsLeft() const { return hitsLeft; }
    bool TakeHit(); // of a boss rush; false with the last one
    int GetDefeatedBosses() const { return defeatedBosses; }

    void SaveBags(); // so that the next run goes on with what wasn't drawn yet

private:
    GameplayWorld& world;
    DefRef<DefLab> lab;
    std::list<std::unique_ptr<WaveInstance>> queue;
    std::unique_ptr<WaveInstance> current;
    float waveTime = 0;
    float hold = 0;
    int completedWaves = 0;
    int reviveReduction = 0;
    DefRef<DefWowMoment> wowMoment;
    float wowMomentTime = 0;
    int hitsLeft = 0;
    int defeatedBosses = 0;
    std::vector<int> tracked; // serials of enemies that hold the wave
    int boss = 0;             // its serial
};
}
