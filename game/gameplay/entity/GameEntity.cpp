/*
 * Carries an entity from its creation through each step to its removal. Update runs in a fixed
 * order: life and controller, motion, collisions, attachments, then the check for lost health.
 * Life is a state machine: Kill and Freeze only set the state, and UpdateLife acts on it, so Dying
 * lasts for one pass before it turns into Dead. Relatives are kept by serial and looked up in the
 * world each time, because they may be gone. The position is stored in the space given by
 * positionMode and converted on request.
 */
#include "game/gameplay/entity/GameEntity.h"

#include "engine/core/MathHelpers.h"
#include "game/defs/DefAmount.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefBehavior.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/behavior/BehaviorController.h"
#include "game/gameplay/entity/EntityStrength.h"
#include "game/gameplay/entity/WorkerController.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunLoot.h"
#include "game/gameplay/world/RunScore.h"
#include "game/gameplay/world/WorldSprite.h"

// Identity, position, life and death of an entity.
namespace Tavrel
{
namespace
{
constexpr float SecondsToGrow = 0.12f;
constexpr float SecondsToTurnOver = 0.12f;

int MakeSerial()
{
    // Starts at 1 and only grows, so the serial of an entity that is gone doesn't come to mean
    // another one.
    static int last = 0;
    return ++last;
}

std::unique_ptr<EntityController> MakeController(GameEntity& entity, const DefBehavior* behavior)
{
    if (!behavior)
        return nullptr;
    switch (behavior->type)
    {
    case DefBehavior::Type::Hero: return std::make_unique<JetpackHero>(entity);
    case DefBehavior::Type::Worker: return std::make_unique<WorkerController>(entity);
    default: return std::make_unique<BehaviorController>(entity);
    }
}

bool DrainsHealthOf(const DefEntity& entity)
{
    for (const DefUpgrade& upgrade : GetDefs<DefUpgrade>())
        if (upgrade.type == DefUpgrade::Type::HealthDrain)
            return upgrade.MatchesTags(entity);
    return false;
}

// The player's badge turns a coin into a gem now and then.
const DefEntity* ReplaceByGem(GameplayWorld& world, const DefEntity* definition)
{
    if (!definition || !definition->countsForGemology || world.GetWaves().GetWowMoment())
        return definition;
    const DefBadge* badge = DefBadge::FindFirst(DefBadge::Type::Gemology);
    if (!badge || badge->gems.empty() || !world.GetLoadout().Has(badge))
        return definition;
    // Counts down with each coin created: after a reset to 10, nine coins stay as they are and the
    // tenth becomes a gem.
    int& coinsLeft = world.GetScore().tally.coinsUntilGem;
    if (--coinsLeft > 0)
        return definition;
    coinsLeft = int(world.GetLoadout().GetBadgeValue(DefBadge::Type::Gemology));
    return badge->gems[Random::GetGlobal().NextBelow(uint32_t(badge->gems.size()))].Get();
}
}

GameEntity::GameEntity(GameplayWorld& world, const DefEntity* definition, EntityKind kind)
    : attachments(*this), world(world), definition(ReplaceByGem(world, definition)), serial(MakeSerial())
{
    damageSource = serial;
    // The parameter hides the member of the same name, so it takes over the member's value, which
    // may be a gem by now. Otherwise the gem would be set up with the coin's place and behaviour.
    definition = GetDefinition();
    if (definition)
    {
        place = definition->spawnPosition;
        rotation = definition->hasRandomRotation ? float(Random::GetGlobal().NextBetween(-360, 360)) * RadiansPerDegree
                                                 : definition->spawnRotation;
        orientationTarget = rotation;
        SetBoxContext({});
        // The controller is built before MakeSprites and before SetKind has set the health, so its
        // constructor can't count on either.
        controller = MakeController(*this, definition->behavior.Get());
    }
    MakeSprites();
    SetKind(kind);
    if (definition && definition->world.offspringLoot)
        world.GetLoot().DropWhenGone(*this, *definition->world.offspringLoot);
}

GameEntity::~GameEntity()
{
    controller.reset(); // its attachments use the figure
    attachments.StopAll();
    for (WorldSprite** each : {&sprite, &healthBar, &shadow})
        shrinksAway ? world.ShrinkSprite(*each, 0) : world.RemoveSprite(*each);
}

// The sprites stay behind and shrink after the delay, while the entity itself doesn't wait.
// BeginDying is skipped, and with it its loot, effects and kill count.
void GameEntity::Vanish(float delay)
{
    for (WorldSprite** each : {&sprite, &healthBar, &shadow})
        world.ShrinkSprite(*each, delay);
    Remove();
}

bool GameEntity::IsHero() const { return world.GetHero() == this; }

bool GameEntity::IsHeroOrVehicle() const
{
    const JetpackHero* hero = world.GetHeroController();
    return IsHero() || (hero && hero->GetVehicle() == this);
}

// Only the hero's side and Run entities with a health definition get new full health; for others,
// the current value becomes the maximum. With 200 and 50 percent, maxHealth is 200 and health 100.
void GameEntity::SetKind(EntityKind newKind, int healthPercent)
{
    kind = newKind;
    if (IsHeroSide(kind))
        health = GetHeroHealth(world);
    else if (kind == EntityKind::Run && definition && definition->health)
        health = GetEnemyHealth(world, *definition->health);
    maxHealth = health;
    health = maxHealth * (float(std::max(healthPercent, 0)) / 100); // so that 100 percent are exactly maxHealth
    killedByKind = EntityKind::None;
}

// Family

GameEntity* GameEntity::SpawnChild(const DefEntity* child, EntityKind childKind, const AsciiString& bone,
                                   Vector2 offset)
{
    GameEntity* born = world.Spawn(child, childKind);
    if (!born)
        return nullptr;
    Vector2 point = GetPosition();
    GetPoint(bone, point);
    born->SetPosition(point + offset);
    born->coinSource = coinSource;
    born->coinSourceKind = coinSourceKind;
    // Nearest first: a child of entity 7, which itself came from 3, gets {7, 3}. Each ancestor
    // still in the world is told, so descendants covers all generations, not just children.
    born->ancestors = ancestors;
    born->ancestors.insert(born->ancestors.begin(), serial);
    for (const int ancestor : born->ancestors)
        if (GameEntity* each = ancestor == serial ? this : world.Find(ancestor))
            each->descendants.push_back(born->serial);
    return born;
}

// Index 0 is the parent, and an index past the end means the oldest ancestor. Null if there is
// none or it is gone.
GameEntity* GameEntity::GetAncestor(int index) const
{
    if (ancestors.empty())
        return nullptr;
    return world.Find(ancestors[size_t(std::clamp(index, 0, int(ancestors.size()) - 1))]);
}

std::vector<GameEntity*> GameEntity::GetOffspring() const
{
    std::vector<GameEntity*> living;
    for (const int each : descendants)
        if (GameEntity* entity = world.Find(each))
            living.push_back(entity);
    return living;
}

bool GameEntity::DescendsFrom(const GameEntity& other) const
{
    return std::find(ancestors.begin(), ancestors.end(), other.serial) != ancestors.end();
}

// Place

Vector2 GameEntity::GetPosition() const { return GetPositionIn(Coordinates::World); }
void GameEntity::SetPosition(Vector2 position) { SetPositionIn(Coordinates::World, position); }

Vector2 GameEntity::GetPositionIn(Coordinates space) const
{
    if (space == positionMode)
        return place;
    return space == Coordinates::World ? world.GetView().ToWorld(place) : world.GetView().ToView(place);
}

void GameEntity::SetPositionIn(Coordinates space, Vector2 position)
{
    if (space == positionMode)
        place = position;
    else
        place = space == Coordinates::World ? world.GetView().ToView(position) : world.GetView().ToWorld(position);
    boxes.Invalidate();
}

void GameEntity::SetPositionMode(Coordinates mode)
{
    const Vector2 before = place;
    place = GetPositionIn(mode);
    // previousPlace moves along, so that the change of space doesn't count as motion: if place
    // goes from 500 to 100, 495 becomes 95 and the step is still 5.
    previousPlace += place - before;
    positionMode = mode;
}

void GameEntity::SetRotation(float angle)
{
    rotation = angle;
    boxes.Invalidate();
}

Vector2 GameEntity::GetSize() const { return definition ? definition->sprite.bboxSize : Vector2::Zero; }

float GameEntity::GetLeftEdge() const
{
    return GetPosition().x + (definition ? definition->sprite.offset.x : 0) - GetSize().x * 0.5f;
}

float GameEntity::GetRightEdge() const { return GetLeftEdge() + GetSize().x; }

// Life

void GameEntity::Kill()
{
    // Only marks the entity; BeginDying follows in the next UpdateLife.
    if (IsAlive())
        state = EntityState::Dying;
}

bool GameEntity::Freeze()
{
    if (state != EntityState::Alive)
        return false;
    state = EntityState::Frozen;
    frozenTime = 0;
    return true;
}

// Rounds down, so less than one percent shows as 0 although some health is left. The tolerance
// turns 49.995 percent into 50 instead of 49.
int GameEntity::GetHealthPercent() const
{
    constexpr float Tolerance = 0.01f; // for health that was lost in many small steps
    return maxHealth > 0 ? std::clamp(int(health * 100 / maxHealth + Tolerance), 0, 100) : 0;
}

void GameEntity::SetHealth(float value)
{
    // Health that rises from zero means the entity survives after all, so its killer is forgotten.
    if (health <= 0 && value > 0)
        killedByKind = EntityKind::None;
    health = std::clamp(value, 0.0f, maxHealth);
}

void GameEntity::AddHealth(float amount, bool isCapped)
{
    const float sum = std::max(health + amount, 0.0f);
    if (health <= 0 && sum > 0)
        killedByKind = EntityKind::None;
    health = isCapped ? std::min(sum, maxHealth) : sum;
}

// Doesn't ask IsImmune. The report carries the amount asked for, not the amount lost: health 5 and
// amount 8 leave 0 and report 8.
void GameEntity::DrainHealth(DamageElement element, float amount)
{
    const float before = health;
    health = std::max(health - amount, 0.0f);
    if (controller)
        controller->OnDamage({element, before, health, amount});
}

void GameEntity::ProtectFor(float seconds) { protectedTime = std::max(protectedTime, seconds); }

bool GameEntity::IsImmune() const
{
    return isInvulnerable || protectedTime > 0 || (controller && controller->IsInvulnerable());
}

void GameEntity::Update(float seconds)
{
    // Waits for the first update because SpawnChild, for one, places the entity after its
    // constructor. An effect played earlier would start at the spawn position, and the velocity
    // would contain the jump.
    if (std::exchange(isNew, false))
    {
        if (sprite)
            sprite->figure.position = GetAnchor(); // coins bob according to their place
        previousPlace = place;
        upright = GetSide();
        if (definition)
            attachments.Play(definition->effects.onCreate);
        const bool grows = isLoot || growsIntoView || (definition && definition->isMagnetic);
        // What appears left of the view's right edge grows from nothing; what waits beyond it
        // starts at full size, so it doesn't grow while scrolling in.
        if (isHidden || (grows && place.x < world.GetView().GetRightEdge()))
            grown = 0;
    }
    const float growth = seconds / SecondsToGrow;
    grown = std::clamp(grown + (isHidden ? -growth : growth), 0.0f, 1.0f);
    const float turn = 2 * seconds / SecondsToTurnOver;
    upright += std::clamp(GetSide() - upright, -turn, turn);
    boxes.Invalidate();
    UpdateTracks();
    protectedTime = std::max(protectedTime - seconds, 0.0f);
    UpdateLife(seconds);
    UpdateMotion(seconds);
    Collide();
    KeepBetweenFloorAndCeiling();
    attachments.Update();
    UpdateRecoil(seconds);
    UpdateOrientation();
    UpdateBlink(seconds);
    if (health <= 0 && diesWithoutHealth)
        Kill();
    UpdateEdges();

    // Taken from the real movement, including what collisions, floor and ceiling have corrected. A
    // step of no length keeps the old velocity instead of dividing by zero.
    velocity = seconds > 0 ? (place - previousPlace) / seconds : velocity;
    previousPlace = place;
    if (std::exchange(needsSprite, false))
        MakeSprites();
}

void GameEntity::UpdateLife(float seconds)
{
    const bool updatesWhileDying = controller && controller->UpdatesWhileDying();
    switch (state)
    {
    case EntityState::Alive:
        if (controller && !IsFrozenByAncestor())
            controller->Update(seconds);
        // A parent that is gone or no longer alive takes this one along. shrinksAway makes the
        // destructor shrink the sprites instead of removing them at once.
        if (diesWithParent && !ancestors.empty())
            if (const GameEntity* parent = GetAncestor(0); !parent || !parent->IsAlive())
            {
                shrinksAway = true;
                Kill();
            }
        break;
    case EntityState::Frozen: UpdateFrozen(seconds); break;
    case EntityState::Shattered:
        if (std::exchange(isShattering, false))
            Shatter();
        if (updatesWhileDying)
            controller->Update(seconds);
        RemoveWhenDone();
        break;
    case EntityState::Dying:
        BeginDying();
        if (updatesWhileDying)
            controller->Update(seconds);
        break;
    case EntityState::Dead:
        if (updatesWhileDying)
            controller->Update(seconds);
        RemoveWhenDone();
        break;
    case EntityState::Removed: break;
    }
}

void GameEntity::RemoveWhenDone()
{
    // Asked in each step after death, so it waits for the fall and the last animation. Entities
    // that remain after death aren't removed here.
    if (!fall && IsAnimationComplete() && !(definition && definition->world.remainsAfterDeath))
        Remove();
}

void GameEntity::UpdateFrozen(float seconds)
{
    const EntityFreeze& freeze = definition->freeze;
    if (frozenTime == 0)
        frozenEffect = attachments.Play(freeze.effectIdle);
    frozenTime += seconds;
    // With a duration of 2 and steps of 0.5, the first three steps return and the fourth thaws. If
    // isEnabled is off, the first one does.
    if (freeze.isEnabled && frozenTime < freeze.duration)
        return;
    attachments.Play(freeze.effectBreak);
    attachments.Stop(std::exchange(frozenEffect, 0));
    state = EntityState::Alive;
}

void GameEntity::Shatter()
{
    attachments.Stop(std::exchange(frozenEffect, 0));
    attachments.Play(definition->freeze.effectBreak);
    attachments.Play(definition->effects.onDie);
    // The controller is asked only if the entity doesn't fall. Without a controller the animation
    // plays, unlike in BeginDying.
    if (definition->physics.isEnabledOnDefaultDie)
        StartFall();
    else if (!controller || !controller->HandlesShatter())
        PlayLastAnimation(definition->freeze.dieAnim);
    if (definition->world.onDieLoot)
        world.GetLoot().Drop(GetPosition(), *definition->world.onDieLoot);
}

void GameEntity::BeginDying()
{
    // Without a controller, death counts as handled and no animation is started.
    const bool isHandled = !controller || controller->HandlesDeath();
    CountAsKilled();
    // Comes before onDie is played; otherwise an onDie effect that stops on Dying would end at
    // once.
    attachments.StopOn(EntityEffectAttachment::StopOn::Dying);
    if (definition && definition->physics.isEnabledOnDefaultDie)
        StartFall();
    else if (!isHandled)
        PlayLastAnimation("die");
    if (definition)
    {
        attachments.Play(definition->effects.onDie);
        if (definition->world.onDieLoot)
            world.GetLoot().Drop(GetPosition(), *definition->world.onDieLoot);
    }
    // If something called above has removed the entity, it must stay removed and not go on as
    // Dead.
    if (state != EntityState::Removed)
        state = EntityState::Dead;
}

void GameEntity::CountAsKilled()
{
    const bool isHeroes = IsHeroSide(killedByKind);
    // Kills by the hero's side count, and during a WowMoment all deaths do, but only the former
    // heal the hero.
    if (!definition || !(isHeroes || world.GetWaves().GetWowMoment()))
        return;
    if (MissionsService* missions = MissionsService::GetInstance())
        missions->ReportEntityDestroyed(*definition);
    for (const auto& tag : definition->entityTags)
        world.GetScore().tally.enemies += tag && tag->GetId() == "enemy";
    for (const auto& tag : definition->enemyTags)
        if (tag)
            world.GetScore().CountStatistic(tag->GetId());
    if (isHeroes)
        HealKiller();
}

// One of the upgrades heals the hero for each enemy he pops.
void GameEntity::HealKiller()
{
    GameEntity* hero = world.GetHero();
    if (!hero || hero->GetHealthPercent() >= 100)
        return;
    JetpackHero& heroController = *world.GetHeroController();
    const DefUpgrade::Level* drain = heroController.GetUpgrades().GetSettings(DefUpgrade::Type::HealthDrain);
    if (!drain || !DrainsHealthOf(*definition))
        return;
    hero->AddHealth(float(drain->amount));
    heroController.FireEvent(HeroEvent::HealthDrain);
}

void GameEntity::UpdateEdges()
{
    const WorldView& view = world.GetView();
    // Once true it stays true, even when the entity leaves the view again.
    hasEnteredView = hasEnteredView || view.GetRightEdge() >= GetLeftEdge();
    // Only the left side counts, so entities still ahead on the right are kept. One without a
    // definition is removed there too.
    if ((!definition || definition->world.isDestroyedOutsideLeft) && GetRightEdge() < view.GetLeftEdge())
        Remove();
}
}
