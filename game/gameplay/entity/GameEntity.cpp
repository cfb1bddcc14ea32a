#include "game/gameplay/entity/GameEntity.h"

#include "game/defs/DefAmount.h"
#include "game/defs/DefBehavior.h"
#include "game/gameplay/behavior/BehaviorController.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunLoot.h"
#include "game/gameplay/world/WorldSprite.h"

#include <cmath>

// Who an entity is, where it is, and how it lives and dies.
namespace Tavrel
{
namespace
{
constexpr float RadiansPerDegree = 0.017453292f;

int MakeSerial()
{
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
    default: return std::make_unique<BehaviorController>(entity);
    }
}
}

GameEntity::GameEntity(GameplayWorld& world, const DefEntity* definition, EntityKind kind)
    : attachments(*this), world(world), definition(definition), serial(MakeSerial())
{
    if (definition)
    {
        place = definition->spawnPosition;
        rotation = float(definition->hasRandomRotation ? Random::GetGlobal().NextBetween(-360, 360)
                                                       : definition->spawnRotation) *
                   RadiansPerDegree;
        orientationTarget = rotation;
        SetBoxContext({});
        controller = MakeController(*this, definition->behavior.Get());
    }
    MakeSprites();
    SetKind(kind);
    if (definition && definition->world.offspringLoot)
        world.GetLoot().DropWhenGone(*this, *definition->world.offspringLoot);
}

GameEntity::~GameEntity()
{
    controller.reset(); // what it carries hangs on the figure
    attachments.StopAll();
    for (WorldSprite** each : {&sprite, &healthBar, &shadow})
        world.RemoveSprite(*each);
}

bool GameEntity::IsHero() const { return world.GetHero() == this; }

bool GameEntity::IsHeroOrVehicle() const
{
    const JetpackHero* hero = world.GetHeroController();
    return IsHero() || (hero && hero->GetVehicle() == this);
}

void GameEntity::SetKind(EntityKind newKind, int healthPercent)
{
    kind = newKind;
    if (definition && definition->health)
        health = float(std::max(definition->health->amount, 1));
    maxHealth = health;
    health = maxHealth * float(std::max(healthPercent, 0)) / 100;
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
    born->ancestors = ancestors;
    born->ancestors.insert(born->ancestors.begin(), serial);
    for (const int ancestor : born->ancestors)
        if (GameEntity* each = ancestor == serial ? this : world.Find(ancestor))
            each->descendants.push_back(born->serial);
    return born;
}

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
    place = GetPositionIn(mode);
    positionMode = mode;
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

int GameEntity::GetHealthPercent() const
{
    return maxHealth > 0 ? std::clamp(int(health * 100 / maxHealth), 0, 100) : 0;
}

void GameEntity::SetHealth(float value)
{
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
    if (std::exchange(isNew, false))
    {
        previousPosition = GetPosition();
        if (definition)
            attachments.Play(definition->effects.onCreate);
    }
    boxes.Invalidate();
    UpdateTracks();
    protectedTime = std::max(protectedTime - seconds, 0.0f);
    UpdateLife(seconds);
    UpdateMotion(seconds);
    Collide();
    KeepBetweenFloorAndCeiling();
    attachments.Update();
    UpdateBlink(seconds);
    if (health <= 0 && diesWithoutHealth)
        Kill();
    UpdateEdges();

    const Vector2 position = GetPosition();
    velocity = seconds > 0 ? (position - previousPosition) * (1 / seconds) : velocity;
    previousPosition = position;
    if (std::exchange(needsSprite, false))
        MakeSprites();
}

void GameEntity::UpdateLife(float seconds)
{
    const bool isControlled = controller && (state == EntityState::Alive || controller->UpdatesWhileDying());
    switch (state)
    {
    case EntityState::Alive:
        if (isControlled && !IsFrozenByAncestor())
            controller->Update(seconds);
        break;
    case EntityState::Frozen:
        if (frozenTime == 0 && definition)
            frozenEffect = attachments.Play(definition->freeze.effectIdle);
        frozenTime += seconds;
        if (!definition || !definition->freeze.isEnabled || frozenTime >= definition->freeze.duration)
            Thaw();
        break;
    case EntityState::Shattered:
        if (isControlled)
            controller->Update(seconds);
        if (IsAnimationComplete() && !(definition && definition->world.remainsAfterDeath))
            Remove();
        break;
    case EntityState::Dying: BeginDying(); break;
    case EntityState::Dead:
        if (isControlled)
            controller->Update(seconds);
        if (!fall && IsAnimationComplete() && !(definition && definition->world.remainsAfterDeath))
            Remove();
        break;
    case EntityState::Removed: break;
    }
}

void GameEntity::Thaw()
{
    if (definition)
        attachments.Play(definition->freeze.effectBreak);
    attachments.Stop(std::exchange(frozenEffect, 0));
    state = EntityState::Alive;
}

void GameEntity::BeginDying()
{
    const bool isHandled = !controller || controller->HandlesDeath();
    if (controller && controller->UpdatesWhileDying())
        controller->Update(0);
    CountAsKilled();
    attachments.StopOn(EntityEffectAttachment::StopOn::Dying);
    if (definition && definition->physics.isEnabledOnDefaultDie)
        fall.emplace(Fallen{velocity, 0});
    else if (!isHandled)
        PlayAnimation("die", false);
    if (definition)
    {
        attachments.Play(definition->effects.onDie);
        if (definition->world.onDieLoot)
            world.GetLoot().Drop(GetPosition(), *definition->world.onDieLoot);
    }
    if (state != EntityState::Removed)
        state = EntityState::Dead;
}

void GameEntity::CountAsKilled() {}

void GameEntity::UpdateEdges()
{
    const WorldView& view = world.GetView();
    hasEnteredView |= view.GetRightEdge() >= GetLeftEdge();
    if ((!definition || definition->world.isDestroyedOutsideLeft) && GetRightEdge() < view.GetLeftEdge())
        Remove();
}
}
