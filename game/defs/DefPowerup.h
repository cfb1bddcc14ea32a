#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// Something that the hero picks up in a run: a weapon or a bonus. The hero's first weapon is one, too.
class DefPowerup : public DefRecord
{
public:
    enum class Type
    {
        Weapon,
        Bonus
    };
    enum class ShootMode
    {
        Loop,
        Restart,
        RestartIfFinished
    };

    void Bind(JsonSerializer& json) override;
    float GetDuration(int level) const { return duration + extraDurationPerUpgrade * float(level); }

    Type type = Type::Weapon;
    AsciiString name; // keys in the text tables
    AsciiString description;
    Picture icon;

    // Time and reward; extras are added for each level
    float duration = 0;
    float extraDurationPerUpgrade = 0;
    float warningTime = 0; // before it ends
    float kudosFactor = 1;
    float extraKudosFactor = 0;
    float coinsFactor = 1;
    float extraCoinsFactor = 0;
    float attackFactor = 1;
    float extraAttackFactor = 0;
    bool hasFollowUp = false; // lasts until its waves are over

    // When it can appear
    int minHeroHealthPercent = 0;
    int maxHeroHealthPercent = 100;

    // The hero
    DefRef<DefMusicTrack> music;
    DefRef<DefEntity> spawnEntity;
    EntityEffectAttachment heroEffectStart;
    EntityEffectAttachment heroEffect;
    EntityEffectAttachment heroEffectEnd;
    struct JetpackPhysics
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false;
        bool overwritesSpeed = false;
        float inertia = 0.9f;
        float speed = 1;
        float thrust = 0.36f;
        float gravity = 0.15f;
        bool isGravityPaused = false;
    } jetpackPhysics;
    struct HeroAnims
    {
        void Bind(JsonSerializer& json);

        bool usesHeroRunAnims = true;
        bool usesHeroShootAnims = true;
        AsciiString start;
        AsciiString idle;
        AsciiString shoot;
        AsciiString stop;
    } heroAnims;
    bool hidesFlame = false;
    bool isInvulnerable = false;
    bool isImmuneToFreeze = false;
    AsciiString heroBBoxContext;
    bool setsHeroOffset = false; // changes the distance between camera and hero
    float heroOffset = 0;
    bool clearsWorldAtStart = false;
    bool clearsWorldAtEnd = false;

    // Shooting
    bool allowsShooting = false; // bonuses only
    ShootMode shootMode = ShootMode::Loop;
    float shootPeriodMain = 0.25f;
    float shootPeriodExtra = 0.25f;
    DefRef<DefEntity> cannon;
    DefRef<DefEntity> cannonCritical;
    int criticalCooldown = 0; // number of shots between critical ones
    DefRef<DefEntity> cannonUp;
    DefRef<DefEntity> cannonDown;
    AsciiString cannonBone;
    AsciiString cannonUpBone;
    AsciiString cannonDownBone;
    bool usesEnemyMultiplier = false;
    DefRef<DefSoundCue> shootingSoundLoop;
    DefRef<DefSprite> sprite; // the weapon in the hero's hand
    AsciiString spriteBone;
    bool isSpriteInFront = false;
    AsciiString spriteAnimStart;
    AsciiString spriteAnimIdle;
    AsciiString spriteAnimShoot;
    AsciiString spriteAnimStop;

    // Its own waves
    std::vector<WavesType> sectionTypes; // empty: all
    DefRef<DefWaveFamily> waveFamily;
    DefRef<DefWaveFamily> waveFamilyAfter;
    float timeWaveFamilyAfter = 0;
    int kudosPercent = 100;
    float timeAfterFinish = 0;
    bool countsAsCompletedWaves = true;
};
}
