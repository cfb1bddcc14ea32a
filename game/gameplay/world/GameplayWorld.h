#pragma once

#include "game/defs/DefGameMode.h"
#include "game/defs/DefRef.h"
#include "game/gameplay/world/EntityLists.h"
#include "game/gameplay/world/RunClock.h"
#include "game/gameplay/world/RunRequest.h"
#include "game/gameplay/world/WorldView.h"

#include <memory>
#include <span>
#include <vector>

namespace Tavrel
{
class DefCustomEvent;
class DefEntity;
class DefEntityTag;
class DefSprite;
class GameEntity;
class ItemSpawnerSet;
class JetpackHero;
class RunLoot;
class RunPowerups;
class RunScore;
class ScrollingBackground;
class WaveDirector;
class WorldEffects;
enum class EntityKind;
enum class EventAudience;
struct SpineView;
struct WorldSprite;

enum class RunOutcome
{
    Running,
    Won,
    TimeOut,
    GameOver
};

// Why a run has ended, for whoever keeps account.
enum class FinishReason
{
    HeroDie,
    TimeUp,
    LastWaveFinished,
    MaxScoreReached,
    Action
};

// Everything that exists while the player is in a run. One world serves all runs of a game, one after the other. It
// owns the entities; each subject of a run has a class of its own, which the world creates and moves in a fixed order.
// Main thread.
class GameplayWorld
{
public:
    GameplayWorld();
    ~GameplayWorld();
    GameplayWorld(const GameplayWorld&) = delete;
    GameplayWorld& operator=(const GameplayWorld&) = delete;

    // A run
    void StartRun(const RunRequest& request); // with nothing of the one before
    void Clear();                             // and nothing is left
    void Update(float seconds);               // one frame, in whole steps
    void Render();
    void Finish(RunOutcome outcome, FinishReason reason); // the first call counts

    const DefLab* GetLab() const;
    const DefGameMode* GetGameMode() const { return gameMode.Get(); }
    RunKind GetKind() const { return kind; }
    bool IsStoryRun() const { return !gameMode && kind == RunKind::Story; }
    RunOutcome GetOutcome() const { return outcome; }
    FinishReason GetFinishReason() const { return finishReason; }
    float GetRunTime() const { return runTime; }   // seconds that count for the run
    float GetPlayTime() const { return playTime; } // seconds since the hero came, while he was up
    double GetTime() const { return time; }        // seconds in which the world has moved
    int GetFrame() const { return frame; }
    bool recordsBehaviors = false; // their tasks remember what they have fired, for those who write the content

    void SetPaused(bool isIt) { isPaused = isIt; } // by the player
    bool IsPaused() const { return isPaused; }
    bool IsFrozen() const; // by an effect that holds everything still for a moment

    // What the game mode's own entities say
    void ReleaseHero() { isHeroReleased = true; }        // the intro is over
    void StartGameModeLogic() { isLogicStarted = true; } // time counts and waves come
    void CompleteGameMode() { isGameModeComplete = true; }
    bool IsHeroReleased() const { return isHeroReleased; }
    bool IsLogicStarted() const { return isLogicStarted; }
    bool IsGameModeComplete() const { return isGameModeComplete; }
    float extraTime = 0; // beyond the game mode's

    // Entities, in the order in which they came. What is spawned joins at once and moves from the next step on.
    GameEntity* Spawn(const DefEntity* definition, EntityKind kind); // null for none
    GameEntity* Spawn(const DefEntity* definition, EntityKind kind, Vector2 position);
    GameEntity* Find(int serial) const; // null once it is gone
    std::span<const std::unique_ptr<GameEntity>> GetEntities() const { return entities; }
    std::span<GameEntity* const> GetEntitiesWithTag(const DefEntityTag* tag); // alive; null: with any tag
    EntityLists& GetLists() { return lists; }
    GameEntity* GetHero() const { return hero; } // null before he is there
    JetpackHero* GetHeroController() const;      // likewise
    void SendCustomEvent(const DefCustomEvent& event, GameEntity& sender, EventAudience audience);
    void BreakWall(); // at the start, where the hero gets out; everybody hears of it
    void ClearEntities(std::span<const DefRef<DefEntityTag>> kept, const GameEntity* keptEntity); // never the hero

    // Figures that the world draws. They are its own until they are removed.
    WorldSprite* AddSprite(const DefSprite& definition);
    void RemoveSprite(WorldSprite*& sprite); // which may be none, and is none afterwards

    // The subjects of a run
    WorldView& GetView() { return view; }
    const WorldView& GetView() const { return view; }
    RunClock& GetClock() { return clock; }
    RunPowerups& GetPowerups() { return *powerups; }
    RunScore& GetScore() { return *score; }
    RunLoot& GetLoot() { return *loot; }
    WorldEffects& GetEffects() { return *effects; }
    WaveDirector& GetWaves() { return *waves; }
    const WaveDirector& GetWaves() const { return *waves; }
    ItemSpawnerSet& GetItemSpawners() { return *itemSpawners; }
    ScrollingBackground& GetBackground() { return *background; }

private:
    void Step(float seconds);
    void StepHero(float seconds);
    void StepEntities(float seconds);
    void StepRunTime(float seconds);
    void RemoveDeadEntities();
    void EnsureHero();
    void UpdateSprites(bool first, float seconds);
    SpineView MakeSpineView() const;

    WorldView view;
    RunClock clock;
    std::vector<std::unique_ptr<WorldSprite>> sprites;
    std::vector<WorldSprite*> drawOrder; // kept from frame to frame for its memory
    std::vector<std::unique_ptr<GameEntity>> entities;
    std::vector<std::unique_ptr<GameEntity>> dead; // empty between steps; kept for its memory
    GameEntity* hero = nullptr;

    EntityLists lists{entities};

    std::unique_ptr<WorldEffects> effects;
    std::unique_ptr<RunScore> score;
    std::unique_ptr<RunPowerups> powerups;
    std::unique_ptr<RunLoot> loot;
    std::unique_ptr<ScrollingBackground> background;
    std::unique_ptr<WaveDirector> waves;
    std::unique_ptr<ItemSpawnerSet> itemSpawners;

    DefRef<DefGameMode> gameMode;
    RunKind kind = RunKind::Story;
    RunOutcome outcome = RunOutcome::Running;
    FinishReason finishReason = FinishReason::HeroDie;
    float runTime = 0;
    float playTime = 0;
    double time = 0;
    int frame = 0;
    bool isPaused = false;
    bool isHeroReleased = false;
    bool isLogicStarted = false;
    bool isGameModeComplete = false;
};
}
