/*
 * Describes the hero's tuning as one value type made of nested parts, with defaults that hold
 * until Bind reads a file. HeroEvent and HeroAnim serve as indices into the arrays of events and
 * animation names, whose sizes follow from Count, so the enums and the key tables beside Bind must
 * change together. Sprites, layers and the default weapon are references to records kept
 * elsewhere.
 */
#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// The order is that of the table EventKeys; a value inserted here needs its key at the same
// position.
enum class HeroEvent
{
    DieBasic,
    DieElectric,
    DieFire,
    DieIce,
    DiePoison,
    DieToxic,
    DamageReceivedBasic,
    DamageReceivedElectric,
    DamageReceivedFire,
    DamageReceivedIce,
    DamageReceivedPoison,
    DamageReceivedToxic,
    HealthDrain,
    DyingBounce,
    DyingSlide,
    ReviveStart,
    ReviveCompleted,
    FinalPrepare,
    FinalBoost,
    FinalBoostEnd,
    // Not an event but their number, 20, which sizes the array; it must stay last.
    Count
};

enum class HeroAnim
{
    RunBasic,
    JumpUp,
    JumpUpOff,
    JumpTransition,
    JumpDown,
    FloorTransitionHigh,
    FloorTransitionMid,
    FloorTransitionLow,
    HurtBasic,
    HurtElectric,
    HurtFire,
    HurtIce,
    HurtPoison,
    HurtToxic,
    Freeze,
    FreezeTouch,
    DeadBounce1,
    DeadBounce2,
    DeadBounce3,
    DeadSlideUp,
    DeadSlideDown,
    DeadFloorUp,
    DeadFloorDown,
    DeadReviveUp,
    DeadReviveDown,
    FinalBoost,
    FinalPrepare,
    // Stays last, as the 27 animations before it size the array of names.
    Count
};

// How the hero flies, falls and gets up again. Speeds are in units per sixtieth of a second, times in seconds.
struct HeroSettings
{
    void Bind(JsonSerializer& json);

    // A speed of 1 is 60 units per second.
    float startSpeed = 1;
    // At least startSpeed once Bind has read both.
    float endSpeed = 1;
    float motionSicknessSpeed = 2; // above it, the scenery calms down
    float incrSpeedPerWave = 0.1f;
    float jetpackVelocityBase = 3.3f;
    float jetpackVelocityScalar = 0.5f;
    DefRef<DefPowerup> defaultWeapon;

    struct Event
    {
        void Bind(JsonSerializer& json);

        DefRef<DefGFFX> gffx;
        EntityEffectAttachment effect;
    };
    std::array<Event, size_t(HeroEvent::Count)> events;

    struct Anims
    {
        void Bind(JsonSerializer& json);

        std::array<AsciiString, size_t(HeroAnim::Count)> names;
        // By default both ends are speed 3 and factor 1, so code that interpolates between them
        // must cope with a span of zero.
        float runSpeedMinSpeed = 3;
        float runSpeedMinFactor = 1;
        float runSpeedMaxSpeed = 3;
        float runSpeedMaxFactor = 1;
        // Of a fall of 400 units, 0.75 marks 300 and 0.5 marks 200.
        float floorTransitionHighShare = 0.75f; // as a share of the height fallen
        float floorTransitionMidShare = 0.5f;
        float reviveDelay = 1;
    } anims;

    struct Jetpack
    {
        void Bind(JsonSerializer& json);

        DefRef<DefSprite> sprite;
        AsciiString anim;
        AsciiString bone;
        Vector2 offset;
        float groundOffset = 0;
        Vector2 shadowScale = Vector2::One;
        Vector2 shadowOffset;
        DefRef<DefRenderLayer> layer;
        int layerDepth = 0;
    } jetpack;

    struct Freeze
    {
        void Bind(JsonSerializer& json);

        float freezeTime = 3;
        float invincibilityTime = 1;
        int damagePercent = 50;
        int touches = 3; // taps that free the hero
    } freeze;
    // Kept out of Freeze because their keys lie in the outer object.
    EntityEffectAttachment freezeEffectStart;
    EntityEffectAttachment freezeEffectIdle;
    EntityEffectAttachment freezeEffectTouch;
    EntityEffectAttachment freezeEffectBreak;

    struct PowerupBar
    {
        void Bind(JsonSerializer& json);

        DefRef<DefSprite> sprite;
        DefRef<DefRenderLayer> layer;
        Vector2 offset;
        float scale = 1;
    } powerupBar;

    struct InvulnerabilityTime
    {
        void Bind(JsonSerializer& json);

        float damageReceived = 1;
        float powerupPick = 0.5f;
        float powerupLost = 0.25f;
        float vehicleLost = 1;
        float revive = 0.25f;
    } invulnerabilityTime;

    struct FootstepEvents // the skeleton's events for each foot and for landing
    {
        void Bind(JsonSerializer& json);

        AsciiString left;
        AsciiString right;
        AsciiString landing;
    } footsteps;

    struct LastChance // a deadly hit leaves some health
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false;
        int healthPercent = 50; // only with at least this much health
        int newHealthPercentMin = 10;
        int newHealthPercentMax = 20;
    } lastChance;
};
}
