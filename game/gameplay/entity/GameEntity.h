#pragma once

#include "engine/core/Recycled.h"
#include "game/defs/DefEntity.h"
#include "game/gameplay/entity/EntityAttachments.h"
#include "game/gameplay/entity/EntityBoxes.h"
#include "game/gameplay/entity/EntityController.h"
#include "game/gameplay/skeleton/SkeletonTrackPlayer.h"

namespace Tavrel
{
class DefBadge;
class GameplayWorld;
enum class OrientationOverride;
struct WorldSprite;

// Whose side an entity is on, which decides how hard it hits.
enum class EntityKind
{
    Hero,
    HeroExtra, // fired in addition to the hero's own shots
    Run,       // enemies, scenery, loot: everything that isn't the hero's
    HeroSpecial,
    None
};
constexpr bool IsHeroSide(EntityKind kind) { return kind != EntityKind::Run && kind != EntityKind::None; }

enum class EntityState
{
    Alive,
    Frozen,
    Shattered, // hit while frozen
    Dying,     // since this step
    Dead,      // its remains still move
    Removed    // deleted in the world's next step
};

enum class HitResult
{
    None,
    Absorbed,
    Damaged
};

// Anything that lives in a run: the hero, enemies, hazards, shots, coins. Its definition says what it is, its
// controller what it does. The world owns it. Positions are in world units, y down; angles are in radians.
class GameEntity final : public SpineEventListener, public Recycled
{
public:
    static constexpr int TrackCount = 8;        // animations that can play at the same time
    static constexpr float DefaultCooldown = 2; // seconds before the same attacker can hurt it again

    GameEntity(GameplayWorld& world, const DefEntity* definition, EntityKind kind);
    ~GameEntity();
    GameEntity(const GameEntity&) = delete;
    GameEntity& operator=(const GameEntity&) = delete;

    void Update(float seconds); // once per step
    void UpdateVisual();        // once per frame, before drawing

    // Who it is
    int GetSerial() const { return serial; }                            // unique while the program runs
    const DefEntity* GetDefinition() const { return definition.Get(); } // null if the record is gone
    GameplayWorld& GetWorld() const { return world; }
    EntityController* GetController() const { return controller.get(); } // may be null
    EntityKind GetKind() const { return kind; }
    void SetKind(EntityKind newKind, int healthPercent = 100); // also resets its health
    bool IsHero() const;
    bool IsHeroOrVehicle() const;

    // Its parent and children. SpawnChild returns null if `child` is null.
    GameEntity* SpawnChild(const DefEntity* child, EntityKind childKind, const AsciiString& bone = {},
                           Vector2 offset = {});
    GameEntity* GetAncestor(int index) const; // 0 is the parent
    std::vector<GameEntity*> GetOffspring() const;
    bool DescendsFrom(const GameEntity& other) const;

    // Where it is
    Vector2 GetPosition() const; // in the world
    void SetPosition(Vector2 position);
    Vector2 GetPositionIn(Coordinates space) const;
    void SetPositionIn(Coordinates space, Vector2 position);
    Coordinates GetPositionMode() const { return positionMode; }
    void SetPositionMode(Coordinates mode);          // keeps its place; in view mode it then moves with the camera
    Vector2 GetVelocity() const { return velocity; } // units per second in its mode's space, measured in the last step
    float GetRotation() const { return rotation; }
    void SetRotation(float angle);
    Vector2 GetAnchor() const { return GetAnchor(GetSide()); }    // the position where its figure is drawn
    bool GetPoint(const AsciiString& name, Vector2& point) const; // "root" or a bone, also of things it carries
    float GetBoneRotation(const AsciiString& bone) const;
    Vector2 GetSize() const; // size of the definition's picture box
    float GetLeftEdge() const;
    float GetRightEdge() const;
    bool HasEnteredView() const { return hasEnteredView; }

