/*
 * Finds whom an entity touches and works out what the touch does. Collide gathers nearby
 * candidates, FindTouchedBox confirms an overlap, and Meet passes the pair to Hit, where the
 * victim's TakeHit decides the outcome and LoseHealth applies it. The HitResult travels back the
 * same way: Hit uses it to decide whether the attacker dies, Meet to choose a collision effect.
 * The victim keeps the cooldowns, the attacker the list of those it has touched.
 */
#include "game/defs/DefAmount.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/entity/EntityStrength.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/EntityLists.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunLoot.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/WorldSprite.h"

#include <algorithm>

// Collisions and damage. Each entity only looks for others that it can hit.
namespace Tavrel
{
// Boxes

void GameEntity::SetBoxContext(const AsciiString& id)
{
    if (!definition)
        return;
    const EntityCollision& collision = definition->collision;
    const DefBBoxContext* context = collision.contexts.FindById(id.View());
    boxes.SetContext(collision, context ? context : collision.contexts.FindById(collision.defaultContext.View()));
}

const std::vector<PlacedBox>& GameEntity::GetBoxes()
{
    static const EntityCollision none;
    const bool hasAttacks = sprite && sprite->figure.GetAttackReach() > 0;
    // Attack boxes come from the figure, so they go with the anchor where it is drawn, not with
    // the position.
    return boxes.Place(definition ? definition->collision : none, GetPosition(), rotation,
                       hasAttacks ? &sprite->figure : nullptr, hasAttacks ? GetAnchor() : Vector2::Zero);
}

float GameEntity::GetReach() const
{
    const float ofAttacks = sprite ? sprite->figure.GetAttackReach() : 0;
    // Attacks start from the drawn figure, so the sprite's offset counts, too: boxes reaching 40,
    // attacks reaching 30 and an offset of (3, 4) give 40 + 30 + 5 = 75.
    return ofAttacks > 0 ? boxes.GetReach() + ofAttacks + definition->sprite.offset.Length() : boxes.GetReach();
}

// A new entity can't be touched before its first update. Frozen ones count as alive, or no touch
// could shatter them.
bool GameEntity::IsCollidable() const { return isCollidable && IsAlive() && !isNew; }

bool GameEntity::GetSolidSpan(float x, float& top, float& bottom) const
{
    if (!definition || !definition->colObj || !IsAlive())
        return false;
    bool isThere = false;
    const Vector2 position = GetPosition();
    // Joins the boxes above and below x into one span, gaps included: 80 to 100 and 110 to 130
    // give 80 to 130. The scale is applied, but neither rotation nor box context. If none is
    // found, top and bottom stay untouched.
    for (const DefBBox& box : definition->collision.boxes)
    {
        const Vector2 centre = position + box.offset;
        const Vector2 half = box.size * (boxes.GetScale() * 0.5f);
        if (std::abs(x - centre.x) >= half.x)
            continue;
        top = isThere ? std::min(top, centre.y - half.y) : centre.y - half.y;
        bottom = isThere ? std::max(bottom, centre.y + half.y) : centre.y + half.y;
        isThere = true;
    }
    return isThere;
}

// Meeting

namespace
{
bool IsHitBy(const CollisionGroups& own, const EntityDamage::Emit& emit)
{
    // An emit that names no groups is meant for all of them, but an entity without groups still
    // can't be hit.
    return emit.against.empty() ? !own.empty() : HasAny(own, emit.against);
}

// Whether the attacker can hit any of the entity's boxes.
bool CanHit(const DefEntity& attacker, const DefEntity& other)
{
    const auto isHit = [&](const CollisionGroups& groups)
    {
        return std::any_of(attacker.damage.emits.begin(), attacker.damage.emits.end(),
                           [&](const EntityDamage::Emit& emit) { return IsHitBy(groups, emit); });
    };
    if (isHit(other.collision.own))
        return true;
    for (const DefBBox& box : other.collision.boxes)
        if (box.overwritesGroups && isHit(box.ownGroups))
            return true;
    return false;
}
}

void GameEntity::Collide()
{
    // Expired entries go first, since FindEmit takes every remaining one as still in force.
    std::erase_if(cooldowns, [now = world.GetTime()](const Cooldown& each) { return each.end <= now; });
    if (!definition || !IsAlive())
        return;
    const DefEntity& own = *definition;
    const bool emits = !own.damage.emits.empty() && emitsDamage.value_or(own.damage.isAutomatic);
    const bool hasEffects = !own.effects.collisions.empty();
    if (!emits && !hasEffects)
        return;

    const Vector2 position = GetPosition();
    const float reach = GetReach();
    const auto isTarget = [&](const GameEntity& other)
    { return other.GetDefinition() && (hasEffects || CanHit(own, *other.GetDefinition())); };
    // Goes from cheap to exact: candidates from the list, then the distance, then box against box
    // in FindTouchedBox.
    for (const EntityLists::Place& place : world.GetLists().FindNear(&own, position, reach, isTarget))
        if (place.entity != this && place.IsNear(position, reach) && place.entity->IsCollidable())
            if (const DefBBox* box = FindTouchedBox(*place.entity))
                Meet(*place.entity, *box, emits);
}

const DefBBox* GameEntity::FindTouchedBox(GameEntity& other)
{
    const Vector2 offset = other.GetPosition() - GetPosition();
    const float reach = GetReach() + other.GetReach();
    if (std::abs(offset.x) > reach || std::abs(offset.y) > reach)
        return nullptr;
    const std::vector<PlacedBox>& theirs = other.GetBoxes();
    // This entity's attack boxes count, the other's don't: an attack can strike but can't be
    // struck. The first overlap wins, so the order of the boxes decides which one takes the hit.
    for (const PlacedBox& box : GetBoxes())
        for (const PlacedBox& their : theirs)
            if (!their.isAttack && DoBoxesOverlap(box, their))
                return their.definition;
    return nullptr;
}

void GameEntity::Meet(GameEntity& other, const DefBBox& box, bool emits)
{
    const HitResult result = emits ? Hit(other, &box) : HitResult::None;
    if (definition->effects.collisions.empty())
        return;
    PlayCollisionEffect(other, (box.material ? box.material : other.definition->effects.material).Get(), result);
    // Recorded after the effect has been chosen, or FirstCollision would never be due.
    if (std::find(touched.begin(), touched.end(), other.serial) == touched.end())
        touched.push_back(other.serial);
}

HitResult GameEntity::Hit(GameEntity& other, const DefBBox* box)
{
    const HitResult result = other.TakeHit(*this, box);
    if (fliesOn)
        return result;
    // With Emit, even an absorbed hit uses up the attacker; EmitAndDamage needs a Damaged result.
    // After None, for example during a cooldown, it lives on in both cases.
    const EntityDamage::DieWhen dieWhen = definition->damage.dieWhen;
    if ((dieWhen == EntityDamage::DieWhen::Emit && result != HitResult::None) ||
        (dieWhen == EntityDamage::DieWhen::EmitAndDamage && result == HitResult::Damaged))
        Kill();
    return result;
}

// At most one. Effects for the other's material come first.
void GameEntity::PlayCollisionEffect(GameEntity& other, const DefMaterial* material, HitResult result)
{
    using Collision = EntityEffects::Collision;
    const auto isDue = [&](Collision::When when)
    {
        switch (when)
        {
        case Collision::When::DamageEmitted: return result == HitResult::Damaged;
        case Collision::When::DamageEmittedNotReceived: return result == HitResult::Absorbed;
        case Collision::When::FirstCollision:
            return std::find(touched.begin(), touched.end(), other.serial) == touched.end();
        default: return true;
        }
    };
    for (const bool isForAll : {false, true})
        for (const Collision& collision : definition->effects.collisions)
        {
            const bool fits = isForAll ? !collision.material : collision.material && collision.material == material;
            if (!fits || !(collision.effect.effect || collision.effect.soundCue) || !isDue(collision.when))
                continue;
            GameEntity& place = collision.spawner == Collision::Spawner::Emitter ? *this : other;
            place.attachments.Play(collision.effect);
            return;
        }
}

// Hits

namespace
{
// The hero's bubble takes a hit for him, and bursts.
bool BurstShield(GameplayWorld& world)
{
    const DefEntityTag* shields = GetDefs<DefEntityTag>().FindById("takes_hits");
    if (!shields || world.GetEntitiesWithTag(shields).empty())
        return false;
    GameEntity& shield = *world.GetEntitiesWithTag(shields).front();
    if (!shield.IsAlive())
        return false;
    shield.Kill();
    return true;
}
}

const EntityDamage::Emit* GameEntity::FindEmit(const GameEntity& attacker, const DefBBox* box) const
{
    // The cooldown goes by damage source, not by entity, so shots that share their spawner's
    // serial can't each hurt the same victim while it lasts.
    const auto isKnown = [&](const Cooldown& each) { return each.attacker == attacker.damageSource; };
    if (!definition || !attacker.definition || std::any_of(cooldowns.begin(), cooldowns.end(), isKnown))
        return nullptr;
    for (const auto& group : box && box->overwritesGroups ? box->ownGroups : definition->collision.own)
        for (const EntityDamage::Emit& emit : attacker.definition->damage.emits)
            if (emit.against.empty() ||
                std::find(emit.against.begin(), emit.against.end(), group) != emit.against.end())
                return &emit;
    return nullptr;
}

HitResult GameEntity::TakeHit(GameEntity& attacker, const DefBBox* box)
{
    const EntityDamage::Emit* emit = FindEmit(attacker, box);
    if (!emit)
        return HitResult::None;
    // Comes before the immunity check, so even a shot that does no harm makes its target recoil.
    if (IsHeroSide(attacker.kind))
        StartRecoil();
    if (IsImmune() || (box && box->damageType == DefBBox::DamageType::Invulnerable))
        return HitResult::Absorbed;
    // A negative percentage means full strength. With 50, a strength of 20 becomes 10; with 0, the
    // hit ends as None below and doesn't use up the attacker.
    const float share = box && box->damagePercent >= 0 ? float(box->damagePercent) / 100 : 1;
    const float amount = GetHitStrength(attacker, emit->damage.Get()) * share;
    if (amount <= 0)
        return HitResult::None;
    if (IsHero() && BurstShield(world))
    {
        constexpr float TimeToGetAway = 0.8f;
        // Covers the hits that follow at once, now that the shield is spent. No cooldown is stored
        // on this path, so the same attacker can hurt him again as soon as this protection ends.
        ProtectFor(TimeToGetAway);
        return HitResult::Absorbed;
    }

    // Returns before a cooldown is stored, so the same attacker can freeze an entity and shatter
    // it with its next hit.
    if (!IsHero() && TakeCold(attacker))
        return HitResult::Damaged;
    const bool isCustom = emit->cooldownType == EntityDamage::Emit::CooldownType::Custom;
    const float cooldown = isCustom ? emit->customCooldown : DefaultCooldown;
    // Stored even if the ice below absorbs the hit, so an attacker that stays in contact doesn't
    // strike the hero in every step.
    cooldowns.push_back({attacker.damageSource, world.GetTime() + cooldown});
    if (IsHero() && IsCoveredByIce(attacker))
        return HitResult::Absorbed;
    if (state == EntityState::Alive)
        LoseHealth(attacker, box, emit->damage.Get(), amount);
    return HitResult::Damaged;
}

// Ice freezes an entity; any hit shatters a frozen one. Returns true if the hit has no other effect.
bool GameEntity::TakeCold(const GameEntity& attacker)
{
    if (state == EntityState::Frozen)
    {
        state = EntityState::Shattered;
        isShattering = true;
        return true;
    }
    return attacker.definition->damage.element == DamageElement::Ice && definition->freeze.isEnabled && Freeze();
}

// The same for the hero, who has his own frozen state.
bool GameEntity::IsCoveredByIce(const GameEntity& attacker)
{
    JetpackHero& hero = *world.GetHeroController();
    const DefPowerup* powerup = world.GetPowerups().GetActive();
    const bool isCold = attacker.definition->damage.element == DamageElement::Ice;
    if (!isCold || hero.GetState() == JetpackHero::State::Frozen || (powerup && powerup->isImmuneToFreeze))
    {
        if (hero.GetState() == JetpackHero::State::Frozen)
            hero.RequestFlying(); // a hit breaks the ice
        return false;
    }
    hero.Freeze();
    const DefGameMode* gameMode = world.GetGameMode();
    // Here freezing takes the place of damage; in other runs the hero is frozen and loses health
    // as well.
    return world.GetKind() == RunKind::BossRush ||
           (gameMode && gameMode->hero.health.type == GameModeHero::HealthType::Invulnerable);
}

void GameEntity::LoseHealth(GameEntity& attacker, const DefBBox* box, const DefDamage* damage, float amount)
{
    const DefWowMoment* ride = world.GetWaves().GetWowMoment();
    const DamageElement element = attacker.definition->damage.element;
    const float before = health;
    // On a ride, the vehicle pays with ride time. Its health stays as it is, so the hit can't
    // count as a kill below.
    if (ride && !IsHero() && IsHeroOrVehicle())
    {
        world.GetWaves().GetRide().Hurt(ride->timeDamage);
        if (controller)
            controller->OnDamage({element, health, health, 0});
    }
    else if (box && box->damageType == DefBBox::DamageType::Recover)
    {
        if (damage && damage->amount > 0)
            AddHealth(amount);
    }
    else if (controller)
    {
        // The reduction is a percentage: 25 turns 20 into 15, and 100 or more lets nothing
        // through. The controller is told the full 15 even if only 10 health was left.
        const float left = std::max(1 - controller->GetDamageReduction(element) / 100, 0.0f);
        health = std::max(health - amount * left, 0.0f);
        controller->OnDamage({element, before, health, amount * left});
    }
    if (box && box->damageType == DefBBox::DamageType::Hurt)
        StartBlink();

    // Only the hit that takes health from above zero to zero gets the credit. Health is read after
    // OnDamage, so a controller that restores it there prevents this.
    if (before <= 0 || health > 0)
        return;
    killedByKind = attacker.kind;
    const bool isShotByHero = attacker.kind == EntityKind::Hero || attacker.kind == EntityKind::HeroExtra;
    if (isShotByHero && definition->world.incSpawnSequenceLoot > 0)
        world.GetLoot().Advance(*this, definition->world.incSpawnSequenceLoot);
}
}
