#pragma once

#include "game/defs/DefGameMode.h"
#include "game/defs/DefRef.h"
#include "game/gameplay/world/EntityLists.h"
#include "game/gameplay/world/Loadout.h"
#include "game/gameplay/world/Motion.h"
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

// Why a run has ended, for statistics.
enum class FinishReason
{
    HeroDie,
    TimeUp,
    LastWaveFinished,
    MaxScoreReached,
    Action
};

// Everything that exists during a run. One world serves all runs. It owns the entities, and one object for each other
// subject of a run, and updates them in a fixed order. Main thread.
class GameplayWorld
{
public:
    GameplayWorld();
    ~GameplayWorld();
    GameplayWorld(const GameplayWorld&) = delete;
    GameplayWorld& operator=(const GameplayWorld&) = delete;

    // A run
    void StartRun(const RunRequest& request, const Loadout& loadout); // starts afresh
    void Clear();                                                     // removes everything
    void Update(float seconds);                                       // one frame, as whole steps
    void Render();
    void Finish(RunOutcome outcome, FinishReason reason); // the first call counts

    const Loadout& GetLoadout() const { return loadout; }
    const DefLab* GetLab() const;
    const DefGameMode* GetGameMode() const { return request.gameMode; }
    RunKind GetKind() const { return request.kind; }
    bool IsInLab() const { return request.IsInLab(); }
    bool IsStoryRun() const { return request.IsStoryRun(); }
    RunOutcome GetOutcome() const { return outcome; }
    FinishReason GetFinishReason() const { return finishReason; }
    float GetRunTime() const { return runTime; }   // seconds for the rules: without intro and deaths
    float GetPlayTime() const { return playTime; } // seconds that the hero was in play
    double GetTime() const { return time; }        // seconds that the world has moved, over all runs
    bool recordsBehaviors = false;                 // tasks remember the triggers they have fired, for LogTasks

    void SetPaused(bool isWanted) { isPaused = isWanted; } // by the player
    bool IsPaused() const { return isPaused; }
    bool IsFrozen() const;     // by a choice, or a screen effect that stops time
    bool isHeroHidden = false; // he and his ride, while the display shows a large one in front of them

    // Called by the game mode's entities
    void ReleaseHero() { isHeroReleased = true; }        // the intro is over
    void StartGameModeLogic() { isLogicStarted = true; } // time counts and waves come
    void CompleteGameMode() { isGameModeComplete = true; }
    bool IsHeroReleased() const { return isHeroReleased; }
    bool IsLogicStarted() const { return isLogicStarted; }
    bool IsGameModeComplete() const { return isGameModeComplete; }
    float extraTime = 0; // seconds added to the game mode's

    // Entities, oldest first. New ones are updated from the next step on.
    GameEntity* Spawn(const DefEntity* definition, EntityKind kind); // null for none
    GameEntity* Spawn(const DefEntity* definition, EntityKind kind, Vector2 position);
    GameEntity* Find(int serial) const; // null once it is gone
    std::span<const std::unique_ptr<GameEntity>> GetEntities() const { return entities; }
    std::span<GameEntity* const> GetEntitiesWithTag(const DefEntityTag* tag); // alive; null: with any tag
    EntityLists& GetLists() { return lists; }
    GameEntity* GetHero() const { return hero; } // null before he exists
    JetpackHero* GetHeroController() const;      // null before he exists
    void SendCustomEvent(const DefCustomEvent& event, GameEntity& sender, EventAudience audience);
    void BreakWall(); // the hero breaks out at the start; notifies all entities
    // Kills everybody except bosses, the hero and his helpers.
    void ClearEntities(std::span<const DefRef<DefEntityTag>> kept, const GameEntity* keptEntity);

    // Figures that the world draws and owns until they are removed.
    WorldSprite* AddSprite(const DefSprite& definition);
    void RemoveSprite(WorldSprite*& sprite); // may be null, and is null afterwards
    // The same, but the figure moves on for that many seconds, and then shrinks to nothing.
    void ShrinkSprite(WorldSprite*& sprite, float delay);

    // The subjects of a run
    WorldView& GetView() { return view; }
    const WorldView& GetView() const { return view; }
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
    void PlaySurroundings();
    void RemoveDeadEntities();
    void EnsureHero();
    void UpdateSprites(bool first, float seconds);
    void ShrinkSprites(float seconds);
    void NoteMotion(int steps);
    SpineView MakeSpineView() const;

    WorldView view;
    RunClock clock;
    Motion viewMotion;
    Vector2 shake; // after the last step
    Vector2 formerShake;
    std::vector<std::unique_ptr<WorldSprite>> sprites;
    std::vector<WorldSprite*> drawOrder; // kept for its memory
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

    RunRequest request;
    Loadout loadout;
    int surroundings = 0; // the sound of the place
    const DefSoundCue* surroundingsCue = nullptr;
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
