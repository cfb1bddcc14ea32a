/*
 * Describes an entity as the content files define it: its looks, hit boxes, damage, freezing,
 * effects and place in the run. DefEntity holds one structure per topic by value, and its Bind
 * passes the serializer on to theirs. Hit boxes are linked by id: a context names its boxes, and
 * EntityCollision names the default context. The initial values are what a new record has before
 * Bind.
 */
#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefList.h"
#include "game/defs/DefVariable.h"

namespace Tavrel
{
// A hit box. It decides what a hit there does.
class DefBBox : public DefRecord
{
public:
    enum class DamageType
    {
        Hurt,
        Invulnerable,
        Recover
    };

    void Bind(JsonSerializer& json) override;

    Vector2 offset;
    Vector2 size{10, 10};
    DamageType damageType = DamageType::Hurt;
    // Bind clamps it to 0 to 100, so 100 leaves the hit as it is, 50 halves it and 0 takes all of
    // it away.
    int damagePercent = 100; // multiplies the hit's damage
    bool overwritesGroups = false;
    CollisionGroups ownGroups;
    DefRef<DefMaterial> material;
};

// Hit boxes that are active together.
class DefBBoxContext : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    std::vector<AsciiString> boxes; // their ids
};

// How an entity looks.
struct EntitySprite
{
    enum class ShadowType
    {
        None,
        Ground,
        Linked
    };
    void Bind(JsonSerializer& json);

    DefRef<DefSprite> sprite;
    DefRef<DefRenderLayer> renderLayer;
    int renderLayerDepth = 0;
    bool isFlipped = false;
    Vector2 offset;
    float scale = 1;
    Vector2 bboxSize;
    AsciiString defaultAnim;
    DefRef<DefBlink> blink;
    ShadowType shadowType = ShadowType::None;
    Vector2 shadowSize = Vector2::One;
    Vector2 shadowOffset;
    AsciiString shadowBone;
    float recoilAmount = 0;
    float recoilDuration = 0;
    bool updatesBeforeLogic = false;
};

// Effects for when the entity appears, disappears or touches others.
struct EntityEffects
{
    // An entity can have several of these, each with its own material, moment and choice of who
    // spawns the effect.
    struct Collision
    {
        enum class Spawner
        {
            Emitter,
            Receiver
        };
        enum class When
        {
            Collide,
            DamageEmitted,
            FirstCollision,
            DamageEmittedNotReceived
        };
        void Bind(JsonSerializer& json);

        DefRef<DefMaterial> material; // the other entity's
        EntityEffectAttachment effect;
        Spawner spawner = Spawner::Emitter;
        When when = When::Collide;
    };
    void Bind(JsonSerializer& json);

    DefRef<DefMaterial> material;
    EntityEffectAttachment onCreate;
    EntityEffectAttachment onDie;
    EntityEffectAttachment onPhysicsGround;
    std::vector<Collision> collisions;
};

// The entity's ties to the run: what loot it gives, which special encounters it holds back, and
// which coordinates the wave sets.
struct EntityWorld
{
    void Bind(JsonSerializer& json);

    bool isDestroyedOutsideLeft = true;
    DefRef<DefLoot> onDieLoot;
    float incSpawnSequenceLoot = 0;
    DefRef<DefLoot> offspringLoot;
    bool remainsAfterDeath = false;
    bool excludesBoss = false; // no boss comes while this one lives
    bool excludesMiniboss = false;
    bool excludesWowMoment = false;
    // The two axes are switched separately, so the wave can set just one of them.
    bool setsPositionX = true; // to the position given by the wave
    bool setsPositionY = true;
};

// How the entity's physics and its automatic turning are set up. The offset and speed of the
// turning are bound even while it is Disabled.
struct EntityPhysics
{
    enum class AutoOrientation
    {
        Disabled,
        Enabled,
        Inverse
    };
    void Bind(JsonSerializer& json);

    bool isEnabledOnDefaultDie = false;
    bool usesAnimations = true;
    AutoOrientation autoOrientation = AutoOrientation::Disabled;
    float autoOrientationOffset = 0; // radians
    float autoOrientationSpeed = 1;
};

// Hit boxes, collision groups and what happens at the ground and the ceiling. The groups here
// belong to the entity as a whole; a DefBBox can carry groups of its own.
struct EntityCollision
{
    enum class OnBorder
    {
        None,
        Die,
        EnablePhysics
    };
    enum class Clamp
    {
        None,
        Ceiling,
        Ground,
        Both
    };
    void Bind(JsonSerializer& json);

    DefList<DefBBox> boxes;
    DefList<DefBBoxContext> contexts;
    // Held as text and not as a pointer into contexts, so renaming a context means changing this
    // too.
    AsciiString defaultContext; // its id
    CollisionGroups own;
    CollisionGroups against;
    OnBorder onGround = OnBorder::None;
    OnBorder onCeiling = OnBorder::None;
    float groundCeilingSize = 0;
    Clamp groundCeilingClamp = Clamp::None;
    float groundOffset = 0;
};

// The damage that an entity deals. Each emit has its own targets and cooldown, while the element,
// isAutomatic and dieWhen are shared by all of them.
struct EntityDamage
{
    enum class DieWhen
    {
        Never,
        Emit,
        EmitAndDamage
    };
    struct Emit
    {
        enum class CooldownType
        {
            Default,
            Custom
        };
        void Bind(JsonSerializer& json);

        CollisionGroups against;
        DefRef<DefDamage> damage;
        CooldownType cooldownType = CooldownType::Default;
        // Bind stores it whatever cooldownType says, so it can hold a value while the type is
        // Default.
        float customCooldown = 2;
    };
    void Bind(JsonSerializer& json);

    std::vector<Emit> emits;
    bool isAutomatic = true;
    DieWhen dieWhen = DieWhen::Emit;
    DamageElement element = DamageElement::Basic;
};

// Off at first. The other values are bound either way, so a duration alone doesn't turn freezing
// on.
struct EntityFreeze
{
    void Bind(JsonSerializer& json);

    bool isEnabled = false;
    bool isFrozenByAncestor = false;
    float duration = 1;
    EntityEffectAttachment effectIdle;
    EntityEffectAttachment effectBreak;
    AsciiString dieAnim;
};

// Anything that lives in a run: enemies, hazards, shots, coins, the hero's body.
class DefEntity : public DefRecord
{
public:
    enum class HealthBarType
    {
        Regular,
        Elite
    };

    void Bind(JsonSerializer& json) override;

    EntitySprite sprite;
    Vector2 spawnPosition;
    bool hasRandomRotation = false;
    float spawnRotation = 0; // radians
    std::vector<DefRef<DefEntityTag>> entityTags;
    std::vector<DefRef<DefEnemyTag>> enemyTags;
    EntityEffects effects;
    DefRef<DefBehavior> behavior;
    DefList<DefVariable> behaviorVariables; // override the behaviour's values

    DefRef<DefHealth> health;
    bool showsHealthBar = true;
    HealthBarType healthBarType = HealthBarType::Regular;
    Vector2 healthBarOffset;
    float healthBarScale = 1;
    bool paysKudosForDamage = false;
    bool countsForGemology = false;
    bool isMagnetic = false;
    EntityWorld world;
    EntityPhysics physics;
    EntityCollision collision;
    EntityDamage damage;
    EntityFreeze freeze;
    DefRef<DefColObj> colObj;
    // A separate switch, so that a groundAngle of 0 can be a real angle and needn't stand for
    // "none".
    bool hasGroundAngle = false;
    int groundAngle = 0;
};
}
