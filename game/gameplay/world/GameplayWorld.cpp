/*
 * Owns what exists in a run and moves it in fixed steps. Update() turns the time of a frame into
 * steps, and Step() updates waves, hero, entities, view, background and effects in a set order,
 * where later parts see what earlier ones did. Removed entities stay in the vector until the next
 * step begins. Entities can spawn others while they are updated or destroyed, so the vector may
 * grow during a loop. Render() draws between steps, by carrying the last motion on for part of a
 * step.
 */
#include "game/gameplay/world/GameplayWorld.h"

#include "engine/core/Log.h"
#include "engine/render/IRenderer.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefTag.h"
#include "game/defs/DefTaskSettings.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/skeleton/SpineBatch.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/ItemSpawnerSet.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/RunLoot.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"
#include "game/gameplay/world/WorldSprite.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float ShrinkTime = 0.15f; // seconds

bool HasTag(const DefEntity& entity, const DefEntityTag& tag)
{
    return std::find(entity.entityTags.begin(), entity.entityTags.end(), &tag) != entity.entityTags.end();
}
}

GameplayWorld::GameplayWorld()
    : view(*this), effects(std::make_unique<WorldEffects>(*this)), score(std::make_unique<RunScore>(*this)),
      powerups(std::make_unique<RunPowerups>(*this)), loot(std::make_unique<RunLoot>(*this)),
      background(std::make_unique<ScrollingBackground>(*this)), waves(std::make_unique<WaveDirector>(*this)),
      itemSpawners(std::make_unique<ItemSpawnerSet>(*this))
{
}

// Clears while the parts that dying entities may use still exist.
GameplayWorld::~GameplayWorld() { Clear(); }

// A run

void GameplayWorld::Clear()
{
    // The pointers go first, so that nothing finds an entity that is being destroyed.
    hero = nullptr;
    lists.Clear();
    // Swapping leaves an empty vector before the entities are destroyed, so one spawned by a
    // destructor goes into an intact vector and is destroyed in the next round.
    while (!entities.empty()) // a dying entity may spawn others
        std::vector<std::unique_ptr<GameEntity>>().swap(entities);
    effects->Clear();
    background->Clear();
    sprites.clear(); // some may still be shrinking
}

void GameplayWorld::StartRun(const RunRequest& newRequest, const Loadout& brought)
{
    Clear();
    request = newRequest;
    loadout = brought;
    loadout.LimitTo(request);
    outcome = RunOutcome::Running;
    runTime = playTime = extraTime = 0;
    isPaused = isHeroHidden = isHeroReleased = isLogicStarted = isGameModeComplete = false;
    clock.Reset();
    view.Reset();
    score->Reset();
    powerups->Reset();
    loot->Reset();
    const DefGameMode* gameMode = GetGameMode();
    waves->SetLab(gameMode ? nullptr : request.lab);
    EnsureHero();
    // Without a start entity, the logic has to start here: in a game mode StepRunTime() leaves
    // runTime at 0 until isLogicStarted is set.
    if (gameMode && !Spawn(gameMode->startEntity.Get(), EntityKind::Run))
    {
        ReleaseHero(); // there is no entity to do it
        StartGameModeLogic();
    }
    waves->StartMusic();
}

const DefLab* GameplayWorld::GetLab() const { return waves->GetLab(); }
bool GameplayWorld::IsFrozen() const { return effects->HoldsWorld(); }

void GameplayWorld::Finish(RunOutcome newOutcome, FinishReason reason)
{
    // The first outcome stands, so a hero who dies after winning has still won.
    if (outcome != RunOutcome::Running)
        return;
    outcome = newOutcome;
    finishReason = reason;
    const DefGameMode* gameMode = GetGameMode();
    if (!gameMode)
    {
        CompleteGameMode();
        return;
    }
    if (gameMode->IsChallenge())
        GameSoundManager::GetInstance()->StopMusic();
    const GameModeFinish& finish = gameMode->finish;
    const DefRef<DefEntity>& last = outcome == RunOutcome::Won       ? finish.spawnOnWin
                                    : outcome == RunOutcome::TimeOut ? finish.spawnOnTimeout
                                                                     : finish.spawnOnGameOver;
    if (!Spawn(last.Get(), EntityKind::Run)) // otherwise the entity ends the game mode later
        CompleteGameMode();
}