    // Life
    EntityState GetState() const { return state; }
    bool IsAlive() const { return state == EntityState::Alive || state == EntityState::Frozen; }
    void Kill(); // it dies in its next update
    bool Freeze();
    void Remove() { state = EntityState::Removed; } // without a trace
    void Vanish(float delay); // the same, but its figure shrinks to nothing after that many seconds
    float GetHealth() const { return health; }
    float GetMaxHealth() const { return maxHealth; }
    int GetHealthPercent() const;
    void SetHealth(float value);
    void AddHealth(float amount, bool isCapped = true);
    void SetMaxHealth(float value) { maxHealth = value; }
    void DrainHealth(DamageElement element, float amount); // without a hit
    void ProtectFor(float seconds);                        // nothing can hurt it for this many seconds
    bool IsImmune() const;
    bool isInvulnerable = false; // until it is switched off
    bool diesWithoutHealth = true;
    bool shrinksAway = false; // its figure does so when it is removed, for those that die without an explosion

    // Hits
    const std::vector<PlacedBox>& GetBoxes();
    bool IsCollidable() const;
    const DefBBox* FindTouchedBox(GameEntity& other);     // one of the other's boxes; null if none overlaps
    HitResult Hit(GameEntity& other, const DefBBox* box); // may kill this entity, too: shots die when they hit
    HitResult TakeHit(GameEntity& attacker, const DefBBox* box);
    bool GetSolidSpan(float x, float& top, float& bottom) const; // for things one can stand on or bump into
    EntityKind GetKilledByKind() const { return killedByKind; }
    void SetBoxContext(const AsciiString& id); // empty or unknown: the definition's default
    void SetBoxScale(float scale) { boxes.SetScale(scale); }
    float GetBoxScale() const { return boxes.GetScale(); }
    float GetReach() const; // the farthest distance of its boxes from its position
    bool isCollidable = true;
    std::optional<bool> emitsDamage; // overrides the definition's
    bool growsWithEnemies = false;   // its damage grows like the enemies' health
    bool fliesOn = false;            // survives the hits that would kill it
    int damageSource;                // identifies its hits for cooldowns; its own serial or its spawner's

    // Look
    void PlayAnimation(const AsciiString& name, bool isLooping, int track = 0, float speed = 1);
    void ClearAnimation(int track);
    const AsciiString& GetAnimation(int track) const;
    bool IsAnimationComplete(int track = 0) const; // has played once, or there is none
    bool HasAnimationEnded(int track = 0) const;   // has played once and isn't a loop
    bool HasAnimation(const AsciiString& name) const;
    SpineEventListener* animationListener = nullptr;  // gets the animation events
    WorldSprite* GetSprite() const { return sprite; } // may be null
    void RequestSprite() { needsSprite = true; }      // rebuilds the sprite at the end of the step
    void SetSpriteDefinition(const DefSprite* other); // overrides the definition's
    void SetRenderLayer(const DefRenderLayer* layer);
    void SetRenderDepth(int depth);
    float GetScale() const;
    void SetScale(float scale) { scaleOverride = scale; }
    void StartBlink();
    void StartRecoil();
    void StartFall(); // the body flies on, bounces and comes to rest
    bool IsFalling() const { return fall.has_value(); }
    bool isFlipped = false; // upside down
    Colour tint;            // of its figure, unless it blinks
    bool isHidden = false;  // its figure shrinks first, and grows when it shows again
    bool showsHealthBar = true;
    EntityAttachments attachments;

    OrientationOverride orientation{}; // by default, the definition says whether it turns to its direction of movement

    // Set by its spawner
    AsciiString coinSource; // the power-up or ride that its coins are counted for
    int coinSourceKind = 0;
    bool isLoot = false;
    bool growsIntoView = false; // it appears out of nothing, instead of coming in at the edge or being thrown
    bool isSuspended = false;   // not updated
    bool diesWithParent = false;
    int aimerCount = 0; // shots that are seeking it

    // Fired by its animations
    void OnSpineEvent(const AsciiString& text) override;
    void OnSpriteEvent(const DefSpriteSpineEvent& event) override;

private:
    struct Track
    {
        AsciiString name;
        bool isLooping = false;
        float speed = 1;
        bool isRequested = false; // starts with the next update
        SkeletonTrackPlayer player;
    };

    // Life (GameEntity.cpp)
    void UpdateLife(float seconds);
    void BeginDying();
    void Shatter();
    void UpdateFrozen(float seconds);
    void RemoveWhenDone();
    void CountAsKilled();
    void HealKiller();
    void UpdateEdges();

