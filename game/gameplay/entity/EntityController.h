#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Recycled.h"
#include "game/defs/DefBlocks.h"

namespace Tavrel
{
class DefCustomEvent;
class DefSprite;
class GameEntity;
enum class EventAudience;

// A hit the entity has taken.
struct DamageReport
{
    DamageElement element = DamageElement::Basic;
    float healthBefore = 0;
    float healthAfter = 0;
    float amount = 0;
};

// Moves an entity and reacts to what happens to it: the hero's jetpack, a member of the staff, or a behaviour from the
// content. The entity owns it.
class EntityController : public Recycled
{
public:
    explicit EntityController(GameEntity& entity) : entity(entity) {}
    virtual ~EntityController() = default;
    EntityController(const EntityController&) = delete;
    EntityController& operator=(const EntityController&) = delete;

    GameEntity& GetEntity() const { return entity; }

    virtual void Update(float seconds) = 0; // once per step
    virtual bool UpdatesWhileDying() const { return false; }

    // True: the controller handles it, and the default animation doesn't play.
    virtual bool HandlesDeath() { return false; }
    virtual bool HandlesShatter() { return false; }
    virtual bool HandlesDeactivation() { return false; } // the world is cleared when the hero revives
    virtual void OnDamage(const DamageReport&) {}
    virtual void OnHeroDied() {}
    virtual void OnPowerupEnded() {}
    virtual void OnWallBroken() {}
    virtual void OnAnimationEvent(const AsciiString&) {} // fired by the entity's figure
    virtual void OnCustomEvent(const DefCustomEvent&) {}
    virtual void OnEventSent(const DefCustomEvent& event, GameEntity&, EventAudience) { OnCustomEvent(event); }
    virtual void OnEventHeard(const DefCustomEvent&) {} // another entity has received this one's event

    // Asked by the entity
    virtual float GetDamageReduction(DamageElement) { return 0; } // percent
    virtual bool IsInvulnerable() const { return false; }
    virtual const DefSprite* GetSprite() const { return nullptr; }              // overrides the definition's
    virtual bool GetPoint(const AsciiString&, Vector2&) const { return false; } // a point of something it carries
    virtual void UpdateVisual() {} // once per frame, after the entity's figure has been placed

    virtual void LogTasks() const {} // for content authors

private:
    GameEntity& entity;
};
}