void GameplayWorld::Update(float seconds)
{
    GameInput* const input = GameInput::GetInstance();
    view.FollowWindow();
    // A paused world doesn't ask the clock, so the time of a pause isn't caught up later.
    const int steps = isPaused ? 0 : clock.TakeSteps(seconds, effects->GetTimeFactor());
    for (int i = 0; i < steps; ++i)
    {
        Step(RunClock::Step);
        // If one frame takes three steps, only the first of them sees a press.
        if (input)
            input->ClearLatchedPresses();
    }
    // Without a step the held buttons are kept, so one that was held briefly still counts as down
    // in the next step.
    if (steps > 0 && input)
        input->ResetLatched();
    for (size_t i = 0; i < entities.size(); ++i)
        entities[i]->UpdateVisual();
    // A frame without a step leaves the noted motion alone, since no step has moved anything.
    if (steps > 0)
        NoteMotion(steps);
}

void GameplayWorld::NoteMotion(int steps)
{
    viewMotion.Note(view.GetMiddle(), steps);
    formerShake = std::exchange(shake, effects->GetShake());
    for (const auto& sprite : sprites)
        sprite->motion.Note(sprite->figure.position, steps);
}

// One step. While time stands still, only effects are updated.
void GameplayWorld::Step(float seconds)
{
    // Time and waves are updated even while the world is frozen.
    time += seconds;
    waves->Update(seconds);
    // The lists hold plain pointers, so they are dropped before the entities behind them are
    // destroyed.
    lists.Clear();
    RemoveDeadEntities();
    EnsureHero();
    UpdateSprites(true, seconds);
    if (!IsFrozen())
    {
        // The hero goes first, so the other entities react to his new position.
        StepHero(seconds);
        StepEntities(seconds);
        itemSpawners->Update(seconds);
        powerups->Update(seconds);
        StepRunTime(seconds);
        ShrinkSprites(seconds);
    }
    view.FollowHero(seconds);
    background->Update(seconds);
    effects->Update(seconds);
    PlaySurroundings();
    loot->Update();
    UpdateSprites(false, seconds);
}

void GameplayWorld::PlaySurroundings()
{
    const DefGameMode* gameMode = GetGameMode();
    const DefLab* lab = waves->GetLab(); // endless runs change it
    const DefSoundCue* sound = gameMode ? gameMode->world.ambientSoundCue.Get()
                               : lab    ? lab->ambientSoundCue.Get()
                                        : nullptr;
    if (std::exchange(surroundingsCue, sound) != sound)
        effects->StopSound(std::exchange(surroundings, 0));
    if (sound && !effects->IsSoundPlaying(surroundings))
        surroundings = effects->PlaySound(sound, view.GetMiddle(), Coordinates::View);
}

void GameplayWorld::StepHero(float seconds)
{
    if (hero && !hero->isSuspended)
        hero->Update(seconds);
}

void GameplayWorld::StepEntities(float seconds)
{
    const size_t count = entities.size(); // new entities wait for the next step
    for (size_t i = 0; i < count; ++i)
    {
        // The reference stays valid when an update spawns entities: the vector may move its
        // pointers, but not what they point to.
        GameEntity& entity = *entities[i];
        if (&entity != hero && !entity.isSuspended && entity.GetState() != EntityState::Removed)
            entity.Update(seconds);
    }
}

void GameplayWorld::StepRunTime(float seconds)
{
    const JetpackHero* controller = GetHeroController();
    if (outcome != RunOutcome::Running || !controller)
        return;
    // playTime goes on while the hero is dying; runTime stops then, and in a game mode it waits
    // for the logic.
    if (controller->HasStarted() && !controller->IsDead())
        playTime += seconds;
    const bool isUnderWay =
        controller->GetState() != JetpackHero::State::Intro && !controller->IsDying() && !controller->IsDead();
    if (isUnderWay && (!GetGameMode() || isLogicStarted))
        runTime += seconds;

    // These defaults stand when the final boost ends the run, as GetRunEnd() isn't asked then.
    RunOutcome end = RunOutcome::Won;
    FinishReason reason = FinishReason::HeroDie;
    if (controller->IsFinalBoostRunning() || controller->GetRunEnd(end, reason))
        Finish(end, reason);
}

void GameplayWorld::RemoveDeadEntities()
{
    if (hero && hero->GetState() == EntityState::Removed)
        hero = nullptr;
    for (auto& entity : entities)
        if (entity->GetState() == EntityState::Removed)
            dead.push_back(std::move(entity));
    if (dead.empty())
        return;
    // Moving left null pointers behind, which must be gone before a destructor can search or walk
    // the entities. Erasing keeps the order that Find() needs.
    std::erase(entities, nullptr);
    dead.clear(); // dying may spawn others
}