    // Movement (GameEntityMotion.cpp)
    void UpdateMotion(float seconds);
    void UpdateRecoil(float seconds);
    float GetRecoilOffset() const;
    void UpdateOrientation();
    void UpdateMagnet();
    bool IsMagnetNear();
    void Fall(float seconds);
    void KeepBetweenFloorAndCeiling();
    void TouchBorder(EntityCollision::OnBorder reaction);

    // Hits (GameEntityHits.cpp)
    void Collide();
    void Meet(GameEntity& other, const DefBBox& box, bool emits);
    void PlayCollisionEffect(GameEntity& other, const DefMaterial* material, HitResult result);
    const EntityDamage::Emit* FindEmit(const GameEntity& attacker, const DefBBox* box) const;
    bool TakeCold(const GameEntity& attacker);
    bool IsCoveredByIce(const GameEntity& attacker);
    void LoseHealth(GameEntity& attacker, const DefBBox* box, const DefDamage* damage, float amount);

    // Look (GameEntityVisual.cpp)
    void PlayLastAnimation(const AsciiString& name);
    float GetSide() const { return isFlipped ? -1.0f : 1.0f; }
    Vector2 GetAnchor(float side) const; // for a figure that has turned upside down as far as `upright` says
    void MakeSprites();
    void MakeFigure();
    static bool IsTrack(int index) { return index >= 0 && index < TrackCount; }
    void BindTrack(int index);
    void MakeHealthBar();
    void MakeShadow();
    void UpdateTracks();
    void StartAnimation(Track& track);
    void UpdateBlink(float seconds);
    void ApplyBlink();
    bool IsVisible() const;
    void PlaceHealthBar();
    void PlaceShadow(bool isPaused);
    bool IsFrozenByAncestor() const;

    GameplayWorld& world;
    DefRef<DefEntity> definition;
    const int serial;
    EntityKind kind = EntityKind::Run;
    std::unique_ptr<EntityController> controller;

    std::vector<int> ancestors;   // the parent first
    std::vector<int> descendants; // some may be gone

    bool isNew = true; // until its first update
    Coordinates positionMode = Coordinates::World;
    Vector2 place; // position in the space of the mode
    Vector2 previousPlace;
    Vector2 velocity;
    float rotation = 0;
    float orientationTarget = 0;
    bool hasEnteredView = false;

    EntityState state = EntityState::Alive;
    float health = 1;
    float maxHealth = 1;
    float protectedTime = 0;
    float frozenTime = 0;
    bool isShattering = false; // from this step on
    int frozenEffect = 0;
    EntityKind killedByKind = EntityKind::None;

    EntityBoxes boxes;
    struct Cooldown // an attacker can't hurt it again before that
    {
        int attacker; // its serial
        double end;
    };
    std::vector<Cooldown> cooldowns;
    std::vector<int> touched; // serials of all entities that it has met, if its effects need them

    struct Fallen // the movement of its dead body
    {
        Vector2 velocity;
        float spin = 0;
    };
    std::optional<Fallen> fall;
    float recoilProgress = 1;
    std::optional<float> magnetRadius; // empty until it is first needed
    bool isAttracted = false;
    float magnetSpeed = 0;

    std::array<Track, TrackCount> tracks;
    int usedTracks = 1;            // the others have never been used
    WorldSprite* sprite = nullptr; // the world owns all three
    WorldSprite* healthBar = nullptr;
    WorldSprite* shadow = nullptr;
    DefRef<DefSprite> look; // definition of the current figure
    DefRef<DefSprite> spriteOverride;
    DefRef<DefRenderLayer> layerOverride;
    std::optional<int> depthOverride;
    std::optional<float> scaleOverride;
    float upright = 1;                // 1 to -1: how far its figure has turned upside down
    float grown = 1;                  // 0 to 1; see growsIntoView, which also holds for what can be collected
    float blinkTime = -1;             // negative: doesn't blink
    float shownHealth = -1;           // share of the bar that is drawn
    std::vector<int> animationSounds; // sounds that end with the animation
    bool needsSprite = false;
};
}