void GameplayWorld::EnsureHero()
{
    if (hero)
        return;
    const DefEntity* definition = GetDefs<DefLab>().hero.Get();
    // GetHeroController() casts without a check, so no other kind of entity may become the hero.
    if (!definition || !definition->behavior || !definition->behavior->hero)
        return LogOnce("The laboratories' \"hero\" needs a behavior of the type \"hero\"");
    hero = Spawn(definition, EntityKind::Hero);
}

// Entities

GameEntity* GameplayWorld::Spawn(const DefEntity* definition, EntityKind spawnKind)
{
    if (!definition)
        return nullptr;
    entities.push_back(std::make_unique<GameEntity>(*this, definition, spawnKind));
    return entities.back().get();
}

GameEntity* GameplayWorld::Spawn(const DefEntity* definition, EntityKind spawnKind, Vector2 position)
{
    GameEntity* entity = Spawn(definition, spawnKind);
    if (entity)
        entity->SetPosition(position);
    return entity;
}

GameEntity* GameplayWorld::Find(int serial) const // entities are sorted by serial
{
    // May still give an entity in the Removed state, until the next step destroys it.
    const auto found = std::lower_bound(entities.begin(), entities.end(), serial,
                                        [](const auto& entity, int wanted) { return entity->GetSerial() < wanted; });
    return found != entities.end() && (*found)->GetSerial() == serial ? found->get() : nullptr;
}

JetpackHero* GameplayWorld::GetHeroController() const
{
    return hero ? static_cast<JetpackHero*>(hero->GetController()) : nullptr;
}

std::span<GameEntity* const> GameplayWorld::GetEntitiesWithTag(const DefEntityTag* tag)
{
    // The world's own address is the key for all living entities, as it can't equal a tag's.
    return lists.Find(tag ? static_cast<const void*>(tag) : this,
                      [tag](const GameEntity& entity)
                      {
                          const DefEntity* definition = entity.GetDefinition();
                          // Tested when the list is built, so an entity in it may have died since.
                          return definition && entity.IsAlive() && (!tag || HasTag(*definition, *tag));
                      });
}

void GameplayWorld::ClearEntities(std::span<const DefRef<DefEntityTag>> kept, const GameEntity* keptEntity)
{
    const auto isKept = [&](const GameEntity& entity)
    {
        const DefEntity* definition = entity.GetDefinition();
        return &entity == keptEntity || IsHeroSide(entity.GetKind()) || entity.IsHeroOrVehicle() ||
               (definition && std::any_of(kept.begin(), kept.end(),
                                          [&](const auto& tag) { return tag && HasTag(*definition, *tag); }));
    };
    // What the dying entities spawn lies beyond this count and stays.
    const size_t count = entities.size();
    for (size_t i = 0; i < count; ++i)
    {
        GameEntity& entity = *entities[i];
        if (!entity.IsAlive() || isKept(entity))
            continue;
        entity.shrinksAway = true;
        // An entity whose controller handles deactivation isn't killed here.
        if (!entity.GetController() || !entity.GetController()->HandlesDeactivation())
            entity.Kill();
    }
}

void GameplayWorld::BreakWall()
{
    background->OpenHoles();
    const size_t count = entities.size();
    for (size_t i = 0; i < count; ++i)
        if (EntityController* controller = entities[i]->GetController())
            controller->OnWallBroken();
}

void GameplayWorld::SendCustomEvent(const DefCustomEvent& event, GameEntity& sender, EventAudience audience)
{
    if (audience == EventAudience::Mission)
    {
        if (MissionsService* missions = MissionsService::GetInstance())
            missions->ReportCustomEvent(&event);
        return;
    }
    const size_t count = entities.size();
    for (size_t i = 0; i < count; ++i)
    {
        const GameEntity& entity = *entities[i];
        // Say a turret descends from a boss and a shot from the turret: the turret's event reaches
        // the boss with Ancestry, everyone with World, and the shot with the rest.
        const bool isMeant =
            audience == EventAudience::World ||
            (audience == EventAudience::Ancestry ? sender.DescendsFrom(entity) : entity.DescendsFrom(sender));
        if (isMeant && entity.GetController())
            entity.GetController()->OnEventSent(event, sender, audience);
    }
}

// Drawing

WorldSprite* GameplayWorld::AddSprite(const DefSprite& definition)
{
    auto sprite = std::make_unique<WorldSprite>();
    sprite->figure.LoadFromDefinition(definition);
    return sprites.emplace_back(std::move(sprite)).get();
}

void GameplayWorld::RemoveSprite(WorldSprite*& sprite)
{
    if (sprite)
        std::erase_if(sprites, [&](const auto& each) { return each.get() == sprite; });
    sprite = nullptr;
}

void GameplayWorld::ShrinkSprite(WorldSprite*& sprite, float delay)
{
    // From here on the world alone cares for the sprite: the caller's pointer is cleared, and
    // ShrinkSprites() destroys the sprite after the delay and 0.15 s.
    if (sprite)
        sprite->timeLeft = delay + ShrinkTime;
    sprite = nullptr;
}

void GameplayWorld::ShrinkSprites(float seconds)
{
    for (const auto& sprite : sprites)
    {
        if (!sprite->timeLeft)
            continue;
        // Scaling by the share left of the previous rest makes the size fall evenly. With steps of
        // 0.05 s the factors are 2/3 and 1/2, so a third of the size is left at 0.05 s. During the
        // delay the quotient is at least 1 and the clamp keeps the size.
        const float before = std::min(*sprite->timeLeft, ShrinkTime);
        *sprite->timeLeft -= seconds;
        sprite->figure.scale *= std::clamp(*sprite->timeLeft / before, 0.0f, 1.0f);
        // The former owner no longer moves the sprite, so it drifts on with its last motion.
        sprite->figure.position += sprite->motion.Get();
    }
    // Also keeps the divisor above from reaching 0 in the next step.
    std::erase_if(sprites, [](const auto& sprite) { return sprite->timeLeft && *sprite->timeLeft <= 0; });
}

void GameplayWorld::UpdateSprites(bool first, float seconds)
{
    const bool isHeld = IsFrozen();
    for (const auto& sprite : sprites)
        if (sprite->updatesFirst == first && (!isHeld || sprite->updatesWhileFrozen))
            sprite->figure.Update(SpineInstance::AnyFrame, seconds);
}

SpineView GameplayWorld::MakeSpineView() const
{
    const IRenderer& renderer = GetRenderer();
    const auto& [zoom, centre] = effects->zoom;
    // Carries the shake on towards the next step: from 0 to 4, with half a step gone, it gives 6.
    const Vector2 shown = shake + (formerShake - shake) * -clock.GetNextPart(); // it would jerk in slow motion
    // Keeps the zoom's centre in place on the screen: at a zoom of 2 the camera moves half way to
    // it and shows half the height.
    return {view.GetMiddle() + centre * (1 - 1 / zoom) + shown,
            {float(renderer.GetViewportWidth()), float(renderer.GetViewportHeight())},
            view.GetSize().y / zoom,
            frame,
            true};
}

void GameplayWorld::Render()
{
    ++frame;
    drawOrder.clear();
    for (const auto& sprite : sprites)
    {
        // std::sort may swap equal sprites, so their order in the vector settles ties.
        sprite->order = drawOrder.size();
        drawOrder.push_back(sprite.get());
    }
    std::sort(drawOrder.begin(), drawOrder.end(),
              [](const WorldSprite* a, const WorldSprite* b)
              { return std::tie(a->layer, a->depth, a->order) < std::tie(b->layer, b->depth, b->order); });

    const float part = clock.GetNextPart();
    const Vector2 ahead = viewMotion.Get() * part;
    SpineView spineView = MakeSpineView();
    spineView.camera += ahead;
    BeginSpineDrawing();
    auto next = drawOrder.begin();
    for (int layer = 0; layer < int(GetDefs<DefRenderLayer>().GetCount()); ++layer)
    {
        background->DrawLayer(layer, spineView, ahead, 0);
        // The sprites are sorted by layer, so one pass over them serves the whole loop. A layer
        // below 0 is drawn with layer 0.
        for (; next != drawOrder.end() && (*next)->layer <= layer; ++next)
        {
            SpineView ofSprite = spineView;
            // Shifting the camera back draws the sprite ahead: 10 units per step and half a step
            // give 5. One that moves with the view stands still on the screen.
            ofSprite.camera -= (*next)->motion.Get() * part;
            DrawSpineInstance((*next)->figure, ofSprite, 0);
        }
        effects->DrawLayer(layer, spineView, 0);
    }
    // Draws what is still batched, so that the models and the overlay come after it.
    FlushSpineBatch();
    effects->DrawModels(spineView);
    effects->DrawOverlay();
}
}
